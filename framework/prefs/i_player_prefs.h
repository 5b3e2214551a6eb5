#pragma once

#include <string>

#include "engine/app/preferences.h"
#include "engine/rx/subject.h"
#include "framework/names.h"

namespace Brindle::Host {

// A store of small values by key. The platform keeps them in memory and writes them when the application loses the
// focus, is paused or quits; Save writes them now.
class IPlayerPrefs {
public:
    explicit IPlayerPrefs(Preferences& store) : _store(&store) {}

    Stream<Unit> DeleteAllAsObservable();    // when somebody subscribes
    void DeleteKey(const std::string& key);  // an empty key throws an ArgumentNullException
    bool HasKey(const std::string& key) const { return _store->Has(key); }
    bool Save() { return _store->Save(); }  // false if that failed

    int GetInt(const std::string& key, int defaultValue = 0) const
    {
        return static_cast<int>(_store->GetInt(key, defaultValue));
    }
    float GetFloat(const std::string& key, float defaultValue = 0) const { return _store->GetFloat(key, defaultValue); }
    std::string GetString(const std::string& key, const std::string& defaultValue = {}) const
    {
        return _store->GetString(key, defaultValue);
    }
    void SetInt(const std::string& key, int value) { _store->Set(key, value); }
    void SetFloat(const std::string& key, float value) { _store->Set(key, double{value}); }
    void SetString(const std::string& key, const std::string& value) { _store->Set(key, Json(value)); }

private:
    Preferences* _store;
};

// The device's plain store, and the one that others can't read.
struct CachedPlayerPrefs : IPlayerPrefs {
    CachedPlayerPrefs() : IPlayerPrefs(PlainPreferences()) {}
};
struct SecurePlayerPrefs : IPlayerPrefs {
    SecurePlayerPrefs() : IPlayerPrefs(SecurePreferences()) {}
};

// One text of a store as a property: what is set is written there.
class StringPlayerPrefsProperty {
public:
    StringPlayerPrefsProperty(const std::string& key, const std::string& defaultValue,
                              IPlayerPrefs playerPrefs = CachedPlayerPrefs());
    const std::string& Value() const { return value.Value(); }
    void SetValue(const std::string& text) { value.Set(text); }

private:
    Property<std::string> value;
    IPlayerPrefs playerPrefs;
    Life disposable;
};

}
