/*
 * Turns the counts of a run into four separate bonuses, and scales a score by difficulty. Rates
 * are percentages, hence the divisions by 100. Where fractions are cut off is part of the result,
 * so the order of the steps matters.
 */
#include "game/rules/score.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace Orvane::Rules {

namespace {

constexpr float ForMembers[] = {1.0f, 1.5f, 1.75f, 2.0f};

std::int64_t Floor(float value) { return static_cast<std::int64_t>(std::floor(value)); }

}

RunScore ScoreOf(const RunCounts& run, const Models::ScoreData& values)
{
    RunScore score;
    score.AccumulatedScore = run.Points + std::int64_t{run.Rushes} * values.BossRushScore;
    // Without a maximum there is no share to compute, and the bonus stays 0.
    if (run.MaxHP > 0) {
        const float share = static_cast<float>(run.HP) / static_cast<float>(run.MaxHP);
        score.RemainingHPBonus = Floor(share * static_cast<float>(values.TeamMaxHPScore));
    }
    const auto forBoss = std::int64_t{run.BossHP} * values.BossHPRate / 100;
    // Five members count as four and none as one. 1000 BossHP at a rate of 150 with three members
    // gives 1500 * 1.75 = 2625.
    const int others = std::clamp(run.Members, 1, static_cast<int>(std::size(ForMembers))) - 1;
    score.DefeatBossBonus = Floor(ForMembers[others] * static_cast<float>(forBoss));
    // 2500 hundredths are 25 seconds, so 5000 points; a rate of 120 makes them 6000.
    const float seconds = static_cast<float>(std::max(run.TimeLeft, 0)) / 100;
    const float forTime = std::floor(std::sqrt(seconds) * 1000);
    score.TimeBonus = static_cast<std::int64_t>(forTime * static_cast<float>(values.ClearTimeRate) / 100);
    return score;
}

std::int64_t WithDifficulty(std::int64_t score, int difficulty, const Models::ScoreData& values)
{
    const auto& rates = values.DifficultyRate;
    if (rates.empty()) return score;
    return score * rates[std::clamp(difficulty, 1, static_cast<int>(rates.size())) - 1] / 100;
}

}
