/*
 * Checks base64, hex, address escapes and text encodings, then digests and ciphers. Most tests
 * compare with fixed results, so that two errors which cancel each other out can't pass; round
 * trips cover the many combinations of cipher, mode and padding.
 */
#include "engine/core/encoding.h"

#include <gtest/gtest.h>

#include "engine/core/cipher.h"
#include "engine/core/digest.h"
#include "engine/core/exception.h"

using namespace engine;

TEST(Encoding, ReadsBackWhatItWrote)
{
    // Base64 turns three bytes into four characters. One byte left over gives two characters and
    // "==", two give three and "=". The byte 0xff shows that the input need not be text.
    const std::pair<const char*, const char*> cases[] = {
        {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"foob\xff", "Zm9vYv8="}};
    for (const auto& [text, base64] : cases) {
        EXPECT_EQ(ToBase64(BytesOf(text)), base64);
        EXPECT_EQ(TextOf(FromBase64(base64)), text);
    }
    EXPECT_EQ(TextOf(FromBase64(" Zm\r\n9v ")), "foo");
    // Padding has to be there, complete and at the very end, while the white space above is passed
    // over.
    for (const char* damaged : {"Zg", "Zg=", "Zg=v", "Z===", "====", "Zm9v=", "Zm*v", "Zg==Zg=="}) {
        EXPECT_THROW(FromBase64(damaged), FormatException) << damaged;
    }
    EXPECT_EQ(ToHex(FromHex("00fFa1")), "00ffa1");
    EXPECT_THROW(FromHex("abc"), FormatException);
    EXPECT_THROW(FromHex("zz"), FormatException);
}

// Works on UTF-8 bytes, so "あ" becomes three escapes, and a space becomes %20 rather than a plus
// sign.
TEST(Encoding, EscapesAllButPlainCharactersInAddresses) { EXPECT_EQ(EscapeUri("a b/あ&~"), "a%20b%2F%E3%81%82%26~"); }

TEST(Encoding, KnowsTextEncodingsByName)
{
    // "①" as 8740 belongs to the Windows form of Shift_JIS, which this name has to mean.
    EXPECT_EQ(ToHex(Encode("aあ～①", "Shift_JIS")), "6182a081608740");
    EXPECT_EQ(Decode(FromHex("6182a081608740"), "Shift_JIS"), "aあ～①");
    // What the encoding lacks gives one question mark per UTF-16 unit: one for "é" and two for the
    // emoji.
    EXPECT_EQ(TextOf(Encode("é😀x", "Shift_JIS")), "???x");
    EXPECT_EQ(Decode(BytesOf("a\xff"), "UTF-8"), "a\uFFFD");
    // Long enough that a conversion done in pieces has to put them together without loss.
    const std::string longText(5000, 'x');
    EXPECT_EQ(TextOf(Encode(longText, "Shift_JIS")), longText);
    EXPECT_THROW(Encode("a", "Klingon"), ArgumentException);
    EXPECT_THROW(Decode(BytesOf("a"), "Klingon"), ArgumentException);
}

TEST(Digest, GivesThePublishedResults)
{
    EXPECT_EQ(ToHex(Md5({})), "d41d8cd98f00b204e9800998ecf8427e");
    EXPECT_EQ(ToHex(Sha256(BytesOf("abc"))), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(ToHex(HmacSha256(BytesOf("Jefe"), BytesOf("what do ya want for nothing?"))),
              "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
}

TEST(Cipher, GivesThePublishedResults)
{
    // The 3DES key is the DES key three times over. Encrypting, decrypting and encrypting with one
    // key leaves a single encryption, hence the same result as for DES.
    const std::tuple<const char*, const char*, const char*, const char*> cases[] = {
        {"AES", "000102030405060708090a0b0c0d0e0f", "00112233445566778899aabbccddeeff",
         "69c4e0d86a7b0430d8cdb78070b4c55a"},
        {"DES", "133457799bbcdff1", "0123456789abcdef", "85e813540f0ab405"},
        {"3DES", "133457799bbcdff1133457799bbcdff1133457799bbcdff1", "0123456789abcdef", "85e813540f0ab405"},
        {"RC2", "88bca90e90875a7f0f79c384627bafb2", "0000000000000000", "2269552ab0f85ca6"},
    };
    for (const auto& [name, key, plain, secret] : cases) {
        // ECB without padding shows the bare block: the result depends on nothing but key and
        // data.
        const Cipher cipher(name, FromHex(key), {}, CipherMode::ECB, PaddingMode::None);
        EXPECT_EQ(ToHex(cipher.Encrypt(FromHex(plain))), secret) << name;
        EXPECT_EQ(ToHex(cipher.Decrypt(FromHex(secret))), plain) << name;
    }
}

TEST(Cipher, PadsEveryLengthAndRefusesDamage)
{
    // 24 bytes are a valid key length for all three ciphers.
    const Bytes key(24, 'k');
    for (const char* name : {"AES", "3DES", "RC2"}) {
        for (const auto mode : {CipherMode::CBC, CipherMode::ECB, CipherMode::OFB, CipherMode::CFB}) {
            for (const auto padding : {PaddingMode::PKCS7, PaddingMode::ANSIX923, PaddingMode::ISO10126}) {
                const Cipher cipher(name, key, {}, mode, padding);
                // Includes nothing at all and whole blocks of 8 and 16 bytes, where padding still
                // has to add a full block. Otherwise the last data byte could be taken for
                // padding.
                for (const std::size_t length : {0, 1, 8, 16, 31}) {
                    const Bytes data(length, 'x');
                    const Bytes secret = cipher.Encrypt(data);
                    EXPECT_GT(secret.size(), length);
                    EXPECT_EQ(cipher.Decrypt(secret), data) << name;
                }
            }
        }
    }
    const Cipher cipher("AES", key);
    Bytes secret = cipher.Encrypt(Bytes(16));
    // The 16 zeros fill one block, so the next is all padding and ends in 16. The change turns
    // that into 69, more than a block can hold.
    secret[15] ^= 0x55;  // reaches the padding of the next block
    EXPECT_THROW(cipher.Decrypt(secret), CryptographicException);
    EXPECT_THROW(cipher.Decrypt(Bytes(15)), CryptographicException);
    // Even empty data encrypts to one block, so nothing at all can't be a result of Encrypt.
    EXPECT_THROW(cipher.Decrypt({}), CryptographicException);
    EXPECT_THROW(Cipher("RSA", key), ArgumentException);
    EXPECT_THROW(Cipher("AES", Bytes(15)), ArgumentException);
    // The start vector has to be as long as a block, 16 bytes for AES.
    EXPECT_THROW(Cipher("AES", key, Bytes(8)), ArgumentException);
    EXPECT_THROW(Cipher("AES", key, {}, CipherMode::CTS), NotSupportedException);
}
