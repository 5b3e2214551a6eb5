#include "engine/audio/bank_file.h"

#include <openssl/evp.h>

#include <bit>
#include <cstring>

#include "engine/core/exception.h"
#include "engine/core/fields.h"

// Layout: mark, nonce, encrypted content, signature. The content: number of cues; for each its name's length and the
// name, rate, channels, frames, whether it is a ring; then from the next multiple of four on the blocks or packets of
// all cues in order.
namespace engine {

FIELDS(BankSettings, Key)

static_assert(std::endian::native == std::endian::little, "sound blocks are used as they lie in the file");

namespace {

constexpr std::string_view mark = "SKYBANK3";
constexpr std::size_t nonceSize = 12, signatureSize = 16;
constexpr std::size_t mostContent = 256u << 20;

using Nonce = std::array<unsigned char, nonceSize>;

template<class T> void Append(std::vector<unsigned char>& to, const T& value)
{
    const auto* bytes = reinterpret_cast<const unsigned char*>(&value);
    to.insert(to.end(), bytes, bytes + sizeof value);
}

std::size_t BytesOf(const Sound& cue, bool isRing)
{
    return isRing ? static_cast<std::size_t>(cue.frames / RingPacket::frames) * sizeof(RingPacket)
                  : static_cast<std::size_t>(cue.BlockCount()) * sizeof(SoundBlock);
}

std::vector<unsigned char> Pack(const std::vector<Sound>& cues)
{
    std::vector<unsigned char> content;
    Append(content, static_cast<std::uint32_t>(cues.size()));
    for (const Sound& cue : cues) {
        Append(content, static_cast<std::uint32_t>(cue.name.size()));
        content.insert(content.end(), cue.name.begin(), cue.name.end());
        Append(content, static_cast<std::uint32_t>(cue.rate));
        Append(content, static_cast<std::uint32_t>(cue.channels));
        Append(content, static_cast<std::uint32_t>(cue.frames));
        Append(content, static_cast<std::uint32_t>(cue.ring != nullptr));
    }
    content.resize((content.size() + 3) / 4 * 4);
    for (const Sound& cue : cues) {
        const auto* bytes = cue.ring ? reinterpret_cast<const unsigned char*>(cue.ring.get())
                                     : reinterpret_cast<const unsigned char*>(cue.blocks.get());
        content.insert(content.end(), bytes, bytes + BytesOf(cue, cue.ring != nullptr));
    }
    return content;
}

// Takes values from the front of a bank's content and never reads past its end.
class Parser {
public:
    explicit Parser(const std::vector<unsigned char>& content) : _content(content) {}

    std::uint32_t Number()
    {
        std::uint32_t value;
        std::memcpy(&value, Take(sizeof value), sizeof value);
        return value;
    }
    std::string Text(std::size_t size)
    {
        const unsigned char* at = Take(size);
        return {at, at + size};
    }
    const unsigned char* Take(std::size_t size)
    {
        if (size > _content.size() - _at) throw FormatException("the sound bank ends too early");
        return _content.data() + std::exchange(_at, _at + size);
    }
    void Align() { Take((4 - _at % 4) % 4); }

private:
    const std::vector<unsigned char>& _content;
    std::size_t _at = 0;
};

using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;
CipherContext NewContext() { return {EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free}; }

void Demand(int result)
{
    if (result != 1) throw InvalidOperationException("the cipher of the sound banks doesn't work");
}

}

BankKey BankKey::FromText(std::string_view text)
{
    static constexpr unsigned char salt[] = "sound bank";
    BankKey key;
    Demand(PKCS5_PBKDF2_HMAC(text.data(), static_cast<int>(text.size()), salt, sizeof salt, 10'000, EVP_sha256(),
                             static_cast<int>(key.bytes.size()), key.bytes.data()));
    return key;
}

struct BankReader::Cipher {
    CipherContext context = NewContext();
};

void WriteBank(const std::filesystem::path& file, const std::vector<Sound>& cues, const BankKey& key)
{
    std::vector<unsigned char> content = Pack(cues);

    // Drawn from the content: the same bank gives the same file, and no two contents share a nonce.
    std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
    Demand(EVP_Digest(content.data(), content.size(), digest.data(), nullptr, EVP_sha256(), nullptr));

    const CipherContext context = NewContext();
    int size = 0;
    std::array<unsigned char, signatureSize> signature;
    Demand(EVP_EncryptInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, key.bytes.data(), digest.data()));
    Demand(EVP_EncryptUpdate(context.get(), content.data(), &size, content.data(), static_cast<int>(content.size())));
    Demand(EVP_EncryptFinal_ex(context.get(), nullptr, &size));
    Demand(EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, signatureSize, signature.data()));

    std::ofstream out(file, std::ios::binary);
    out.write(mark.data(), mark.size());
    out.write(reinterpret_cast<const char*>(digest.data()), nonceSize);
    out.write(reinterpret_cast<const char*>(content.data()), static_cast<std::streamsize>(content.size()));
    out.write(reinterpret_cast<const char*>(signature.data()), signatureSize);
    if (!out.flush()) throw IOException("can't write " + file.string());
}

