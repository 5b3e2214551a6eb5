#include "game/combat/damage_info.h"

#include <limits>

#include "engine/core/numbers.h"
#include "game/combat/wire_enum.h"

namespace Orvane {

namespace {

constexpr std::int16_t KnockBack = 1;
constexpr std::int16_t Critical = 2;
constexpr std::int32_t AllSources = 255;
constexpr std::size_t MostHits = std::numeric_limits<std::int16_t>::max();

}

std::int32_t TotalDamage(const std::vector<DamageInfo>& infos)
{
    double total = 0;
    for (const auto& info : infos) total += info.Damage;
    return ToInt32(total);
}

void Write(net::Writer& writer, const DamageInfo& info)
{
    writer.Int32(info.Damage);
    WriteEnum(writer, info.DamageType);
    WriteEnum(writer, info.SourceType);
    WriteEnum(writer, info.TrapType);
    writer.Int16(
        static_cast<std::int16_t>((info.IsActiveKnockBack ? KnockBack : 0) | (info.IsCritical ? Critical : 0)));
}

void Read(net::Reader& reader, DamageInfo& info)
{
    info.Damage = reader.Int32();
    if (info.Damage < 0) throw FormatException("a hit never heals");
    ReadEnum(reader, info.DamageType);
    const auto source = reader.Int16();
    if (source & ~AllSources) throw FormatException("damage from nowhere");
    info.SourceType = static_cast<DamageSourceType>(source);
    ReadEnum(reader, info.TrapType);
    const auto flags = reader.Int16();
    info.IsActiveKnockBack = flags & KnockBack;
    info.IsCritical = flags & Critical;
}

void Write(net::Writer& writer, const std::vector<DamageInfo>& infos)
{
    const auto count = std::min(infos.size(), MostHits);
    writer.Int16(static_cast<std::int16_t>(count));
    for (std::size_t i = 0; i < count; ++i) Write(writer, infos[i]);
}

void Read(net::Reader& reader, std::vector<DamageInfo>& infos)
{
    const auto count = reader.Int16();
    if (count < 0) throw FormatException("fewer than no hits");
    infos.clear();
    for (int i = 0; i < count; ++i) Read(reader, infos.emplace_back());  // grows only as far as the bytes reach
}

}
