/*
 * Names four item ids and three enums whose values have their numbers written out, ControlType
 * counting from 1 and the others from 0.
 */
#pragma once

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane::GameConfig {

inline constexpr const char* Strengthen_Item_IDs[] = {"ITM2000001", "ITM2000002", "ITM2000003", "ITM2000004"};

ENUM(PartyMemberPosition, Main = 0, Assist1 = 1, Assist2 = 2)
ENUM(SortType, LV = 0, Rarity = 1, Burst = 2, HP = 3, ATK = 4, DEF = 5, Type = 6, CP = 7)
ENUM(ControlType, Tap = 1, Button = 2, ButtonMove = 3)  // how the runners are steered

}
