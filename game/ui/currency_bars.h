#pragma once

#include "engine/ui/label.h"
#include "game/ui/exclusive_button_block_ui.h"

// What the player has in his purse, at the top of the menus. Each bar follows its value as long as it is there.
namespace Orvane {

class PlayerGoldUI : public ExclusiveButtonBlockUI {
public:
    void ShowG(int G);

protected:
    void OnStart() override;

private:
    Ref<Button> ToShop;  // some screens have none
    Ref<Label> GoldCount;
};

class PlayerOrbUI : public ExclusiveButtonBlockUI {
protected:
    void OnStart() override;

private:
    Ref<Label> OrbCount;
};

class PlayerTokenUI : public ExclusiveButtonBlockUI {
protected:
    void OnStart() override;

private:
    void ShowCount(int count);
    void ShowRecoverTime(int seconds);  // until the next one

    Ref<Label> TokenCount;
    Ref<Label> TokenRecoverCount;
    Ref<Entity> TokenRecoverObject;
};

}
