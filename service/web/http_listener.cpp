#include "service/web/http_listener.h"

#include <sys/socket.h>

#include <algorithm>
#include <optional>

#include "engine/core/text.h"
#include "engine/net/tcp_stream.h"

namespace service {

using namespace engine;
using namespace engine::net;

namespace {

using Clock = std::chrono::steady_clock;

constexpr std::string_view endOfHead = "\r\n\r\n";
constexpr std::size_t longestHead = 16 * 1024;
constexpr std::size_t longestBody = 256 * 1024;
constexpr std::chrono::seconds longestStep{10};  // to send a request, or to take a reply
// Between two requests. Games look for news every ten seconds, and would again and again meet a closing door.
constexpr std::chrono::seconds longestSilence{60};

struct Head {
    Request request;
    std::size_t size = 0;  // with the blank line
    std::size_t bodySize = 0;
    bool isLast = false;  // of its connection
};

// None if it isn't one of ours.
std::optional<Head> ReadHead(std::string_view text)
{
    const auto lines = Split(text, "\r\n");
    const auto first = Split(lines[0], " ");
    if (first.size() != 3 || first[0] != "POST" || !first[2].starts_with("HTTP/1.")) return std::nullopt;

    Head head{.request = {.Path = first[1].substr(0, first[1].find('?'))}, .isLast = first[2] == "HTTP/1.0"};
    std::optional<std::size_t> bodySize;
    for (std::size_t i = 1; i < lines.size(); ++i) {
        const auto colon = lines[i].find(':');
        if (colon == std::string::npos) return std::nullopt;
        const auto name = ToLower(lines[i].substr(0, colon));
        const auto value = Trim(lines[i].substr(colon + 1));
        if (name == "connection") head.isLast |= ToLower(value) == "close";
        if (name == "content-length") {
            std::size_t size = 0;
            if (bodySize || !TryParseNumber(value, size) || size > longestBody) return std::nullopt;
            bodySize = size;
        }
        // What is packed or comes in pieces may grow to any size.
        if (name == "content-encoding" || name == "transfer-encoding") return std::nullopt;
        head.request.Headers.emplace_back(name, value);
    }
    if (!bodySize) return std::nullopt;
    head.bodySize = *bodySize;
    return head;
}

std::string Write(const Reply& reply, bool isLast)
{
    const std::string status = reply.Status == 200   ? "200 OK"
                               : reply.Status == 400 ? "400 Bad Request"
                                                     : "503 Service Unavailable";
    return "HTTP/1.1 " + status +
           "\r\nContent-Type: application/json\r\nContent-Length: " + std::to_string(reply.Body.size()) +
           (isLast ? "\r\nConnection: close" : "") + "\r\n\r\n" + reply.Body;
}

}

// One connection. It does one thing after the other: a request comes, its reply goes, the next request comes.
class HttpListener::Caller {
public:
    Caller(std::unique_ptr<TcpStream> stream, Origins::Origin from) : _stream(std::move(stream)), _from(std::move(from))
    {
    }

    // The next request, if it is complete. Until its answer there is no other.
    std::optional<Request> Receive()
    {
        if (_isWaiting) return std::nullopt;
        auto request = Read();
        _isWaiting = request.has_value();
        return request;
    }

    void Send(const Reply& reply)
    {
        _isWaiting = false;
        _since = Clock::now();
        _stream->Send(BytesOf(Write(reply, _isOver)));
    }

    const Origins::Origin& From() const { return _from; }
    Clock::time_point Since() const { return _since; }
    bool IsGone(Clock::time_point now) const
    {
        if (_isWaiting) return false;
        const bool isSilent = _stream->Incoming.empty() && !_stream->HasUnsent() && !_isOver;
        return _stream->IsBroken() || now - _since > (isSilent ? longestSilence : longestStep);
    }
    bool HasMore() const { return !_stream->Incoming.empty(); }

private:
    std::optional<Request> Read()
    {
        _stream->Push();
        if (_stream->HasUnsent()) return std::nullopt;
        if (_isOver) {
            TakeLeave();
            return std::nullopt;
        }
        if (auto request = Next()) return request;  // it came together with the one before
        const bool wasSilent = _stream->Incoming.empty();
        _stream->Pull();
        if (wasSilent && !_stream->Incoming.empty()) _since = Clock::now();
        return Next();
    }

    std::optional<Request> Next()
    {
        auto& incoming = _stream->Incoming;
        const std::string_view text(reinterpret_cast<const char*>(incoming.data()), incoming.size());
        if (!_head) {
            const auto end = text.substr(0, longestHead).find(endOfHead);
            if (end == std::string_view::npos && text.size() < longestHead) return std::nullopt;
            if (end != std::string_view::npos) _head = ReadHead(text.substr(0, end));
            _isOver = !_head;  // there is no telling where the next one would begin
            if (_isOver) return Request{.From = *_from};
            _head->size = end + endOfHead.size();
        }
        const auto size = _head->size + _head->bodySize;
        if (text.size() < size) return std::nullopt;

        auto request = std::move(_head->request);
        request.Body = text.substr(_head->size, _head->bodySize);
        request.From = *_from;
        _isOver = _head->isLast;
        _head.reset();
        incoming.erase(incoming.begin(), incoming.begin() + static_cast<std::ptrdiff_t>(size));
        return request;
    }

    // Closed at once, with something unread, the connection would take the last reply with it.
    void TakeLeave()
    {
        shutdown(_stream->Socket(), SHUT_WR);
        _stream->Pull();
        _stream->Incoming.clear();
    }

    std::unique_ptr<TcpStream> _stream;
    Origins::Origin _from;
    Clock::time_point _since = Clock::now();  // what it does now has begun then
    std::optional<Head> _head;                // of a request whose body is still coming
    bool _isOver = false;
    bool _isWaiting = false;  // for its answer
};

HttpListener::HttpListener(std::uint16_t port, const TlsFiles& tls, std::size_t places)
    : _listener(port, {.Tls = tls, .IsAlwaysSealed = !tls.Certificate.empty()}), _places(places)
{
}

HttpListener::~HttpListener() = default;

void HttpListener::Work(std::chrono::milliseconds atMost, const Answers& answers)
{
    const auto begin = Clock::now();
    _listener.Listen(_isBehind || !_questions.IsEmpty() ? std::chrono::milliseconds(0) : atMost);
    Accept();
    for (const auto& caller : _callers) {
        if (auto request = caller->Receive()) {
            const auto who = answers.WhoAsks(*request);
            _questions.Add(who, {caller, std::move(*request)});
        }
    }
    _isBehind = false;
    do {
        const auto question = _questions.Next();
        if (!question) break;
        const auto caller = question->From.lock();
        if (!caller) continue;
        caller->Send(answers.Answer(question->Asked));
        _isBehind |= caller->HasMore();
    } while (Clock::now() - begin < atMost);

    const auto now = Clock::now();
    std::erase_if(_callers, [&](const auto& caller) { return caller->IsGone(now); });
}

void HttpListener::Accept()
{
    std::string from;
    while (auto stream = _listener.AcceptStream(&from)) {
        if (_callers.size() >= _places) MakePlace();
        _callers.push_back(std::make_shared<Caller>(std::move(stream), _origins.Enter(from)));
    }
}

// The one that has kept us waiting longest goes, of those from the address with the most.
void HttpListener::MakePlace()
{
    const auto rank = [](const auto& caller) { return std::pair(-caller->From().use_count(), caller->Since()); };
    _callers.erase(std::ranges::min_element(_callers, {}, rank));
}

}
