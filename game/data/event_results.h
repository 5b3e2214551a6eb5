#pragma once

#include <numeric>

#include "game/data/server/run.h"

// What the result screen tells of a run in an event.
namespace Orvane {

struct TowerResultData {
    Server::TowerEventResult Result;
    std::int64_t RushDamage = 0;
};

// The treasures that the run brought, and the medals that the server gave for them.
struct TreasureHunterResultData {
    std::vector<int> StageItemCounts;  // small, medium and large ones
    Server::TreasureHunterResult Result;

    const std::vector<int>& MedalItemCounts() const { return Result.BaseMedalCounts; }  // for each size
    int Rank() const { return Result.Rank; }
    float RankCoefficient() const { return Coefficient(Result.ClearTimeBonus); }
    float EventCoefficient() const { return Coefficient(Result.EventBonus); }
    float MultiCoefficient() const { return Coefficient(Result.MultiBonus); }
    int TotalMedalItemCount() const { return std::accumulate(MedalItemCounts().begin(), MedalItemCounts().end(), 0); }
    int TotalBonusMedalCount() const { return Result.TotalMedalCount - TotalMedalItemCount(); }

private:
    static float Coefficient(int percent) { return static_cast<float>(percent + 100) / 100; }
};

}
