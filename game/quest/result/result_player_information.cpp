/*
 * Fills a dialog with the others of a run, a row for each, and lets the player follow them.
 * SetParameter leaves out the player's own entry, fits the window to the rows and passes each row
 * its data. A row keeps the ID of the person it shows, and Follow reads it when the button is
 * pressed. The buttons are bound once at the start, so the rows can be filled again without
 * binding anew.
 */
#include "game/quest/result/result_player_information.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "game/coop/home_helper.h"
#include "game/data/models/character.h"
#include "game/home/friend_invitation_helper.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/state/gv.h"
#include "game/state/progress.h"
#include "game/ui/character_face.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(ResultCharacter, Face, Name)
FIELDS(ResultPlayer, NameColor, Name, ResultCharacters, FollowButton, FollowingButton)
FIELDS(ResultPlayerInformation, BASE(DialogBase), Window, ResultPlayers, CloseButton)

namespace {

constexpr const char* title = "フォロー";
constexpr std::size_t mostFollows = 100;

bool IsFollowed(const std::string& playerID)
{
    const auto followed = FriendInvitationHelper::GetFollowsID();
    return std::ranges::count(followed, playerID) > 0;
}

}

void ResultCharacter::SetParameter(const OwnedCharacter& character)
{
    const auto master = character ? character->Character() : nullptr;
    // A place is hidden both when there is no owned character and when it has no master data.
    SetActive(master != nullptr);
    if (!master) return;
    Face->Show(master, character->LV, character->Evolution);
    Name->SetText(master->Name);
}

void ResultPlayer::SetParameter(const ResultPlayerParam& player, Color nameColor, bool isFollowing)
{
    _backendID = player.BackendID;
    Name->SetText(player.Name);
    NameColor->SetColor(nameColor);
    FollowButton->Self().SetActive(!isFollowing);
    FollowingButton->SetActive(isFollowing);
    // Runs over the places, not the characters: places left over are hidden, and characters beyond
    // the last place are dropped.
    for (std::size_t i = 0; i < ResultCharacters.size(); ++i) {
        ResultCharacters[i]->SetParameter(i < player.Characters.size() ? player.Characters[i] : nullptr);
    }
}

void ResultPlayer::OnFollow()
{
    // The player's own list stays as it was, so this exchange is what keeps him from pressing
    // follow again.
    FollowButton->Self().SetActive(false);
    FollowingButton->SetActive(true);
}

void ResultPlayerInformation::OnStart()
{
    BindClose(CloseButton);
    for (const auto& player : ResultPlayers) {
        Bind(player->FollowButton, MenuButtonType::Common, [this, player] { return Follow(player); });
    }
}

void ResultPlayerInformation::SetParameter(const std::vector<ResultPlayerParam>& participants)
{
    constexpr float heightAround = 128;
    constexpr float rowHeight = 220;
    std::vector<ResultPlayerParam> others;
    std::ranges::copy_if(participants, std::back_inserter(others), [](const auto& one) { return !one.Mine; });
    // Two others give 128 + 2 * 220 = 568. People beyond the last row don't make the window
    // higher.
    Window->SetHeight(heightAround + rowHeight * static_cast<float>(std::min(others.size(), ResultPlayers.size())));
    for (std::size_t i = 0; i < ResultPlayers.size(); ++i) {
        ResultPlayers[i]->SetActive(i < others.size());
        if (i >= others.size()) continue;
        // Limits the place to 3 for the checked lookup below. A negative index would become a huge
        // unsigned number and end at 3 as well.
        const auto place = std::min<std::size_t>(HomeHelper::GetPlayerIndex(others[i].Index), 3);
        ResultPlayers[i]->SetParameter(others[i], HomeHelper::PlayerNameBadgeColor.at(place),
                                       IsFollowed(others[i].BackendID));
    }
}

// The row is taken by value because the coroutine goes on after its caller has returned.
Flow<Unit> ResultPlayerInformation::Follow(Ref<ResultPlayer> player)
{
    if (IsFollowed(player->ID())) co_return co_await MessageBox::Confirm(title, ErrorMessages::Get(28001).Message);
    // With 99 followed one more may be asked for; with 100 the server isn't asked at all.
    if (gv::Instance().FollowsData.size() >= mostFollows) {
        co_return co_await MessageBox::Confirm(title, ErrorMessages::Get(28002).Message);
    }
    const auto reply =
        co_await AskServer([id = player->ID()] { return ServerAPI::FollowAsObservable({.Follow = id}); });
    // Stands after the awaited reply, so the row doesn't claim a follow that is still under way.
    player->OnFollow();
    if (reply.Missions) EtcHelper::OverwriteNewMission(*reply.Missions);
    co_await MessageBox::Confirm(title, "フォローしました！");
}

}
