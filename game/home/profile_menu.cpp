/*
 * Shows the player's profile and lets the name and the two assist characters be changed. Choices
 * of characters go into _favorites, a copy taken in OnEnable: Choose sets which place is meant,
 * and Take fills it from the panel. _isChanged gathers whether anything was altered, and Leave
 * sends the profile only then, so several choices make one request.
 */
#include "game/home/profile_menu.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "engine/ui/paper_figure.h"
#include "game/data/helpers/texts.h"
#include "game/data/master_helper.h"
#include "game/data/tables/growth_tables.h"
#include "game/home/change_player_name_dialog.h"
#include "game/home/character_list_panel.h"
#include "game/quest/quest_helper.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/sound/sound_player.h"
#include "game/state/friend_invitation_helper.h"
#include "game/state/gv.h"
#include "game/ui/character_node.h"
#include "game/ui/menu_exit.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(ProfileMenu, BackButton, HomeButton, NameChangeButton, CopyIDButton, ShowAssist1IconsButton,
       ShowAssist2IconsButton, Assist1CharacterIcon, Assist2CharacterIcon, PlayerNameText, PlayerLevelText, EXPText,
       PlayerIDText, EXPProgressSlider, Favorite, AssistCharacterListPanel, ChangePlayerNameDialog)

void ProfileMenu::OnEnable()
{
    const auto& player = gv::Instance().CurrentUser;
    // Each showing starts from the stored user, so choices that Leave did not send are dropped.
    // _favorites must be set before ShowAssists, which reads it.
    _isChanged = false;
    _favorites = {player.Status.FavoriteCharacterID, player.Status.FavoriteCharacterID2};
    PlayerNameText->SetText(player.Name());
    PlayerIDText->SetText(player.UserID());
    ShowLevel();
    ShowAssists();
    AssistCharacterListPanel->SetActive(false);
}

void ProfileMenu::OnStart()
{
    Bind(BackButton, MenuButtonType::Return, [this] { return Leave(false); });
    Bind(HomeButton, MenuButtonType::Common, [this] { return Leave(true); });
    Bind(ShowAssist1IconsButton, MenuButtonType::Common, [this] { Choose(0); });
    Bind(ShowAssist2IconsButton, MenuButtonType::Common, [this] { Choose(1); });
    Bind(NameChangeButton, MenuButtonType::Common, [this] { return ChangePlayerNameDialog->Open(); });
    Bind(CopyIDButton, MenuButtonType::Common, [] {
        EtcHelper::CopyToClipboard(gv::Instance().CurrentUser.UserID());
        return MessageBox::Confirm("コピー成功", "プレイヤーIDをコピーしました。", MenuButtonType::CloseWindow);
    });
    AssistCharacterListPanel->SetActiveBadge(false);
    AssistCharacterListPanel->SetActiveBonus(false);
    AssistCharacterListPanel->OnSelectedCharacter()
        .Subscribe([this](const OwnedCharacter& chosen) { Take(chosen->ID); })
        .AddTo(this);
    // The name is taken from CurrentUser, so it must stand there before the dialog reports.
    // Marking the change makes Leave send the profile with that name.
    ChangePlayerNameDialog->OnComplete()
        .Subscribe([this](Unit) {
            PlayerNameText->SetText(gv::Instance().CurrentUser.Name());
            _isChanged = true;
        })
        .AddTo(this);
}

// At the last level it is the way that led there.
void ProfileMenu::ShowLevel()
{
    const auto& status = gv::Instance().CurrentUser.Status;
    PlayerLevelText->SetText(status.LV);
    const auto table = MasterHelper::GetMaster<Models::GrowthPlayerGroupCatalogue>("GPGCatalogue");
    const auto& levels = table->GrowthPlayerGroups;
    // With fewer than two levels there is no span to show, and the clamp below would have its
    // upper bound under its lower one.
    if (levels.size() < 2) return;
    // The entry at index LV is the goal, the one before it the start. With 50 entries, level 3
    // runs from entry 2 to entry 3, while level 50 is held at 49 and runs from 48 to 49.
    const auto next = std::clamp<std::size_t>(static_cast<std::size_t>(status.LV), 1, levels.size() - 1);
    const auto begin = levels[next - 1].Experience, length = levels[next].Experience - begin;
    const auto done = std::clamp<std::int64_t>(status.EXP - begin, 0, length);
    EXPText->SetText(EtcHelper::ProgressText(done, length));
    EXPProgressSlider->SetRange(0, static_cast<float>(length));
    EXPProgressSlider->SetValue(static_cast<float>(done));
}

// ---- The two that others see

void ProfileMenu::ShowAssists()
{
    const auto& state = gv::Instance();
    const Ref<CharacterNode> icons[] = {Assist1CharacterIcon, Assist2CharacterIcon};
    for (std::size_t i = 0; i < _favorites.size(); ++i) {
        // Checked first, so that an ID the player has no character for leaves an empty icon and is
        // not looked up.
        const bool isThere = state.HasUserCharacter(_favorites[i]);
        icons[i]->ShowEmpty(!isThere);
        if (isThere) icons[i]->Initialize(state.GetUserCharacter(_favorites[i]));
    }
    Favorite->SetFigure(_favorites[0]);
    AssistCharacterListPanel->SetSelectedCharacters({_favorites.begin(), _favorites.end()});
}

void ProfileMenu::Choose(std::size_t place)
{
    _place = place;
    AssistCharacterListPanel->SetActive(true);
}

void ProfileMenu::Take(const std::string& id)
{
    // 1 - _place is the other of the two places. A refused choice leaves the panel open for
    // another.
    if (id == _favorites[1 - _place]) {
        MessageBox::Error("アシストキャラは同じキャラを設定できません。", "エラー").Subscribe().AddTo(this);
        return;
    }
    // Or-ed, so that picking the same character again does not wipe out an earlier change. It has
    // to come before the assignment, which makes both sides equal.
    _isChanged |= _favorites[_place] != id;
    _favorites[_place] = id;
    ShowAssists();
    AssistCharacterListPanel->SetActive(false);
    SoundPlayer::Instance().PlaySFX("se_menu_tap_common");
}

// ---- The way out

Flow<Unit> ProfileMenu::Leave(bool toHome)
{
    // The menu is left only after the update has run through.
    if (_isChanged) co_await UpdateProfile();
    co_await MenuExit::Leave(toHome ? MenuExitWay::Home : MenuExitWay::Back);
}

Flow<Unit> ProfileMenu::UpdateProfile()
{
    const Server::UpdateProfileRequest request{_favorites[0], _favorites[1], gv::Instance().CurrentUser.Name()};
    const auto reply = co_await AskServer([request] { return ServerAPI::UpdateProfileAsObservable(request); });
    co_await gv::Instance().Store(reply);
    // Lowered only after the reply is stored, so a flow that breaks off earlier leaves it raised
    // and the next Leave tries again.
    _isChanged = false;
    co_await FriendInvitationHelper::SetMainCharacter(_favorites[0],
                                                      gv::Instance().CurrentParty().LeaderCharacter()->ID);
    co_await OrvaneLoading::OrvaneWaitForCompleted([] { return QuestHelper::SelectNewQuest(); });
}

}
