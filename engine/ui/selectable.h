#pragma once

#include "engine/render/painter.h"
#include "engine/ui/touch_area.h"

namespace engine {

// A widget that the player operates. While it is not interactable it answers nothing, but still covers what lies below.
// It grows pale a moment later, so that a screen whose buttons wait for each other doesn't flicker at every tap.
class Selectable : public TouchArea {
public:
    bool IsInteractable() const { return _interactable; }
    void SetInteractable(bool interactable);
    bool CanBeUsed() const;  // interactable, active, and in no group that is switched off

    bool IsPressed() const { return _pressed; }
    bool IsSelected() const { return _selected; }
    void SetSelected(bool selected) { _selected = selected; }  // a look, for tabs and the like
    Look CurrentLook() const;

    void PointerDown(const PointerEvent& event) override;
    void PointerUp(const PointerEvent& event) override;
    void PointerExit(const PointerEvent& event) override;

protected:
    void OnDisable() final;
    virtual void OnSwitchedOff() {}

private:
    bool _interactable = true;
    mutable bool _wasSeen = false;  // as one that can be used
    double _offSince = -1;          // when it was switched off before the player's eyes
    bool _selected = false;
    bool _pressed = false;
};

}
