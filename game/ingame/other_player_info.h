#pragma once

#include "framework/app/behaviour.h"

namespace engine {
class Image;
class Label;
}

namespace Orvane {

class CharacterIcon;
class PlayerController;

// A member of the room: its name in its colour, and who leads its party. One's own is marked, and who drops out says so.
class OtherPlayerInfo : public BrindleBehaviour {
public:
    void Bind(PlayerController& player);

protected:
    void OnUpdate() override;

private:
    void SayFarewell();

    Ref<Image> MemberColor;
    Ref<Entity> OwnMark;
    Ref<Label> Name;
    Ref<CharacterIcon> Icon;
    Ref<Image> AttributeIcon;
    Ref<PlayerController> _player;
    int _leader = -1;
    bool _hasLeft = false;
};

}
