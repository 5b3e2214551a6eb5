#pragma once

#include "framework/app/behaviour.h"
#include "tools/debugger/on_off_button.h"

namespace Orvane {

// A panel of the debug menu. It publishes what its controls say; what that does is up to who listens.
class DebuggerPanel : public BrindleBehaviour {
protected:
    void Show(std::initializer_list<Ref<OnOffButton>> buttons);  // their states, from now on
    static Stream<bool> IsOff(const Ref<OnOffButton>& button);   // its state first

    Color NormalButtonColor = Color::White;
    Color SelectedButtonColor = Color::White;
};

}
