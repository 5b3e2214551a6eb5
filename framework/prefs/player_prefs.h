#pragma once

#include <cstdint>
#include <string>

#include "framework/prefs/i_player_prefs.h"

// The settings that the game keeps on the device. They lie in the store that others can't read, unless it is given
// another.
namespace Brindle::PlayerPrefsStaticInstance {

Stream<Unit> Initialize(IPlayerPrefs instance);  // saves the store before, and takes this one from then on

bool HasKey(const std::string& key);
void DeleteKey(const std::string& key);  // an empty key throws an ArgumentNullException
Stream<Unit> DeleteAll();
bool Save();  // to the disk, now; false if that failed

int GetInt(const std::string& key, int defaultValue = 0);
float GetFloat(const std::string& key, float defaultValue = 0);
std::string GetString(const std::string& key, const std::string& defaultValue = {});
bool GetBool(const std::string& key, bool defaultValue = false);
void SetInt(const std::string& key, int value);
void SetFloat(const std::string& key, float value);
void SetString(const std::string& key, const std::string& value);
void SetBool(const std::string& key, bool value);

// Numbers of 64 bits travel as text. Another text throws a FormatException.
std::int64_t GetValue(const std::string& key, std::int64_t defaultValue);
void SetValue(const std::string& key, std::int64_t value);

}
