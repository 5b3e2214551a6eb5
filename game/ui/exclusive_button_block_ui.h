#pragma once

#include "framework/app/behaviour.h"
#include "game/ui/button_block.h"

namespace Orvane {

using UIBase = BrindleBehaviour;

// The base of every screen and dialog: its buttons exclude each other. Child views get the same block, so that a whole
// screen shares one.
class ExclusiveButtonBlockUI : public UIBase {
public:
    using MenuButtonType = Orvane::MenuButtonType;

    Orvane::ButtonBlock& ButtonBlock() { return _buttonBlock; }

protected:
    // For this screen's own life: Bind(BuyButton, MenuButtonType::Ok, [this] { return Buy(); });
    void Bind(const Ref<Button>& button, MenuButtonType type, ButtonAction action)
    {
        BindToOnClick(button, _buttonBlock, type, std::move(action)).AddTo(this);
    }
    void Bind(const Ref<Button>& button, const Stream<bool>& otherCondition, MenuButtonType type, ButtonAction action)
    {
        BindToOnClick(button, _buttonBlock, otherCondition, type, std::move(action)).AddTo(this);
    }

private:
    Orvane::ButtonBlock _buttonBlock;
};

// A part of a screen that looks after buttons of its own. They share the block of the screen above.
class ScreenPart : public UIBase {
protected:
    Orvane::ButtonBlock& ScreenBlock() const { return GetInParent<ExclusiveButtonBlockUI>()->ButtonBlock(); }
    void Bind(const Ref<Button>& button, MenuButtonType type, ButtonAction action)
    {
        BindToOnClick(button, ScreenBlock(), type, std::move(action)).AddTo(this);
    }
    void Bind(const Ref<Button>& button, const Stream<bool>& otherCondition, MenuButtonType type, ButtonAction action)
    {
        BindToOnClick(button, ScreenBlock(), otherCondition, type, std::move(action)).AddTo(this);
    }
};

}
