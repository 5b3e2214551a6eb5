/*
 * Pins down how states behave on a party: how they change a number, whom they reach, how long they
 * last, when they are used up or refused and what they tell those who watch. The makers at the top
 * build a record, arena.Put makes it a live state and returns it, and arena.States() answers for a
 * hero. The tests move time on themselves through the arena. A test that needs an arena makes its
 * own, so no state carries over to the next.
 */
#include <gtest/gtest.h>

#include "tests/support/arena.h"

using namespace Orvane;

namespace {

StateSerializeObject Buff(ParamType param, float value)
{
    return {.Value = value, .StateType = StateType::Buff, .ParamType = static_cast<std::int16_t>(param)};
}
// ParamType holds the kind of bad status here, not an ability. The interval is the time in seconds
// between two hits.
StateSerializeObject Bad(BadStatusType type, float value = 0, float interval = 1)
{
    return {.Interval = interval,
            .Value = value,
            .StateType = StateType::BadStatus,
            .ParamType = static_cast<std::int16_t>(type)};
}
StateSerializeObject Of(StateType type, float value = 0, int param = 0)
{
    return {.Value = value, .StateType = type, .ParamType = static_cast<std::int16_t>(param)};
}

}

TEST(States, FoldIntoANumber)
{
    struct Case {
        StateSerializeObject record;
        float before, after;
        bool applies = true;
    };
    // DamageUp adds its share to the number, while SimpleDamageUp and RushDamageUp multiply: 100
    // times 1.1 is 110. A fall cut of 2 would give -100 but stops at 0. A shield of 300 swallows
    // 120 whole and lets 200 of 500 through. AntiKnockBack applies and leaves the number alone,
    // and the last two, with a value of 0, don't apply at all.
    const Case cases[] = {
        {Of(StateType::DamageUp, 0.2f), 0, 0.2f},
        {Of(StateType::SimpleDamageUp, 0.1f), 100, 110},
        {Of(StateType::RushDamageUp, 0.5f), 100, 150},
        {Of(StateType::FallDamageCut, 0.25f), 100, 75},
        {Of(StateType::FallDamageCut, 2), 100, 0},
        {Of(StateType::Shield, 300), 120, 0},
        {Of(StateType::Shield, 300), 500, 200},
        {Of(StateType::AntiKnockBack), 5, 5},
        {Of(StateType::AntiAttributeAttack, 0), 5, 5, false},
        {Of(StateType::GuardSpecialAttack, 0), 5, 5, false},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(Name(one.record.StateType));
        Arena arena;
        arena.Put(one.record);
        float value = one.before;
        EXPECT_EQ(arena.States().Apply(arena.Hero(), one.record.StateType, 0, value), one.applies);
        EXPECT_FLOAT_EQ(value, one.after);
        EXPECT_FALSE(arena.States().Apply(arena.Hero(), one.record.StateType, 1, value)) << "of another kind";
    }
}

TEST(States, TakeTheirChance)
{
    Arena arena;
    for (const auto& [rate, applies] : {std::pair{0, false}, {9999, true}, {10000, true}}) {
        // The rate serves as ParamType as well. All three records share one arena, and each
        // answers only to its own number.
        auto record = Of(StateType::AntiTrap, 0, rate);
        record.SuccessRate = static_cast<std::int16_t>(rate);
        arena.Put(record);
        float value = 0;
        EXPECT_EQ(arena.States().Apply(arena.Hero(), StateType::AntiTrap, rate, value), applies) << rate;
    }
}

TEST(States, OfThePartyHelpAll)
{
    Arena arena;
    arena.Put(Buff(ParamType::ATK, 0.2f));
    auto own = Buff(ParamType::ATK, 0.3f);
    own.RangeType = RangeType::Member;
    arena.Put(own);
    auto rush = Buff(ParamType::ATK, 1);
    rush.StateType = StateType::RushBuff;
    arena.Put(rush);
    // Shares add up on a base of 1: 1 + 0.2 + 0.3 is 1.5, where multiplying would give 1.56. The
    // second hero misses the 0.3, which is for one member, and the last argument lets the rush
    // buff count: 1 + 0.2 + 1.
    EXPECT_FLOAT_EQ(arena.States().GetBuffValue(arena.Hero(), ParamType::ATK, false), 1.5f);
    EXPECT_FLOAT_EQ(arena.States().GetBuffValue(arena.Hero(1), ParamType::ATK, false), 1.2f);
    EXPECT_FLOAT_EQ(arena.States().GetBuffValue(arena.Hero(1), ParamType::ATK, true), 2.2f);
    EXPECT_FLOAT_EQ(arena.States().GetDebuffValue(arena.Hero(), ParamType::ATK), 1);
}

