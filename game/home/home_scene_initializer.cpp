/*
 * Creates the one Matching that the scene's screens work with and chooses the menu the player sees
 * first. OnCreate makes the shared objects and hands them out, so that they are there when OnStart
 * shows a menu. From then on FollowTeam watches the member count and leads to the team screen.
 * OnDestroy gives up this object's hold on both.
 */
#include "game/home/home_scene_initializer.h"

#include "game/coop/enter_team_code_dialog.h"
#include "game/coop/invitation_dialog.h"
#include "game/coop/invitation_dialog_lobby.h"
#include "game/coop/invitation_dialog_simple.h"
#include "game/coop/solo_matching.h"
#include "game/coop/team_detail_information_menu.h"
#include "game/coop/team_matching.h"
#include "game/data/models/quest.h"
#include "game/home/home_invitation.h"
#include "game/home/home_menu.h"
#include "game/home/recover_token_confirm_dialog.h"
#include "game/state/gv.h"
#include "game/ui/fade_controller.h"
#include "game/ui/menu_transition_controller.h"

namespace Orvane {

FIELDS(HomeSceneInitializer, RecoverTokenConfirmDialog, SoloMatching, TeamMatching, TeamDetailInformationMenu,
       InvitationDialog, InvitationDialogLobby, InvitationDialogSimple, EnterTeamCodeDialog, HomeMenu, HomeInvitation)

void HomeSceneInitializer::OnCreate()
{
    gv::Instance().SelectAssistData.Clear();
    _matching = std::make_shared<Matching>(RecoverTokenConfirmDialog);
    _multiTeamInformation = std::make_shared<MultiTeamInformation>();
    ShareMatching();
}

// All these screens must get the same instance, or a team found on one would be unknown to the
// others. Two of them also share the team information.
void HomeSceneInitializer::ShareMatching()
{
    InvitationDialog->Initialize(_matching);
    InvitationDialogLobby->Initialize(_matching);
    InvitationDialogSimple->Initialize(_matching);
    EnterTeamCodeDialog->Initialize(_matching);
    SoloMatching->Initialize(_matching);
    TeamMatching->Initialize(_matching, _multiTeamInformation);
    HomeMenu->Initialize(_matching);
    TeamDetailInformationMenu->Initialize(_matching, _multiTeamInformation);
    HomeInvitation->Initialize(_matching);
}

void HomeSceneInitializer::OnStart()
{
    MenuTransitionController::Instance().Transition(FirstMenu()).Subscribe().AddTo(this);
    FollowTeam();
    // A team comes back from its run without a transition of its own, still behind the cover.
    auto& fades = FadeController::Instance();
    // While a transition runs, the cover is left to it.
    if (fades.IsActiveIris() && !SceneTransitionController::IsInTransition()) fades.IrisIn().Subscribe().AddTo(this);
}

void HomeSceneInitializer::OnDestroy()
{
    // HomeMenu and HomeInvitation hold shares of their own, so the Matching lives until the last
    // holder lets go.
    _multiTeamInformation.reset();
    _matching.reset();
}

// Wherever the player has found his team, he meets it on its own screen.
void HomeSceneInitializer::FollowTeam()
{
    _matching->TeamMatchMemberCount()
        .Filter([](int members) { return members > 0 && !gv::Instance().IsInTeamMenu; })
        .FlatMap([](int) { return MenuTransitionController::Instance().Transition("TeamDetailInformation"); })
        .Subscribe()
        .AddTo(this);
}

std::string HomeSceneInitializer::FirstMenu()
{
    auto& state = gv::Instance();
    // Reading clears the flag, even if a session decides the menu. After a TrialTower run without
    // a session the first call gives "TrialTower", a second one "Home".
    const bool isFromRun = std::exchange(state.IsPrevSceneInGame, false);
    // A standing session comes before everything else, also after a run.
    if (SessionManager::Instance().CurrentSession().Value()) return "TeamDetailInformation";
    if (!isFromRun || !state.SelectedQuest) return "Home";
    switch (state.SelectedQuest->Type) {
        case Models::QuestType::TreasureHunter:
            return "TreasureHunter";
        case Models::QuestType::TrialTower:
            return "TrialTower";
        default:
            return "Quest";
    }
}

}
