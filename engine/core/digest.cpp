/*
 * Computes plain, keyed and stretched digests through OpenSSL and returns each as a new buffer of
 * raw bytes, not as hexadecimal text.
 */
#include "engine/core/digest.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include "engine/core/exception.h"

namespace engine {

namespace {

Bytes Digest(const EVP_MD* kind, ByteView data)
{
    // The algorithm decides the size, 16 bytes for MD5 and 32 for SHA-256. EVP_Digest isn't told
    // how much room there is, so the buffer must have its full size beforehand.
    Bytes result(EVP_MD_get_size(kind));
    if (EVP_Digest(data.data(), data.size(), result.data(), nullptr, kind, nullptr) != 1) {
        throw NotSupportedException("This system's security library refuses to compute a digest.");
    }
    return result;
}

}

Bytes Md5(ByteView data) { return Digest(EVP_md5(), data); }
Bytes Sha256(ByteView data) { return Digest(EVP_sha256(), data); }

Bytes HmacSha256(ByteView key, ByteView data)
{
    Bytes result(32);
    HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), data.data(), data.size(), result.data(), nullptr);
    return result;
}

Bytes StretchedSha256(ByteView secret, ByteView salt, int rounds)
{
    Bytes result(32);
    // The size of the result also sets how many bytes are derived.
    if (PKCS5_PBKDF2_HMAC(reinterpret_cast<const char*>(secret.data()), static_cast<int>(secret.size()), salt.data(),
                          static_cast<int>(salt.size()), rounds, EVP_sha256(), static_cast<int>(result.size()),
                          result.data()) != 1) {
        throw NotSupportedException("This system's security library refuses to compute a digest.");
    }
    return result;
}

}
