#pragma once

#include <string>

#include "engine/core/bytes.h"
#include "engine/core/exception.h"
#include "engine/core/fields.h"

namespace engine {

ENUM(CipherMode, CBC = 1, ECB = 2, OFB = 3, CFB = 4, CTS = 5)
ENUM(PaddingMode, None = 1, PKCS7 = 2, Zeros = 3, ANSIX923 = 4, ISO10126 = 5)

ENGINE_EXCEPTION(CryptographicException, Exception)

// A block cipher by name: "AES", "DES", "3DES" or "RC2". The key's length decides the strength.
class Cipher {
public:
    // An unknown name, a key or vector of the wrong length throws ArgumentException. An empty vector is drawn at
    // random.
    Cipher(const std::string& name, Bytes key, Bytes vector = {}, CipherMode mode = CipherMode::CBC,
           PaddingMode padding = PaddingMode::PKCS7);

    Bytes Encrypt(ByteView data) const;
    Bytes Decrypt(ByteView data) const;  // throws CryptographicException for damaged data or another key
    const Bytes& Vector() const { return _vector; }

private:
    Bytes Run(ByteView data, bool encrypt) const;

    std::string _cipher;
    Bytes _key;
    Bytes _vector;
    PaddingMode _padding;
    std::size_t _block = 0;
};

}
