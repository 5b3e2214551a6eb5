#pragma once

#include "game/combat/state_types.h"

namespace Orvane {

// What a bad status keeps a party from while it lasts, and whether the next hit shakes it off.
struct Hindrance {
    BadStatusType Status = BadStatusType::None;
    bool Move = false;
    bool Switch = false;  // its leader
    bool Skill = false;
    bool Arms = false;  // to strike by itself, and to lift
    bool IsShakenOff = false;
};

inline constexpr Hindrance hindrances[] = {
    // Status, Move, Switch, Skill, Arms, IsShakenOff
    {BadStatusType::Vortex, true, true, true, true, true},
    {BadStatusType::SpiderWeb, true, true, true, false, true},
    {BadStatusType::Freeze, true, true, true, false, true},
    {BadStatusType::Torabasami, true, true, true, false, true},
    {BadStatusType::SnowBall, true, true, true, true, true},
    {BadStatusType::Bind, false, true, false, false, false},
    {BadStatusType::ActionSkillLock, false, false, true, false, false},
};

}
