/*
 * Lets a number of players live through their days for each skill, side by side, and prints three
 * tables per skill from their diaries. A running number stands for one player and tells both his
 * skill and his seed. His diary comes back as JSON text and is sorted in under his skill, and the
 * tables then show means over all diaries of that skill. Whatever is thrown on the way ends the
 * program with the message and the usage.
 */
#include <algorithm>
#include <cstdio>

#include "engine/core/exception.h"
#include "engine/core/json.h"
#include "tools/month/regular.h"
#include "tools/runner/command_line.h"
#include "tools/runner/side_by_side.h"

using namespace engine;
using namespace tools;

namespace {

constexpr const char* Usage =
    R"(month [--days 30] [--players 3] [--skill average,child] [--hours 20] [--runs 3] [--processes 4]

Lets players come back every day at these hours, so many runs each time, and prints what they find: how far they are
each day, what each quest of the story asked of them, and what came and went. Services, tables and runs are the real
ones; nobody spends money. The same numbers give the same tables.
)";

struct Options {
    int days = 30, players = 3, runs = 3, processes = 4;
    std::vector<std::string> skills{"average"};
    std::vector<int> hours{20};
};

Options Read(int count, char** words)
{
    Options options;
    ReadOptions(count, words,
                {{"--days", Into(options.days)},
                 {"--players", Into(options.players)},
                 {"--skill", Into(options.skills)},
                 {"--hours", Into(options.hours)},
                 {"--runs", Into(options.runs)},
                 {"--processes", Into(options.processes)}});
    // At least one process is needed to get anything done. The other numbers are taken as they are
    // given.
    options.processes = std::clamp(options.processes, 1, 64);
    return options;
}

template<class F> double Mean(const std::vector<Diary>& diaries, F of)
{
    double sum = 0;
    for (const auto& diary : diaries) sum += static_cast<double>(of(diary));
    // Without diaries the divisor is 1, so the mean is 0 and not a division by zero.
    return sum / static_cast<double>(std::max<std::size_t>(diaries.size(), 1));
}

void PrintDays(const std::vector<Diary>& diaries, int days)
{
    std::puts("day  runs  won  quests  story  player  party  power");
    for (int day = 0; day < days; ++day) {
        const auto mean = [&](auto member) {
            // Every diary needs an entry for each day printed here, or at() throws. Live writes
            // one per day, so both must be given the same number of days.
            return Mean(diaries, [&](const Diary& one) { return one.days.at(static_cast<std::size_t>(day)).*member; });
        };
        std::printf("%3d %5.1f %4.1f %7.1f %6.1f %7.1f %6.1f %6.0f\n", day + 1, mean(&Day::runs), mean(&Day::won),
                    mean(&Day::quests), mean(&Day::story), mean(&Day::player), mean(&Day::level), mean(&Day::power));
    }
}

// Who is held up for longer than an evening shows by the days that he spent in vain.
void PrintStory(const std::vector<Diary>& diaries)
{
    // Turns the diaries round, from quests by player to players by quest. A quest gets here with
    // at least one hurdle, which the search for the largest one below relies on.
    std::map<std::string, std::vector<Hurdle>> story;
    for (const auto& diary : diaries) {
        for (const auto& [quest, hurdle] : diary.story) story[quest].push_back(hurdle);
    }
    std::puts("quest       won  on day  runs: mean  most  days in vain: most  closed  weak  lost");
    for (const auto& [quest, hurdles] : story) {
        const auto won = std::ranges::count_if(hurdles, [](const Hurdle& one) { return one.won > 0; });
        // Sums over those who met the quest, but divides by whatever number is given. The day of
        // winning is divided by the winners, as the others hold a 0: days 4 and 6 and one player
        // who hasn't won give 5.0, not 3.3. The rest is divided by all players, so who never came
        // to the quest counts as 0.
        const auto mean = [&](auto member, auto among) {
            double sum = 0;
            for (const auto& one : hurdles) sum += one.*member;
            return sum / static_cast<double>(std::max<std::size_t>(static_cast<std::size_t>(among), 1));
        };
        const auto all = diaries.size();
        std::printf("%s %4td %7.1f %11.1f %5d %19d %7.1f %5.1f %5.1f\n", quest.c_str(), won, mean(&Hurdle::won, won),
                    mean(&Hurdle::runs, all), std::ranges::max(hurdles, {}, &Hurdle::runs).runs,
                    std::ranges::max(hurdles, {}, &Hurdle::Vain).Vain(), mean(&Hurdle::closed, all),
                    mean(&Hurdle::weak, all), mean(&Hurdle::lost, all));
    }
}

void PrintGoods(const std::vector<Diary>& diaries)
{
    std::map<std::string, Flow> sums;
    for (const auto& diary : diaries) {
        for (const auto& [name, flow] : diary.goods) {
            auto& sum = sums[name];
            sum = {sum.in + flow.in, sum.still + flow.still, sum.used + flow.used, sum.left + flow.left,
                   sum.wanted + flow.wanted};
        }
    }
    std::puts("      in    still     used     left   wanted  what");
    const auto players = static_cast<std::int64_t>(std::max<std::size_t>(diaries.size(), 1));
    for (const auto& [name, sum] : sums) {
        for (const auto count : {sum.in, sum.still, sum.used, sum.left, sum.wanted}) {
            // These are whole numbers with the fraction cut off: 7 among 2 players shows as 3. A
            // player who never had the thing still counts among them.
            std::printf("%8lld ", static_cast<long long>(count / players));
        }
        std::printf(" %s\n", name.c_str());
    }
}

}

int main(int count, char** words)
{
    try {
        const auto options = Read(count, words);
        std::vector<std::vector<Diary>> diaries(options.skills.size());
        const int skills = static_cast<int>(diaries.size());
        const auto live = [&](int number) {
            // With 2 skills, number 3 has the second skill and seed 2, and number 2 has the first
            // skill and seed 2. So the players of each skill get the same seeds and can be
            // compared.
            const auto& skill = options.skills[static_cast<std::size_t>(number % skills)];
            const auto seed = static_cast<std::uint64_t>(number / skills + 1);
            return ToJson(Live({skill, options.hours, options.runs, seed}, options.days));
        };
        SideBySide(options.processes, options.players * skills, live, [&](int number, const std::string& diary) {
            diaries[static_cast<std::size_t>(number % skills)].push_back(FromJson<Diary>(diary));
        });
        for (std::size_t i = 0; i < diaries.size(); ++i) {
            std::printf("\n%s, %zu players, %d runs at each of %zu hours\n", options.skills[i].c_str(),
                        diaries[i].size(), options.runs, options.hours.size());
            PrintDays(diaries[i], options.days);
            PrintStory(diaries[i]);
            PrintGoods(diaries[i]);
        }
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n%s", error.what(), Usage);
        return 1;
    }
}
