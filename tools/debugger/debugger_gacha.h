#pragma once

#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "game/shop/gacha/gacha_draws.h"
#include "game/shop/gacha/gacha_effect.h"
#include "tools/debugger/debugger_panel.h"

namespace Orvane {

// A draw as it might have been, for its staging.
struct Gachaparam {
    Orvane::DoorStatus DoorStatus = DoorStatus::Bronze;
    Orvane::DashStatus DashStatus = DashStatus::Koke;
    GachaResults HideResult;
    DrawResultParameter DrawResult;
};

// Publishes the same ten heroes with any of the ways in which they can arrive.
class DebuggerGacha : public DebuggerPanel {
public:
    const Stream<Gachaparam>& GachaParam() const { return _gachaParam; }
    bool IsUsingDebug = false;  // one was started, and whoever shows it hasn't asked yet

protected:
    void OnStart() override;

private:
    void Start();

    Ref<engine::Button> StartEffectButton;
    Ref<engine::Dropdown> EffectSelectDropDown;
    Subject<Gachaparam> _gachaParam;
};

}
