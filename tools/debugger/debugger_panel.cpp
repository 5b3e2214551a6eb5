/*
 * Keeps the label and colour of on/off buttons in step with their state, and gives that state
 * inverted for switches that turn something off.
 */
#include "tools/debugger/debugger_panel.h"

namespace Orvane {

FIELDS(DebuggerPanel, NormalButtonColor, SelectedButtonColor)

void DebuggerPanel::Show(std::initializer_list<Ref<OnOffButton>> buttons)
{
    for (const auto& button : buttons) {
        // Captured by value, as the list ends with the call.
        button->Values()
            .Subscribe(
                [this, button](bool isOn) { button->Show(isOn, isOn ? SelectedButtonColor : NormalButtonColor); })
            .AddTo(this);
    }
}

Stream<bool> DebuggerPanel::IsOff(const Ref<OnOffButton>& button)
{
    return button->Values().Map([](bool isOn) { return !isOn; });
}

}
