#pragma once

#include <vector>

#include "engine/core/fields.h"
#include "engine/net/binary.h"
#include "framework/names.h"

namespace Orvane {

ENUM(DamageType, Weak = 0, Normal = 1, Resist = 2)  // what the taker is to the blow's attribute
ENUM(TrapType, None = 0, Trabasami = 1, Spark = 2, Bomb = 3)

// Where damage comes from: one bit for each source, so that a set of them is one as well.
enum class DamageSourceType : std::int32_t {
    None = 0,
    Zako = 1,  // an ordinary enemy
    Boss = 2,
    Trap = 4,
    Character = 8,
    Dot = 16,      // a bad status, over time
    Counter = 32,  // thrown back
    Fall = 64,
    SpecialAttack = 128,
    Enemy = Zako | Boss | Trap | SpecialAttack,
};
constexpr bool Overlap(DamageSourceType a, DamageSourceType b)
{
    return (static_cast<std::int32_t>(a) & static_cast<std::int32_t>(b)) != 0;
}
constexpr bool LiesIn(DamageSourceType source, DamageSourceType set)
{
    return (static_cast<std::int32_t>(source) & ~static_cast<std::int32_t>(set)) == 0;
}

// One hit.
struct DamageInfo {
    std::int32_t Damage = 0;
    Orvane::DamageType DamageType = Orvane::DamageType::Normal;
    DamageSourceType SourceType = DamageSourceType::None;
    bool IsActiveKnockBack = false;
    bool IsCritical = false;
    Orvane::TrapType TrapType = Orvane::TrapType::None;

    bool operator==(const DamageInfo&) const = default;
};

std::int32_t TotalDamage(const std::vector<DamageInfo>& infos);  // at most what the number holds

// As members send them. Readers throw a FormatException at whatever can't be a hit.
void Write(net::Writer& writer, const DamageInfo& info);
void Read(net::Reader& reader, DamageInfo& info);
void Write(net::Writer& writer, const std::vector<DamageInfo>& infos);
void Read(net::Reader& reader, std::vector<DamageInfo>& infos);

}
