#include "engine/app/preferences.h"

#include "engine/app/engine.h"
#include "engine/core/cipher.h"
#include "engine/core/date_time.h"
#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/rx/combine.h"

namespace engine {

Preferences::Preferences(std::string path, Bytes key) : _path(std::move(path)), _key(std::move(key))
{
    if (_path.empty() || !FileExists(_path)) return;
    try {
        Load();
    } catch (const Exception& e) {
        const auto aside = _path + ".damaged-" + DateTime::UtcNow().ToString("yyyyMMddHHmmss");
        LogError("Preferences " + _path + " can't be read and are kept as " + aside + ": " + e.Message());
        _wereDamaged = true;
        MoveFile(_path, aside);
    }
}

void Preferences::Load()
{
    auto text = ReadFile(_path);
    if (!_key.empty()) {
        const auto vectorSize = std::min<std::size_t>(text.size(), 16);
        const auto vector = BytesOf(text).first(vectorSize);
        const auto data =
            Cipher("AES", _key, {vector.begin(), vector.end()}).Decrypt(BytesOf(text).subspan(vectorSize));
        text = TextOf(data);
    }
    const auto json = Json::Parse(text, _path);
    for (const auto& [key, value] : json.Members()) _values[key] = value;
}

void Preferences::Delete(const std::string& key) { _changed |= _values.erase(key) > 0; }

void Preferences::DeleteAll()
{
    _values.clear();
    _changed = true;
    Save();
}

std::int64_t Preferences::GetInt(const std::string& key, std::int64_t fallback) const
{
    const auto found = _values.find(key);
    return found == _values.end() ? fallback : found->second.AsInt(fallback);
}

float Preferences::GetFloat(const std::string& key, float fallback) const
{
    const auto found = _values.find(key);
    return found == _values.end() ? fallback : static_cast<float>(found->second.AsNumber(fallback));
}

std::string Preferences::GetString(const std::string& key, const std::string& fallback) const
{
    const auto found = _values.find(key);
    return found == _values.end() || !found->second.IsString() ? fallback : found->second.AsString();
}

void Preferences::Set(const std::string& key, Json value)
{
    _values[key] = std::move(value);
    _changed = true;
}

bool Preferences::Save()
{
    if (!_changed || _path.empty()) return true;
    try {
        auto text = Json(Json::Object(_values.begin(), _values.end())).Text();
        if (!_key.empty()) {
            const Cipher cipher("AES", _key);
            const auto data = cipher.Encrypt(BytesOf(text));
            text = std::string(TextOf(cipher.Vector())) + std::string(TextOf(data));
        }
        WriteFile(_path, text);
        _changed = false;
    } catch (const Exception& e) {
        LogError("Preferences can't be saved: " + e.Message());
    }
    return !_changed;
}

namespace {

// The key is made on this device and never leaves it.
Bytes DeviceKey(const std::string& folder)
{
    const auto path = folder + "/device.key";
    if (FileExists(path)) {
        const auto text = ReadFile(path);
        if (text.size() == 32) return {text.begin(), text.end()};
    }
    const auto key = SecureRandom(32);
    WriteFile(path, TextOf(key));
    return key;
}

struct Stores {
    Stores()
    {
        auto& engine = Engine::Current();
        const auto& folder = engine.Settings().data;
        if (!folder.empty()) Open(folder);
        constexpr int whileAllBegins = 20;
        Merge(engine.focusChanged.IsFalse().ToUnit(), engine.pauseChanged.IsTrue().ToUnit(),
              Stream<Unit>(engine.quitting), World::Current().sceneLoaded.ToUnit().DelayFrames(whileAllBegins))
            .Subscribe([this](Unit) { Save(); })
            .AddTo(life);
    }
    ~Stores() { Save(); }

    // On a full disk the game goes on and keeps them in memory.
    void Open(const std::string& folder)
    {
        try {
            CreateFolder(folder);
            plain = Preferences(folder + "/preferences.json");
            secure = Preferences(folder + "/preferences.dat", DeviceKey(folder));
        } catch (const Exception& e) {
            LogError("Preferences can't be kept: " + e.Message());
        }
    }

    void Save()
    {
        plain.Save();
        secure.Save();
    }

    Preferences plain;
    Preferences secure;
    Life life;
};

}

Preferences& PlainPreferences() { return Own<Stores>().plain; }

Preferences& SecurePreferences() { return Own<Stores>().secure; }

}
