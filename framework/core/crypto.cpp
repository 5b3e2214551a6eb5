#include "framework/core/crypto.h"

#include <map>

#include "engine/app/content.h"
#include "engine/core/digest.h"
#include "engine/core/encoding.h"
#include "framework/core/environment_variable.h"
#include "framework/core/logging.h"
#include "framework/core/strings.h"

namespace Brindle {

FIELDS(CryptoSettings, Key, IV, KeySize, BlockSize, Padding, Mode)

namespace {

constexpr const char* SettingsAddress = "Configurations/CryptoSettings";

void Check(bool fits, std::string_view logged, const char* message)
{
    if (fits) return;
    Logging::LogError(logged);
    throw ArgumentException(message);
}

void CheckSettings(const std::string& name, const CryptoSettings& s)
{
    const std::size_t key = Utf16Length(s.Key);
    if (name == "AES") {
        Check(key == 32, "キーが 32 文字以外で指定されています", "The key is specified as a non-32 character");
        Check(Utf16Length(s.IV) == 16, "初期化ベクトルが 16 文字以外で指定されています",
              "The IV is not 16 characters.");
        Check(s.KeySize == 128 || s.KeySize == 192 || s.KeySize == 256, "キーサイズは 128/192/256 である必要があります",
              "Key size should be 128/192/256");
        Check(s.BlockSize == 0 || s.BlockSize == 128, "ブロックサイズは 0 または 128 である必要があります",
              "The block size must be 0 or 128");
    } else if (name == "DES") {
        Check(key == 8, "キーが 8 文字以外で指定されています", "The key is specified as a non-8 character");
        Check(s.KeySize == 64, "キーサイズは 64 である必要があります", "Key size should be 64");
    } else if (name == "3DES") {
        Check(key == 24, "キーが 24 文字以外で指定されています", "The key is specified as a non-24 character");
        Check(s.KeySize == 128 || s.KeySize == 192, "キーサイズは 128/192 である必要があります", "");
    }
}

Bytes Utf8(std::string_view text) { return {text.begin(), text.end()}; }

CryptoSettings SettingsOf(const std::string& name)
{
    CryptoSettings s;
    if (HasContent("settings", SettingsAddress)) {
        using All = std::map<std::string, CryptoSettings>;
        s = FromJson<All>(ReadContent("settings", SettingsAddress), SettingsAddress)[name];
    }
    const auto take = [](const char* variable, auto read) {
        if (const auto value = GetVariable(variable)) read(*value);
    };
    take("BRINDLE_CRYPTO_KEY", [&](const std::string& value) { s.Key = value; });
    take("BRINDLE_CRYPTO_IV", [&](const std::string& value) { s.IV = value; });
    take("BRINDLE_CRYPTO_KEY_SIZE", [&](const std::string& value) { s.KeySize = ToInt(value); });
    take("BRINDLE_CRYPTO_BLOCK_SIZE", [&](const std::string& value) { s.BlockSize = ToInt(value); });
    take("BRINDLE_CRYPTO_PADDING_MODE", [&](const std::string& value) { s.Padding = ToEnum<PaddingMode>(value); });
    take("BRINDLE_CRYPTO_CIPHER_MODE", [&](const std::string& value) { s.Mode = ToEnum<CipherMode>(value); });
    return s;
}

}

Crypto::Crypto(const std::string& name, const CryptoSettings& settings)
{
    if (name.empty()) return;
    CheckSettings(name, settings);
    _cipher.emplace(name, Utf8(settings.Key), name == "AES" ? Utf8(settings.IV) : Bytes(), settings.Mode,
                    settings.Padding);
}

Crypto Crypto::Create() { return Create(EnvironmentVariable::Get("BRINDLE_CRYPTO_TYPE", "")); }

Crypto Crypto::Create(const std::string& name)
{
    const CryptoSettings settings = name.empty() ? CryptoSettings() : SettingsOf(name);
    const char* const missing = settings.Key.empty() ? "KEY" : name == "AES" && settings.IV.empty() ? "IV" : nullptr;
    if (!name.empty() && missing) {
        throw ArgumentException(
            Format("The cipher \"{0}\" has no BRINDLE_CRYPTO_{1}, neither in the environment nor in {2}.", name,
                   missing, ContentPath("settings", SettingsAddress)));
    }
    return Crypto(name, settings);
}

Bytes Crypto::Encrypt(ByteView data) const
{
    return _cipher ? _cipher->Encrypt(data) : Bytes(data.begin(), data.end());
}
Bytes Crypto::Decrypt(ByteView data) const
{
    return _cipher ? _cipher->Decrypt(data) : Bytes(data.begin(), data.end());
}

std::string Crypto::MD5(std::string_view text) { return ToHex(Md5(BytesOf(text))); }

}
