#pragma once

#include "engine/rx/subject.h"
#include "framework/app/behaviour.h"
#include "game/combat/state_types.h"
#include "game/data/skill_types.h"

namespace Orvane {

// A skill that has just fired and wants to be announced.
struct TriggerCutinInfo {
    std::int32_t skillID = 0;  // its last digit is the level
    SkillType skillType = SkillType::None;
    std::int32_t characterIndex = -1;
    ShowIconType showIconType = ShowIconType::OnTrigger;
};

// Tells the own party's controller which skills fire.
class TriggerCutinManager : public BrindleBehaviour {
public:
    void Register(const TriggerCutinInfo& info) { _onRegister.OnNext(info); }
    const Stream<TriggerCutinInfo>& OnRegister() const { return _onRegister; }

private:
    Subject<TriggerCutinInfo> _onRegister;
};

}
