#pragma once

#include <cstdint>

#include "framework/names.h"

namespace Orvane {

enum class MatchmakeLimitType : std::int32_t { One, Two, Three, Four };

// How the next quest is played: alone, with a team formed by code, or with whoever is found.
class MatchmakeSettings {
public:
    MatchmakeSettings(bool isMatching, bool isTeamMatching) : IsMatching(isMatching), IsTeamMatching(isTeamMatching) {}

    static MatchmakeSettings CreateSoloMatchmake() { return {false, false}; }
    static MatchmakeSettings CreateTeamMatchmake() { return {false, true}; }
    static MatchmakeSettings CreateRandomMatchmake() { return {true, false}; }

    bool IsMatching;  // others may find the room
    bool IsTeamMatching;
    MatchmakeLimitType LimitType = MatchmakeLimitType::Four;

    bool operator==(const MatchmakeSettings&) const = default;
};

// Only whether the player searches for others survives a restart.
namespace MatchmakeSettingsHelper {
void Save(const MatchmakeSettings& source);
MatchmakeSettings Load();
}

}
