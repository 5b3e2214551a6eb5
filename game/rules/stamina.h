#pragma once

#include "engine/core/date_time.h"
#include "framework/names.h"

// Tokens, the player's stamina, grow again by themselves up to a maximum. Only gifts pass it. What is stored is the
// count at a time; the rest is computed.
namespace Orvane::Rules {

inline constexpr int TimeForRecoverToken = 120;  // seconds
inline constexpr int MaxToken = 200;

int RecoveredTokens(int stored, DateTime since, DateTime now);
int SecondsToNextToken(int stored, DateTime since, DateTime now);  // 0 at the maximum
int SecondsToAllTokens(int stored, DateTime since, DateTime now);  // 0 or less at the maximum

// Brings the stored count and its time up to now. What has grown of the next token stays.
void SettleTokens(int& stored, DateTime& since, DateTime now);

}
