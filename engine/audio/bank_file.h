#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/audio/sound.h"

// The file of a sound bank: its cues, encrypted and signed with the key of the build, so that a damaged file is noticed
// before anything of it is used.
namespace engine {

struct BankKey {
    std::array<unsigned char, 32> bytes{};

    static BankKey FromText(std::string_view text);
};

// The settings "SoundBanks", which each build writes for itself.
struct BankSettings {
    std::string Key;  // 14 digits
};

void WriteBank(const std::filesystem::path& file, const std::vector<Sound>& cues, const BankKey& key);

std::vector<Sound> ReadBank(const std::filesystem::path& file, const BankKey& key);

// Reads a bank in steps, so that a long piece of music doesn't cost one frame all of its time.
class BankReader {
public:
    BankReader(const std::filesystem::path& file, const BankKey& key);  // throws IOException, as Read does
    ~BankReader();

    std::size_t Read(std::size_t most);  // yields how many bytes it took
    bool IsDone() const { return _read == _size; }
    std::vector<Sound> Cues();  // once done; throws FormatException when the file is damaged or the key another

private:
    struct Cipher;

    std::ifstream _file;
    std::unique_ptr<Cipher> _cipher;
    std::shared_ptr<std::vector<unsigned char>> _content;
    std::size_t _size = 0;
    std::size_t _read = 0;
};

}
