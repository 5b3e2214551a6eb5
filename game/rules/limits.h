#pragma once

#include <string>

#include "game/data/rarity.h"

// Bounds, prices and item ids that the game shows and the services enforce.
namespace Orvane::Rules {

inline constexpr int MaxEvolution = 2;
inline constexpr int MaxBurst = 5;
inline constexpr int LevelsPerEvolution = 10;
inline constexpr int TierSkipCost = 15;   // orbs
inline constexpr int TokenHealCost = 10;  // orbs
inline constexpr int DrawCost = 30;       // orbs, for each; paid ones have prices of their own

inline constexpr int LongestRun = 300;    // seconds
inline constexpr int MostChallenges = 9;  // in a run

inline constexpr const char* BurstPieceID = "ITM40901001";  // serves every character
std::string GenericBurstID(Rarity rarity);                  // serves those of the rarity

constexpr int MaxLevel(int evolution) { return (evolution + 1) * LevelsPerEvolution; }

}
