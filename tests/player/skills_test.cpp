/*
 * Checks in played runs what the heroes' skills do to enemies and bosses, and which bonuses a
 * party carries into a boss fight. A course sets up the run, game time is passed in small steps,
 * and the outcome is read from hit points, buff values or skill lists. Tests of grouping need no
 * run and hand made-up skills straight to the function. At the end broken party data is fed to the
 * spawning call.
 */
#include <gtest/gtest.h>

#include "engine/physics/body.h"
#include "engine/scenery/world_figure.h"
#include "game/combat/state_manager.h"
#include "game/data/skill_effect_types.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/character.h"
#include "game/player/effective_skills.h"
#include "game/player/player_skills.h"
#include "game/player/player_switching.h"
#include "tests/bosses/fight.h"
#include "tests/support/log_lines.h"

using namespace Orvane;

namespace {

using EffectType = SkillEffectFactory::EffectType;

// The name is set to the ID, so a test can tell whether grouping has written a text of its own or
// kept the old one.
Models::SkillDataPtr BossSkill(const std::string& id, EffectType effect, std::vector<std::string> values)
{
    auto skill = std::make_shared<Models::SkillData>();
    skill->SkillID = id;
    skill->Name = id;
    skill->SkillType = SkillType::Effective;
    skill->SkillEffects = {{TargetType::MyParty, effect, std::move(values)}};
    skill->Trigger = {{SkillEffectFactory::TriggerType::UntilBossBattle, {}, 10000}};
    return skill;
}

}

// Each hero leads in turn and fires at two enemies in his lane. The checks come 0.1, 0.9 and 2
// seconds after the shot: the motion has begun, both are hurt, and the party can be steered again.
TEST(PartySkills, EveryHeroHurtsWhoIsAheadWithHisActionSkill)
{
    const std::vector<std::string> parties[] = {{"CHR1008001", "CHR1073002", "CHR1071003"},
                                                {"CHR1072001", "CHR2069001", "CHR2070003"},
                                                {"CHR2068004", "CHR2067005", "CHR3066002"},
                                                {"CHR3065003", "CHR3064004", "CHR3043005"}};
    for (const auto& ids : parties) {
        EnemyCourse course;
        course.Begin(ids);
        auto& party = *course.Run().MyPlayer();
        for (int i = 0; i < 3; ++i) {
            party.Switching().Lead(i);
            const int lane = party.LaneMovement().LaneIndex();
            const auto enemy = course.Put("EMY7001001", 13, lane);  // some reach along it
            const auto below = course.Put("EMY7001001", 11, lane);
            if (below) below->Get<engine::Body>()->PlaceAt(below->Place().WorldPosition() - Vector3::Up * 2);  // stairs
            party.Skills().FireActiveSkill(i);
            course.Pass(0.1s);
            const auto figure = party.CurrentCharacter().MotionController().Get<engine::WorldFigure>();
            EXPECT_EQ(figure->Motions().Name(), "skill");
            course.Pass(0.8s);  // a rocket takes its time
            // An empty reference passes as well, so an enemy that is gone after the hit counts as
            // hurt.
            EXPECT_TRUE(!enemy || enemy->HP() < enemy->GetMaxHP()) << ids[static_cast<std::size_t>(i)];
            EXPECT_TRUE(!below || below->HP() < below->GetMaxHP()) << ids[static_cast<std::size_t>(i)];
            course.Pass(1.1s);
            EXPECT_TRUE(party.CanControl());
        }
    }
}

// One lane is struck: the player is to see that it was worth it.
TEST(PartySkills, ASkillForOneLaneTakesTheOneOnWhichItDoesMost)
{
    struct Place {
        float ahead;
        // Counted in lanes from the player's own, so 0 is the lane he runs in.
        int aside;
    };
    // In the first case three enemies at 14, 18 and 22 in one lane outweigh a single one at 28
    // straight ahead. In the second the near one at 8 outweighs two at 26 and 29, so the count
    // alone does not decide.
    const struct {
        const char* why;
        std::vector<Place> struck, spared;
    } cases[] = {{"a row two lanes off, and one far ahead of it", {{14, 2}, {18, 2}, {22, 2}}, {{28, 0}}},
                 {"one who is about to meet it, and two far off", {{8, 0}}, {{26, 2}, {29, 2}}}};
    for (const auto& [why, struck, spared] : cases) {
        EnemyCourse course;
        course.Begin({"CHR1008001", "CHR1073002", "CHR1071003"});
        auto& party = *course.Run().MyPlayer();
        const int lane = party.LaneMovement().LaneIndex();
        const auto put = [&](const std::vector<Place>& places) {
            std::vector<Ref<EnemyController>> all;
            for (const auto& at : places) all.push_back(course.Put("EMY7001001", at.ahead, lane + at.aside));
            return all;
        };
        const auto aims = put(struck), others = put(spared);
        party.Skills().FireActiveSkill(0);
        course.Pass(0.7s);
        const auto isHurt = [](const auto& enemy) { return !enemy || enemy->HP() < enemy->GetMaxHP(); };
        EXPECT_TRUE(std::ranges::all_of(aims, isHurt)) << why;
        EXPECT_TRUE(std::ranges::none_of(others, isHurt)) << why;
    }
}

