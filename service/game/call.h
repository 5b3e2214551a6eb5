#pragma once

#include "engine/core/random.h"
#include "game/data/server/refusal.h"
#include "service/game/content.h"
#include "service/game/order_book.h"
#include "service/game/player.h"
#include "service/game/rankings.h"
#include "service/game/team_board.h"

namespace service {

using Server::Refusal;

class AccountService;

// One call of a player. Its function changes the player as it likes: when it returns, everything is kept together with
// the reply; when it throws a Refusal, nothing is.
struct Call {
    Player& Caller;
    DateTime Now;  // game time
    const Content& Game;
    RandomSource& Random;
    PlayerStore& Players;
    TeamBoard& Teams;
    Rankings& Ranks;
    AccountService& Accounts;
    OrderBook& Orders;
    Models::Platform Platform = {};
    std::string RequestID{};
    std::string Ticket{};        // at a login
    bool IsFromOutside = false;  // of another process
    bool AnyOverLimitItem = false;

    template<class T> const T& Table() const { return Game.Tables.Get<T>(); }
};

// Brings everything up to date that follows from what the player has and has done: marks on characters, missions.
void Settle(Call& call);

// All parts of the player that the reply has a place for.
template<class Reply> void FillParts(Call& call, Reply& reply)
{
    Settle(call);
    const auto& player = call.Caller;
    if constexpr (requires { reply.Status; }) reply.Status = player.Status;
    if constexpr (requires { reply.Orb; }) reply.Orb = player.Orb;
    if constexpr (requires { reply.TokenRecover; }) reply.TokenRecover = player.TokenRecover;
    if constexpr (requires { reply.Materials; }) reply.Materials = player.Materials;
    if constexpr (requires { reply.ScoutTickets; }) reply.ScoutTickets = player.ScoutTickets;
    if constexpr (requires { reply.Tickets; }) reply.Tickets = player.GachaTickets;
    if constexpr (requires { reply.TreHun; }) reply.TreHun = player.TreHun;
    if constexpr (requires { reply.Characters; }) reply.Characters = player.Characters;
    if constexpr (requires { reply.Passes; }) reply.Passes = player.Passes;
    if constexpr (requires { reply.Missions; }) reply.Missions = player.Missions;
    if constexpr (requires { reply.Mails; }) reply.Mails = player.Mails;
    if constexpr (requires { reply.Badge; }) reply.Badge = player.Badge;
    if constexpr (requires { reply.Quest; }) reply.Quest = player.Quest;
    if constexpr (requires { reply.Score; }) reply.Score = player.Score;
    if constexpr (requires { reply.AnyOverLimitItem; }) reply.AnyOverLimitItem = call.AnyOverLimitItem;
}

template<class Reply> Reply WithParts(Call& call)
{
    Reply reply;
    FillParts(call, reply);
    return reply;
}

}
