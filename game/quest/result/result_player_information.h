#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "game/quest/result/quest_result_params.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class CharacterFace;

// One of his party.
class ResultCharacter : public UIBase {
public:
    void SetParameter(const OwnedCharacter& character);  // none leaves the place out

private:
    Ref<CharacterFace> Face;
    Ref<Label> Name;
};

// Somebody with whom the player has run, and whom he may follow.
class ResultPlayer : public UIBase {
public:
    void SetParameter(const ResultPlayerParam& player, Color nameColor, bool isFollowing);
    void OnFollow();  // he is followed now
    const std::string& ID() const { return _backendID; }

    Ref<Button> FollowButton;

private:
    Ref<Image> NameColor;
    Ref<Label> Name;
    std::vector<Ref<ResultCharacter>> ResultCharacters;
    Ref<Entity> FollowingButton;
    std::string _backendID;
};

// All others of a run. Nothing here changes the player's own list of whom he follows; home asks for it anew.
class ResultPlayerInformation : public DialogBase {
public:
    void SetParameter(const std::vector<ResultPlayerParam>& participants);

protected:
    void OnStart() override;

private:
    Flow<Unit> Follow(Ref<ResultPlayer> player);

    Ref<engine::Rectangle> Window;
    std::vector<Ref<ResultPlayer>> ResultPlayers;
    Ref<Button> CloseButton;
};

}
