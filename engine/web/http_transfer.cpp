// The only file that knows libcurl. It runs without a thread: its sockets are looked at once a frame.

#include "engine/web/http_transfer.h"

#include <arpa/inet.h>
#include <curl/curl.h>
#include <openssl/ssl.h>

#include <algorithm>
#include <memory>

#include "engine/app/engine.h"
#include "engine/core/encoding.h"
#include "engine/core/text.h"
#include "engine/rx/subject.h"

namespace engine::net {

namespace {

// 64 << 20 is 67108864 bytes; a body of exactly that length is still taken.
constexpr std::size_t longestBody = 64 << 20;

// Held in common by Transfers and each Running, so the handle is cleaned up only after the last
// exchange has been removed from it.
struct Multi {
    Multi() { curl_global_init(CURL_GLOBAL_DEFAULT); }
    ~Multi() { curl_multi_cleanup(handle); }
    Multi(const Multi&) = delete;

    CURLM* handle = curl_multi_init();
};

// One exchange, abandoned when it dies.
class Running {
public:
    Running(std::shared_ptr<Multi> multi, const HttpRequest& request);
    ~Running();
    Running(const Running&) = delete;

    void Finish(CURLcode code);

    ResultSubject<HttpReply> reply;

private:
    // The write callback of libcurl. The unnamed parameter is the size of one item, which is
    // always 1, so the next one alone counts the bytes.
    static std::size_t Take(char* data, std::size_t, std::size_t size, void* self);
    static CURLcode Pin(CURL*, void* context, void* self);

    const std::shared_ptr<Multi> _multi;
    const HttpRequest _request;  // its body is read from here
    CURL* const _easy = curl_easy_init();
    curl_slist* _headers = nullptr;
    std::string _body;
    // libcurl writes here while the easy handle lives, so the buffer belongs to the object. It
    // stays empty if there is nothing to add to the code.
    char _error[CURL_ERROR_SIZE] = {};
};

Running::Running(std::shared_ptr<Multi> multi, const HttpRequest& request) : _multi(std::move(multi)), _request(request)
{
    for (const auto& [name, value] : _request.Headers) {
        _headers = curl_slist_append(_headers, (name + ": " + value).c_str());
    }
    // A name with nothing after its colon makes libcurl leave out the header it would otherwise
    // add by itself.
    _headers = curl_slist_append(_headers, "Expect:");  // a second trip that no server here needs

    const auto set = [this](CURLoption option, auto value) { curl_easy_setopt(_easy, option, value); };
    set(CURLOPT_PRIVATE, this);
    set(CURLOPT_URL, _request.Address.c_str());
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_CUSTOMREQUEST, _request.Method.c_str());
    set(CURLOPT_HTTPHEADER, _headers);
    set(CURLOPT_ERRORBUFFER, _error);
    set(CURLOPT_WRITEFUNCTION, &Take);
    set(CURLOPT_WRITEDATA, this);
    set(CURLOPT_NOSIGNAL, 1L);
    // These options would turn a GET into a request with a body, so a GET's Body is ignored.
    // libcurl keeps the pointer without copying, which is why it must point into _request and not
    // into the caller's request. The explicit size lets a body contain zero bytes.
    if (_request.Method != "GET") {
        set(CURLOPT_POSTFIELDS, _request.Body.c_str());
        set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_request.Body.size()));
    }
    // An empty string switches off even a proxy that is named in the environment.
    if (_request.Address.starts_with("http://")) set(CURLOPT_PROXY, "");  // it must not leave the device on a detour
    if (!_request.Authority.empty()) set(CURLOPT_CAINFO, _request.Authority.c_str());
    // Pin replaces OpenSSL's check of the certificate chain, so a self-signed certificate passes
    // if its key matches, and one with another key fails whoever signed it.
    if (!_request.PublicKey.empty()) {
        set(CURLOPT_SSL_CTX_FUNCTION, &Pin);
        set(CURLOPT_SSL_CTX_DATA, this);
        set(CURLOPT_SSL_VERIFYHOST, 0L);  // the key says who it is
    }
    // This only queues the exchange; it moves with the next curl_multi_perform.
    curl_multi_add_handle(_multi->handle, _easy);
}

Running::~Running()
{
    // The order matters: the easy handle must leave the multi handle before it is cleaned up, and
    // the headers must outlast the handle that refers to them.
    curl_multi_remove_handle(_multi->handle, _easy);
    curl_easy_cleanup(_easy);
    curl_slist_free_all(_headers);
}

std::size_t Running::Take(char* data, std::size_t, std::size_t size, void* self)
{
    auto& body = static_cast<Running*>(self)->_body;
    // Taking fewer bytes than offered makes libcurl end the transfer with a write error. The
    // status is known by then, so Finish reports a DataProcessingError.
    if (body.size() + size > longestBody) return 0;
    body.append(data, size);
    return size;
}

