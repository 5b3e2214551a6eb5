#pragma once

#include <cstdint>
#include <string>
#include <tuple>

#include "engine/net/netplay.h"

// What the members of a run tell each other, besides the calls of its shared objects: a number, and the fields in their
// order. 1, 4, 5 and 6 are the team's, before its run (game/coop/session.h); 7 is the run's end (RunCoordinator).
namespace Orvane::Messages {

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

template<class Message> inline constexpr bool HasFields = std::tuple_size_v<decltype(Message().Fields())> != 0;

template<class Message> void Tell(net::Netplay& netplay, Message message, net::Receivers to)
{
    net::Value content;
    if constexpr (HasFields<Message>) {
        content = std::apply([](const auto&... field) { return net::List{field...}; }, message.Fields());
    }
    netplay.Raise(Message::Code, std::move(content), to);
}

template<class Message> Message Read(const net::EventRaised& event)  // throws where it is something else
{
    Message message;
    if constexpr (HasFields<Message>) {
        std::apply([&]<class... T>(T&... field) { std::tie(field...) = net::Take<T...>(event.Content); },
                   message.Fields());
    }
    return message;
}

}
