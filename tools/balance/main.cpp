/*
 * Plays many runs of quests and prints how they end, or draws pictures of single runs. The command
 * line becomes Options, and these are multiplied out into rows of quest, skill, level and team.
 * PlayAll fills the rows with reports from several processes, and the Print functions only read
 * them, so it has to come first. With a folder for pictures each row is played once by Draw
 * instead, and no table is made.
 */
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <optional>

#include "engine/core/exception.h"
#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/rx/time.h"
#include "tools/journey/hand.h"
#include "tools/runner/command_line.h"
#include "tools/runner/quest_run.h"
#include "tools/runner/side_by_side.h"

using namespace engine;
using namespace tools;

namespace {

constexpr const char* Usage =
    R"(balance [--runs 10] [--skill average,child] [--at 1,0.5,+3] [--team 1,4] [--quests QST1001001,...]
        [--party CHR2069001,...] [--processes 4]
balance --by blocks|attacks|heroes ...
balance --quests QST1001001 --shots DIR [--every 5] [--from 150] [--delay 0.1] [--lost 40] [--who 2] [--after 8]

Plays quests as people do, without a picture, and prints a table of how they end: for each skill, at shares of the level
that the quest recommends or so many levels above it, alone or in teams of so many. The same numbers give the same
table. "way" and "boss" are what each of them took of all life, in percent; "busy" is how often a second one swipes or
taps on the way.

With --by blocks it also tells what each block of the courses costs who passes it, with --by attacks what each attack took
of all life in a run. With --by heroes parties are drawn by lot, and it tells how often each hero won. With --shots it draws each hit of one run and what was seen half a second before,
with --every also what is seen each so many seconds, and with --from nothing before that second. Of a team, --delay
keeps its words on the way for so long, --lost lets the last member fall silent after so many seconds, --who tells whose
game is drawn (0 is the host's), and --after goes on when the run has ended.
)";

// The defaults hold for whatever the command line doesn't name.
struct Options {
    int runs = 10;
    std::vector<std::string> skills{"average", "child"};
    std::vector<std::string> at{"1"};
    std::vector<int> teams{1};
    std::vector<std::string> quests;  // none: all
    std::vector<std::string> party;   // none: those with whom everybody begins
    int processes = 4;
    std::string by;     // "blocks", "attacks" or "heroes"; none: quests
    std::string shots;  // a folder; none: the table
    double every = 0, from = 0;
    // These three and who only matter to Draw; the runs for the tables don't get them.
    double delay = 0, lost = 0, after = 0;
    int who = 0;
};

Options Read(int count, char** words)
{
    Options options;
    ReadOptions(count, words,
                {{"--runs", Into(options.runs)},
                 {"--skill", Into(options.skills)},
                 {"--at", Into(options.at)},
                 {"--team", Into(options.teams)},
                 {"--quests", Into(options.quests)},
                 {"--party", Into(options.party)},
                 {"--processes", Into(options.processes)},
                 {"--by", Into(options.by)},
                 {"--shots", Into(options.shots)},
                 {"--every", Into(options.every)},
                 {"--from", Into(options.from)},
                 {"--delay", Into(options.delay)},
                 {"--lost", Into(options.lost)},
                 {"--who", Into(options.who)},
                 {"--after", Into(options.after)}});
    // A team of 0 is played as 1 and one of 6 as 4. The member to be shown is limited later in
    // Draw, since that depends on the team of each row.
    for (int& members : options.teams) members = std::clamp(members, 1, 4);
    options.processes = std::clamp(options.processes, 1, 64);
    return options;
}

// ---- What is played ----

struct Row {
    std::string quest, name, boss, skill;
    int level = 1, members = 1;
    // One for each run that came back, so there may be fewer than were asked for.
    std::vector<QuestReport> reports;
};

// "+3" on a recommended 20 gives 23. Anything else is a share, rounded to the nearest level: "0.5"
// of 15 is 7.5 and gives 8. A tiny share still gives level 1.
int LevelAt(int recommended, const std::string& at)
{
    if (at.starts_with('+')) return recommended + ParseNumber<int>(at.substr(1));
    return std::max(1, static_cast<int>(recommended * ParseNumber<double>(at) + 0.5));
}

// Makes a row for each combination: two skills, two levels and two teams are eight rows for a
// quest. They keep the order of PlayableQuests, not that of the command line.
std::vector<Row> RowsOf(const Options& options)
{
    std::vector<Row> rows;
    for (const auto& quest : PlayableQuests()) {
        // An id that no playable quest has makes no row.
        if (!options.quests.empty() && std::ranges::find(options.quests, quest.id) == options.quests.end()) continue;
        for (const auto& skill : options.skills) {
            for (const auto& at : options.at) {
                const int level = LevelAt(quest.level, at);
                for (const int members : options.teams) {
                    rows.push_back({quest.id, quest.name, quest.boss, skill, level, members, {}});
                }
            }
        }
    }
    return rows;
}

// The same three for the same run, so that what they are compared by can be played again.
std::vector<std::string> DrawHeroes(int run)
{
    // Read once and kept, as this is called for each run.
    static const auto all = PlayableHeroes();
    RandomSource dice(static_cast<std::uint64_t>(run));
    std::vector<std::string> left, drawn;
    for (const auto& hero : all) left.push_back(hero.id);
    // Whoever is drawn leaves the list, so the three differ. It takes at least three playable
    // heroes.
    while (drawn.size() < 3) {
        const auto next = left.begin() + dice.Range(0, static_cast<int>(left.size()));
        // Copied before the erase, which ends the life of the iterator.
        drawn.push_back(*next);
        left.erase(next);
    }
    return drawn;
}

// Numbers all runs through, so that one number tells both row and seed. With 3 rows, number 7 is
// the row at index 1 (7 % 3) with seed 3 (7 / 3 + 1). Each row meets the same seeds, and what
// differs between rows is therefore not the luck of the seed.
void PlayAll(std::vector<Row>& rows, const Options& options)
{
    const int count = static_cast<int>(rows.size());
    const auto play = [&](int number) {
        const auto& row = rows[static_cast<std::size_t>(number % count)];
        QuestRun run{row.quest, row.level, row.members, row.skill, static_cast<std::uint64_t>(number / count + 1)};
        // Heroes are drawn by the number and not by the seed, so rows with the same seed get
        // parties of their own. A party from the command line doesn't count then.
        run.heroes = options.by == "heroes" ? DrawHeroes(number) : options.party;
        // The report travels as text, which can pass from one process to another, and is read
        // again where the rows are.
        return ToJson(Play(run));
    };
    SideBySide(options.processes, options.runs * count, play, [&](int number, const std::string& report) {
        rows[static_cast<std::size_t>(number % count)].reports.push_back(FromJson<QuestReport>(report));
    });
}

// ---- Pictures ----

// What was seen before a hit is only known to matter after it: some pictures are drawn ahead and thrown away.
void Draw(const Row& row, const Options& options)
{
    CreateFolder(options.shots);
    // Pictures are taken at least every half second, and more often if asked for: 5 leaves it at
    // 0.5, and 0.2 makes it 0.2.
    const double apart = options.every > 0 ? std::min(0.5, options.every) : 0.5;
    std::string before;
    // Set back by one step, so that the first picture needn't wait.
    double last = -apart, lastKept = 0;
    const auto file = [&](const char* what) {
        // The added 100000 keeps the number at six digits, so that names sort by time: second 12.5
        // becomes 101250.
        return Format("{0}/{1}-{2}{3}.png", options.shots, row.quest, static_cast<int>(100000 + 100 * Time().real),
                      what);
    };
    std::optional<Hand> hand;
    const auto look = [&] {
        const double now = Time().real;
        // Made in the first frame, when Play has a game to look at. This stands before the test
        // for the starting second, because keep uses the hand without asking whether there is one.
        if (!hand) hand.emplace([] {});
        if (now < options.from || now - last < apart) return;
        last = now;
        if (options.every > 0 && now - lastKept >= options.every) {
            lastKept = now;
            // A picture of the regular series has no suffix and is never removed; the one drawn
            // ahead stays as it was.
            return hand->Shoot(file(""));
        }
        // No hit has come since the last picture drawn ahead, so it goes and the new one takes its
        // place.
        if (!before.empty()) RemoveFile(before);
        before = file("-before");
        hand->Shoot(before);
    };
    const auto keep = [&](const std::string& cause) {
        if (Time().real < options.from) return;
        // Only what follows the last slash goes into the name, as a slash would point to another
        // folder. Without one rfind gives npos, and adding 1 makes that 0, so the whole cause is
        // used.
        hand->Shoot(file(("-" + cause.substr(cause.rfind('/') + 1)).c_str()));
        // Forgetting the name is what keeps the picture, since look removes the one that is named
        // here.
        before.clear();
    };
    const auto report = Play({.quest = row.quest,
                              .level = row.level,
                              .members = row.members,
                              .skill = row.skill,
                              .heroes = options.party,
                              .delay = options.delay,
                              .lostAt = options.lost,
                              .shown = std::clamp(options.who, 0, row.members - 1),
                              .after = options.after},
                             {.eachFrame = look, .onHit = keep});
    std::printf("%s: %s\n", row.quest.c_str(), ToJson(report).c_str());
}

// ---- The tables ----

std::string WorstOf(const std::vector<QuestReport>& reports, std::size_t most)
{
    std::map<std::string, float> harm;
    for (const auto& one : reports) {
        for (const auto& [cause, damage] : one.harm) harm[cause] += damage;
    }
    std::vector<std::pair<std::string, float>> causes(harm.begin(), harm.end());
    std::ranges::sort(causes, std::greater(), &std::pair<std::string, float>::second);
    // Taking the smaller number matters, because resize would fill up a short list with empty
    // causes.
    causes.resize(std::min(causes.size(), most));
    std::string worst;
    for (const auto& [cause, damage] : causes) {
        // Divided by all runs, also those without this cause: half a life lost in one run of ten
        // is 5%. Without reports there are no causes, so nothing is divided by 0.
        const float share = 100 * damage / static_cast<float>(reports.size());
        worst += Format(" {0} {1}%", cause, static_cast<int>(share + 0.5f));
    }
    return worst;
}

void Print(const Row& row, int runs)
{
    // At least 1, so that a row without reports prints zeros.
    const auto count = static_cast<double>(std::max<std::size_t>(row.reports.size(), 1));
    const auto share = [&](QuestEnd end) {
        return 100 * static_cast<double>(std::ranges::count(row.reports, end, &QuestReport::end)) / count;
    };
    // Takes a pointer to a member, so that one function serves for whole numbers and fractions
    // alike.
    const auto mean = [&](auto member) {
        double sum = 0;
        for (const auto& one : row.reports) sum += static_cast<double>(one.*member);
        return sum / count;
    };
    // The damage of a report includes that of the fight: 0.5 in all with 0.2 in the fight is 30
    // for the way and 20 for the boss.
    const double fight = mean(&QuestReport::fightDamage), way = mean(&QuestReport::damage) - fight;
    // The widths belong to the heading in PrintQuests and have to change together with it.
    std::printf(
        "%s %3d %5.0f %-8s %4d %4.0f %4.0f %4.0f %4.0f %5.0f %5.0f %4.0f %5.0f %5.2f %5.1f %5.1f %6.0f %5.1f %5.1f "
        "%4.0f  %s |%s\n",
        row.quest.c_str(), row.level, mean(&QuestReport::power), row.skill.c_str(), row.members, share(QuestEnd::Won),
        share(QuestEnd::Fallen), share(QuestEnd::OutOfTime), share(QuestEnd::Stuck), mean(&QuestReport::seconds),
        mean(&QuestReport::fight), 100 * way, 100 * fight, mean(&QuestReport::busy), mean(&QuestReport::hits),
        mean(&QuestReport::falls), mean(&QuestReport::coins), mean(&QuestReport::rushes), mean(&QuestReport::angers),
        100 * mean(&QuestReport::bossLife), row.boss.empty() ? "-" : row.boss.c_str(), WorstOf(row.reports, 3).c_str());
    // Those runs aren't part of the shares above, which count only the reports that came.
    const int lost = runs - static_cast<int>(row.reports.size());
    if (lost > 0) std::printf("  %d runs ended without a report\n", lost);
}

void PrintQuests(const std::vector<Row>& rows, int runs)
{
    std::puts(
        "quest      lvl power skill    team  won fell late stuck time fight  way  boss  busy  hits falls  coins  rush "
        "anger "
        "left  boss | what hurt");
    for (const auto& row : rows) Print(row, runs);
}

void PrintBlocks(const std::vector<Row>& rows, const std::vector<std::string>& skills)
{
    std::map<std::string, std::map<std::string, BlockToll>> all;
    for (const auto& row : rows) {
        for (const auto& report : row.reports) {
            for (const auto& [name, toll] : report.blocks) {
                // Adds up passes from all quests, levels and teams of a skill, so a block weighs
                // by how often it was passed and not by the number of runs.
                auto& sum = all[name][row.skill];
                sum.passes += toll.passes;
                sum.errors += toll.errors;
                sum.damage += toll.damage;
            }
        }
    }
    std::printf("%-32s", "a pass of");
    // Each skill takes 24 characters here, as do its two numbers below.
    for (const auto& skill : skills) std::printf("%10s: errors  life", skill.c_str());
    std::puts("  passes");
    for (auto& [name, tolls] : all) {
        std::printf("%-32s", name.c_str());
        int passes = 0;
        for (const auto& skill : skills) {
            // Looking up a skill that never met the block adds an empty toll, which is why the
            // loop can't be over constant entries.
            const auto& toll = tolls[skill];
            // Keeps such an empty toll from dividing by 0.
            const float each = static_cast<float>(std::max(toll.passes, 1));
            std::printf("%18.2f %4.0f%%", static_cast<float>(toll.errors) / each, 100 * toll.damage / each);
            passes += toll.passes;
        }
        std::printf("  %6d\n", passes);
    }
}

void PrintAttacks(const std::vector<Row>& rows, const std::vector<std::string>& skills)
{
    std::map<std::string, std::map<std::string, double>> all;  // by quest and attack, then by skill
    for (const auto& row : rows) {
        for (const auto& report : row.reports) {
            for (const auto& [cause, damage] : report.harm) {
                // Dividing by the reports of the row makes the sum over them a mean for one run.
                // Quest and cause form one key, so the attacks of a quest are listed together.
                all[row.quest + " " + cause][row.skill] += 100 * damage / static_cast<double>(row.reports.size());
            }
        }
    }
    for (const auto& skill : skills) std::printf("%10s", skill.c_str());
    std::puts("  percent of all life in a run");
    for (auto& [attack, costs] : all) {
        for (const auto& skill : skills) std::printf("%10.1f", costs[skill]);
        std::printf("  %s\n", attack.c_str());
    }
}

void PrintHeroes(const std::vector<Row>& rows)
{
    struct Record {
        int runs = 0, won = 0;
    };
    std::map<std::string, Record> records;
    for (const auto& row : rows) {
        for (const auto& report : row.reports) {
            // A run counts for each hero of its party, and so does a win; the runs in the table
            // add up to more than were played.
            for (const auto& id : report.heroes) {
                ++records[id].runs;
                records[id].won += report.end == QuestEnd::Won;
            }
        }
    }
    std::puts("rarity  runs  won  hero");
    // Goes through all playable heroes and not through the records, so one who was never drawn is
    // listed too, with 0 runs and 0%.
    for (const auto& hero : PlayableHeroes()) {
        const auto& [runs, won] = records[hero.id];
        std::printf("%6d %5d %3.0f%%  %s\n", hero.rarity, runs, 100.0 * won / std::max(runs, 1), hero.name.c_str());
    }
}

}

int main(int count, char** words)
{
    try {
        const auto options = Read(count, words);
        auto rows = RowsOf(options);
        if (!options.shots.empty()) {
            // One run for each row, one after the other in this process.
            for (const auto& row : rows) Draw(row, options);
            return 0;
        }
        PlayAll(rows, options);
        // The table of quests comes in any case, and what --by asks for follows below it.
        PrintQuests(rows, options.runs);
        if (options.by == "blocks") PrintBlocks(rows, options.skills);
        if (options.by == "attacks") PrintAttacks(rows, options.skills);
        if (options.by == "heroes") PrintHeroes(rows);
    } catch (const std::exception& error) {
        // Any exception ends up here, from a wrong word on the command line as well as from a run,
        // and is followed by the usage.
        std::fprintf(stderr, "%s\n%s", error.what(), Usage);
        return 1;
    }
}