// libcurl calls this with the new SSL context before the handshake; the callback set here decides
// during it.
CURLcode Running::Pin(CURL*, void* context, void* self)
{
    const auto accept = [](X509_STORE_CTX* store, void* self) -> int {
        const auto* certificate = X509_STORE_CTX_get0_cert(store);
        const auto* key = certificate ? X509_get0_pubkey_bitstr(certificate) : nullptr;
        if (!key) return 0;
        // Only the bits of the key are compared, without the description of its algorithm, so
        // PublicKey must hold just these. It may be written in capitals or small letters.
        const auto text = ToHex({ASN1_STRING_get0_data(key), static_cast<std::size_t>(ASN1_STRING_length(key))});
        return text == ToLower(static_cast<Running*>(self)->_request.PublicKey);
    };
    SSL_CTX_set_cert_verify_callback(static_cast<SSL_CTX*>(context), accept, self);
    return CURLE_OK;
}

void Running::Finish(CURLcode code)
{
    HttpReply result{.Body = std::move(_body)};
    long status = 0;
    curl_easy_getinfo(_easy, CURLINFO_RESPONSE_CODE, &status);
    result.Status = static_cast<int>(status);
    if (code != CURLE_OK) {
        // The status tells how far a failed exchange came: 0 means that no answer began, while a
        // 200 that breaks off halfway is a DataProcessingError. The part of the body that did
        // arrive is dropped.
        result.Outcome = status ? HttpOutcome::DataProcessingError : HttpOutcome::ConnectionError;
        result.Error = _error[0] ? _error : curl_easy_strerror(code);
        result.Body.clear();
    } else if (status >= 400) {
        result.Outcome = HttpOutcome::ProtocolError;
        result.Error = "HTTP/1.1 " + std::to_string(status);
    }
    reply.OnNext(result);
}

// All exchanges of this run of the engine. It owns them: their streams must not, or nothing would free both.
class Transfers {
public:
    using All = std::vector<std::shared_ptr<Running>>;

    Transfers()
    {
        EveryFrame().Subscribe([this](Unit) { Look(); }).AddTo(life);
    }

    Stream<HttpReply> Begin(const HttpRequest& request)
    {
        // The list owns the exchange. The plain pointer serves the stream as a key to find it
        // again, and is not followed after this method.
        const auto* running = _all->emplace_back(std::make_shared<Running>(_multi, request)).get();
        int count = 0;
        // Sends what can be sent within this frame. Results are left for Look, so even an
        // immediate failure is not reported before the caller has its stream.
        curl_multi_perform(_multi->handle, &count);
        // Runs both after the reply and when the subscriber leaves early. In the first case Look
        // has already taken the exchange out and nothing is found; in the second, dropping the
        // taken pointer ends the transfer. The weak pointer covers a stream that outlives
        // Transfers.
        return running->reply.Finally([running, living = std::weak_ptr(_all)] {
            if (const auto all = living.lock()) Take(*all, running);
        });
    }

    Life life;

private:
    // Takes an exchange out of the list and hands its ownership to the caller, who thereby decides
    // when it dies; empty if it is no longer there.
    static std::shared_ptr<Running> Take(All& all, const void* one)
    {
        const auto found = std::ranges::find(all, one, [](const auto& each) { return each.get(); });
        if (found == all.end()) return {};
        const auto taken = *found;
        all.erase(found);
        return taken;
    }

    void Look()
    {
        if (_all->empty()) return;
        int count = 0;
        curl_multi_perform(_multi->handle, &count);

        // Works in two steps, because a subscriber may begin or abandon exchanges while it is told
        // of its reply. All messages are read and their exchanges taken out first. The list also
        // keeps each Running alive through Finish, even if its own subscriber lets go of it.
        std::vector<std::pair<std::shared_ptr<Running>, CURLcode>> done;
        while (const auto* message = curl_multi_info_read(_multi->handle, &count)) {
            if (message->msg != CURLMSG_DONE) continue;
            void* one = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &one);
            done.emplace_back(Take(*_all, one), message->data.result);
        }
        for (const auto& [running, code] : done) running->Finish(code);  // whatever it starts finds all in order
    }

    const std::shared_ptr<Multi> _multi = std::make_shared<Multi>();
    // Shared only so that the streams can hold it weakly.
    const std::shared_ptr<All> _all = std::make_shared<All>();
};

}

Stream<HttpReply> Transfer(const HttpRequest& request) { return Own<Transfers>().Begin(request); }

bool IsPrivate(const std::string& address)
{
    const std::unique_ptr<CURLU, void (*)(CURLU*)> url(curl_url(), curl_url_cleanup);
    // A part that is missing reads as an empty text, which equals none of the names below. libcurl
    // allocates the text, so it is copied and then given back with curl_free.
    const auto part = [&](CURLUPart which) {
        char* text = nullptr;
        if (curl_url_get(url.get(), which, &text, 0) != CURLUE_OK) return std::string();
        const std::string found = text;
        curl_free(text);
        return found;
    };
    if (curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK) return false;
    if (part(CURLUPART_SCHEME) == "https") return true;
    const auto host = part(CURLUPART_HOST);
    in_addr number{};
    // Every number whose first byte is 127 means this device: 0x7F000001 in host order, shifted by
    // 24 bits, leaves 127.
    const bool isOwnNumber = inet_pton(AF_INET, host.c_str(), &number) == 1 && ntohl(number.s_addr) >> 24 == 127;
    return part(CURLUPART_SCHEME) == "http" && (host == "localhost" || host == "[::1]" || isOwnNumber);
}

}
