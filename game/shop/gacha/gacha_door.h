#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/helpers/pickers.h"
#include "game/shop/gacha/gacha_effect.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// A bell, as rare as who comes with it.
class GachaBallRarity : public UIBase {
public:
    void SetRarity(Rarity rarity);

private:
    Ref<Entity> BronzeRarity, SilverRarity, GoldRarity;
};

// The staging of a draw. The mascot shuts the belfry's door before our nose, looks for something, and comes running
// with the bells of all who were drawn.
class GachaDoor : public ExclusiveButtonBlockUI {
public:
    void ChangeDoorImage(const Models::GachaDetail& gacha);  // and gets everything ready

    // Plays all of it, or until the player skips the rest. Yields the results as they then are: who was promoted on the
    // way has nothing to hide any more.
    Stream<GachaResults> Initialize(const GachaEffect& effect);
    Stream<Unit> OnClosed() const { return _closed; }  // the door has shut, and nothing else is to be seen
    void Leave();                                      // when something else shows in its place

private:
    Flow<Unit> Play(DashStatus status);

    std::vector<Ref<Image>> DoorImage;
    Ref<Entity> BronzeDoor, SilverDoor, GoldDoor;
    std::vector<Ref<GachaBallRarity>> DoorResultBall;
    Ref<Label> ExcuseWords;
    Ref<Button> SecondDoorTap, SkipButton;
    Ref<Entity> DashParent;

    GachaResults _results;
    NonOverlappingRandom _excuse;
    Subject<Unit> _closed;
};

}