TEST(States, HurtEverySecondUntilTheyEnd)
{
    Arena arena;
    const auto poison = arena.Put(Bad(BadStatusType::Poison, 7));
    auto cause = State::RemoveCause::Erase;
    poison->OnRemove().Subscribe([&](State::RemoveCause why) { cause = why; }).AddTo(arena);
    arena.field.WasRunning.Set(false);
    arena.Pass(2s);
    EXPECT_EQ(arena.party->Total(), 0) << "the run stands still";
    arena.field.WasRunning.Set(true);
    // The two seconds of standing still cost the poison none of its time. After 9.9 seconds nine
    // hits of 7 make 63; at 10.1 the tenth has fallen and the state has ended.
    arena.Pass(9.9s);
    EXPECT_EQ(arena.party->Total(), 9 * 7);
    EXPECT_TRUE(arena.States().IsBadStatus(arena.Hero(2), BadStatusType::Poison));
    arena.Pass(200ms);
    EXPECT_EQ(arena.party->Total(), 10 * 7);
    EXPECT_EQ(cause, State::RemoveCause::Timeout);
    EXPECT_FALSE(arena.States().IsBadStatus(arena.Hero(2), BadStatusType::Poison));

    arena.party->isRemote = true;
    arena.Put(Bad(BadStatusType::Poison, 7));
    arena.Pass(3s);
    EXPECT_EQ(arena.party->Total(), 10 * 7) << "its owner deals it";
}

TEST(States, EndSoonerByAShareOfWhatIsLeft)
{
    Arena arena;
    const auto burn = arena.Put(Bad(BadStatusType::Burn, 1, 5));
    // 30％ off the 10 seconds that are left makes 7. The number in the middle picks the kind of bad
    // status.
    arena.States().ChangeTimeRate(arena.Hero(), {StateType::BadStatus, 2, -0.3f});
    arena.Frame();
    EXPECT_NEAR(burn->RemainingTime().Value(), 7, 0.02);
    arena.States().ChangeTimeRate(arena.Hero(), {StateType::BadStatus, 1, -1});
    arena.Frame();
    EXPECT_NEAR(burn->RemainingTime().Value(), 7, 0.04) << "that was another kind";
}

TEST(States, KeepOffOnlyWhatTheyAreAgainst)
{
    Arena arena;
    arena.Put(Of(StateType::AntiBadStatus, 0, static_cast<int>(BadStatusType::Poison)));
    EXPECT_FALSE(arena.States().Accepts(arena.Hero(), Bad(BadStatusType::Poison)));
    EXPECT_TRUE(arena.States().Accepts(arena.Hero(), Bad(BadStatusType::Burn)));
}

TEST(States, LeaveWithTheirSkillWhateverItsLevel)
{
    Arena arena;
    auto record = Buff(ParamType::ATK, 0.2f);
    record.SkillID = 100800121;
    arena.Put(record);
    // The last digit of the ID is the level and is ignored: 100800125 takes away 100800121, but
    // 100800131 is another skill.
    arena.States().RemoveState(RemoveStateInfo::OfSkill(100800131));
    EXPECT_EQ(arena.States().GetValidStates(arena.Hero(), false).size(), 1u);
    arena.States().RemoveState(RemoveStateInfo::OfSkill(100800125));
    EXPECT_TRUE(arena.States().GetValidStates(arena.Hero(), false).empty());
}

