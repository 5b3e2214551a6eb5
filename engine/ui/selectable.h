#pragma once

#include "engine/render/painter.h"
#include "engine/ui/touch_area.h"

namespace engine {

// A widget that the player operates. While it is not interactable it looks faded and answers nothing, but still covers
// what lies below.
class Selectable : public TouchArea {
public:
    bool IsInteractable() const { return _interactable; }
    void SetInteractable(bool interactable) { _interactable = interactable; }
    bool CanBeUsed() const;  // interactable, active, and in no group that is switched off

    bool IsPressed() const { return _pressed; }
    bool IsSelected() const { return _selected; }
    void SetSelected(bool selected) { _selected = selected; }  // a look, for tabs and the like
    Look CurrentLook() const;

    void PointerDown(const PointerEvent& event) override;
    void PointerUp(const PointerEvent& event) override;
    void PointerExit(const PointerEvent& event) override;

protected:
    void OnDisable() override;

private:
    bool _interactable = true;
    bool _selected = false;
    bool _pressed = false;
};

}
