/*
 * Runs skills in a small arena and checks when their triggers fire, whom they reach and what
 * state, damage or request comes of it. Begin in Trial builds an effect from a skill row and
 * switches it on, so whatever an instant effect depends on, such as another party or the life
 * left, is set up before it. Firing is read from the party's asked list, a held condition from the
 * attack buff, and damage from the taken events. The last test runs a PassiveSkill, which starts
 * and stops with the state of the run.
 */
#include <gtest/gtest.h>

#include "game/combat/damage_calculator.h"
#include "game/combat/passive_skill.h"
#include "game/data/skill_effect_types.h"
#include "tests/support/arena.h"
#include "tests/support/log_lines.h"

using namespace Orvane;
using SkillEffectFactory::EffectType;
using SkillEffectFactory::TriggerType;

namespace {

// A hero's skill.
struct Trial {
    // The order of the members matters: fist needs the arena, hits needs the fist, and effect,
    // which is given a pointer to hits, comes last so that it is destroyed first.
    Arena arena;
    Ref<Collider> fist = arena.Hero().Self().Add<BoxCollider>();
    HitTrigger hits{{fist}};
    std::unique_ptr<SkillEffect> effect;

    // Replaces the effect of an earlier Begin in the same arena. A trigger that fires at once has
    // done so when this returns.
    void Begin(const Models::SkillData& skill)
    {
        effect = std::make_unique<SkillEffect>(skill, arena.Hero().Self(), &hits);
        effect->SetActive(true);
    }
    // How often a trigger fires, told by an effect that can be counted.
    void Begin(TriggerType trigger, const std::string& values, int successRate = 10000)
    {
        Begin(Skill(SkillType::Passive, trigger, values, TargetType::Myself, EffectType::Event_ActionSkillCT_Reduse,
                    "1000", successRate));
    }
    // A condition that raises the attack while it holds.
    void BeginUntil(TriggerType trigger, const std::string& values)
    {
        Begin(
            Skill(SkillType::Passive, trigger, values, TargetType::Myself, EffectType::State_Buff_Permanent, "2,5000"));
    }
    // Counts whatever the party was asked, so it tells firings only after the Begin that takes a
    // trigger.
    std::size_t Fired() const { return arena.party->asked.size(); }
    bool Holds() { return arena.States().GetBuffValue(arena.Hero(), ParamType::ATK, false) > 1; }
    void Hit(Status& other) { hits.OnHit(fist, &other.Self()); }
};

}

