#pragma once

#include "engine/object/component.h"

namespace engine {

// Fades all of its object together, and may switch off the touch of all of it.
class CanvasGroup final : public Component {
public:
    float Alpha() const { return _alpha; }
    void SetAlpha(float alpha) { _alpha = alpha; }
    bool IsInteractable() const { return _interactable; }
    void SetInteractable(bool interactable) { _interactable = interactable; }
    bool BlocksTouches() const { return _blocksTouches; }  // false: fingers go through to what lies below
    void SetBlocksTouches(bool blocks) { _blocksTouches = blocks; }

private:
    float _alpha = 1;
    bool _interactable = true;
    bool _blocksTouches = true;
};

}
