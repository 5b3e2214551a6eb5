#include "game/run/challenge_quest_settings.h"

#include "engine/app/content.h"
#include "engine/core/random.h"
#include "framework/core/random.h"

namespace Orvane {

using Value = ChallengeQuestSettings::Value;
using RateValue = ChallengeQuestSettings::RateValue;
using CountValue = ChallengeQuestSettings::CountValue;

FIELDS(Value, X)
FIELDS(RateValue, LeftText, RightText, NormaRate)
FIELDS(CountValue, LeftText, RightText, NormCount)
FIELDS(ChallengeQuestSettings, CoinLimits, EnemyLimits, JumpLimits, KnockbackLimits, LaneMoveLimits, BrakeLimits,
       DashLimits, ChallengeEndTiming)

namespace {

int DrawOne(const std::vector<Value>& values)
{
    return values.empty()
               ? 0
               : values[static_cast<std::size_t>(SharedRandom().Range(0, static_cast<int>(values.size())))].X;
}

int Share(int all, int percent) { return (all * percent + 99) / 100; }  // rounded up

std::string Text(const std::string& left, int norma, const std::string& right)
{
    return left + (norma < 1 ? "" : std::to_string(norma)) + right;
}

}

const ChallengeQuestSettings& ChallengeQuestSettings::Instance()
{
    return Settings<ChallengeQuestSettings>("Configurations/ChallengeQuestSettings");
}

std::string ChallengeQuestSettings::CreateNormaText(const TypeAndNorma& challenge) const
{
    const auto text = [&](const auto& entry) { return Text(entry.LeftText, challenge.Norma, entry.RightText); };
    switch (challenge.ChallengeType) {
        case ChallengeType::Coin:
            return text(CoinLimits);
        case ChallengeType::Enemy:
            return text(EnemyLimits);
        case ChallengeType::NoKnockback:
            return text(KnockbackLimits);
        case ChallengeType::NoJump:
            return text(JumpLimits);
        case ChallengeType::NoLane:
            return text(LaneMoveLimits);
        case ChallengeType::NoBrake:
            return text(BrakeLimits);
        case ChallengeType::NoDash:
            return text(DashLimits);
    }
    return {};
}

std::vector<ChallengeQuestSettings::TypeAndNorma> ChallengeQuestSettings::GetRandomChallenges(
    const Parameter& blocks) const
{
    std::vector<TypeAndNorma> all{{ChallengeType::NoKnockback, DrawOne(KnockbackLimits.NormCount)},
                                  {ChallengeType::NoJump, DrawOne(JumpLimits.NormCount)},
                                  {ChallengeType::NoLane, DrawOne(LaneMoveLimits.NormCount)},
                                  {ChallengeType::NoBrake, DrawOne(BrakeLimits.NormCount)},
                                  {ChallengeType::NoDash, DrawOne(DashLimits.NormCount)}};
    if (blocks.Coin > 0) all.push_back({ChallengeType::Coin, Share(blocks.Coin, DrawOne(CoinLimits.NormaRate))});
    if (blocks.Enemy > 0) all.push_back({ChallengeType::Enemy, Share(blocks.Enemy, DrawOne(EnemyLimits.NormaRate))});
    SharedRandom().Shuffle(all);
    all.resize(MAX_CHALLENGE_COUNT);
    return all;
}

}