std::vector<Sound> ReadBank(const std::filesystem::path& file, const BankKey& key)
{
    BankReader reader(file, key);
    while (!reader.IsDone()) reader.Read(mostContent);
    return reader.Cues();
}

BankReader::BankReader(const std::filesystem::path& file, const BankKey& key)
    : _file(file, std::ios::binary), _cipher(std::make_unique<Cipher>())
{
    std::array<char, mark.size()> found{};
    Nonce nonce;
    _file.read(found.data(), found.size());
    _file.read(reinterpret_cast<char*>(nonce.data()), nonce.size());
    if (!_file) throw IOException("can't read " + file.string());
    if (std::string_view(found.data(), found.size()) != mark) throw IOException(file.string() + " is no sound bank");

    const auto size = std::filesystem::file_size(file);
    const auto around = mark.size() + nonceSize + signatureSize;
    if (size < around || size - around > mostContent) throw IOException(file.string() + " has no size of a sound bank");
    _size = size - around;
    _content = std::make_shared<std::vector<unsigned char>>(_size);
    Demand(EVP_DecryptInit_ex(_cipher->context.get(), EVP_aes_256_gcm(), nullptr, key.bytes.data(), nonce.data()));
}

BankReader::~BankReader() = default;

std::size_t BankReader::Read(std::size_t most)
{
    const std::size_t count = std::min(most, _size - _read);
    unsigned char* at = _content->data() + _read;
    if (!_file.read(reinterpret_cast<char*>(at), static_cast<std::streamsize>(count))) {
        throw IOException("the sound bank became shorter while it was read");
    }
    int size = 0;
    Demand(EVP_DecryptUpdate(_cipher->context.get(), at, &size, at, static_cast<int>(count)));
    _read += count;
    return count;
}

std::vector<Sound> BankReader::Cues()
{
    std::array<unsigned char, signatureSize> signature{};
    _file.read(reinterpret_cast<char*>(signature.data()), signature.size());
    int size = 0;
    EVP_CIPHER_CTX* context = _cipher->context.get();
    Demand(EVP_CIPHER_CTX_ctrl(context, EVP_CTRL_GCM_SET_TAG, signatureSize, signature.data()));
    if (!_file || EVP_DecryptFinal_ex(context, signature.data(), &size) != 1) {
        throw FormatException("the sound bank is damaged or was made with another key");
    }

    Parser parser(*_content);
    std::vector<Sound> cues;
    std::vector<bool> areRings;
    for (auto left = parser.Number(); left > 0; --left) {
        Sound& cue = cues.emplace_back();
        cue.name = parser.Text(parser.Number());
        cue.rate = static_cast<int>(parser.Number());
        cue.channels = static_cast<int>(parser.Number());
        cue.frames = parser.Number();
        const bool isRing = areRings.emplace_back(parser.Number() != 0);
        const bool playable =
            isRing ? cue.rate == RingPacket::rate && cue.channels == 2 && cue.frames % RingPacket::frames == 0
                   : cue.rate >= 8000 && cue.rate <= 96000 && (cue.channels == 1 || cue.channels == 2);
        if (!playable || cue.frames == 0) {
            throw FormatException("the sound bank holds a cue that can't be played: " + cue.name);
        }
    }
    parser.Align();
    for (std::size_t i = 0; i < cues.size(); ++i) {
        const unsigned char* bytes = parser.Take(BytesOf(cues[i], areRings[i]));
        if (areRings[i]) {
            cues[i].ring = {_content, reinterpret_cast<const RingPacket*>(bytes)};
        } else {
            cues[i].blocks = {_content, reinterpret_cast<const SoundBlock*>(bytes)};
        }
    }
    return cues;
}

}