// It rests for minutes afterwards: nobody may lose it to a boss who happens to stand too far away.
TEST(PartySkills, EveryHeroReachesABossFromEverywhere)
{
    const std::vector<std::string> parties[] = {{"CHR1008001", "CHR1073002", "CHR1071003"},
                                                {"CHR1072001", "CHR2069001", "CHR2070003"},
                                                {"CHR2068004", "CHR2067005", "CHR3066002"},
                                                {"CHR3065003", "CHR3064004", "CHR3043005"}};
    for (const auto state : {BehaviourState::Infight, BehaviourState::Outrange}) {
        for (const auto& ids : parties) {
            EnemyCourse course;
            course.Begin(ids);
            StrikeNobody();
            const Fight fight(course, "EMY9001004");
            for (int i = 0; i < 600 && fight.Current() != state; ++i, Refill()) course.Pass(0.1s);
            fight.WaitForPlay();
            auto& party = *course.Run().MyPlayer();
            for (int i = 0; i < 3; ++i) {
                course.Pass(2s);
                party.Switching().Lead(i);
                // The party is put at the back limit of its range, and StandOn gets 0, 3 and 0 for
                // the three heroes, so the reach is tried from more than one place.
                party.LaneMovement().ForceMove(course.Run().BasePosition() - course.Run().MoveLimitBackward());
                StandOn(i % 2 ? 3 : 0);
                const int life = fight.boss->HP();
                // At this floor a skill could not lower his hit points further, and the comparison
                // below would fail even though the hero did reach him.
                if (life <= fight.Behaviour().LeastLife()) break;  // only a rush ends him
                party.Skills().FireActiveSkill(i);
                course.Pass(1s);
                EXPECT_LT(fight.boss->HP(), life) << ids[static_cast<std::size_t>(i)] << ", " << Name(state);
            }
        }
    }
}

TEST(PartySkills, EqualOnesAgainstBossesWorkAndAreAnnouncedAsOne)
{
    // Skills with the same effect type and parameter become one, and their last values are added:
    // SKL1 and SKL3 give 800 + 700 = 1500, SKL2 and SKL5 give 500 + 250 = 750. SKL4 stays alone
    // because its parameter is 3 rather than 2, and its effect type keeps it apart from SKL2. The
    // null entry is dropped, which leaves three.
    const auto united = GroupingEffectiveSkill({
        BossSkill("SKL1", EffectType::State_Buff_Permanent, {"2", "800"}),
        BossSkill("SKL2", EffectType::State_Buff_Normal, {"0", "3", "500"}),
        BossSkill("SKL3", EffectType::State_Buff_Permanent, {"2", "700"}),
        BossSkill("SKL4", EffectType::State_Buff_Permanent, {"3", "700"}),
        BossSkill("SKL5", EffectType::State_Buff_Normal, {"0", "3", "250"}),
        nullptr,
    });
    ASSERT_EQ(united.size(), 3u);
    EXPECT_EQ(united[0]->SkillID, "SKL1");
    EXPECT_EQ(united[0]->SkillEffects[0].EffectValues, (std::vector<std::string>{"2", "1500"}));
    EXPECT_EQ(united[0]->Name, "パーティーの攻撃力を15%UP");
    EXPECT_EQ(united[1]->SkillEffects[0].EffectValues, (std::vector<std::string>{"0", "3", "750"}));
    // A hundred units make one percent, so 750 is 7.5, and the text drops the half.
    EXPECT_EQ(united[1]->Name, "パーティーの防御力を7%UP");
}

TEST(PartySkills, WhoComesAlongHelpsAgainstBossesOnTheLevelOfThatSkill)
{
    for (const bool isAtItsEnd : {false, true}) {
        EnemyCourse course;
        const auto master = MasterLoader::GetMaster<Models::Character>("CHR3064004");
        UserCharacter helper(master);
        helper.ActionLV = 1;
        helper.BossLV = isAtItsEnd ? master->GetEffectiveSkillMaxLv() : 3;
        // Chosen before Begin, since the skills are read from the centre character as soon as the
        // run has begun.
        gv::Instance().SelectAssistData.UserCharacter = std::make_shared<const UserCharacter>(helper);
        course.Begin();
        const auto& skills = course.Run().MyPlayer()->CenterCharacter().EffectiveSkill();
        const auto& his = helper.SpecialSkill()->SkillID;
        EXPECT_EQ(std::ranges::count(skills, his, [](const auto& skill) { return skill->SkillID; }), 1);
    }
}

