/*
 * Merges twice: Add joins speakers of the same text, and Tell joins texts of the same speakers
 * into lines for the record, in order of first appearance.
 */
#include "tests/support/chorus.h"

#include <algorithm>
#include <utility>

void Chorus::Add(const std::string& who, const std::string& what)
{
    const auto same = std::ranges::find(_parts, what, &Part::What);
    if (same == _parts.end() || who.empty()) {
        _parts.push_back({who, what});
    } else {
        same->Who += "+" + who;
    }
}

void Chorus::Tell(Record& record, const std::string& before)
{
    constexpr std::size_t longLine = 200;
    const auto parts = std::exchange(_parts, {});
    std::vector<Part> lines;
    for (const auto& [who, what] : parts) {
        // Names and the new separator don't count: 120 and 79 characters share a line, 120 and 80
        // don't.
        const auto open = std::ranges::find_if(
            lines, [&](const Part& line) { return line.Who == who && line.What.size() + what.size() < longLine; });
        if (open == lines.end()) {
            lines.push_back({who, what});
        } else {
            open->What += "; " + what;
        }
    }
    for (const auto& [who, what] : lines) record.Says(before + who + (who.empty() ? "" : ": ") + what);
}
