/*
 * Computes tokens from a stored count and the time it was true, without any running timer. The
 * first three functions only read, while SettleTokens writes both values, which belong together
 * and must be saved together.
 */
#include "game/rules/stamina.h"

#include <algorithm>
#include <cstdint>

#include "engine/core/numbers.h"

namespace Orvane::Rules {

namespace {

std::int64_t SecondsSince(DateTime since, DateTime now)
{
    // A time before the stored one counts as no time passed.
    return std::max<std::int64_t>((now - since).Ticks(), 0) / TimeSpan::TicksPerSecond;
}

}

int RecoveredTokens(int stored, DateTime since, DateTime now)
{
    const auto grown = SecondsSince(since, now) / TimeForRecoverToken;
    // The value clamped is what is missing, and its upper bound is what has grown. Above the
    // maximum it is negative, which gives 0.
    return static_cast<int>(std::clamp<std::int64_t>(MaxToken - stored, 0, grown));
}

int SecondsToNextToken(int stored, DateTime since, DateTime now)
{
    if (stored >= MaxToken) return 0;
    return TimeForRecoverToken - static_cast<int>(SecondsSince(since, now) % TimeForRecoverToken);
}

int SecondsToAllTokens(int stored, DateTime since, DateTime now)
{
    const double whole = static_cast<double>(MaxToken - stored) * TimeForRecoverToken;
    return ToInt32(whole - std::max((now - since).TotalSeconds(), 0.0));
}

void SettleTokens(int& stored, DateTime& since, DateTime now)
{
    const int grown = RecoveredTokens(stored, since, now);
    stored += grown;
    // From 190 tokens, 250 seconds give 2 and move the time by 240, so 10 seconds are kept. At the
    // maximum the time restarts at now, so a full count saves up nothing.
    since = stored >= MaxToken ? now : since + TimeSpan::FromSeconds(grown * TimeForRecoverToken);
}

}
