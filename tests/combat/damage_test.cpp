/*
 * Checks the amounts that DamageCalculator works out and what becomes of them once they are
 * applied to a combatant. Plain supplies round rates without chance and Raise makes state records;
 * the formula tests put such records on the hero or the enemy of a fresh Arena and compare whole
 * points. Other tests use the shared Instance for its random spread, or apply events to see how
 * damage is reflected and how amounts are replaced.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/core/random.h"
#include "game/combat/damage_calculator.h"
#include "tests/support/arena.h"

using namespace Orvane;
using Models::Attributes;

namespace {

// Round figures and no chance.
DamageCalculator Plain()
{
    // A critical rate of -1 is out of reach for chance, and a raise of 3 makes it certain. Equal
    // RandomMin and RandomMax take the spread away.
    return {.AttackerATKRate = 2,
            .DefenderDEFRate = 1,
            .AttributeMinAdd = 0.5f,
            .AttributeMaxAdd = 2,
            .CriticalRate = -1,
            .CriticalDamageAdd = 3,
            .RandomMin = 1,
            .RandomMax = 1,
            .AllOutDamageRate = 1,
            .ContactDamageRate = 1};
}

// param is an int because its meaning depends on the state type: a ParamType for Buff and Debuff,
// an element for DamageUp and DamageCut.
StateSerializeObject Raise(StateType type, int param, float value)
{
    return {.Value = value, .StateType = type, .ParamType = static_cast<std::int16_t>(param)};
}

}

// A hero of attack 100 strikes an enemy of defence 20: 180 and the one point that every blow adds.
TEST(Damage, FollowsTheFormula)
{
    struct Case {
        const char* what;
        int damage;
        Blow blow;
        std::vector<StateSerializeObject> ofHero = {}, ofEnemy = {};
        Attributes enemy = Attributes::Nothing;
        bool isCritical = false;
    };
    const auto buff = [](ParamType param, float value) {
        return Raise(StateType::Buff, static_cast<int>(param), value);
    };
    const auto lower = [](ParamType param, float value) {
        return Raise(StateType::Debuff, static_cast<int>(param), value);
    };
    // DamageUp and DamageCut count for the element in param, so fire + 1 leaves a burning blow at
    // 181. Raises add up: 180 × (1 + 0.5 + 0.25) + 1 = 316. A cut also takes from the added point,
    // 181 × 0.5 = 90, and cuts of 0.5 and 0.7 together stop at 0.
    constexpr int fire = static_cast<int>(Attributes::Fire);
    const Blow burning{.Attribute = Attributes::Fire};
    // Bare is 100 × 2 - 20 × 1 = 180, plus 1. Buffs change one side before the subtraction: attack
    // 150 gives 280 + 1, and defence 20 × 21 exceeds 200 and leaves just the 1. A critical blow
    // multiplies by 3, raised by 3.5, softened by 2.5. Resistance stops at nine tenths, 18 + 1,
    // and penetration beyond it adds nothing. SimpleDamageUp multiplies, 1.1 × 1.2, where a sum
    // would give 235.
    const Case cases[] = {
        {"bare", 181, {}},
        {"half as strong", 91, {.SkillRate = 0.5f}},
        {"against a weak one", 361, burning, {}, {}, Attributes::Tree},
        {"against a strong one", 91, burning, {}, {}, Attributes::Water},
        {"raised attack", 281, {}, {buff(ParamType::ATK, 0.5f)}},
        {"raised defence beyond reach", 1, {}, {}, {buff(ParamType::DEF, 20)}},
        {"lowered attack", 81, {}, {lower(ParamType::ATK, 0.5f)}},
        {"lowered defence", 191, {}, {}, {lower(ParamType::DEF, 0.5f)}},
        {"critical", 541, {}, {buff(ParamType::CriticalRate, 3)}, {}, Attributes::Nothing, true},
        {"critical and harder",
         631,
         {},
         {buff(ParamType::CriticalRate, 3), buff(ParamType::CriticalDamageRate, 0.5f)},
         {},
         Attributes::Nothing,
         true},
        {"critical, but softened",
         451,
         {},
         {buff(ParamType::CriticalRate, 3)},
         {buff(ParamType::CriticalDamageResistRate, 0.5f)},
         Attributes::Nothing,
         true},
        {"not critical, since he resists",
         181,
         {},
         {buff(ParamType::CriticalRate, 3)},
         {buff(ParamType::CriticalRateResist, 3)}},
        {"resisted", 91, burning, {}, {buff(ParamType::FireAttributeResist, 0.5f)}},
        {"resisted, but pierced",
         181,
         burning,
         {buff(ParamType::FireAttributePenetration, 0.9f)},
         {buff(ParamType::FireAttributeResist, 0.5f)}},
        {"resisted with all might", 19, burning, {}, {buff(ParamType::FireAttributeResist, 9)}},
        {"damage up", 271, burning, {Raise(StateType::DamageUp, fire, 0.5f)}},
        {"damage up twice",
         316,
         burning,
         {Raise(StateType::DamageUp, fire, 0.5f), Raise(StateType::DamageUp, fire, 0.25f)}},
        {"damage up of another element", 181, burning, {Raise(StateType::DamageUp, fire + 1, 0.5f)}},
        {"damage cut", 90, burning, {}, {Raise(StateType::DamageCut, fire, 0.5f)}},
        {"damage cut twice",
         0,
         burning,
         {},
         {Raise(StateType::DamageCut, fire, 0.5f), Raise(StateType::DamageCut, fire, 0.7f)}},
        {"flat twice", 238, {}, {Raise(StateType::SimpleDamageUp, 0, 0.1f), Raise(StateType::SimpleDamageUp, 0, 0.2f)}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        Arena arena;
        arena.enemy->master->Attributes = one.enemy;
        for (auto record : one.ofHero) arena.Put(record);
        for (auto record : one.ofEnemy) {
            // The record has no Time, so it is made permanent to be still there when the blow is
            // struck.
            record.IsPermanent = true;
            arena.enemy->states.AddState(arena.Enemy(), State::CreateState(record));
        }
        const auto info = Plain().CalculateNormalDamage(arena.Hero(), arena.Enemy(), one.blow);
        EXPECT_EQ(info.Damage, one.damage);
        EXPECT_EQ(info.IsCritical, one.isCritical);
        EXPECT_EQ(info.SourceType, DamageSourceType::Character);
    }
}

// Each element and each weapon has a resistance of its own, and a way through it.
TEST(Damage, IsResistedByItsOwnKindAlone)
{
    using enum ParamType;
    using Models::WeaponType;
    const struct {
        Blow blow;
        ParamType resistance, penetration;
    } kinds[] = {
        {{.Attribute = Attributes::Fire}, FireAttributeResist, FireAttributePenetration},
        {{.Attribute = Attributes::Water}, WaterAttributeResist, WaterAttributePenetration},
        {{.Attribute = Attributes::Tree}, TreeAttributeResist, TreeAttributePenetration},
        {{.Attribute = Attributes::Light}, LightAttributeResist, LightAttributePenetration},
        {{.Attribute = Attributes::Darkness}, DarknessAttributeResist, DarknessAttributePenetration},
        {{.Weapon = WeaponType::Slash}, SlashWeaponResist, SlashWeaponPenetration},
        {{.Weapon = WeaponType::Strike}, StrikeWeaponResist, StrikeWeaponPenetration},
        {{.Weapon = WeaponType::Thrust}, ThrustWeaponResist, ThrustWeaponPenetration},
        {{.Weapon = WeaponType::Magical}, MagicalWeaponResist, MagicalWeaponPenetration},
    };
    // A new Arena for each kind, since the permanent resistance of the one before would otherwise
    // count too.
    for (const auto& resisted : kinds) {
        Arena arena;
        const auto damage = [&](const Blow& blow) {
            return Plain().CalculateNormalDamage(arena.Hero(), arena.Enemy(), blow).Damage;
        };
        auto record = Raise(StateType::Buff, static_cast<int>(resisted.resistance), 0.5f);
        record.IsPermanent = true;
        arena.enemy->states.AddState(arena.Enemy(), State::CreateState(record));
        for (const auto& other : kinds) {
            // Rows are told apart by address, so 91, half of 180 and 1, is expected for just one
            // of the blows.
            EXPECT_EQ(damage(other.blow), &other == &resisted ? 91 : 181)
                << Name(resisted.resistance) << " against " << Name(other.resistance);
        }
        // Penetration is taken off the resistance: 0.5 - 0.25 leaves 0.25, and 180 × 0.75 + 1 =
        // 136.
        arena.Put(Raise(StateType::Buff, static_cast<int>(resisted.penetration), 0.25f));
        EXPECT_EQ(damage(resisted.blow), 136) << Name(resisted.penetration);
    }
}

TEST(Damage, OfOneTapInARushIsItsShare)
{
    Arena arena;
    // A tap is worth 180 × 0.5 + 1 = 91. RushDamageUp scales that share, 90 × 1.5 + 1 = 136, and
    // leaves a blow that is no tap at 181.
    arena.field.AttackRateOneTap = 0.5f;
    EXPECT_EQ(Plain().CalculateNormalDamage(arena.Hero(), arena.Enemy(), {.IsRushTap = true}).Damage, 90 + 1);
    arena.Put(Raise(StateType::RushDamageUp, 0, 0.5f));
    EXPECT_EQ(Plain().CalculateNormalDamage(arena.Hero(), arena.Enemy(), {.IsRushTap = true}).Damage, 136);
    EXPECT_EQ(Plain().CalculateNormalDamage(arena.Hero(), arena.Enemy(), {}).Damage, 180 + 1);

    // GetRushOnceDamage is given no combatants, so its target comes from the field and must be set
    // first.
    arena.field.Target = &arena.Enemy();
    const int tap = Plain().GetRushOnceDamage().Damage;
    EXPECT_GT(tap, 1);
    EXPECT_EQ(Plain().GetSkipRushOnceDamage(7), 7 * tap);
}

TEST(Damage, EveryAttributeHasOneThatItHurtsMost)
{
    using enum Attributes;
    for (const auto& [strong, weak] : {std::pair(Fire, Tree), {Tree, Water}, {Water, Fire}}) {
        EXPECT_EQ(DamageCalculator::GetDamageType(strong, weak), DamageType::Weak) << Name(strong);
        EXPECT_EQ(DamageCalculator::GetDamageType(weak, strong), DamageType::Resist) << Name(weak);
    }
    EXPECT_EQ(DamageCalculator::GetDamageType(Light, Darkness), DamageType::Weak);
    // Light and Darkness hurt each other, so neither order gives Resist.
    EXPECT_EQ(DamageCalculator::GetDamageType(Darkness, Light), DamageType::Weak);
    EXPECT_EQ(DamageCalculator::GetDamageType(Light, Light), DamageType::Normal);
}

TEST(Damage, RepeatsWithItsSeed)
{
    Arena arena;
    const auto strikes = [&] {
        // The seed is set anew before each series. Instance is used here because Plain has no
        // spread to repeat.
        SharedRandom() = RandomSource(3);
        std::vector<int> all;
        for (int i = 0; i < 20; ++i) {
            all.push_back(DamageCalculator::Instance().CalculateNormalDamage(arena.Hero(), arena.Enemy(), {}).Damage);
        }
        return all;
    };
    const auto first = strikes();
    EXPECT_EQ(first, strikes());
    // Twenty equal figures would pass the comparison above as well, so more than five different
    // ones are asked for.
    EXPECT_GT(std::set(first.begin(), first.end()).size(), 5u);
}

// The owner hears of it first, then the dealer; what is thrown back stays there.
TEST(Damage, IsThrownBackOnce)
{
    Arena arena;
    std::vector<std::string> order;
    arena.Hero().OnTakeDamage().Subscribe([&](const DamageEvent&) { order.push_back("taken"); }).AddTo(arena);
    arena.Enemy().OnDealDamage().Subscribe([&](const DamageEvent&) { order.push_back("dealt"); }).AddTo(arena);
    arena.Put(Raise(StateType::Reflection, 0, 0.5f));
    // The enemy reflects in full, so a second throw back would show as more than 24 on the party.
    arena.enemy->states.AddState(arena.Enemy(), State::CreateState(Raise(StateType::Reflection, 0, 1)));

    arena.Hero().ApplyDamage({&arena.Enemy(), &arena.Hero(), {{15, DamageType::Normal, DamageSourceType::Zako}, {9}}});
    EXPECT_EQ(order, (std::vector<std::string>{"taken", "dealt"}));
    EXPECT_EQ(arena.party->Total(), 24);
    // Each hit is halved and rounded down on its own: 15 gives 7 and 9 gives 4, where half of the
    // sum would be 12.
    ASSERT_EQ(arena.enemy->taken.size(), 1u);
    EXPECT_EQ(arena.enemy->taken[0].Infos, (std::vector<DamageInfo>{
                                               {.Damage = 7, .SourceType = DamageSourceType::Counter},
                                               {.Damage = 4, .SourceType = DamageSourceType::Counter},
                                           }));
    // A fall is not thrown back even though the event names the enemy as its dealer.
    arena.Hero().ApplyDamage({&arena.Enemy(), &arena.Hero(), {{15, DamageType::Normal, DamageSourceType::Fall}}});
    arena.Hero().ApplyDamage({nullptr, &arena.Hero(), {{15, DamageType::Normal, DamageSourceType::Zako}}});
    EXPECT_EQ(arena.enemy->taken.size(), 1u) << "no opponent did that, or he is gone";
}

TEST(Damage, KeepsWhatElseItWas)
{
    const DamageEvent event{.Infos = {{9, DamageType::Weak, DamageSourceType::Boss, true, true, TrapType::Bomb}, {5}}};
    // A single amount replaces that of both hits, while a list gives each hit its own, 3 and 4
    // below.
    const auto blocked = DamageEventExtensions::ChangeDamage(event, 0).Infos;
    EXPECT_EQ(TotalDamage(blocked), 0);
    EXPECT_EQ(blocked[0].TrapType, TrapType::Bomb);
    EXPECT_EQ(TotalDamage(DamageEventExtensions::ChangeDamage(event, {3, 4}).Infos), 7);
}