TEST(SkillTriggers, FireWhenSomethingHappens)
{
    // happen is a plain function pointer, so the lambdas capture nothing and get the trial passed
    // in.
    struct Case {
        TriggerType trigger;
        const char* values;
        std::size_t atOnce;
        void (*happen)(Trial&);
        std::size_t afterwards;
    };
    // atOnce is what has fired after Begin, and afterwards is the total including it. Snooze
    // counts in sixtieths of a second, so 60 fires after 1, 2 and 3 of the 3.1 seconds and not at
    // the start.
    const Case cases[] = {
        {TriggerType::Instant, "", 1, [](Trial&) {}, 1},
        {TriggerType::WhenHit, "Enemy", 0,
         [](Trial& t) {
             // Only the first hit counts: the second is on a hero, the third on an enemy that has
             // become untouchable.
             t.Hit(t.arena.Enemy());
             t.Hit(t.arena.Hero(1));  // on another layer
             t.arena.enemy->isUntouchable = true;
             t.Hit(t.arena.Enemy());
         },
         1},
        {TriggerType::WhenHitNoInvincibility, "Enemy", 0,
         [](Trial& t) {
             t.arena.enemy->isUntouchable = true;
             t.Hit(t.arena.Enemy());
         },
         1},
        {TriggerType::Snooze, "60", 0, [](Trial& t) { t.arena.Pass(3.1s); }, 3},
        {TriggerType::AddState, "1", 0,
         [](Trial& t) {
             // The value names one bad status, so just one of these two is counted.
             t.arena.Put({.StateType = StateType::BadStatus, .ParamType = 1});
             t.arena.Put({.StateType = StateType::BadStatus, .ParamType = 2});
         },
         1},
        {TriggerType::WhenDealDamage, "", 0, [](Trial& t) { t.arena.Hero().DealDamage({}); }, 1},
        {TriggerType::WhenTakeDamage, "4", 0,
         [](Trial& t) {
             t.arena.Hero().ApplyDamage({.Infos = {{.SourceType = DamageSourceType::Boss}}});
             t.arena.Hero().ApplyDamage({.Infos = {{.SourceType = DamageSourceType::Fall}}});
         },
         1},
        {TriggerType::WhenHPRateLess, "3000", 0,
         [](Trial& t) {
             // The team's full life is 2400, so 3000 puts the line at 720. Going to 700 fires, 600
             // is still below and does not, 800 crosses back, and 700 fires again.
             for (const int hp : {700, 600, 800, 700}) t.arena.field.Hp.Set(hp);
         },
         2},
        {TriggerType::WhenHPRateMore, "7000", 1, [](Trial& t) { t.arena.field.Hp.Set(2300); }, 1},
        {TriggerType::WhenDoAction, "3", 0,
         [](Trial& t) {
             // One of the two kinds of action fires. The last lane change comes after the lead has
             // passed to another member and does not count.
             t.arena.party->action.OnNext(ActionType::LaneChange);
             t.arena.party->action.OnNext(ActionType::Jump);
             t.arena.party->current.Set(t.arena.party->statuses[1]);  // somebody else leads
             t.arena.party->action.OnNext(ActionType::LaneChange);
         },
         1},
        {TriggerType::WhenDefeat, "3", 0,
         [](Trial& t) {
             // The third defeat fires, and the sixth does not fire again: i is the number of
             // defeats before each check.
             for (int i = 0; i < 7; ++i) {
                 EXPECT_EQ(t.Fired(), i < 3 ? 0u : 1u);
                 t.arena.field.DefeatEnemyEvent.OnNext();
             }
         },
         1},
        {TriggerType::WhenChangeMileageEveryTime, "100", 1,
         [](Trial& t) {
             // One has fired at the start. Then 101 passes the mark at 100, going back to 99 and
             // on to 150 passes no new one, and 200 reaches the next, which makes 3. In the row
             // after this, a distance of 0 does not fire even at the start.
             for (const float at : {50.f, 101.f, 99.f, 150.f, 200.f}) t.arena.field.BasePosition.Set(at);
         },
         3},
        {TriggerType::WhenChangeMileageEveryTime, "0", 0, [](Trial& t) { t.arena.field.BasePosition.Set(9); }, 0},
        {TriggerType::WhenRole, "1", 0,
         [](Trial& t) {
             // The value 1 stands for Assist, which is entered twice with Main in between.
             const auto hero = t.arena.Hero().Get<TestHero>();
             for (const auto mode : {CharacterMode::Assist, CharacterMode::Main, CharacterMode::Assist}) {
                 hero->mode.Set(mode);
             }
         },
         2},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(Name(one.trigger));
        Trial trial;
        trial.Begin(one.trigger, one.values);
        EXPECT_EQ(trial.Fired(), one.atOnce);
        one.happen(trial);
        EXPECT_EQ(trial.Fired(), one.afterwards);
    }
}

