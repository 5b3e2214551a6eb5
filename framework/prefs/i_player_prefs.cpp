#include "framework/prefs/i_player_prefs.h"

namespace Brindle::Host {

Stream<Unit> IPlayerPrefs::DeleteAllAsObservable()
{
    return Start([store = _store] { store->DeleteAll(); });
}

void IPlayerPrefs::DeleteKey(const std::string& key)
{
    if (key.empty()) throw ArgumentNullException("key");
    _store->Delete(key);
}

StringPlayerPrefsProperty::StringPlayerPrefsProperty(const std::string& key, const std::string& defaultValue,
                                                     IPlayerPrefs prefs)
    : value(prefs.GetString(key, defaultValue)), playerPrefs(prefs)
{
    value.Subscribe([this, key](const std::string& text) { playerPrefs.SetString(key, text); }).AddTo(disposable);
}

}
