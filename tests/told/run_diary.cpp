/*
 * Puts the run's time before each piece of news and hands it to the record; the Listed functions
 * join words or counts into one text for such lines.
 */
#include "tests/told/run_diary.h"

#include "engine/core/text.h"

using engine::Format;

void RunDiary::Tell(const std::string& what)
{
    _record.Says(Format("{0:F1} {1}", Now(), engine::Replace(what, "\n", "\n    ")));
}

std::string Listed(const std::vector<std::string>& words)
{
    std::string all;
    for (const auto& word : words) all += (all.empty() ? "" : ", ") + word;
    return all;
}

std::string Listed(const std::map<std::string, int>& counts)
{
    std::vector<std::string> words;
    for (const auto& [what, count] : counts) words.push_back(Format("{0} {1}", count, what));
    return Listed(words);
}
