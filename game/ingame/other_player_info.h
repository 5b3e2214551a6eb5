#pragma once

#include "framework/app/behaviour.h"

namespace engine {
class Image;
class Label;
}

namespace Orvane {

class CharacterIcon;
class PlayerController;

// A member of the room: its name, and who leads its party.
class OtherPlayerInfo : public BrindleBehaviour {
public:
    void Bind(PlayerController& player);

protected:
    void OnUpdate() override;

private:
    Ref<Label> Name;
    Ref<CharacterIcon> Icon;
    Ref<Image> AttributeIcon;
    Ref<PlayerController> _player;
    int _leader = -1;
};

}
