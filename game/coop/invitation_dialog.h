/*
 * Declares the list of friends from which the player fills his team, and the node that stands for
 * one friend in it. Add takes a FriendData, which keeps a friend's API data, profile and status
 * together. The dialog holds the Matching that Initialize gives it and has none before then, so
 * Initialize comes before Open.
 */
#pragma once

#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/scroll_view.h"
#include "game/coop/matching.h"
#include "game/state/friend_invitation_helper.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class CharacterNode;

// A friend whom the player may invite into his team, if he is there.
class InvitationNode : public UIBase {
public:
    enum class PlayerStatus { Online, InQuest, Offline };
    static constexpr int InQuest_Offline_Minutes = 10;
    static constexpr int Normal_Offline_Minutes = 5;

    // Needs no node, so a friend's status can be known before there is a node to show it.
    static PlayerStatus GetPlayerStatus(const FriendAPIData& data, DateTime nowTime);

    void Initialize(const FriendAPIData& data, PlayerStatus status, const std::string& playerName,
                    const std::shared_ptr<Matching>& matching, Orvane::ButtonBlock& buttonBlock, DateTime nowTime);
    void ChangePlayerStatus(PlayerStatus status);

private:
    // Static, with its arguments by value: the coroutine may still be waiting when the node is
    // gone, so it must not lean on the node or on a caller's references.
    static Flow<Unit> Invite(std::shared_ptr<Matching> matching, std::string friendID);

    Ref<Button> InviteButton;
    Ref<CharacterNode> Assist1Character, Assist2Character;
    Ref<Label> Name, UserLoginTime;
    Ref<Entity> OnlineStatusImage, OfflineStatusImage, InQuestImage;
    Ref<Entity> LockObject;  // over one who can't be invited
};

// All friends of the player, those who are there first.
class InvitationDialog : public DialogBase {
public:
    void Initialize(const std::shared_ptr<Matching>& matching) { _matching = matching; }
    Stream<Unit> Open() override;
    Stream<Unit> Close(Cause cause) override;

protected:
    void OnStart() override { BindClose(CloseButton); }

private:
    struct FriendData {
        FriendAPIData ApiData;
        FriendNodeData Profile;
        InvitationNode::PlayerStatus Status;
    };
    Flow<Unit> ListFriends();
    void Add(const FriendData& data, DateTime nowTime);

    Ref<Rectangle> Window;
    Ref<Button> CloseButton;
    Ref<Entity> FollowEmptyText;
    Ref<Entity> FriendListParent;
    Ref<Entity> FriendListTemplate;
    Ref<ScrollView> FriendListScrollRect;
    std::shared_ptr<Matching> _matching;
};

}
