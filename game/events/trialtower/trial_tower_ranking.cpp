/*
 * Fetches the rankings of a trial tower and prepares them for display. Load turns the server's
 * reply into rows with their characters, and LoadNamed builds on it by asking a second service for
 * each player's name. SetMyRankList then picks the player's own row out of such a list.
 */
#include "game/events/trialtower/trial_tower_ranking.h"

#include <algorithm>
#include <memory>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/rx/combine.h"
#include "game/server/backend_api.h"
#include "game/server/server_api.h"
#include "game/state/gv.h"

namespace Orvane {

// Groups the digits by thousands: 1234567 becomes "1,234,567", and 0 stays "0".
std::string TrialTowerRankData::ScoreText() const { return FormatNumber(Score, "#,0"); }
std::string TrialTowerRankData::RankText() const { return FormatNumber(Rank, "#,0"); }

void TrialTowerRankingData::SetMyRankList(List list)
{
    MyRankList = std::move(list);
    const auto own = std::ranges::find(MyRankList, gv::Instance().CurrentUser.UserID(), &TrialTowerRankData::UserID);
    // Holds a copy of the row, and is cleared when the new list lacks the player.
    MyRank = own == MyRankList.end() ? std::nullopt : std::optional(*own);
}

namespace TrialTowerRanking {

namespace {

// One whose name can't be had stands there without it.
Stream<std::string> NameOf(const std::string& player)
{
    return BackendAPI::GetPlayerProfile({player, {.DisplayName = true}})
        .Map([](const Accounts::GetPlayerProfileResult& found) { return found.PlayerProfile.DisplayName; })
        .CatchAll([player](const std::exception_ptr& error) {
            LogError("the name of " + player, error);
            // An empty name takes the place of the error, so that one failed profile doesn't fail
            // the wait for all the others.
            return std::optional(Return(std::string()));
        });
}

}

Flow<TrialTowerRankingData::List> Load(Server::RankingType type, Server::ListType list)
{
    const auto reply = co_await ServerAPI::GetTowerRankingAsObservable({type, list});
    TrialTowerRankingData::List all;
    for (const auto& one : reply.Ranking) all.push_back({one.Rank, one.UserID, one.Score, {}, {}});
    for (std::size_t i = 0; i < all.size(); ++i) {
        // Rows and reply share their order, so the index finds the party that belongs to a row.
        // The parties are loaded one after another.
        all[i].Characters = co_await UserCharacter::LoadMasterUserCharacter(reply.Ranking[i].Party);
    }
    co_return all;
}

Flow<TrialTowerRankingData::List> LoadNamed(Server::RankingType type, Server::ListType list)
{
    // Shared because the callbacks below write into the list while this coroutine waits. Each one
    // writes only to its own index, and the list must keep its size meanwhile.
    const auto all = std::make_shared<TrialTowerRankingData::List>(co_await Load(type, list));
    std::vector<Stream<Unit>> names;
    for (std::size_t i = 0; i < all->size(); ++i) {
        names.push_back(
            NameOf((*all)[i].UserID)
                .Do([all, i](const std::string& name) { (*all)[i].UserName = name.empty() ? "？？？" : name; })
                .ToUnit());
    }
    // The names arrive in any order, so the list is handed out only after the last of them.
    co_await WaitAll(std::move(names));
    co_return *all;
}

}

}
