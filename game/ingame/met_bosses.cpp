/*
 * Gives each boss a key of its own in the player prefs; HasMet asks only whether that key exists,
 * not what it holds.
 */
#include "game/ingame/met_bosses.h"

#include <string>

#include "framework/prefs/player_prefs.h"
#include "game/data/models/enemy.h"
#include "game/data/who_is.h"

namespace Orvane {

namespace {

std::string KeyOf(const Models::Enemy& boss) { return "MetBoss_" + WhoIs(boss.ID); }

}

bool HasMet(const Models::Enemy& boss) { return PlayerPrefsStaticInstance::HasKey(KeyOf(boss)); }
void RememberMeeting(const Models::Enemy& boss) { PlayerPrefsStaticInstance::SetInt(KeyOf(boss), 1); }

}
