#pragma once

#include <cstdint>

#include "engine/core/fields.h"
#include "framework/names.h"

// The codes by which tables say what a skill does.
namespace Orvane {

ENUM(SkillType, None = 0, Action = 1, Passive = 2, NormalATK = 3, Effective = 4, EventItem = 5)

// Who an effect lands on.
ENUM(TargetType, None = 0, Myself = 1, AllPlayerMain = 2, OtherPlayerMain = 3, MyPartyMembers = 4,
     OtherPartyMembers = 5, AllPartyMembers = 6, Enemy = 7, Triggered = 8, MyParty = 9, OtherParty = 10, AllParty = 11,
     TriggeredParty = 12, TriggeredPartyMembers = 13)

// Their lists grow with the skills (skill_effect_types.h), and half the game passes them on without reading them.
namespace SkillEffectFactory {

enum class TriggerType : std::int32_t;
enum class EffectType : std::int32_t;

}

}
