/*
 * Keeps one flag of the settings in the player prefs; a loaded value has team matching off and the
 * limit at its default, Four.
 */
#include "game/session/matchmake_settings.h"

#include "framework/prefs/player_prefs.h"

namespace Orvane {

namespace {

constexpr const char* MatchmakeSetting_IsMatchmake = "MatchmakeSetting_IsMatchmake";

}

void MatchmakeSettingsHelper::Save(const MatchmakeSettings& source)
{
    PlayerPrefsStaticInstance::SetBool(MatchmakeSetting_IsMatchmake, source.IsMatching);
}

MatchmakeSettings MatchmakeSettingsHelper::Load()
{
    return {PlayerPrefsStaticInstance::GetBool(MatchmakeSetting_IsMatchmake), false};
}

}
