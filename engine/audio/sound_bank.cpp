#include "engine/audio/sound_bank.h"

#include <algorithm>
#include <map>

#include "engine/audio/bank_file.h"
#include "engine/core/exception.h"
#include "engine/core/log.h"

namespace engine {

namespace {

// A minute of music takes some five frames this way, a menu sound one, and no frame more than half a millisecond.
constexpr std::size_t bytesPerFrame = 1u << 19;

std::vector<SoundBank*>& Loading()
{
    static std::vector<SoundBank*> banks;  // each leaves in Unload, which its destructor calls
    return banks;
}

// How often each cue has come so far. Banks go with their scene; what was heard last is remembered beyond it.
std::size_t& Turns(std::string_view cue)
{
    static std::map<std::string, std::size_t, std::less<>> turns;
    const auto found = turns.find(cue);
    return found == turns.end() ? turns[std::string(cue)] : found->second;
}

BankKey& Key()
{
    static BankKey key;
    return key;
}

}

SoundBank::SoundBank(std::string name, std::filesystem::path file) : _name(std::move(name)), _file(std::move(file)) {}

SoundBank::~SoundBank() { Unload(); }

void SoundBank::UseKey(const BankKey& key) { Key() = key; }

void SoundBank::Load()
{
    if (_status == BankStatus::Loading || _status == BankStatus::Loaded) return;
    _status = BankStatus::Error;
    _reader = std::make_unique<BankReader>(_file, Key());
    _status = BankStatus::Loading;
    Loading().push_back(this);
}

void SoundBank::Unload()
{
    std::erase(Loading(), this);
    _reader.reset();
    _cues.clear();
    _status = BankStatus::Unloaded;
}

void SoundBank::ContinueLoads()
{
    std::size_t left = bytesPerFrame;
    while (left > 0 && !Loading().empty()) {
        SoundBank& bank = *Loading().front();
        try {
            left -= bank._reader->Read(left);
            if (!bank._reader->IsDone()) continue;
            bank._cues = bank._reader->Cues();
            bank._status = BankStatus::Loaded;
        } catch (...) {
            LogError("Sound bank " + bank._name, std::current_exception());
            bank._status = BankStatus::Error;
        }
        bank._reader.reset();
        std::erase(Loading(), &bank);
    }
}

const Sound* SoundBank::Find(std::string_view cue) const
{
    const auto found = std::ranges::find(_cues, cue, &Sound::name);
    return found == _cues.end() ? nullptr : &*found;
}

const Sound* SoundBank::Next(std::string_view cue) const
{
    const auto count = std::ranges::count(_cues, cue, &Sound::name);
    if (count < 2) return Find(cue);
    auto turn = static_cast<std::ptrdiff_t>(Turns(cue)++ % static_cast<std::size_t>(count));
    const auto isNext = [&](const Sound& sound) { return sound.name == cue && turn-- == 0; };
    return &*std::ranges::find_if(_cues, isNext);
}

}
