#include "framework/prefs/player_prefs.h"

#include "engine/app/engine.h"
#include "framework/core/strings.h"

namespace Brindle::PlayerPrefsStaticInstance {

namespace {

IPlayerPrefs& Instance()
{
    struct Current {
        IPlayerPrefs store = SecurePlayerPrefs();
    };
    return Own<Current>().store;
}

}

Stream<Unit> Initialize(IPlayerPrefs instance)
{
    return Start([instance] {
        Instance().Save();
        Instance() = instance;
    });
}

bool HasKey(const std::string& key) { return Instance().HasKey(key); }
void DeleteKey(const std::string& key) { Instance().DeleteKey(key); }
Stream<Unit> DeleteAll() { return Instance().DeleteAllAsObservable(); }
bool Save() { return Instance().Save(); }

int GetInt(const std::string& key, int defaultValue) { return Instance().GetInt(key, defaultValue); }
float GetFloat(const std::string& key, float defaultValue) { return Instance().GetFloat(key, defaultValue); }
std::string GetString(const std::string& key, const std::string& defaultValue)
{
    return Instance().GetString(key, defaultValue);
}
bool GetBool(const std::string& key, bool defaultValue) { return GetInt(key, defaultValue) != 0; }
void SetInt(const std::string& key, int value) { Instance().SetInt(key, value); }
void SetFloat(const std::string& key, float value) { Instance().SetFloat(key, value); }
void SetString(const std::string& key, const std::string& value) { Instance().SetString(key, value); }
void SetBool(const std::string& key, bool value) { SetInt(key, value); }

std::int64_t GetValue(const std::string& key, std::int64_t defaultValue)
{
    return ToLong(GetString(key, std::to_string(defaultValue)));
}
void SetValue(const std::string& key, std::int64_t value) { SetString(key, std::to_string(value)); }

}
