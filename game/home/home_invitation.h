#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/label.h"
#include "game/coop/invitation/invite_notification.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class Matching;

// Tells, wherever the player is between his runs, who wants to join his team and who invites him into another: one at a
// time, and those who wait for his word first. A panel stands as long as what it asks about.
class HomeInvitation : public ExclusiveButtonBlockUI {
public:
    enum class DialogStatus { Showing, Shown, Hidding, Hidden };

    void Initialize(const std::shared_ptr<Matching>& matching) { _matching = matching; }

protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    static constexpr const char* Request_Animation_Enter = "PartyInviteFlame_Enter";
    static constexpr const char* Request_Animation_Exit = "PartyInviteFlame_Exit";
    static constexpr const char* Invitation_Animation_Enter = "ApplyingForTeamPermissionFlame_Enter";
    static constexpr const char* Invitation_Animation_Exit = "ApplyingForTeamPermissionFlame_Exit";

    // One of the two, and what it is doing.
    struct Panel {
        Ref<Animator> Dialog;
        Ref<Label> Name;
        const char* Enter = nullptr;
        const char* Exit = nullptr;
        DialogStatus Status = DialogStatus::Hidden;
    };

    void TakeBack();
    bool TryShowReqeust();
    bool TryShowInvite();
    static Flow<Unit> ShowName(Ref<Label> name, std::string playerID);
    Flow<Unit> Open(Panel HomeInvitation::* which, std::string playerID);
    Flow<Unit> Close(Panel HomeInvitation::* which);

    Flow<Unit> AnswerRequest(bool isAccepted);
    Flow<Unit> AnswerInvitation(bool isAccepted);
    Flow<bool> MayFollow();
    Flow<bool> HasCome();
    Flow<Unit> JoinSession();

    Ref<Animator> PartyInvitationDialog;  // somebody asks to join
    Ref<Label> PartyHostName;
    Ref<Button> AcceptParty, RejectParty;
    Ref<Animator> FriendInvitationDialog;  // somebody invites
    Ref<Label> FriendName;
    Ref<Button> AcceptFriend, RejectFriend;

    std::shared_ptr<Matching> _matching;
    bool _isAnswering = false;
    std::string _requestInvitationUserID;
    InviteData _inviteInvitationTeamCode;
    Panel _request, _invitation;
};

}
