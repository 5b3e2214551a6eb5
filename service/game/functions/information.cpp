/*
 * Serves the notices, as a list in pages and one by one with their text. The device asks for a
 * following page by naming the last notice it has. Notices whose start lies ahead are kept back in
 * both.
 */
#include <algorithm>

#include "game/data/server/information.h"
#include "service/game/game_function.h"

namespace service {

namespace {

constexpr std::size_t pageLength = 20;

Server::GetInformationListResponse GetInformationList(Call& call, const Server::GetInformationListRequest& asked)
{
    Server::GetInformationListResponse reply;
    bool isWanted = asked.InformationID.empty();
    for (const auto& notice : call.Game.Notices) {
        if (isWanted && notice.StartDate <= call.Now && reply.InformationTitles.size() < pageLength) {
            reply.InformationTitles.push_back(notice);
        }
        // Set only after the notice was looked at, so the page begins behind the named one. With
        // 45 notices, all begun, the ID of the 20th brings 21 to 40.
        isWanted = isWanted || notice.ID == asked.InformationID;
    }
    // An unknown ID is refused, but that of the last notice gives an empty page.
    if (!isWanted) throw Refusal::NotUnderstood;
    return reply;
}

Server::GetInformationDetailResponse GetInformationDetail(Call& call, const Server::GetInformationDetailRequest& asked)
{
    const auto notice = std::ranges::find(call.Game.Notices, asked.InformationID, &Notice::ID);
    // A notice still to come is refused just like an unknown one, so the answer doesn't betray it.
    if (notice == call.Game.Notices.end() || notice->StartDate > call.Now) throw Refusal::NotUnderstood;
    Server::GetInformationDetailResponse reply;
    reply.Title = notice->Title;
    reply.Body = notice->Body;
    reply.InformationType = notice->InformationType;
    reply.StartDate = notice->StartDate;
    reply.SceneType = notice->SceneType;
    reply.SceneParameter = notice->SceneParameter;
    return reply;
}

const GameFunction getInformationList("/api/GetInformationList", GetInformationList, GameFunction::Kind::Question);
const GameFunction getInformationDetail("/api/GetInformationDetail", GetInformationDetail,
                                        GameFunction::Kind::Question);

}

}
