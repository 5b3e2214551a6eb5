/*
 * Sits between a game and its link to the rooms and spoils what the game says there about a run.
 * Send passes a request on, changes it, repeats it or keeps it for later. Receive hands messages
 * through unchanged, and when there are none left it lets one turn pass, in which late requests go
 * out and now and then a changed or invented one is added. All choices come from one random
 * source, so the same seed needs the same order of calls to lie the same way. While *_isLying is
 * false, requests go out untouched and late ones stay where they are.
 */
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <limits>
#include <memory>
#include <vector>

#include "engine/core/random.h"
#include "engine/net/binary.h"
#include "engine/net/link.h"
#include "engine/net/messages.h"

// The way to the rooms of a member whose game somebody has changed. What he tells the others of a run is now and then
// another thing, comes twice, late or never, and some of it nobody has ever said. The same seed lies the same way.
class LyingLink final : public engine::net::Link {
public:
    // Takes over the link, but only shares the switch, which its owner can turn at any time.
    LyingLink(std::unique_ptr<engine::net::Link> link, std::uint64_t seed, std::shared_ptr<const bool> isLying)
        : _link(std::move(link)), _random(seed), _isLying(std::move(isLying))
    {
    }

    void Send(engine::ByteView message) override
    {
        using namespace engine::net;
        auto request = UnpackRequest(message);
        const bool isOfRun = std::holds_alternative<Share>(request) || std::holds_alternative<RaiseEvent>(request) ||
                             std::holds_alternative<ChangeSelf>(request) || std::holds_alternative<ChangeRoom>(request);
        // Sends the bytes as they came, without packing them anew.
        if (!*_isLying || !isOfRun) return _link->Send(message);
        if (_said.size() > 100) _said.pop_front();
        // Kept as it was said, before anything is done to it, so that PassTime can bring it up
        // again. The list holds at most 101 requests.
        _said.push_back(request);
        // The upper end of Range isn't included: of the draws 0 to 23, three lie and the other 21
        // pass the message on.
        switch (_random.Range(0, 24)) {
            case 0:
                return Say(Changed(request));
            case 1:
                for (int times = _random.Range(2, 9); times > 0; --times) Say(request);
                return;
            case 2:  // some of it for longer than anybody waits
                // Due 5 to 199 turns from now, or in one of four cases up to 19'999. A request
                // kept at turn 10 with a draw of 5 goes out in turn 15.
                _late.push_back({_turn + _random.Range(5, _random.Range(0, 4) ? 200 : 20'000), std::move(request)});
                return;
            default:
                return _link->Send(message);
        }
    }

    std::optional<engine::Bytes> Receive() override
    {
        auto message = _link->Receive();
        if (!message && *_isLying) PassTime();  // he has heard everything there is in this frame
        return message;
    }
    bool IsClosed() const override { return _link->IsClosed(); }

private:
    struct Late {
        int due;
        engine::net::Request request;
    };

    // The list must not be empty. The result refers into it, so callers that pass a temporary
    // array copy the element before that array is gone.
    template<class List> const auto& AnyOf(const List& list)
    {
        return list[static_cast<std::size_t>(_random.Range(0, static_cast<std::int32_t>(list.size())))];
    }
    std::int32_t AnyNumber()
    {
        using Limits = std::numeric_limits<std::int32_t>;
        // Values at the edges of what an index, a count or an amount can be, up to both ends of
        // the type.
        return AnyOf(std::array<std::int32_t, 10>{0, 1, -1, 2, 3, 99, 100'000, -100'000, Limits::max(), Limits::min()});
    }
    float AnyLength()
    {
        // Not a number and infinity are among them, which pass or fail comparisons in unusual
        // ways.
        return AnyOf(std::array{0.0f, -0.5f, 0.5f, 100.0f, -100.0f, 1e5f, -1e5f, 9e8f, 1e30f, std::nanf(""), INFINITY});
    }
    engine::net::Value AnyValue()
    {
        using engine::net::Value;
        switch (_random.Range(0, 6)) {
            case 0: return AnyLength();
            case 1: return std::string(static_cast<std::size_t>(_random.Range(0, 300)), 'A');
            case 2: return _random.Range(0, 2) == 0;
            case 3: return {};
            default: return AnyNumber();
        }
    }

    void Say(const engine::net::Request& request) { _link->Send(Pack(request)); }

    void PassTime()
    {
        ++_turn;
        // Moves what is due to the end and keeps the order on both sides, so late requests go out
        // in the order in which they were put aside. Say doesn't touch _late, so the range stays
        // valid until it is erased.
        const auto due = std::ranges::stable_partition(_late, [this](const auto& one) { return one.due > _turn; });
        for (const auto& one : due) Say(one.request);
        _late.erase(due.begin(), due.end());
        // Only one draw in six goes on, and none before something has been said, as AnyOf needs an
        // entry.
        if (_said.empty() || _random.Range(0, 6)) return;
        Say(_random.Range(0, 2) ? Changed(AnyOf(_said)) : Invented());
    }

    // Works on its own copy, so the request remembered in _said stays as it was.
    engine::net::Request Changed(engine::net::Request request)
    {
        using namespace engine::net;
        if (auto* share = std::get_if<Share>(&request)) {
            Change(share->Content);
        } else if (auto* event = std::get_if<RaiseEvent>(&request)) {
            Change(*event);
        } else if (auto* self = std::get_if<ChangeSelf>(&request)) {
            // The keys stay; each value is replaced or kept with equal chance.
            for (auto& [key, value] : self->Changes) value = _random.Range(0, 2) ? AnyValue() : value;
        } else if (auto* room = std::get_if<ChangeRoom>(&request)) {
            for (auto& [key, value] : room->Changes) value = _random.Range(0, 2) ? AnyValue() : value;
        }
        return request;
    }

    void Change(engine::net::RaiseEvent& event)
    {
        if (_random.Range(0, 4) == 0) event.Code = static_cast<std::uint8_t>(_random.Range(0, 20));
        auto* list = event.Content.As<engine::net::List>();
        // Content that is no list, or an empty one, has no entry to change, so it is replaced as a
        // whole.
        if (!list || list->empty()) return void(event.Content = AnyValue());
        auto changed = *list;
        changed[static_cast<std::size_t>(_random.Range(0, static_cast<int>(changed.size())))] = AnyValue();
        event.Content = std::move(changed);
    }

    // Behind its kind and its time: a number, most of the time, or its length.
    void Change(engine::Bytes& bytes)
    {
        constexpr std::int32_t head = 9;
        const auto size = static_cast<std::int32_t>(bytes.size());
        // Needs the head and one number of four bytes behind it. Anything under 13 bytes stays as
        // it is.
        if (size < head + 4) return;
        if (_random.Range(0, 10) == 0) return bytes.resize(static_cast<std::size_t>(_random.Range(0, size)));
        for (int times = _random.Range(1, 4); times > 0; --times) {
            engine::net::Writer number;
            _random.Range(0, 2) ? number.Float(AnyLength()) : number.Int32(AnyNumber());
            // The last start drawn is size - 4, so the four bytes always fit: with 13 bytes only 9
            // is possible, which fills 9 to 12. It may also hit the middle of a value.
            std::ranges::copy(number.Written(), bytes.begin() + _random.Range(head, size - 3));
        }
    }

    // Anything that can be asked of anybody's objects.
    engine::net::Request Invented()
    {
        using namespace engine::net;
        constexpr std::uint8_t call = 3;
        constexpr std::int32_t idsOfOne = 1'000'000;
        if (_random.Range(0, 3) == 0) {
            List content;
            for (int values = _random.Range(0, 7); values > 0; --values) content.push_back(AnyValue());
            return RaiseEvent{static_cast<std::uint8_t>(_random.Range(0, 20)), Receivers::All, std::move(content)};
        }
        Writer writer;
        writer.Byte(call);
        // The byte before and these eight make up the nine bytes of the head that Change leaves
        // alone, unless it shortens the whole.
        writer.Int64(0);
        // Joins an owner from 1 to 4 with a number from 1 to 29: 3 and 12 give 3'000'012.
        writer.Int32(_random.Range(1, 5) * idsOfOne + _random.Range(1, 30));
        writer.Int16(static_cast<std::int16_t>(_random.Range(0, 60)));
        // None to three numbers, whether or not the call expects as many.
        for (int values = _random.Range(0, 4); values > 0; --values) writer.Int32(AnyNumber());
        return Share{Receivers::All, writer.Take()};
    }

    std::unique_ptr<engine::net::Link> _link;
    engine::RandomSource _random;
    std::shared_ptr<const bool> _isLying;
    int _turn = 0;
    std::deque<engine::net::Request> _said;
    std::vector<Late> _late;
};