TEST(SkillTriggers, HoldWhileAConditionDoes)
{
    using Change = void (*)(Trial&);
    // on brings the condition about and off ends it; a row whose condition cannot change uses
    // nothing for both.
    struct Case {
        TriggerType trigger;
        const char* values;
        bool atOnce;
        Change on, off;
    };
    const Change lead = [](Trial& t) { t.arena.Hero().Get<TestHero>()->mode.Set(CharacterMode::Main); };
    const Change assist = [](Trial& t) { t.arena.Hero().Get<TestHero>()->mode.Set(CharacterMode::Assist); };
    const Change nothing = [](Trial&) {};
    // The life rows include their border: 1200 of 2400 is exactly 5000, and both the lower and the
    // upper condition hold there, while one point to the other side ends them.
    const Case cases[] = {
        {TriggerType::UntilRole, "0", true, lead, assist},
        {TriggerType::RoleAndAttribute, "0,0", true, lead, assist},  // the bell's girl is of fire
        {TriggerType::RoleAndAttribute, "0,1", false, nothing, nothing},
        {TriggerType::RoleAndWeapon, "2,9", false, nothing, nothing},
        {TriggerType::UntilHPRateLess, "5000", false, [](Trial& t) { t.arena.field.Hp.Set(1200); },
         [](Trial& t) { t.arena.field.Hp.Set(1201); }},
        {TriggerType::UntilHPRateMore, "5000", true, [](Trial& t) { t.arena.field.Hp.Set(1200); },
         [](Trial& t) { t.arena.field.Hp.Set(1199); }},
        {TriggerType::UntilDefeatNoDamage, "2", false,
         [](Trial& t) {
             // Two defeats without damage are needed. Damage to another party leaves the count
             // alone, while damage to the own party ends the state and starts the count over, so
             // on the second round a single defeat must again be too few.
             t.arena.field.DefeatEnemyEvent.OnNext();
             EXPECT_FALSE(t.Holds());
             t.arena.field.DamageEvent.OnNext({});  // of another party
             t.arena.field.DefeatEnemyEvent.OnNext();
         },
         [](Trial& t) { t.arena.field.DamageEvent.OnNext(Ref<IParty>(t.arena.party)); }},
        {TriggerType::UntilRush, "", false, [](Trial& t) { t.arena.field.IsBossStunned.Set(true); },
         [](Trial& t) { t.arena.field.IsBossStunned.Set(false); }},
        {TriggerType::UntilBossBattle, "EMY9001", false,
         [](Trial& t) {
             // The value is matched against the start of the boss's ID: EMY9001001 fits and
             // EMY9002001 does not. A change of the ID during the battle is enough to switch the
             // buff on.
             t.arena.field.BossID.Set("EMY9002001");
             t.arena.field.IsBossBattle.Set(true);
             EXPECT_FALSE(t.Holds());
             t.arena.field.BossID.Set("EMY9001001");
         },
         [](Trial& t) { t.arena.field.IsBossBattle.Set(false); }},
        {TriggerType::UntilHit, "Enemy", false, [](Trial& t) { t.Hit(t.arena.Enemy()); },
         [](Trial& t) { t.hits.OnExit(t.fist); }},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(Name(one.trigger));
        Trial trial;
        trial.BeginUntil(one.trigger, one.values);
        EXPECT_EQ(trial.Holds(), one.atOnce);
        one.on(trial);
        // Comparing the function pointers tells rows that have a change from those that have none,
        // which keep their first answer.
        EXPECT_EQ(trial.Holds(), one.on != nothing || one.atOnce);
        one.off(trial);
        EXPECT_FALSE(trial.Holds());
        one.on(trial);
        EXPECT_EQ(trial.Holds(), one.on != nothing);
    }
}

TEST(SkillTriggers, StayWhatTheyBecameInTime)
{
    Trial trial;
    // 3600 sixtieths are 60 seconds: 59 is too early and 60 enough. Setting the clock back to 0
    // does not take the buff away.
    trial.BeginUntil(TriggerType::UntilChangeTimeElapse, "3600");
    trial.arena.field.ElapsedTime.Set(59);
    EXPECT_FALSE(trial.Holds());
    trial.arena.field.ElapsedTime.Set(60);
    EXPECT_TRUE(trial.Holds());
    trial.arena.field.ElapsedTime.Set(0);
    EXPECT_TRUE(trial.Holds());

    Trial late;
    late.arena.field.TimeLimit.Set(90);
    // Here the time that is left decides, so the buff comes below 60 seconds, and getting more
    // time afterwards changes nothing.
    late.BeginUntil(TriggerType::UntilChangeTimeRemain, "3600");
    late.arena.field.TimeLimit.Set(60.1f);
    EXPECT_FALSE(late.Holds());
    late.arena.field.TimeLimit.Set(59.9f);
    EXPECT_TRUE(late.Holds());
    late.arena.field.TimeLimit.Set(90);
    EXPECT_TRUE(late.Holds());
}

