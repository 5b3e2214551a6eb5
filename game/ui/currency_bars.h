#pragma once

#include "engine/ui/label.h"
#include "game/ui/exclusive_button_block_ui.h"

// What the player has in his purse, at the top of the menus. Each bar follows its value as long as it is there.
namespace Orvane {

// A number that can wait for what is on its way to the purse, and counts up when it arrives.
class Purse : public ExclusiveButtonBlockUI {
public:
    void Hold() { _isHeld = true; }
    void Arrive();

protected:
    void Show(int count);
    virtual void Write(int count) = 0;
    void OnDisable() override;

private:
    int _count = 0;
    int _written = 0;
    bool _isHeld = false;
};

class PlayerGoldUI : public Purse {
public:
    void ShowG(int G) { Show(G); }

protected:
    void OnStart() override;
    void Write(int count) override;

private:
    Ref<Button> ToShop;  // some screens have none
    Ref<Label> GoldCount;
};

class PlayerOrbUI : public Purse {
protected:
    void OnStart() override;
    void Write(int count) override;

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
