#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/sound.h"

namespace engine {

struct BankKey;
class BankReader;

enum class BankStatus { Unloaded, Loading, Loaded, Error };

// Sounds that are loaded and forgotten together. A load goes on over the next frames; whoever waits for it looks at the
// status. Sounds in play keep what they need when their bank goes.
class SoundBank {
public:
    SoundBank(std::string name, std::filesystem::path file);
    ~SoundBank();
    SoundBank(const SoundBank&) = delete;
    SoundBank& operator=(const SoundBank&) = delete;

    const std::string& Name() const { return _name; }
    BankStatus Status() const { return _status; }
    bool IsLoaded() const { return _status == BankStatus::Loaded; }
    bool IsError() const { return _status == BankStatus::Error; }

    void Load();  // throws IOException, and the bank is in error, when there is no such file
    void Unload();

    const Sound* Find(std::string_view cue) const;  // none while the bank isn't loaded

    // A bank may hold several renderings under the cue's name. They take turns, so that a step or a blow never comes
    // twice alike.
    const Sound* Next(std::string_view cue) const;

    static void UseKey(const BankKey& key);  // for every bank loaded from now on
    static void ContinueLoads();             // once a frame

private:
    std::string _name;
    std::filesystem::path _file;
    BankStatus _status = BankStatus::Unloaded;
    std::unique_ptr<BankReader> _reader;
    std::vector<Sound> _cues;
};

}
