#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/cipher.h"
#include "framework/names.h"

namespace Brindle {

struct CryptoSettings {
    std::string Key;
    std::string IV;   // AES alone takes one; the others draw theirs for each Crypto
    int KeySize = 0;  // bits
    int BlockSize = 0;
    PaddingMode Padding = PaddingMode::PKCS7;
    CipherMode Mode = CipherMode::CBC;
};

// Encrypts by "AES", "DES", "3DES" or "RC2". The empty name leaves everything as it is; any other is an error.
class Crypto {
public:
    Crypto(const std::string& name, const CryptoSettings& settings);

    // With the settings that the cipher has in Configurations/CryptoSettings. BRINDLE_CRYPTO_KEY, _IV, _KEY_SIZE,
    // _BLOCK_SIZE, _PADDING_MODE and _CIPHER_MODE in the environment come first, BRINDLE_CRYPTO_TYPE gives the name.
    static Crypto Create();
    static Crypto Create(const std::string& name);

    Bytes Encrypt(ByteView data) const;
    Bytes Decrypt(ByteView data) const;

    static std::string MD5(std::string_view text);  // 32 lower-case digits

private:
    std::optional<Cipher> _cipher;
};

}
