/*
 * Gives the values of TriggerType and EffectType, which skill_types.h declares in advance. Both
 * must stay scoped enums over std::int32_t in this namespace, or the two declarations clash. Code
 * that names a value needs this header; code that just passes one on can do with skill_types.h. In
 * EffectType the Event_ codes lie below 10000, the State_ codes from 10000 to 13001, and Bonus is
 * 14000. From 1000 to 1011 an even code is followed by its _NoKnockBack twin: 1008 is
 * Event_Damage_Percent, 1009 the twin.
 */
#pragma once

#include "game/data/skill_types.h"

// When a skill's effect comes, and what it does. game/combat/skill_effect_trigger.cpp and skill_effect_factory.cpp
// carry it out. Three effects do nothing yet: Event_Heal_Normal, State_BadStatus_Permanent and Bonus.
namespace Orvane::SkillEffectFactory {

// The codes run from 0 to 25 without a gap. Tables use them, so a new trigger goes to the end, as
// 26, and the present ones keep their numbers. None is 0, so a zeroed TriggerType is None.
ENUM(TriggerType, None = 0, Instant = 1, WhenHit = 2, Snooze = 3, UntilRole = 4, RoleAndAttribute = 5, AddState = 6,
     RoleAndWeapon = 7, WhenHitNoInvincibility = 8, WhenDealDamage = 9, WhenTakeDamage = 10, UntilHPRateMore = 11,
     UntilHPRateLess = 12, WhenHPRateMore = 13, WhenHPRateLess = 14, WhenDoAction = 15, UntilDefeatNoDamage = 16,
     Always = 17, WhenDefeat = 18, UntilChangeTimeElapse = 19, UntilChangeTimeRemain = 20,
     WhenChangeMileageEveryTime = 21, WhenRole = 22, UntilRush = 23, UntilBossBattle = 24, UntilHit = 25)

ENUM(EffectType, None = 0, Event_Damage_Normal = 1000, Event_Damage_Normal_NoKnockBack = 1001,
     Event_Damage_SelectWeapon = 1002, Event_Damage_SelectWeapon_NoKnockBack = 1003,
     Event_Damage_SelectAttribute = 1004, Event_Damage_SelectAttribute_NoKnockBack = 1005,
     Event_Damage_SelectWeaponAndAttribute = 1006, Event_Damage_SelectWeaponAndAttribute_NoKnockBack = 1007,
     Event_Damage_Percent = 1008, Event_Damage_Percent_NoKnockBack = 1009, Event_Damage_Fixed = 1010,
     Event_Damage_Fixed_NoKnockBack = 1011, Event_Heal_Normal = 1012, Event_Damage_Trap = 1013,
     Event_Damage_Special = 1014, Event_BadStatus_ChangeTime = 5000, Event_ActionSkillCT_Rise = 5001,
     Event_ActionSkillCT_Reduse = 5002, Event_CharacterChangeCT_Rise = 5003, Event_CharacterChangeCT_Reduse = 5004,
     Event_WeaknessCount_Reduse = 5005, Event_ForceLaneMove = 5006, Event_ForceChangeCharacter = 5007,
     State_Buff_Normal = 10000, State_Buff_Permanent = 10001, State_Debuff_Normal = 11000,
     State_Debuff_Parmanent = 11001, State_GoodStatus_DamageUp = 12000, State_GoodStatus_DamageCut = 12001,
     State_GoodStatus_AdditionalAttack = 12002, State_GoodStatus_Shield = 12003, State_GoodStatus_LiftArmor = 12004,
     State_GoodStatus_AntiBadStatus = 12005, State_GoodStatus_AntiKnockback = 12006,
     State_GoodStatus_FallDamageCut = 12007, State_GoodStatus_Reflection = 12008, State_GoodStatus_AntiTrap = 12009,
     State_GoodStatus_ShieldBreak = 12010, State_GoodStatus_AntiAttributeAttack = 12011,
     State_GoodStatus_RushDamageUp = 12012, State_GoodStatus_SimpleDamageUp = 12013,
     State_GoodStatus_GuardSpecialAttack = 12014, State_GoodStatus_BossDamageUp = 12015,
     State_GoodStatus_RushBuff = 12016, State_GoodStatus_EventShieldBreak = 12017,
     State_GoodStatus_EventGuardSpecial = 12018, State_BadStatus = 13000, State_BadStatus_Permanent = 13001,
     Bonus = 14000)

}
