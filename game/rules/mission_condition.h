#pragma once

#include "engine/core/fields.h"

namespace Orvane {

// What a mission or a quest's own mission asks for: `ConditionType` of their tables. `ClearConditionCount` says how
// much of it. The parameters narrow it down, and an empty one doesn't: 1 names a kind, 3 a quest.
ENUM(MissionCondition,
     Login = 1001,         // on so many days
     PlayerLevel = 1002,   // reached
     MissionsDone = 1003,  // 1: MissionType

     Strengthen = 2001,      // so many times
     CharacterLevel = 2002,  // reached by one character
     ReleasePanels = 2003,   // on all boards together
     OwnCharacters = 2004,   // different ones
     EditParty = 2005,

     ClearQuest = 3001,          // 1: QuestType, 3: quest
     ClearInTeam = 3002,         // 1: QuestType, 3: quest
     DefeatEnemies = 3003,       // bosses don't count; in a quest's own mission within one run, like all that follow
     DefeatBosses = 3004,        // 1: enemy
     ClearWithinSeconds = 3005,  // at most
     NoDamage = 3006,            // taken
     GimmickHits = 3007,         // at most
     BreakShields = 3008,        // of a boss
     DamageAtOnce = 3009,        // to a boss
     RemainingHP = 3011,         // in percent
     Challenges = 3012,          // on the way
     CollectCoins = 3013,        // 1: NormalCoin or RedCoin
     BestScore = 3014,           // 3: quest
     TotalScore = 3016,          // of the mission's event
     HomeRewards = 3017,         // taken from the stroll at home

     DrawGacha = 4001,     // draws, not characters
     ExchangeItem = 4002,  // in any shop

     Follow = 5001, UpdateProfile = 5002)

}
