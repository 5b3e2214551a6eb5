#pragma once

#include <memory>

#include "framework/app/behaviour.h"

namespace Orvane {

class EnterTeamCodeDialog;
class HomeInvitation;
class HomeMenu;
class InvitationDialog;
class InvitationDialogLobby;
class InvitationDialogSimple;
class Matching;
class MultiTeamInformation;
class RecoverTokenConfirmDialog;
class SoloMatching;
class TeamDetailInformationMenu;
class TeamMatching;

// Makes the home scene ready and shows its first menu: home, or after a run the menu from which that was started.
class HomeSceneInitializer : public BrindleBehaviour {
protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void ShareMatching();
    void FollowTeam();
    static std::string FirstMenu();

    Ref<Orvane::RecoverTokenConfirmDialog> RecoverTokenConfirmDialog;
    Ref<Orvane::SoloMatching> SoloMatching;
    Ref<Orvane::TeamMatching> TeamMatching;
    Ref<Orvane::TeamDetailInformationMenu> TeamDetailInformationMenu;
    Ref<Orvane::InvitationDialog> InvitationDialog;
    Ref<Orvane::InvitationDialogLobby> InvitationDialogLobby;
    Ref<Orvane::InvitationDialogSimple> InvitationDialogSimple;
    Ref<Orvane::EnterTeamCodeDialog> EnterTeamCodeDialog;
    Ref<Orvane::HomeMenu> HomeMenu;
    Ref<Orvane::HomeInvitation> HomeInvitation;

    std::shared_ptr<Matching> _matching;  // that all screens of this scene share
    std::shared_ptr<MultiTeamInformation> _multiTeamInformation;
};

}
