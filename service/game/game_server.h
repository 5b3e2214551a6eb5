#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/random.h"
#include "game/data/server/refusal.h"
#include "service/accounts/account_service.h"
#include "service/game/content.h"
#include "service/game/kept_replies.h"
#include "service/game/order_book.h"
#include "service/game/player.h"
#include "service/game/rankings.h"
#include "service/game/team_board.h"
#include "service/services.h"

namespace service {

using Server::Refusal;

class GameFunction;
struct Call;

// Receives the calls of the players. For each of them it must hold:
//
// - It acts for the player whose session it carries, whatever else it says of itself.
// - It happens once. A device that got no answer asks again with the same id, and gets the first reply.
// - It happens as a whole, together with the reply that tells of it, or not at all.
//
// So a call is one transaction: find the reply to the id, or else load the player, let the function change him, and
// write what has changed and the reply before it leaves.
class GameServer {
public:
    GameServer(Database& database, const Content& content, AccountService& accounts, const Trouble& trouble,
               std::function<DateTime()> utcNow, RandomSource random, TutorialStep firstStep);

    Reply Answer(const Request& request);
    static Reply Refuse(Refusal refusal);

private:
    Call CallOf(Player& player, DateTime utcNow);
    void LetResidentsIn();
    void LetIn(const Resident& resident);
    std::string Carry(const Request& request);
    void NoteMissing(const std::string& path);
    std::string Perform(const Request& request, const GameFunction& function, const Server::ToServer& envelope);
    std::optional<std::string> FindReply(const std::string& player, const Request& request, const std::string& id);
    void Tidy();
    std::string RunAndKeep(const std::string& id, const std::string& ticket, const Request& request,
                           const GameFunction& function, const Server::ToServer& envelope);

    Database& _database;
    const Content& _content;
    AccountService& _accounts;
    const Trouble& _trouble;
    std::function<DateTime()> _utcNow;
    RandomSource _random;
    TutorialStep _firstStep;
    PlayerStore _players;
    TeamBoard _teams;
    Rankings _rankings;
    OrderBook _orders;
    KeptReplies _replies;
    DateTime _lastTidied;
    DateTime _residentsDay;
    std::set<std::string> _missing;  // functions that were called and aren't there
};

}
