/*
 * Lists one open team in the lobby with its members, total CP and quest, and lets the player join
 * it. Initialize() hands each member to a RoomPlayer and looks the quest up by its ID in the
 * player's own list. The remaining time comes later, through a subscription that ends with the
 * cell.
 */
#include "game/coop/room_cell.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/quest/quest_asset_loader.h"
#include "game/quest/quest_helper.h"
#include "game/server/error_handler.h"
#include "game/session/home_helper.h"
#include "game/state/gv.h"
#include "game/ui/character_node.h"

namespace Orvane {

FIELDS(RoomPlayer, EmptyObject, Name, LeaderCharacter, PlayerColor)
FIELDS(RoomCell, RoomPlayers, QuestName, TeamCPText, NeedTokenText, QuestBanner, UnSelectBanner, RemainingLabel,
       RemainingTime, JoinButton)

void RoomPlayer::SetData(const IPlayerInformation& player)
{
    // Data is tested first, so the leader is looked at only where there is some. A member whose
    // leader has no character counts as a free place too.
    const bool isFree = !player.HasData() || !player.LeaderCharacter->Character();
    EmptyObject->SetActive(isFree);
    LeaderCharacter->SetActive(!isFree);
    PlayerColor->Self().SetActive(!isFree);
    Name->SetText(isFree ? "" : player.PlayerName);
    if (isFree) return;
    LeaderCharacter->Initialize(player.LeaderCharacter);
    PlayerColor->SetColor(HomeHelper::PlayerNameBadgeColor.at(player.PlayerNo));
}

void RoomCell::Initialize(Orvane::ButtonBlock& buttonBlock, const RoomInformation& room,
                          const std::shared_ptr<Matching>& matching)
{
    const auto& players = room.Team.PlayerInformations;
    // The team must bring at least as many entries as the cell has places.
    for (std::size_t i = 0; i < RoomPlayers.size(); ++i) RoomPlayers[i]->SetData(players.at(i));
    TeamCPText->SetText(FormatNumber(room.Team.TotalCP(), "N0"));
    ShowQuest(room.QuestID);
    // The room's name is copied, since `room` is only a reference and the tap comes later.
    BindToOnClick(JoinButton, buttonBlock, MenuButtonType::Common, [matching, code = room.RoomName] {
        return HandleExceptionComplete(matching->JoinFriendSession(code));
    }).AddTo(this);
}

void RoomCell::ShowQuest(const std::string& questID)
{
    const auto& quests = gv::Instance().QuestList();
    const auto found = std::ranges::find(quests, questID, [](const auto& quest) { return quest->ID; });
    const bool isKnown = found != quests.end();
    UnSelectBanner->SetActive(!isKnown);
    QuestBanner->Self().SetActive(isKnown);
    NeedTokenText->Self().Parent()->SetActive(isKnown);
    // Stays hidden until the end date has arrived below.
    RemainingLabel->SetActive(false);
    QuestName->SetText(isKnown ? (*found)->Name : "");
    if (!isKnown) return;
    QuestAssetLoader::LoadThumb(*found, QuestBanner);
    NeedTokenText->SetText((*found)->StaminaCost);
    // A boss that comes by the clock leaves by it.
    QuestHelper::GetQuestEndTime(**found)
        .Subscribe([this, quest = **found](DateTime end) mutable {
            // The end date goes into the lambda's own copy, so the quest in the shared list stays
            // as it is.
            quest.GetEndDate = end;
            const auto remaining = QuestHelper::QuestRemainingTime(quest);
            // "-" stands for no time to show.
            RemainingLabel->SetActive(remaining != "-");
            RemainingTime->SetText(remaining);
        })
        .AddTo(this);
}

}
