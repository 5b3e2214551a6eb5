#pragma once

#include <string>

#include "game/data/rarity.h"

// How far a character's skills can rise, and what he is burst with.
namespace Orvane::Rules {

inline constexpr int MaxSkillLevel = 7;
inline constexpr int MaxSkillLevelBeforeEvolution = 5;  // the levels above need the last one

constexpr int MaxSpecialSkillLevel(Rarity rarity) { return static_cast<int>(rarity) * 2 + 1; }

inline std::string OwnBurstID(const std::string& characterID) { return "ITM4" + characterID.substr(3); }

}
