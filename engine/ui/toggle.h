#pragma once

#include "engine/ui/selectable.h"

namespace engine {

class ToggleGroup;

// On or off. It draws itself in the style "toggle", and shows the object named "Mark" below it while it is on.
class Toggle : public Selectable {
public:
    bool IsOn() const { return _isOn; }
    void SetIsOn(bool on);
    void SetIsOnSilently(bool on);

    Stream<bool> OnValueChanged() const { return _changed; }  // the changes to come
    Stream<bool> Values();                                    // the present state first

    void PointerClick(const PointerEvent& event) override;
    void Draw(Painter& painter, const Rect& area) override;

protected:
    void OnEnable() override;

private:
    friend class ToggleGroup;

    void ShowMark();

    bool _isOn = false;
    std::string _style;  // none: the graphics on the object are its look
    Ref<Entity> Mark;
    Ref<ToggleGroup> Group;  // the nearest above, if the template names none
    Subject<bool> _changed;
};

// Of the toggles below it, one is on.
class ToggleGroup : public Component {
public:
    Ref<Toggle> Active() const;  // none while all are off

private:
    friend class Toggle;

    std::vector<Ref<Toggle>> Members() const;
    void TurnOffOthers(const Toggle& chosen);
    bool MayBeOff(const Toggle& asked) const;

    bool _mayAllBeOff = false;
};

}
