/*
 * Switches a state on and off, shows it and keeps the toggles of a group in step. Clicks and code
 * go through SetIsOn, which asks the group before switching off, stores the state, turns the
 * others off and tells the listeners last. The order matters: the chosen toggle is already on when
 * the others are asked to go off, so MayBeOff lets them.
 */
#include "engine/ui/toggle.h"

#include <algorithm>

#include "engine/object/world.h"

namespace engine {

FIELDS(Toggle, BASE(Selectable), _isOn, _style, Mark, Group)
FIELDS(ToggleGroup, _mayAllBeOff)

Stream<bool> Toggle::Values()
{
    return Defer([this] { return OnValueChanged().StartWith(_isOn); });
}

void Toggle::OnEnable()
{
    if (!Group) Group = GetInParent<ToggleGroup>();
    if (_isOn && Group) Group->TurnOffOthers(*this);
    ShowMark();
}

void Toggle::ShowMark()
{
    if (Mark) Mark->SetActive(_isOn);
}

void Toggle::SetIsOnSilently(bool on)
{
    _isOn = on;
    ShowMark();
}

void Toggle::SetIsOn(bool on)
{
    if (on == _isOn) return;
    // The last toggle that is on in its group stays on, unless the group allows all to be off.
    if (!on && Group && !Group->MayBeOff(*this)) return;
    SetIsOnSilently(on);
    const Ref<Toggle> self(this);
    if (on && Group) Group->TurnOffOthers(*this);
    // Turning off the others runs their listeners, which may destroy this toggle or switch it
    // again; hence the check, and the present state instead of `on`.
    if (self) _changed.OnNext(_isOn);
}

void Toggle::PointerClick(const PointerEvent& event)
{
    const Ref<Toggle> self(this);
    if (CanBeUsed()) SetIsOn(!_isOn);
    if (self) Selectable::PointerClick(event);
}

void Toggle::Draw(Painter& painter, const Rect& area)
{
    if (_style.empty()) return;
    const float side = std::min(area.width, area.height);
    const Rect box{area.x, area.Center().y - side / 2, side, side};
    // The selected look covers the pressed one while it is on, but not the disabled one.
    painter.Panel(_style, box, _isOn && CurrentLook() != Look::Disabled ? Look::Selected : CurrentLook());
    if (_isOn) painter.Icon("check", {box.x + side / 6, box.y + side / 6, side * 2 / 3, side * 2 / 3}, CurrentLook());
}

// ---- Groups ----

std::vector<Ref<Toggle>> ToggleGroup::Members() const
{
    std::vector<Ref<Toggle>> all;
    for (const auto& toggle : World::Current().FindAll<Toggle>(false)) {
        // Membership goes by the Group field and not by the place in the tree. The cast only
        // serves to build a Ref to compare with.
        if (toggle->Group == Ref<ToggleGroup>(const_cast<ToggleGroup*>(this))) all.push_back(toggle);
    }
    return all;
}

Ref<Toggle> ToggleGroup::Active() const
{
    for (const auto& toggle : Members()) {
        if (toggle->IsOn()) return toggle;
    }
    return {};
}

bool ToggleGroup::MayBeOff(const Toggle& asked) const
{
    if (_mayAllBeOff) return true;
    for (const auto& toggle : Members()) {
        if (toggle.Get() != &asked && toggle->IsOn()) return true;
    }
    return false;
}

void ToggleGroup::TurnOffOthers(const Toggle& chosen)
{
    for (const auto& toggle : Members()) {
        // SetIsOn lets each one tell its own listeners. These may destroy a later toggle in the
        // list, so each is checked first.
        if (toggle && toggle.Get() != &chosen) toggle->SetIsOn(false);
    }
}

}
