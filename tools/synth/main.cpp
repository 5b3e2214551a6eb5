/*
 * Command line tool that reads settings, shared instruments and a sheet as JSON, renders the
 * sheet's sounds and writes one .acb file for each sound name. The inputs are parsed before the
 * folder is made, and rendering is finished before the first bank is written, so an input that is
 * refused leaves no new bank behind.
 */
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>

#include "engine/audio/bank_file.h"
#include "engine/core/exception.h"
#include "engine/core/json.h"
#include "tools/synth/render.h"

// Writes each sound of a description, with all its renderings, as a bank of its own into a folder.
namespace {

std::string ReadText(const char* path)
{
    // Binary mode hands on the bytes as they are, line ends included.
    std::ifstream file(path, std::ios::binary);
    if (!file) throw engine::IOException(std::string("can't read ") + path);
    return {std::istreambuf_iterator<char>(file), {}};
}

void Run(const char* settings, const std::filesystem::path& folder, const char* sheetFile, const char* instruments)
{
    const auto key =
        engine::BankKey::FromText(engine::FromJson<engine::BankSettings>(ReadText(settings), settings).Key);
    // The shared instruments come in the form of a sheet, of which the rest is dropped.
    const auto common = engine::FromJson<synth::Sheet>(ReadText(instruments), instruments).instruments;
    const auto sheet = engine::FromJson<synth::Sheet>(ReadText(sheetFile), sheetFile);
    std::filesystem::create_directories(folder);
    std::map<std::string, std::vector<engine::Sound>> banks;
    // Sounds of one name gather in one bank, in the order in which they were rendered. The name is
    // looked up before the sound is moved away.
    for (engine::Sound& sound : synth::Render(sheet, common)) banks[sound.name].push_back(std::move(sound));
    for (const auto& [name, renderings] : banks) engine::WriteBank(folder / (name + ".acb"), renderings, key);
}

}

int main(int count, char** arguments)
{
    // The program's own name counts as well, so 5 means four arguments.
    if (count != 5) {
        std::fprintf(stderr, "usage: synth SETTINGS FOLDER SHEET INSTRUMENTS\n");
        return 2;
    }
    try {
        Run(arguments[1], arguments[2], arguments[3], arguments[4]);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s: %s\n", arguments[3], error.what());
        return 1;
    }
}