TEST(States, AreUsedUp)
{
    Arena arena;
    auto record = Of(StateType::AntiKnockBack);
    record.LimitType = LimitType::Two;
    const auto guard = arena.Put(record);
    // Asking uses the guard up, so the two calls aren't a repetition: they spend both uses of
    // LimitType::Two, and the third finds nothing.
    EXPECT_TRUE(arena.States().IsAntiKnockBack(arena.Hero()));
    EXPECT_TRUE(arena.States().IsAntiKnockBack(arena.Hero()));
    EXPECT_EQ(guard->InvalidatePhase(), State::InvalidatePhaseType::SyncCompleted) << "all members were told";
    EXPECT_FALSE(arena.States().IsAntiKnockBack(arena.Hero()));

    arena.Put(Of(StateType::Shield, 300));
    // Three hits of 200 on 300 points: the first leaves 100, the second gets 100 through and the
    // third meets no shield.
    for (const float through : {0, 100, 200}) {
        float damage = 200;
        arena.States().Apply(arena.Hero(), StateType::Shield, 0, damage);
        EXPECT_EQ(damage, through);
    }

    arena.party->isRemote = true;
    const auto copy = arena.Put(record);
    arena.States().IsAntiKnockBack(arena.Hero());
    arena.States().IsAntiKnockBack(arena.Hero());
    EXPECT_EQ(copy->InvalidatePhase(), State::InvalidatePhaseType::SyncStarted) << "its owner has to tell";
}

TEST(States, OneGuardIsEnoughForOneAttack)
{
    Arena arena;
    const int special = static_cast<int>(DamageSourceType::SpecialAttack);
    // Both guard against the same kind of attack with one use each. The older one pays first and
    // alone, so two attacks are stopped and the third isn't.
    const auto first = arena.Put(Of(StateType::GuardSpecialAttack, 1, special));
    const auto second = arena.Put(Of(StateType::GuardSpecialAttack, 1, special));
    const auto guards = [&] {
        return arena.States().IsGuardSpecialAttack(arena.Hero(), DamageSourceType::SpecialAttack);
    };
    EXPECT_TRUE(guards());
    EXPECT_EQ(first->Value, 0);
    EXPECT_EQ(second->Value, 1);
    EXPECT_TRUE(guards());
    EXPECT_FALSE(guards());
}

TEST(States, AreRefusedIfTheyAreThere)
{
    Arena arena;
    auto buff = Buff(ParamType::ATK, 1);
    buff.SkillID = 1001;
    buff.Owner = {1, 0};
    buff.SkillType = SkillType::Passive;
    arena.Put(buff);
    // The last digit again: 1001 and 1005 are one skill. A state counts as already there if owner,
    // skill and effect index all agree; each change below alters one of them alone.
    buff.SkillID = 1005;  // another level
    EXPECT_FALSE(arena.States().CanAddState(arena.Hero(), buff));
    buff.Owner = {1, 1};
    EXPECT_TRUE(arena.States().CanAddState(arena.Hero(), buff)) << "from somebody else";
    buff.Owner = {1, 0};
    buff.EffectIndex = 1;
    EXPECT_TRUE(arena.States().CanAddState(arena.Hero(), buff)) << "another effect";

    arena.Put(Bad(BadStatusType::Poison));
    EXPECT_FALSE(arena.States().Accepts(arena.Hero(1), Bad(BadStatusType::Poison)));
    EXPECT_TRUE(arena.States().Accepts(arena.Hero(1), Bad(BadStatusType::Burn)));
    arena.Put(Of(StateType::AntiBadStatus, 0, static_cast<int>(BadStatusType::Burn)));
    EXPECT_FALSE(arena.States().Accepts(arena.Hero(1), Bad(BadStatusType::Burn)));
}

TEST(States, OfPassiveSkillsFallToALock)
{
    Arena arena;
    auto passive = Buff(ParamType::ATK, 1);
    passive.SkillType = SkillType::Passive;
    passive.SkillID = 1001;
    arena.Put(passive);
    auto event = Buff(ParamType::ATK, 1);
    event.SkillType = SkillType::EventItem;
    event.SkillID = 2001;
    arena.Put(event);
    // Without the lock both buffs make 3; the lock takes the passive one's share and leaves 2.
    arena.Put(Bad(BadStatusType::PassiveSkillLock));
    EXPECT_FLOAT_EQ(arena.States().GetBuffValue(arena.Hero(), ParamType::ATK, false), 2) << "the item's stays";
}

