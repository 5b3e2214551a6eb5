/*
 * Decides whether a widget can be used and how it looks, which are two separate answers. CanBeUsed
 * takes effect at once and also asks the groups above, while CurrentLook goes by the widget's own
 * flag and turns pale after a delay. CurrentLook also notes that the widget was seen as usable,
 * and SetInteractable reads that note to choose between the delay and paling at once.
 */
#include "engine/ui/selectable.h"

#include "engine/object/entity.h"
#include "engine/rx/time.h"
#include "engine/ui/canvas_group.h"

namespace engine {

FIELDS(Selectable, BASE(TouchArea), _interactable, _selected)

constexpr double PaleAfter = 0.25;

void Selectable::SetInteractable(bool interactable)
{
    if (interactable == _interactable) return;
    _interactable = interactable;
    _offSince = _wasSeen ? Time().real : -1;
}

bool Selectable::CanBeUsed() const
{
    if (!_interactable || !IsActiveAndEnabled()) return false;
    for (const auto* at = &Self(); at; at = at->Parent()) {
        const auto group = at->Get<CanvasGroup>();
        if (group && !group->IsInteractable()) return false;
    }
    return true;
}

Look Selectable::CurrentLook() const
{
    if (!_interactable && (_offSince < 0 || Time().real - _offSince > PaleAfter)) return Look::Disabled;
    _wasSeen = true;
    if (_pressed) return Look::Pressed;
    return _selected ? Look::Selected : Look::Normal;
}

void Selectable::PointerDown(const PointerEvent& event)
{
    // A press that can't be used leaves no pressed look, but the streams still hear of it.
    _pressed = CanBeUsed();
    TouchArea::PointerDown(event);
}
void Selectable::PointerUp(const PointerEvent& event)
{
    _pressed = false;
    TouchArea::PointerUp(event);
}
void Selectable::PointerExit(const PointerEvent& event)
{
    _pressed = false;
    TouchArea::PointerExit(event);
}

void Selectable::OnDisable()
{
    _pressed = false;
    // Switched off while hidden, it is then pale from its first drawing on.
    _wasSeen = false;
    OnSwitchedOff();
}

}