// A chance is taken each time that something happens; what lasts needs none.
TEST(SkillTriggers, TakeTheirChance)
{
    // A rate of 0 must not fire on any of the three occasions and 10000 must fire on each, which
    // covers both ends of the scale.
    for (const int rate : {0, 10000}) {
        Trial trial;
        trial.Begin(TriggerType::WhenDealDamage, "", rate);
        for (int i = 0; i < 3; ++i) trial.arena.Hero().DealDamage({});
        EXPECT_EQ(trial.Fired(), rate ? 3u : 0u);
    }
    Trial trial;
    // Life is above seven tenths from the start, and this trigger fires even with a rate of 0, so
    // the chance is not asked.
    trial.Begin(TriggerType::WhenHPRateMore, "7000", 0);
    EXPECT_EQ(trial.Fired(), 1u);
}

TEST(SkillTriggers, RestForOthersCombatants)
{
    Trial trial;
    // Has to be set before Begin, as an Instant trigger would fire there.
    trial.arena.party->isRemote = true;
    trial.Begin(TriggerType::Instant, "");
    EXPECT_EQ(trial.Fired(), 0u) << "their owner's device does it";
}

TEST(SkillTriggers, BeginAnewEachTime)
{
    Trial trial;
    trial.Begin(TriggerType::Instant, "");
    // Switching on an effect that is already on does nothing; it has to be switched off before it
    // can fire again.
    trial.effect->SetActive(true);
    EXPECT_EQ(trial.Fired(), 1u);
    trial.effect->SetActive(false);
    trial.effect->SetActive(true);
    EXPECT_EQ(trial.Fired(), 2u);

    trial.BeginUntil(TriggerType::Always, "");
    trial.effect->SetActive(false);
    EXPECT_TRUE(trial.Holds()) << "only a condition takes it back";
}

TEST(SkillEffects, DoWhatTheirCodeSays)
{
    struct Case {
        EffectType effect;
        const char* values;
        int damage;
        const char* asked = "";
    };
    // 1000 ten-thousandths come to 100 here, and 5 would be half a point, which is dropped. The
    // second value of the trap row decides the TrapType.
    const Case cases[] = {
        {EffectType::Event_Damage_Percent, "1000", 100},
        {EffectType::Event_Damage_Percent, "5", 0},
        {EffectType::Event_Damage_Fixed, "500", 500},
        {EffectType::Event_Damage_Trap, "50,2", 50},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(Name(one.effect));
        Trial trial;
        trial.Begin(Skill(SkillType::Action, TriggerType::Instant, "", TargetType::Enemy, one.effect, one.values));
        EXPECT_EQ(trial.arena.enemy->Total(), one.damage);
        const auto& hit = trial.arena.enemy->taken.at(0).Infos.at(0);
        EXPECT_EQ(hit.SourceType, DamageSourceType::Character);
        EXPECT_EQ(hit.TrapType, one.effect == EffectType::Event_Damage_Trap ? TrapType::Spark : TrapType::None);
    }
    // The party notes each request as text, so the strings show the amount with its sign: 5000
    // becomes 0.5, and the Reduse rows turn it negative.
    for (const auto& [effect, values, asked] : {std::tuple{EffectType::Event_ActionSkillCT_Rise, "5000", "skill 0.5 0"},
                                                {EffectType::Event_ActionSkillCT_Reduse, "5000", "skill -0.5 0"},
                                                {EffectType::Event_CharacterChangeCT_Rise, "2500", "change 0.25 0"},
                                                {EffectType::Event_CharacterChangeCT_Reduse, "2500", "change -0.25 0"},
                                                {EffectType::Event_ForceLaneMove, "0", "lane Right"},
                                                {EffectType::Event_ForceLaneMove, "1", "lane Left"},
                                                {EffectType::Event_ForceChangeCharacter, "", "next"}}) {
        Trial trial;
        trial.Begin(Skill(SkillType::Action, TriggerType::Instant, "", TargetType::Myself, effect, values));
        EXPECT_EQ(trial.arena.party->asked, std::vector<std::string>{asked});
    }
}