TEST(States, TellWhoWatches)
{
    Arena arena;
    // Put before anyone watches. The true given to OnAddState below has it told afterwards, so
    // Buff comes first in seen.
    arena.Put(Buff(ParamType::ATK, 1));
    std::vector<StateType> seen;
    int icons = 0;
    arena.States()
        .OnAddState(arena.Hero(1), true)
        .Subscribe([&](const StatePtr& state) {
            seen.push_back(state->StateType);
            state->OnShowIcon().Subscribe([&](const SkillIconInfo&) { ++icons; }).AddTo(arena);
        })
        .AddTo(arena);
    auto own = Of(StateType::LiftArmor);
    own.RangeType = RangeType::Member;
    arena.Put(own);  // the leader's alone
    auto shown = Of(StateType::Reflection);
    // Of the two states seen only this one shows an icon on being added; the listener inside the
    // handler is in place by then.
    shown.ShowIconType = ShowIconType::Added;
    arena.Put(shown);
    EXPECT_EQ(seen, (std::vector{StateType::Buff, StateType::Reflection}));
    arena.Frames(3);
    EXPECT_EQ(icons, 1);

    std::string kinds;
    const auto hear = [&](const Stream<StatePtr>& added, const char* name) {
        added.Subscribe([&, name](const StatePtr&) { kinds += name; }).AddTo(arena);
    };
    hear(arena.States().OnAddPassiveSkillState(), "passive ");
    hear(arena.States().OnAddEffectiveSkillState(), "effective ");
    hear(arena.States().OnAddEventSkillState(), "event ");
    // Action has none of the three streams, so it adds nothing to the string; the string also
    // shows the order.
    for (const auto type : {SkillType::Passive, SkillType::Effective, SkillType::EventItem, SkillType::Action}) {
        auto record = Of(StateType::LiftArmor);
        record.SkillType = type;
        arena.Put(record);
    }
    EXPECT_EQ(kinds, "passive effective event ");
}

TEST(States, ShowTheirIconWhenTheirMomentComes)
{
    Arena arena;
    std::string shown;
    const auto put = [&](const char* name, ShowIconType moment, float guards) {
        auto record = Of(StateType::GuardSpecialAttack, guards, static_cast<int>(DamageSourceType::SpecialAttack));
        record.SkillType = SkillType::Effective;
        record.ShowIconType = moment;
        arena.Put(record)->OnShowIcon().Subscribe([&, name](const SkillIconInfo&) { shown += name; }).AddTo(arena);
    };
    put("rush ", ShowIconType::StartRush, 1);
    put("used up ", ShowIconType::BeforeSpecialAttack, 0);
    put("guard ", ShowIconType::BeforeSpecialAttack, 1);
    arena.States().ShowIconInRush();
    EXPECT_EQ(shown, "rush ");
    // Rush icons come at once; those before a special attack come about three seconds after the
    // call, between 2.9 and 3.1. A guard with no uses left stays silent.
    arena.States().ShowIconBeforeSpecialAttack();
    arena.Pass(2.9s);
    EXPECT_EQ(shown, "rush ");
    arena.Pass(200ms);
    EXPECT_EQ(shown, "rush guard ");
}

TEST(States, HaveAnIcon)
{
    // A buff's path names type and ability, a bad status only its kind, a plain state just its
    // type.
    EXPECT_EQ(State(Buff(ParamType::ATK, 1)).GetIconPath(), "Graphics/StateIcon/StateIcon_Buff_ATK");
    EXPECT_EQ(State(Bad(BadStatusType::Bind)).GetIconPath(), "Graphics/StateIcon/StateIcon_Bind");
    EXPECT_EQ(State(Of(StateType::SimpleDamageUp)).GetIconPath(), "Graphics/StateIcon/StateIcon_SimpleDamageUp");
    EXPECT_FALSE(State(Bad(BadStatusType::WaterFlow)).IsVisibleIcon());
    // An empty record and a type number without a state give null, so whoever creates a state has
    // to check.
    EXPECT_EQ(State::CreateState({}), nullptr);
    EXPECT_EQ(State::CreateState({.StateType = static_cast<StateType>(20)}), nullptr);
}
