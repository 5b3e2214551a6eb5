#pragma once

#include "game/ui/back_key_manager.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

namespace Models {

// While its object shows, the back key does nothing.
class BackBlocker : public UIBase, public IBackable {
public:
    bool Pin = false;

    Stream<Unit> TryBackAsObservable() override { return ReturnUnit(); }
    Stream<Unit> InactiveAsObservable() override;
    bool IsPin() const override { return Pin; }

protected:
    void OnEnable() override;
};

}

// The back key presses the button on this object.
class BackButton : public Models::BackBlocker {
public:
    Stream<Unit> TryBackAsObservable() override;
};

}
