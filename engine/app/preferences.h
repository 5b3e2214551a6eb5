#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/core/bytes.h"
#include "engine/core/json.h"

namespace engine {

// Small values by key that outlive the process. They are kept in memory and reach the disk with Save, which the engine
// also calls when a scene has been loaded and when the application loses the focus, is paused or quits.
class Preferences {
public:
    // Without a path all stays in memory; with a key the file is encrypted. A file that can't be read is set aside
    // under another name, and all begins with defaults.
    explicit Preferences(std::string path = {}, Bytes key = {});

    bool WereDamaged() const { return _wereDamaged; }

    bool Has(const std::string& key) const { return _values.contains(key); }
    void Delete(const std::string& key);
    void DeleteAll();

    // What is absent or of another kind reads as the fallback.
    std::int64_t GetInt(const std::string& key, std::int64_t fallback = 0) const;
    float GetFloat(const std::string& key, float fallback = 0) const;
    std::string GetString(const std::string& key, const std::string& fallback = {}) const;
    void Set(const std::string& key, Json value);

    bool Save();  // a failure is logged, and the next call tries again

private:
    void Load();

    std::string _path;
    Bytes _key;
    std::map<std::string, Json> _values;
    bool _changed = false;
    bool _wereDamaged = false;
};

// The two stores of this run: one as plain text, and one that nobody else can read, for names, tickets and passwords.
Preferences& PlainPreferences();
Preferences& SecurePreferences();

}
