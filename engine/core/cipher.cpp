/*
 * Encrypts and decrypts whole byte arrays with OpenSSL's block ciphers. The constructor turns
 * name, key length and mode into OpenSSL's name for the cipher and checks that key and vector fit
 * it. Encrypt pads a copy of the data and hands it to Run; Decrypt goes through Run first and
 * strips the padding afterwards. Run makes a new context for each call, so no cipher state carries
 * over to the next.
 */
#include "engine/core/cipher.h"

#include <openssl/evp.h>
#include <openssl/provider.h>

#include <memory>

#include "engine/core/random.h"

namespace engine {

namespace {

// The old ciphers live in a part of the library that has to be asked for. A context of our own keeps this from
// changing what the rest of the program, such as HTTP, finds.
OSSL_LIB_CTX* Library()
{
    // Built at the first call and kept for the life of the process. Loading a provider by hand
    // switches off OpenSSL's automatic loading of the default one, so both have to be named here.
    static OSSL_LIB_CTX* const library = [] {
        OSSL_LIB_CTX* made = OSSL_LIB_CTX_new();
        OSSL_PROVIDER_load(made, "default");
        OSSL_PROVIDER_load(made, "legacy");
        return made;
    }();
    return library;
}

using CipherKind = std::unique_ptr<EVP_CIPHER, void (*)(EVP_CIPHER*)>;

CipherKind Fetch(const std::string& name)
{
    CipherKind kind(EVP_CIPHER_fetch(Library(), name.c_str(), nullptr), EVP_CIPHER_free);
    if (!kind) throw NotSupportedException("This system's security library lacks the cipher " + name + ".");
    return kind;
}

std::string FullName(const std::string& name, std::size_t keyLength, CipherMode mode)
{
    // Indexed by the number of the mode, which starts at 1; the empty entry fills place 0. CTS is
    // 5 and is refused below.
    static constexpr const char* modes[] = {"", "-CBC", "-ECB", "-OFB", "-CFB"};
    const int index = static_cast<int>(mode);
    if (index < 1 || index > 4) throw NotSupportedException("This cipher mode is not supported.");
    if (name != "AES" && name != "DES" && name != "3DES" && name != "RC2") {
        throw ArgumentException("The cipher \"" + name + "\" is unknown.");
    }
    const bool lengthFits = name == "AES"    ? keyLength == 16 || keyLength == 24 || keyLength == 32
                            : name == "DES"  ? keyLength == 8
                            : name == "3DES" ? keyLength == 16 || keyLength == 24
                                             : keyLength >= 5 && keyLength <= 128;
    if (!lengthFits)
        throw ArgumentException("The key of " + std::to_string(keyLength) + " bytes doesn't fit " + name + ".");
    // 16 bytes for AES in CBC mode give "AES-128-CBC", 24 bytes for 3DES give "DES-EDE3-CBC". The
    // name for RC2 doesn't tell the length, so Run sets it separately.
    const std::string family = name == "AES"    ? "AES-" + std::to_string(keyLength * 8)
                               : name == "3DES" ? (keyLength == 16 ? "DES-EDE" : "DES-EDE3")
                                                : name;
    return family + modes[index];
}

void Pad(Bytes& data, std::size_t block, PaddingMode padding)
{
    // From 1 to a whole block: 16 bytes in blocks of 16 get 16 more, so that Strip finds a count
    // to read. Zeros takes the remainder instead and adds nothing there.
    const std::size_t missing = block - data.size() % block;
    switch (padding) {
        case PaddingMode::PKCS7:
            data.insert(data.end(), missing, static_cast<std::uint8_t>(missing));
            return;
        case PaddingMode::Zeros:
            data.insert(data.end(), missing % block, 0);
            return;
        case PaddingMode::ANSIX923:
        case PaddingMode::ISO10126: {
            const Bytes fill = padding == PaddingMode::ISO10126 ? SecureRandom(missing) : Bytes(missing);
            data.insert(data.end(), fill.begin(), fill.end());
            data.back() = static_cast<std::uint8_t>(missing);
            return;
        }
        case PaddingMode::None:
            return;
    }
}

void Strip(Bytes& data, std::size_t block, PaddingMode padding)
{
    if (padding == PaddingMode::None || padding == PaddingMode::Zeros) return;
    const std::size_t count = data.empty() ? 0 : data.back();
    bool valid = count >= 1 && count <= block && count <= data.size();
    // The last byte is the count itself, so the loop checks the count - 1 bytes before it.
    // ISO10126 fills with random bytes, which leaves nothing to compare.
    for (std::size_t i = 1; valid && i < count && padding != PaddingMode::ISO10126; ++i) {
        valid = data[data.size() - 1 - i] == (padding == PaddingMode::PKCS7 ? count : 0);
    }
    if (!valid) throw CryptographicException("The padding is invalid and can't be removed.");
    data.resize(data.size() - count);
}

}

// FullName reads the key's size before the key is moved away, because _cipher is declared before
// _key.
Cipher::Cipher(const std::string& name, Bytes key, Bytes vector, CipherMode mode, PaddingMode padding)
    : _cipher(FullName(name, key.size(), mode)), _key(std::move(key)), _vector(std::move(vector)), _padding(padding)
{
    const CipherKind kind = Fetch(_cipher);
    const std::size_t length = EVP_CIPHER_get_iv_length(kind.get());
    // Not asked of OpenSSL, which reports a block of 1 for OFB and CFB.
    _block = name == "AES" ? 16 : 8;
    if (_vector.empty()) _vector = SecureRandom(_block);
    // ECB has a vector length of 0, so whatever was passed is let through.
    if (length != 0 && _vector.size() != length) {
        throw ArgumentException("The initialisation vector of " + std::to_string(_vector.size()) +
                                " bytes doesn't fit " + name + ".");
    }
}

Bytes Cipher::Encrypt(ByteView data) const
{
    Bytes padded(data.begin(), data.end());
    Pad(padded, _block, _padding);
    return Run(padded, true);
}

Bytes Cipher::Decrypt(ByteView data) const
{
    Bytes result = Run(data, false);
    Strip(result, _block, _padding);
    return result;
}

Bytes Cipher::Run(ByteView data, bool encrypt) const
{
    if (data.size() % _block != 0) throw CryptographicException("The data is no whole number of blocks.");
    const CipherKind kind = Fetch(_cipher);
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    Bytes result(data.size() + _block);
    int size = 0, rest = 0;
    // The cipher is chosen without a key first, so that the key length can be set before the key
    // is read. OpenSSL's padding is off because Pad and Strip do that work. The chain stops at the
    // first call that fails.
    const bool done =
        EVP_CipherInit_ex2(context.get(), kind.get(), nullptr, nullptr, encrypt, nullptr) &&
        EVP_CIPHER_CTX_set_key_length(context.get(), static_cast<int>(_key.size())) &&
        EVP_CipherInit_ex2(context.get(), nullptr, _key.data(), _vector.data(), encrypt, nullptr) &&
        EVP_CIPHER_CTX_set_padding(context.get(), 0) &&
        EVP_CipherUpdate(context.get(), result.data(), &size, data.data(), static_cast<int>(data.size())) &&
        EVP_CipherFinal_ex(context.get(), result.data() + size, &rest);
    if (!done) throw CryptographicException("The cipher " + _cipher + " failed.");
    result.resize(size + rest);
    return result;
}

}
