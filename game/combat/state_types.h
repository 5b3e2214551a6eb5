#pragma once

#include "engine/core/fields.h"
#include "framework/names.h"

// What timed states are about. Members send these numbers to each other, and tables name them.
namespace Orvane {

ENUM(StateType, None = 0, Buff = 1, Debuff = 2, BadStatus = 3, DamageUp = 4, DamageCut = 5, AdditionalAttack = 6,
     Shield = 7, LiftArmor = 8, AntiBadStatus = 9, AntiKnockBack = 10, FallDamageCut = 11, Reflection = 12,
     AntiTrap = 13, ShieldBreak = 14, AntiAttributeAttack = 15, RushDamageUp = 16, SimpleDamageUp = 17,
     GuardSpecialAttack = 18, RushBuff = 19)

// What a buff or debuff changes.
ENUM(ParamType, None = 0, HP = 1, ATK = 2, DEF = 3, NoneAttributeResist = 4, NoneAttributePenetration = 5,
     FireAttributeResist = 6, FireAttributePenetration = 7, DarknessAttributeResist = 8,
     DarknessAttributePenetration = 9, LightAttributeResist = 10, LightAttributePenetration = 11,
     WaterAttributeResist = 12, WaterAttributePenetration = 13, TreeAttributeResist = 14, TreeAttributePenetration = 15,
     NoneWeaponResist = 16, NoneWeaponPenetration = 17, SlashWeaponResist = 18, SlashWeaponPenetration = 19,
     MagicalWeaponResist = 20, MagicalWeaponPenetration = 21, StrikeWeaponResist = 22, StrikeWeaponPenetration = 23,
     CriticalRate = 24, CriticalRateResist = 25, CriticalDamageRate = 26, CriticalDamageResistRate = 27,
     ThrustWeaponResist = 28, ThrustWeaponPenetration = 29)

ENUM(BadStatusType, None = 0, Poison = 1, Burn = 2, Thorn = 3, Freeze = 4, SpiderWeb = 5, Vortex = 6, WaterFlow = 7,
     Confusion = 8, LiftLock = 9, Bind = 10, ActionSkillLock = 11, PassiveSkillLock = 12, Destroy = 13, Torabasami = 14,
     SnowBall = 15)

ENUM(RangeType, Party = 0, Member = 1)

// When a state shows its icon. OnTrigger is announced by the skill that fires, not by the state.
ENUM(ShowIconType, None = 0, Added = 1, Applied = 2, BeforeSpecialAttack = 3, StartRush = 4, OnTrigger = 5)

ENUM(LimitType, One = 0, Two = 1, Unlimited = 2)  // how many more times it applies
ENUM(InvalidationType, StateType = 0, SkillId = 1)

}
