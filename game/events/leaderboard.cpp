/*
 * Turns the service's leaderboard entries into rows with a name, an icon, a place and a score. The
 * reads share Told, which converts the answer and swaps an error for an empty list, so callers
 * can't tell a failed read from an empty board.
 */
#include "game/events/leaderboard.h"

#include "engine/core/log.h"
#include "game/server/backend_api.h"
#include "game/server/backend_auth_service.h"
#include "game/state/gv.h"
#include "game/ui/icon_loaders.h"

namespace Orvane::LeaderboardUtil {

namespace {

std::string IconOf(const std::string& character)
{
    return CharacterIconSettings(character, CharacterAssetType::SquareIcon).SpriteName;
}

template<class Result> Stream<List> Told(const Stream<Result>& call)
{
    return call
        .Map([](const Result& result) {
            List list;
            for (const auto& entry : result.Leaderboard) {
                // The icon comes from the part before the first comma: "a,b" gives "a", and text
                // without a comma is taken whole.
                const auto favorite = entry.AvatarUrl.substr(0, entry.AvatarUrl.find(','));
                // The service counts from 0, so its position 7 becomes place 8.
                list.push_back(
                    {entry.DisplayName, favorite.empty() ? "" : IconOf(favorite), entry.Position + 1, entry.Value});
            }
            return list;
        })
        .CatchAll([](const std::exception_ptr& error) {
            LogError("a leaderboard", error);
            return std::optional(Return(List()));
        });
}

}

Stream<List> Read(const std::string& name, int start, int count)
{
    return Told(BackendAPI::GetLeaderboard({name, start, count}));
}

Stream<List> ReadAround(const std::string& name, const std::string& playerId, int count)
{
    return Told(BackendAPI::GetLeaderboardAroundPlayer({name, playerId, count}));
}

Stream<LeaderboardInfo> ReadPlayer(const std::string& name, const std::string& playerId)
{
    return ReadAround(name, playerId, 1).Map([](const List& list) {
        if (!list.empty()) return list.front();
        // Reached when the list is empty, also after a failed read; Position and Score keep their
        // 0.
        return LeaderboardInfo{BackendAuthService::Instance().DisplayName,
                               IconOf(gv::Instance().GetUserFavoriteCharacter())};
    });
}

}
