/*
 * Gives out the player switches in two ways: the damage, hit and critical settings are read when
 * needed, while cool times, skills and run speed are streams to subscribe to.
 */
#pragma once

#include "tools/debugger/debug_select_slider.h"
#include "tools/debugger/debugger_panel.h"

namespace Orvane {

// Cool times, speed and what hurts the own party.
class DebuggerPlayer : public DebuggerPanel {
public:
    bool IsInvalidDamage() const { return InvalidDamageButton->IsOn(); }
    bool IsInvalidHit() const { return InvalidHitButton->IsOn(); }
    // Inverted: the button at ON means that there is no cool time, so this sends false.
    Stream<bool> IsEnableSkillCoolTime() const { return IsOff(ActionCoolButton); }
    Stream<bool> IsEnableSkillEnable() const { return IsOff(ActionEnableButton); }
    Stream<bool> IsEnableChangeCoolTime() const { return IsOff(ChangeCoolButton); }
    const Property<float>& OnRunSpeedChangedAsObservable() const { return _runSpeed; }
    float Critical() const { return CriticalSlider->Value(); }

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    Ref<OnOffButton> InvalidDamageButton, InvalidHitButton, ActionCoolButton, ActionEnableButton, ChangeCoolButton;
    Ref<DebugSelectSlider> RunSpeedSlider, CriticalSlider;
    // Starts at 1, which DebuggerRun::Begin takes as nothing to set.
    Property<float> _runSpeed{1};
};

}
