#pragma once

#include "game/ui/dialog_base.h"
#include "game/ui/gift.h"

namespace engine {
class Label;
class Rectangle;
}

namespace Orvane {

// What has arrived, pegged up. With the player's OK it flies to where it is kept, and the purses of the menu count up.
// It stands in the template of its menu.
class ReceivedDialog : public DialogBase {
public:
    void Show(std::vector<Gift> gifts, const std::string& note = "");  // OnClose tells when all is in its place

protected:
    void OnCreate() override;

private:
    Flow<Unit> SendOff();
    Ref<Entity> PlaceOf(const Gift& gift) const;

    Ref<Entity> GiftTemplate;
    Ref<Entity> RewardParent;
    Ref<Entity> Flight;  // over all, where nothing cuts off what flies
    Ref<engine::Rectangle> Scroll;
    Ref<engine::Label> Note;
    Ref<Button> OKButton;

    std::vector<Gift> _gifts;
    std::vector<Ref<Entity>> _slots;
};

}
