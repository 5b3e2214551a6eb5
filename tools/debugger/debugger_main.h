#pragma once

#include "engine/ui/button.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// The tabs of the debug menu. One panel shows at a time, or none: a second press hides it.
class DebuggerMain : public BrindleBehaviour {
protected:
    void OnStart() override;

private:
    void Press(std::size_t tab);
    void Choose(std::size_t tab, bool isChosen);

    static constexpr std::size_t None = SIZE_MAX;

    Ref<engine::Button> CloseButton;
    std::vector<Ref<engine::Button>> MainSelect;  // each shows what stands at its place in the other list
    std::vector<Ref<Entity>> SubSelection;
    Color NormalButtonColor = Color::White;
    Color SelectedButtonColor = Color::White;
    std::size_t _nowSelect = None;
};

}
