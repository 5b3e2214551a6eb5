#pragma once

#include "engine/ui/label.h"
#include "game/state/friend_invitation_helper.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class CharacterNode;

// What somebody is to the player, and so what the player can do about it.
ENUM(FriendNodeType, Search = 0, Follow = 1, Follower = 2, Friend = 3)

// Another player: who he is, when he was last there, and the two whom he likes best.
class FriendListNode : public ScreenPart {
public:
    static constexpr double Offline_Minutes = 5;  // since his last call

    // `act` follows him, or no longer does if the player follows him already.
    void Initialize(const FriendNodeData& user, FriendNodeType type, DateTime nowTime, Function<Stream<Unit>()> act);

protected:
    void OnStart() override;

private:
    Ref<Label> UserName, UserLoginTime;
    Ref<CharacterNode> Assist1Character, Assist2Character;
    Ref<Entity> OfflineImage, OnlineImage;
    Ref<Button> RequestButton, DeleteButton;

    Function<Stream<Unit>()> _act;
};

}
