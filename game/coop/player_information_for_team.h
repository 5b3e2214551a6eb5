#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/session/player_information.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class CharacterFace;

// One place of the team: who stands there, with whom, and whether he is ready. A free one invites somebody.
class PlayerInformationForTeam : public UIBase {
public:
    // Only the host may invite.
    void InitializeButton(Orvane::ButtonBlock& buttonBlock, const Stream<bool>& canTapButton,
                          const Stream<bool>& isHostProperty, ButtonAction invite);

    void SetData(const IPlayerInformation& player, bool isOwn);
    void Hide();
    void SetReady(bool isReady) { ReadyRoot->SetActive(isReady); }

private:
    Ref<Entity> Parent;  // what a member fills
    Ref<Label> Name;
    Ref<Entity> EmptyNameObject;
    Ref<CharacterFace> LeaderCharacter, Assist1Character, Assist2Character;
    Ref<Button> InviteFriendButton;
    Ref<Image> PlayerColor;
    Ref<Entity> ReadyRoot;
};

}
