#pragma once

#include <string>
#include <vector>

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

// To reach a number, or to stay below one until the time is over.
ENUM(ChallengeType, Coin = 0, Enemy = 1, NoKnockback = 2, NoJump = 3, NoLane = 4, NoBrake = 5, NoDash = 6)

struct ChallengeQuestSettings {
    struct Value {  // of which one is drawn
        std::int32_t X = 0;
    };
    struct RateValue {  // percent of what the blocks hold
        std::string LeftText, RightText;
        std::vector<Value> NormaRate;
    };
    struct CountValue {
        std::string LeftText, RightText;
        std::vector<Value> NormCount;
    };
    struct TypeAndNorma {
        Orvane::ChallengeType ChallengeType = Orvane::ChallengeType::Coin;
        std::int32_t Norma = 0;
    };
    struct Parameter {  // what there is to gather and to defeat
        int Enemy = 0;
        int Coin = 0;
    };

    static constexpr int MAX_CHALLENGE_COUNT = 3;      // at once
    static constexpr int CHALLENGE_SECTION_COUNT = 3;  // in a run
    static constexpr float ONE_BLOCK_LENGTH = 100;

    RateValue CoinLimits, EnemyLimits;
    CountValue JumpLimits, KnockbackLimits, LaneMoveLimits, BrakeLimits, DashLimits;
    float ChallengeEndTiming = 0.9f;  // through the last block

    static const ChallengeQuestSettings& Instance();

    std::string CreateNormaText(const TypeAndNorma& challenge) const;
    std::vector<TypeAndNorma> GetRandomChallenges(const Parameter& blocks) const;
};

}
