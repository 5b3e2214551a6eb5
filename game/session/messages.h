#pragma once

#include <cstdint>
#include <string>
#include <tuple>

#include "engine/core/exception.h"
#include "engine/net/netplay.h"

// What the members of a room tell each other, besides the calls of a run's shared objects: a number, and the fields in
// their order, or one value alone.
namespace Orvane::Messages {

// ---- The team's, before its run

struct SceneChange {
    static constexpr std::uint8_t Code = 1;
    std::string Scene;
    auto& Alone() { return Scene; }
};

struct QuestStart {
    static constexpr std::uint8_t Code = 4;
    std::int32_t Nothing = 0;
    auto& Alone() { return Nothing; }
};

struct TeamError {
    static constexpr std::uint8_t Code = 5;
    std::int32_t Cause = 0;  // a Session::ErrorCause
    auto& Alone() { return Cause; }
};

struct MatchingTime {
    static constexpr std::uint8_t Code = 6;
    std::int32_t Seconds = 0;  // that are left
    auto& Alone() { return Seconds; }
};

// ---- The run's end

struct DeclaredEnd {
    static constexpr std::uint8_t Code = 7;
    float ClearTime = 0;
    std::int32_t Reason = 0;  // a GameOverReasonType; none: it is won
    std::int32_t Members = 0;
    std::int32_t Rushes = 0;
    std::int32_t HP = 0;
    std::int32_t MaxHP = 0;
    auto Fields() { return std::tie(ClearTime, Reason, Members, Rushes, HP, MaxHP); }
};

// ---- What an enemy drops. All count it, and one of them sees it drop.

struct CoinDrop {
    static constexpr std::uint8_t Code = 2;
    std::string ItemID;
    std::int32_t Kind = 0;  // 1 for red ones
    std::int32_t Count = 0;
    std::int32_t Player = 0;
    auto Fields() { return std::tie(ItemID, Kind, Count, Player); }
};

struct TreasureDrop {
    static constexpr std::uint8_t Code = 3;
    std::string ItemID;
    std::int32_t Small = 0;
    std::int32_t Medium = 0;
    std::int32_t Large = 0;
    std::int32_t Size = 0;  // 0 to 2: which of the three it is
    std::int32_t Player = 0;
    auto Fields() { return std::tie(ItemID, Small, Medium, Large, Size, Player); }
};

struct BoostItemDrop {
    static constexpr std::uint8_t Code = 14;
    std::string ItemID;
    std::int32_t Count = 0;
    std::int32_t Player = 0;
    auto Fields() { return std::tie(ItemID, Count, Player); }
};

struct ItemDrop {
    static constexpr std::uint8_t Code = 15;
    std::string EnemyID;
    std::string ItemID;
    std::int32_t Count = 0;
    std::int32_t Player = 0;
    auto Fields() { return std::tie(EnemyID, ItemID, Count, Player); }
};

// ---- What happens on the way

struct CaughtGimmick {
    static constexpr std::uint8_t Code = 10;
    auto Fields() { return std::tie(); }
};

struct BrokenWeaknessPoint {
    static constexpr std::uint8_t Code = 11;
    auto Fields() { return std::tie(); }
};

struct MissionRequest {  // to the host
    static constexpr std::uint8_t Code = 12;
    std::int32_t IsMet = 0;
    auto Fields() { return std::tie(IsMet); }
};

struct MissionResult {
    static constexpr std::uint8_t Code = 13;
    std::int32_t IsMet = 0;
    auto Fields() { return std::tie(IsMet); }
};

struct Challenges {  // as many as there are of a wave
    static constexpr std::uint8_t Code = 18;
    std::int32_t FirstType = 0, FirstNorma = 0;
    std::int32_t SecondType = 0, SecondNorma = 0;
    std::int32_t ThirdType = 0, ThirdNorma = 0;
    std::int32_t Blocks = 0;  // that they last
    auto Fields() { return std::tie(FirstType, FirstNorma, SecondType, SecondNorma, ThirdType, ThirdNorma, Blocks); }
};

struct ChallengeEnded {
    static constexpr std::uint8_t Code = 19;
    std::int32_t Slot = 0;
    std::int32_t Count = 0;
    bool IsAchieved = false;
    auto Fields() { return std::tie(Slot, Count, IsAchieved); }
};

// ---- Sending and reading

template<class Message>
concept IsOneValue = requires(Message message) { message.Alone(); };

template<class Message> net::Value ContentOf(Message message)
{
    if constexpr (IsOneValue<Message>) {
        return message.Alone();
    } else if constexpr (std::tuple_size_v<decltype(message.Fields())> != 0) {
        return std::apply([](const auto&... field) { return net::List{field...}; }, message.Fields());
    } else {
        return {};
    }
}

// Through a run's Netplay, or the RoomClient where there is none yet.
template<class Message> auto Tell(auto& through, Message message, net::Receivers to)
{
    return through.Raise(Message::Code, ContentOf(std::move(message)), to);
}

template<class Message> Message Read(const net::EventRaised& event)  // throws where it is something else
{
    Message message;
    if constexpr (IsOneValue<Message>) {
        const auto* value = event.Content.As<std::remove_reference_t<decltype(message.Alone())>>();
        if (!value) throw FormatException("a value of another kind");
        message.Alone() = *value;
    } else if constexpr (std::tuple_size_v<decltype(message.Fields())> != 0) {
        std::apply([&]<class... T>(T&... field) { std::tie(field...) = net::Take<T...>(event.Content); },
                   message.Fields());
    }
    return message;
}

}
