/*
 * Compares the collected lines with the stored ones when the record goes out of scope, or writes
 * them to the file if RECORD is in the environment, whatever its value.
 */
#include "tests/support/record.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <sstream>
#include <vector>

#include "engine/core/files.h"

namespace {

std::vector<std::string> LinesOf(const std::string& text)
{
    std::vector<std::string> lines;
    std::istringstream stream(text);
    for (std::string line; std::getline(stream, line);) lines.push_back(line);
    return lines;
}

}

Record::~Record()
{
    const auto path = "tests/records/" + _name + ".txt";
    if (std::getenv("RECORD")) {
        engine::WriteFile(path, _told);
        return;
    }
    // A missing file counts as empty, so a first run fails if anything was told.
    const auto known = LinesOf(engine::FileExists(path) ? engine::ReadFile(path) : ""), told = LinesOf(_told);
    const auto [before, now] = std::ranges::mismatch(known, told);
    if (before == known.end() && now == told.end()) return;

    constexpr std::ptrdiff_t shown = 5;
    std::string difference;
    for (auto line = now - std::min(shown, now - told.begin()); line != now; ++line) difference += "  " + *line + "\n";
    for (auto line = before; line != known.end() && line - before < shown; ++line) difference += "- " + *line + "\n";
    for (auto line = now; line != told.end() && line - now < shown; ++line) difference += "+ " + *line + "\n";
    ADD_FAILURE() << path << " differs from line " << now - told.begin() + 1 << " on:\n"
                  << difference << "If that is meant, run the test with RECORD=1 and read the whole difference.";
}
