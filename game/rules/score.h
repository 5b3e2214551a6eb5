#pragma once

#include <cstdint>

#include "game/data/tables/quest_tables.h"

// What a run against a boss or up the tower scores. The run shows it and the services store it, from the same counts.
namespace Orvane::Rules {

struct RunCounts {
    std::int64_t Points = 0;  // for enemies, coins and lifts
    int Rushes = 0;
    int HP = 0;  // the party's at the end
    int MaxHP = 0;
    int Members = 1;  // who came through
    int BossHP = 0;
    int TimeLeft = 0;  // in hundredths of a second
};

struct RunScore {
    std::int64_t AccumulatedScore = 0;
    std::int64_t RemainingHPBonus = 0;
    std::int64_t DefeatBossBonus = 0;
    std::int64_t TimeBonus = 0;

    std::int64_t Sum() const { return AccumulatedScore + RemainingHPBonus + DefeatBossBonus + TimeBonus; }
};

RunScore ScoreOf(const RunCounts& run, const Models::ScoreData& values);

// As much more as the stage is difficult, from 1 on; beyond the table as for the nearest.
std::int64_t WithDifficulty(std::int64_t score, int difficulty, const Models::ScoreData& values);

}