// Parameter 7 has no translation, and asking for one throws. Grouping must not pass that on, but
// keep the skill under its own name, here SKL9.
TEST(PartySkills, OneWithoutAWordForItStillWorks)
{
    const LogLines log;
    const auto united = GroupingEffectiveSkill({BossSkill("SKL9", EffectType::State_Buff_Normal, {"0", "7", "500"})});
    ASSERT_EQ(united.size(), 1u);
    EXPECT_EQ(united[0]->Name, "SKL9");
    EXPECT_THROW(TranslationParamType(7), ArgumentException);
}

TEST(PartySkills, WhatWasFoundInTheTowerHelpsAgainstItsBossAsOftenAsItWasFound)
{
    EnemyCourse course;
    course.Begin();
    auto& run = course.Run();
    const auto party = run.MyPlayer();
    auto& states = party->GetStateManager();
    const auto leader = [&]() -> const Status& { return *party->CurrentStatus().Value(); };
    run.Tallies.BoostItems = {{"ITM7000001", 3}, {"ITM7000002", 2}, {"ITM7000003", 2}, {"ITM7000004", 2}};
    course.Pass(0.2s);
    // A factor of 1 means no bonus: the items are already in the tally, but do nothing until the
    // boss is announced.
    EXPECT_EQ(states.GetBuffValue(leader(), ParamType::ATK, true), 1);
    run.OnShowBossStartUI();
    course.Pass(0.2s);
    EXPECT_NEAR(states.GetBuffValue(leader(), ParamType::ATK, true), 1.3f, 1e-4f);
    EXPECT_EQ(states.GetBuffValue(leader(), ParamType::ATK, false), 1);
    EXPECT_NEAR(states.GetBuffValue(leader(), ParamType::CriticalRate, true), 1.1f, 1e-4f);
    EXPECT_NEAR(states.GetBuffValue(leader(), ParamType::CriticalDamageRate, true), 1.4f, 1e-4f);
    // Asking uses one guard up: two are there, so the third question is answered with false.
    for (const bool isGuarded : {true, true, false}) {
        EXPECT_EQ(states.IsGuardSpecialAttack(leader(), DamageSourceType::SpecialAttack), isGuarded);
    }
}

TEST(PartySkills, EachPassiveOneHasALevelOfItsOwnAndComesWithItsEvolution)
{
    EnemyCourse course;
    course.Pass(1s);
    auto strength = CharacterStrength::Parse(*RunMember::Party()[0].As<std::string>());
    // One evolution brings two passive skills. The third has a level too, but must not appear in
    // the list.
    strength.EvolveCount = 1;
    strength.Passive1LV = 1;
    strength.Passive2LV = strength.Passive3LV = 2;
    auto& netplay = RunMember::Run().Netplay();
    netplay.Instantiate("Templates/InGame/PaceMaker", {});
    netplay.Instantiate("Templates/InGame/Player", {}, {}, {engine::ToJson(strength)});
    course.Pass(0.5s);
    course.member->SetUp();
    const auto& hero = RunMember::Run().MyPlayer()->CurrentCharacter();
    const auto& all = hero.Master()->SkillPassiveData;
    // Levels count from 1 and the lists from 0: level 1 of the first skill is at(0), level 2 of
    // the second is at(1).
    EXPECT_EQ(hero.PassiveSkill(), (std::vector{all[0].Skills.at(0), all[1].Skills.at(1)}));
}

TEST(PartyData, OfNobodyMakesNoParty)
{
    EnemyCourse course;
    course.Pass(1s);
    auto& netplay = RunMember::Run().Netplay();
    // From top to bottom: no data, a number in place of the text, text that is not JSON, an ID
    // that is a path, and a negative value for ATK.
    const net::List bad[] = {{},
                             {7},
                             {"no json"},
                             {R"({"CharacterID": "../Home/HomeMenu"})"},
                             {R"({"CharacterID": "CHR1008001", "ATK": -5})"}};
    for (const auto& data : bad) {
        EXPECT_ANY_THROW(netplay.Instantiate("Templates/InGame/Player", {}, {}, data));
    }
    course.Pass(0.1s);
    EXPECT_TRUE(World::Current().FindAll<PlayerController>().empty());
}
