#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <optional>

#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "engine/rx/time.h"
#include "tools/journey/hand.h"
#include "tools/runner/quest_run.h"

// Each process plays its share of the runs and writes a line for each; whoever began them adds up. So a run that ends
// its process costs no other one, and is counted.

using namespace engine;
using namespace tools;

namespace {

constexpr const char* Usage =
    R"(balance [--runs 10] [--skill average,child] [--at 1,0.5,2] [--team 1,4] [--quests QST1001001,...] [--processes 4]
balance --quests QST1001001 --shots DIR [--every 5] [--from 150] [--delay 0.1] [--lost 40] [--who 2] [--after 8]

Plays quests as people do, without a picture, and prints a table of how they end: for each skill, at shares of the level
that the quest recommends, alone or in teams of so many. The same numbers give the same table. With --shots it draws
each hit of one run and what was seen half a second before, with --every also what is seen each so many seconds, and
with --from nothing before that second. Of a team, --delay keeps its words on the way for so long, --lost lets the last
member fall silent after so many seconds, --who tells whose game is drawn (0 is the host's), and --after goes on when
the run has ended.
)";

struct Options {
    int runs = 10;
    std::vector<std::string> skills{"average", "child"};
    std::vector<double> at{1};
    std::vector<int> teams{1};
    std::vector<std::string> quests;  // none: all
    int processes = 4;
    std::string shots;  // a folder; none: the table
    double every = 0, from = 0;
    double delay = 0, lost = 0, after = 0;
    int who = 0;
};

Options Read(int count, char** words)
{
    Options options;
    for (int i = 1; i < count; i += 2) {
        const std::string name = words[i];
        if (i + 1 == count) throw ArgumentException("unknown or without a value: " + name);
        const std::string value = words[i + 1];
        if (name == "--runs") {
            options.runs = ParseNumber<int>(value);
        } else if (name == "--skill") {
            options.skills = Split(value, ",");
        } else if (name == "--at") {
            options.at.clear();
            for (const auto& one : Split(value, ",")) options.at.push_back(ParseNumber<double>(one));
        } else if (name == "--team") {
            options.teams.clear();
            for (const auto& one : Split(value, ",")) options.teams.push_back(std::clamp(ParseNumber<int>(one), 1, 4));
        } else if (name == "--quests") {
            options.quests = Split(value, ",");
        } else if (name == "--processes") {
            options.processes = std::clamp(ParseNumber<int>(value), 1, 64);
        } else if (name == "--shots") {
            options.shots = value;
        } else if (name == "--every") {
            options.every = ParseNumber<double>(value);
        } else if (name == "--from") {
            options.from = ParseNumber<double>(value);
        } else if (name == "--delay") {
            options.delay = ParseNumber<double>(value);
        } else if (name == "--lost") {
            options.lost = ParseNumber<double>(value);
        } else if (name == "--after") {
            options.after = ParseNumber<double>(value);
        } else if (name == "--who") {
            options.who = std::clamp(ParseNumber<int>(value), 0, 3);
        } else {
            throw ArgumentException("there is no option " + name);
        }
    }
    return options;
}

// ---- What is played ----

struct Row {
    std::string quest, name, boss, skill;
    int level = 1, members = 1;
    std::vector<QuestReport> reports;
};

std::vector<Row> RowsOf(const Options& options)
{
    std::vector<Row> rows;
    for (const auto& quest : PlayableQuests()) {
        if (!options.quests.empty() && std::ranges::find(options.quests, quest.id) == options.quests.end()) continue;
        for (const auto& skill : options.skills) {
            for (const double share : options.at) {
                const int level = std::max(1, static_cast<int>(quest.level * share + 0.5));
                for (const int members : options.teams) {
                    rows.push_back({quest.id, quest.name, quest.boss, skill, level, members, {}});
                }
            }
        }
    }
    return rows;
}

void PlayShare(const std::vector<Row>& rows, const Options& options, int share, std::FILE* out)
{
    int number = 0;
    for (int seed = 1; seed <= options.runs; ++seed) {
        for (std::size_t i = 0; i < rows.size(); ++i) {
            if (number++ % options.processes != share) continue;
            const auto& row = rows[i];
            const auto report = Play({row.quest, row.level, row.members, row.skill, static_cast<std::uint64_t>(seed)});
            std::fprintf(out, "%zu %s\n", i, ToJson(report).c_str());
            std::fflush(out);
        }
    }
}

void PlayAll(std::vector<Row>& rows, const Options& options)
{
    std::vector<std::FILE*> results;
    for (int share = 0; share < options.processes; ++share) {
        int ends[2];
        if (pipe(ends) != 0) throw IOException("there are no more pipes");
        const pid_t player = fork();
        if (player < 0) throw IOException("there are no more processes");
        if (player == 0) {
            close(ends[0]);
            PlayShare(rows, options, share, fdopen(ends[1], "w"));
            std::exit(0);
        }
        close(ends[1]);
        results.push_back(fdopen(ends[0], "r"));
    }
    char* line = nullptr;
    std::size_t size = 0;
    for (auto* result : results) {
        while (getline(&line, &size, result) > 0) {
            char* report = nullptr;
            const auto row = std::strtoul(line, &report, 10);
            rows.at(row).reports.push_back(FromJson<QuestReport>(report));
        }
        std::fclose(result);
    }
    std::free(line);
    while (wait(nullptr) > 0) {
    }
}

// ---- Pictures ----

// What was seen before a hit is only known to matter after it: some pictures are drawn ahead and thrown away.
void Draw(const Row& row, const Options& options)
{
    CreateFolder(options.shots);
    const double apart = options.every > 0 ? std::min(0.5, options.every) : 0.5;
    std::string before;
    double last = -apart, lastKept = 0;
    const auto file = [&](const char* what) {
        return Format("{0}/{1}-{2}{3}.png", options.shots, row.quest, static_cast<int>(100000 + 100 * Time().real),
                      what);
    };
    std::optional<Hand> hand;
    const auto report = Play(
        {row.quest, row.level, row.members, row.skill, 1, options.delay, options.lost,
         std::min(options.who, row.members - 1), options.after},
        [&] {
            const double now = Time().real;
            if (!hand) hand.emplace([] {});
            if (now < options.from || now - last < apart) return;
            last = now;
            if (options.every > 0 && now - lastKept >= options.every) {
                lastKept = now;
                return hand->Shoot(file(""));
            }
            if (!before.empty()) RemoveFile(before);
            before = file("-before");
            hand->Shoot(before);
        },
        [&](const std::string& cause) {
            if (Time().real < options.from) return;
            hand->Shoot(file(("-" + cause.substr(cause.rfind('/') + 1)).c_str()));
            before.clear();
        });
    std::printf("%s: %s\n", row.quest.c_str(), ToJson(report).c_str());
}

// ---- The table ----

void Print(const Row& row, int runs)
{
    const auto count = static_cast<double>(std::max<std::size_t>(row.reports.size(), 1));
    const auto share = [&](QuestEnd end) {
        return 100 * static_cast<double>(std::ranges::count(row.reports, end, &QuestReport::end)) / count;
    };
    const auto mean = [&](auto member) {
        double sum = 0;
        for (const auto& one : row.reports) sum += static_cast<double>(one.*member);
        return sum / count;
    };
    std::map<std::string, float> harm;
    for (const auto& one : row.reports) {
        for (const auto& [cause, damage] : one.harm) harm[cause] += damage;
    }
    std::vector<std::pair<std::string, float>> causes(harm.begin(), harm.end());
    std::ranges::sort(causes, std::greater(), &std::pair<std::string, float>::second);
    std::string worst;
    for (std::size_t i = 0; i < std::min<std::size_t>(causes.size(), 3); ++i) {
        worst += Format(" {0} {1}%", causes[i].first, static_cast<int>(100 * causes[i].second / count + 0.5));
    }
    std::printf(
        "%s %3d %-8s %4d %4.0f %4.0f %4.0f %4.0f %5.0f %5.0f %6.2f %5.2f %5.1f %5.1f %6.0f %5.1f %5.1f %4.0f  %s |%s\n",
        row.quest.c_str(), row.level, row.skill.c_str(), row.members, share(QuestEnd::Won), share(QuestEnd::Fallen),
        share(QuestEnd::OutOfTime), share(QuestEnd::Stuck), mean(&QuestReport::seconds), mean(&QuestReport::fight),
        mean(&QuestReport::damage), mean(&QuestReport::fightDamage), mean(&QuestReport::hits),
        mean(&QuestReport::falls), mean(&QuestReport::coins), mean(&QuestReport::rushes), mean(&QuestReport::angers),
        100 * mean(&QuestReport::bossLife), row.boss.empty() ? "-" : row.boss.c_str(), worst.c_str());
    const int lost = runs - static_cast<int>(row.reports.size());
    if (lost > 0) std::printf("  %d runs ended without a report\n", lost);
}

}

int main(int count, char** words)
{
    try {
        const auto options = Read(count, words);
        auto rows = RowsOf(options);
        if (!options.shots.empty()) {
            for (const auto& row : rows) Draw(row, options);
            return 0;
        }
        PlayAll(rows, options);
        std::puts(
            "quest      lvl skill    team  won fell late stuck time fight damage there  hits falls  coins  rush anger "
            "left  boss | what hurt");
        for (const auto& row : rows) Print(row, options.runs);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n%s", error.what(), Usage);
        return 1;
    }
}
