/*
 * Clicks a button from code or by finger; both paths hold a reference, since a listener may
 * destroy it.
 */
#include "engine/ui/button.h"

namespace engine {

FIELDS(Button, BASE(Selectable))

void Button::Click()
{
    if (!CanBeUsed()) return;
    const Ref<Button> self(this);  // a listener may destroy it
    _click->OnNext();
}

void Button::PointerClick(const PointerEvent& event)
{
    const Ref<Button> self(this);
    Click();
    if (self) Selectable::PointerClick(event);
}

}
