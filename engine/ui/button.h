#pragma once

#include <optional>

#include "engine/ui/selectable.h"

namespace engine {

// What it looks like is the affair of the graphics on the same object and below; a template writes "button": "OK".
class Button : public Selectable {
public:
    Stream<Unit> OnClick() const { return *_click; }
    void Click();  // as a finger does it: nothing if it isn't interactable

    void PointerClick(const PointerEvent& event) override;

private:
    std::optional<Subject<Unit>> _click{std::in_place};
};

}
