#include "framework/prefs/player_prefs.h"

#include "engine/app/preferences.h"
#include "engine/core/numbers.h"
#include "engine/core/text.h"

namespace Brindle::PlayerPrefsStaticInstance {

bool HasKey(const std::string& key) { return SecurePreferences().Has(key); }

void DeleteKey(const std::string& key) { SecurePreferences().Delete(key); }

void DeleteAll() { SecurePreferences().DeleteAll(); }

bool Save() { return SecurePreferences().Save(); }

int GetInt(const std::string& key, int defaultValue)
{
    return static_cast<int>(SecurePreferences().GetInt(key, defaultValue));
}

float GetFloat(const std::string& key, float defaultValue) { return SecurePreferences().GetFloat(key, defaultValue); }

std::string GetString(const std::string& key, const std::string& defaultValue)
{
    return SecurePreferences().GetString(key, defaultValue);
}

bool GetBool(const std::string& key, bool defaultValue) { return GetInt(key, defaultValue) != 0; }

void SetInt(const std::string& key, int value) { SecurePreferences().Set(key, value); }

void SetFloat(const std::string& key, float value) { SecurePreferences().Set(key, double{value}); }

void SetString(const std::string& key, const std::string& value) { SecurePreferences().Set(key, Json(value)); }

void SetBool(const std::string& key, bool value) { SetInt(key, value); }

std::int64_t GetValue(const std::string& key, std::int64_t defaultValue)
{
    std::int64_t value = defaultValue;
    TryParseNumber(GetString(key), value);
    return value;
}

void SetValue(const std::string& key, std::int64_t value) { SetString(key, std::to_string(value)); }

}