TEST(SkillEffects, ShortenABadStatus)
{
    Trial trial;
    const auto poison = trial.arena.Put({.StateType = StateType::BadStatus, .ParamType = 1});
    const auto burn = trial.arena.Put({.StateType = StateType::BadStatus, .ParamType = 2});
    trial.Begin(Skill(SkillType::Action, TriggerType::Instant, "", TargetType::Myself,
                      EffectType::Event_BadStatus_ChangeTime, "1,3000"));
    // 3000 takes three tenths off the status named by 1, so 10 seconds become 7 and the other
    // keeps its 10. The tolerance covers the frame that passes.
    trial.arena.Frame();
    EXPECT_NEAR(poison->RemainingTime().Value(), 7, 0.1);
    EXPECT_NEAR(burn->RemainingTime().Value(), 10, 0.1);
}

TEST(SkillEffects, HelpThePartyOrOneOfIt)
{
    using enum EffectType;
    // Damage cut and protection from bad status reach the whole party although the target is
    // Myself; reflection stays with the hero.
    const struct {
        TargetType target;
        EffectType effect;
        const char* values;
        std::vector<int> helped;  // of the own party, then 3 to 5 of the other
    } cases[] = {
        {TargetType::Myself, State_Buff_Normal, "600,2,3000", {0}},
        {TargetType::MyParty, State_Buff_Normal, "600,2,3000", {0, 1, 2}},
        {TargetType::OtherParty, State_Buff_Normal, "600,2,3000", {3, 4, 5}},
        {TargetType::AllParty, State_Buff_Normal, "600,2,3000", {0, 1, 2, 3, 4, 5}},
        {TargetType::AllPlayerMain, State_Buff_Normal, "600,2,3000", {0, 3}},
        {TargetType::Myself, State_GoodStatus_DamageCut, "600,2,3000,10000", {0, 1, 2}},
        {TargetType::Myself, State_GoodStatus_AntiBadStatus, "600,2,10000", {0, 1, 2}},
        {TargetType::Myself, State_GoodStatus_Reflection, "600,3000", {0}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(Name(one.target) + " " + Name(one.effect));
        Trial trial;
        // The second party has to exist before Begin, because an Instant effect looks for its
        // targets there.
        const auto other = trial.arena.NewParty();
        trial.Begin(Skill(SkillType::Action, TriggerType::Instant, "", one.target, one.effect, one.values));
        std::vector<int> helped;
        for (const auto& [party, first] : {std::pair{trial.arena.party, 0}, {other, 3}}) {
            for (const auto& status : party->statuses) {
                if (party->states.GetValidStates(*status, false).empty()) continue;
                helped.push_back(first + status->GetCharacterIndex());
            }
        }
        EXPECT_EQ(helped, one.helped);
    }
}

// Ten seconds, the second bad status or element, 0.3, four tenths of all times: each kind has places of its own for
// them.
TEST(SkillEffects, AddTheStateThatTheirRowDescribes)
{
    struct Case {
        EffectType effect;
        const char* values;
        StateType type;
        int param;
        float value;
        int chance = 10000;
    };
    using enum StateType;
    // 600 is ten seconds in sixtieths, and the permanent rows leave it out. A shield's second
    // value says how to read its third: 0 takes 300 as it is, 1 and 3 give a tenth and two tenths
    // of 2400, and 4 gives a tenth of the hero's own 800. EventShieldBreak has the chance before
    // the value, the other way round than ShieldBreak.
    const Case cases[] = {
        {EffectType::State_Buff_Normal, "600,2,3000", Buff, 2, 0.3f},
        {EffectType::State_Debuff_Normal, "600,2,3000", Debuff, 2, 0.3f},
        {EffectType::State_Buff_Permanent, "2,3000", Buff, 2, 0.3f},
        {EffectType::State_Debuff_Parmanent, "2,3000", Debuff, 2, 0.3f},
        {EffectType::State_GoodStatus_DamageUp, "600,2,3000,4000", DamageUp, 2, 0.3f, 4000},
        {EffectType::State_GoodStatus_BossDamageUp, "600,2,3000", DamageUp, 2, 0.3f},
        {EffectType::State_GoodStatus_DamageCut, "600,2,3000,4000", DamageCut, 2, 0.3f, 4000},
        {EffectType::State_GoodStatus_AdditionalAttack, "600,4000,3", AdditionalAttack, 0, 3, 4000},
        {EffectType::State_GoodStatus_Shield, "600,0,300", Shield, 0, 300},
        {EffectType::State_GoodStatus_Shield, "600,1,1000", Shield, 0, 240},  // of the team's life
        {EffectType::State_GoodStatus_Shield, "600,2,0", Shield, 0, 1700},    // what is left of it
        {EffectType::State_GoodStatus_Shield, "600,3,2000", Shield, 0, 480},  // of the party's
        {EffectType::State_GoodStatus_Shield, "600,4,1000", Shield, 0, 80},   // of his own
        {EffectType::State_GoodStatus_LiftArmor, "600", LiftArmor, 0, 0},
        {EffectType::State_GoodStatus_AntiBadStatus, "600,2,4000", AntiBadStatus, 2, 0, 4000},
        {EffectType::State_GoodStatus_AntiKnockback, "600,4000", AntiKnockBack, 0, 0, 4000},
        {EffectType::State_GoodStatus_FallDamageCut, "600,3000", FallDamageCut, 0, 0.3f},
        {EffectType::State_GoodStatus_Reflection, "600,3000", Reflection, 0, 0.3f},
        {EffectType::State_GoodStatus_AntiTrap, "600,2,4000", AntiTrap, 2, 0, 4000},
        {EffectType::State_GoodStatus_ShieldBreak, "600,3000,4000", ShieldBreak, 0, 0.3f, 4000},
        {EffectType::State_GoodStatus_EventShieldBreak, "600,4000,3000", ShieldBreak, 0, 0.3f, 4000},
        {EffectType::State_GoodStatus_AntiAttributeAttack, "600,2,3,4000", AntiAttributeAttack, 2, 3, 4000},
        {EffectType::State_GoodStatus_RushDamageUp, "600,3000,4000", RushDamageUp, 0, 0.3f, 4000},
        {EffectType::State_GoodStatus_SimpleDamageUp, "600,3000", SimpleDamageUp, 0, 0.3f},
        {EffectType::State_GoodStatus_GuardSpecialAttack, "600,8,3", GuardSpecialAttack,
         static_cast<int>(DamageSourceType::SpecialAttack), 3},
        {EffectType::State_GoodStatus_RushBuff, "600,2,3000", RushBuff, 2, 0.3f},
        {EffectType::State_BadStatus, "600,2,60,7", BadStatus, 2, 7},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(Name(one.effect) + " " + one.values);
        Trial trial;
        // Shield kind 2 takes the life that is left at that moment, so it has to be set before
        // Begin.
        trial.arena.field.Hp.Set(1700);
        trial.Begin(Skill(SkillType::Action, TriggerType::Instant, "", TargetType::Myself, one.effect, one.values));
        const auto added = trial.arena.States().GetValidStates(trial.arena.Hero(), false);
        ASSERT_EQ(added.size(), 1u);
        EXPECT_EQ(added[0]->StateType, one.type);
        EXPECT_EQ(added[0]->ParamType, one.param);
        EXPECT_FLOAT_EQ(added[0]->Value, one.value);
        EXPECT_EQ(added[0]->SuccessRate, one.chance);
        // The 60 in the BadStatus row is an interval of one second; the other kinds have none.
        EXPECT_EQ(added[0]->Interval, one.type == BadStatus ? 1 : 0);
        if (std::string_view(one.values).starts_with("600")) EXPECT_EQ(added[0]->RemainingTime().Value(), 10);
    }
}

TEST(SkillEffects, StrikeWithWhatTheirRowNames)
{
    using enum EffectType;
    const std::string water = std::to_string(static_cast<int>(Models::Attributes::Water));
    const std::string thrust = std::to_string(static_cast<int>(Models::WeaponType::Thrust));
    const struct {
        EffectType effect;
        std::string values;
        bool isOfWater, isKnockBack;
        bool isThrust = false;
    } cases[] = {
        {Event_Damage_Normal, "10000", false, true},
        {Event_Damage_Normal_NoKnockBack, "10000", false, false},
        {Event_Damage_SelectWeapon, "10000," + thrust, false, true, true},
        {Event_Damage_SelectWeapon_NoKnockBack, "10000," + thrust, false, false, true},
        {Event_Damage_SelectAttribute, "10000," + water, true, true},
        {Event_Damage_SelectAttribute_NoKnockBack, "10000," + water, true, false},
        {Event_Damage_SelectWeaponAndAttribute, "10000," + thrust + "," + water, true, true, true},
        {Event_Damage_SelectWeaponAndAttribute_NoKnockBack, "10000," + thrust + "," + water, true, false, true},
        {Event_Damage_Special, "10000", false, true},
        {Event_Damage_Percent_NoKnockBack, "1000", false, false},
        {Event_Damage_Fixed_NoKnockBack, "5", false, false},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(Name(one.effect));
        Trial trial;
        // Against fire a water blow is Weak and one of the hero's own fire is not, so the damage
        // type shows which element was used.
        trial.arena.enemy->master->Attributes = Models::Attributes::Fire;  // like the hero's own
        // A resistance far beyond its limit presses a thrust blow down to the least it can do, so
        // the amount shows whether the row's weapon was used.
        trial.arena.enemy->states.AddState(
            trial.arena.Enemy(), State::CreateState({.Value = 99,
                                                     .StateType = StateType::Buff,
                                                     .ParamType = static_cast<int>(ParamType::ThrustWeaponResist)}));
        // Has to be worked out after the resistance was added, since the thrust rows are compared
        // with this figure.
        const int least =
            DamageCalculator::Instance()
                .CalculateNormalDamage(trial.arena.Hero(), trial.arena.Enemy(), {.Weapon = Models::WeaponType::Thrust})
                .Damage;
        trial.Begin(Skill(SkillType::Action, TriggerType::Instant, "", TargetType::Enemy, one.effect, one.values));
        ASSERT_EQ(trial.arena.enemy->taken.size(), 1u);
        const auto& hit = trial.arena.enemy->taken[0].Infos.at(0);
        EXPECT_EQ(hit.DamageType == DamageType::Weak, one.isOfWater);
        EXPECT_EQ(hit.IsActiveKnockBack, one.isKnockBack);
        EXPECT_EQ(hit.Damage == least, one.isThrust);
        EXPECT_EQ(hit.SourceType == DamageSourceType::SpecialAttack, one.effect == Event_Damage_Special);
    }
}

TEST(SkillEffects, StrikeOnceMoreForEachAdditionalAttack)
{
    for (const auto& [type, hits] : {std::pair{SkillType::NormalATK, 3u}, {SkillType::Action, 1u}}) {
        Trial trial;
        // Two additional attacks of value 1 make three hits in one event for a normal attack,
        // while an action skill still strikes once.
        for (int i = 0; i < 2; ++i) trial.arena.Put({.Value = 1, .StateType = StateType::AdditionalAttack});
        trial.Begin(Skill(type, TriggerType::WhenHit, "Enemy", TargetType::Triggered, EffectType::Event_Damage_Normal,
                          "10000"));
        trial.Hit(trial.arena.Enemy());
        ASSERT_EQ(trial.arena.enemy->taken.size(), 1u);
        EXPECT_EQ(trial.arena.enemy->taken[0].Infos.size(), hits);
    }
}

TEST(SkillEffects, FindTheirTargets)
{
    struct Case {
        TargetType target;
        std::vector<int> heroes;  // of the own party, then 3 to 5 of the other
    };
    // Damage to MyParty lands on its leading hero alone, while MyPartyMembers hurts each of the
    // three. A buff differs: in HelpThePartyOrOneOfIt, MyParty reaches them all.
    const Case cases[] = {
        {TargetType::Myself, {0}},
        {TargetType::AllPlayerMain, {0, 3}},
        {TargetType::OtherPlayerMain, {3}},
        {TargetType::MyPartyMembers, {0, 1, 2}},
        {TargetType::OtherPartyMembers, {3, 4, 5}},
        {TargetType::AllPartyMembers, {0, 1, 2, 3, 4, 5}},
        {TargetType::MyParty, {0}},
        {TargetType::TriggeredPartyMembers, {0, 1, 2}},
        {TargetType::Enemy, {}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(Name(one.target));
        Trial trial;
        const auto other = trial.arena.NewParty();
        trial.Begin(
            Skill(SkillType::Action, TriggerType::Instant, "", one.target, EffectType::Event_Damage_Fixed, "1"));
        std::vector<int> hurt;
        for (const auto& [party, first] : {std::pair{trial.arena.party, 0}, {other, 3}}) {
            for (const auto& event : party->taken) hurt.push_back(first + event.Taker->GetCharacterIndex());
        }
        EXPECT_EQ(hurt, one.heroes);
    }
    Trial trial;
    // An enemy with no life left is passed over, although it is still in the arena.
    const auto fallen = trial.arena.NewEnemy();
    fallen->hp.Set(0);
    trial.Begin(
        Skill(SkillType::Action, TriggerType::Instant, "", TargetType::Enemy, EffectType::Event_Damage_Fixed, "1"));
    EXPECT_EQ(trial.arena.enemy->Total(), 1);
    EXPECT_EQ(fallen->Total(), 0);
}

TEST(SkillEffects, AnnounceThemselves)
{
    Trial trial;
    std::vector<int> announced;
    // Subscribed before Begin, since the announcement comes while the effect starts.
    trial.arena.party->cutins->OnRegister()
        .Subscribe([&](const TriggerCutinInfo& info) { announced.push_back(info.skillID); })
        .AddTo(trial.arena);
    trial.Begin(Skill(SkillType::Passive, TriggerType::Instant, "", TargetType::Enemy, EffectType::State_Debuff_Normal,
                      "60,2,1000"));
    EXPECT_EQ(announced, std::vector{100800101});
}

TEST(SkillEffects, LeaveOutWhatTheyDontKnow)
{
    Trial trial;
    LogLines log;
    auto skill =
        Skill(SkillType::Passive, TriggerType::Instant, "", TargetType::Myself, EffectType::Event_Damage_Fixed, "");
    skill.SkillEffects.push_back({TargetType::Myself, static_cast<EffectType>(77), {}});
    // Effects and triggers belong together by position, so each effect added here needs a trigger
    // of its own at the same index.
    skill.Trigger.push_back(skill.Trigger[0]);
    skill.SkillEffects.push_back({TargetType::Myself, EffectType::Event_ForceChangeCharacter, {}});
    skill.Trigger.push_back(skill.Trigger[0]);
    skill.SkillEffects.push_back({TargetType::Myself, EffectType::Event_ForceChangeCharacter, {}});  // has no trigger
    trial.Begin(skill);
    EXPECT_EQ(trial.arena.party->asked, std::vector<std::string>{"next"});
    // One line for each of the three effects left out; the one between them still runs.
    EXPECT_EQ(log.lines.size(), 3u);
}

TEST(PassiveSkills, RestBeforeTheRunAndUnderALock)
{
    Arena arena;
    arena.field.WasRunning.Set(false);
    const PassiveSkill skill(arena.Hero(), Skill(SkillType::Passive, TriggerType::Always, "", TargetType::Myself,
                                                 EffectType::State_Buff_Permanent, "2,5000"));
    const auto raise = [&] { return arena.States().GetBuffValue(arena.Hero(), ParamType::ATK, false); };
    arena.Frames(3);
    EXPECT_FLOAT_EQ(raise(), 1);
    arena.field.WasRunning.Set(true);
    arena.Frames(3);
    EXPECT_FLOAT_EQ(raise(), 1.5f);
    // Bad status 12 holds the passive skill back for its one second: the raise goes away, then
    // comes back without further calls once the status has run out.
    arena.Put({.Time = 1, .StateType = StateType::BadStatus, .ParamType = 12});
    arena.Frames(3);
    EXPECT_FLOAT_EQ(raise(), 1);
    arena.Pass(1.1s);
    EXPECT_FLOAT_EQ(raise(), 1.5f);
}
