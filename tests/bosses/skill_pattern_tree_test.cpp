/*
 * Runs skill pattern trees against a boss who performs nothing and only notes what he is asked to
 * do. A test describes patterns by skill ids, has a tree made from them and hands it to Play,
 * which executes it frame by frame on the stage's clock. The executors write into the boss's notes
 * while the tree runs, so order shows in the notes and pauses show in the seconds that Play
 * returns. The boss lives through a whole test: notes and tricks pile up unless they are cleared
 * between two runs.
 */
#include "game/bosses/skill_pattern_tree.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "tests/support/test_stage.h"

using namespace Orvane;
using Models::EnemySkillPattern;

namespace {

// Notes the actions that it begins. Each takes a tenth of a second.
struct NotingBoss : PatternBoss {
    struct Executor : ActionExecutor {
        Executor(NotingBoss& boss, std::string name) : boss(boss), name(std::move(name)) {}
        void OnStart() override
        {
            // The end is reckoned from here, so an executor that is started again takes its full
            // tenth of a second again.
            begun = Time().game;
            boss.notes += name + " ";
        }
        BehaviourNodeStatus GetState() override
        {
            return Time().game < begun + 0.1 ? BehaviourNodeStatus::Running : BehaviourNodeStatus::Succeeded;
        }
        void OnEnd() override {}
        NotingBoss& boss;
        std::string name;
        double begun = 0;
    };

    const Models::Enemy& Master() const override { return enemy; }
    bool IsInsanity() const override { return isInsane; }
    std::shared_ptr<ActionExecutor> CreateSkillExecutor(const Models::EnemySkillData& skill) override
    {
        // Stands for a skill that he has but for which there is no action to run.
        if (skill.SkillTemplateName == "lost") return nullptr;
        return std::make_shared<Executor>(*this, skill.SkillTemplateName);
    }

    // With seenFrom left at 0 he is in sight from the start, so only a test that sets it makes a
    // tree wait.
    bool IsSeen() const override { return Time().game >= seenFrom; }

    void OnTrick(bool begins) override { tricks += begins ? '(' : ')'; }

    void AddSkill(const std::string& id, const std::string& action)
    {
        const auto skill = std::make_shared<Models::SkillData>();
        skill->SkillID = id;
        enemy.Skills.push_back({skill, action, ""});
    }

    Models::Enemy enemy;
    bool isInsane = false;
    double seenFrom = 0;
    std::string notes, tricks;
};

// The stage is declared before the boss, so it is there first and goes last.
struct PatternTree : testing::Test {
    TestStage stage;
    NotingBoss boss;

    PatternTree()
    {
        boss.AddSkill("1", "bite");
        // This one has no action name, which is another case than "lost", where a name is given
        // but no executor comes of it.
        boss.AddSkill("2", "");
        boss.AddSkill("3", "roar");
        boss.AddSkill("4", "lost");
        boss.enemy.BossInfo = std::make_shared<Models::BossEnemy>(Models::BossEnemy{.NormalInfightStateTime = 2});
    }

    // Executes the tree until it has ended, and tells after how many seconds.
    double Play(const BehaviourTreeBuilder& builder)
    {
        // Each call builds a fresh tree, so one builder can be played several times. A tree that
        // never ends is given up after 60 seconds of game time, and the expected durations then
        // fail instead of the test hanging.
        const auto tree = builder.Build();
        const double begun = Time().game;
        while (tree->Execute() == BehaviourNodeStatus::Running && Time().game < begun + 60) stage.Frame();
        return Time().game - begun;
    }
};

}

TEST_F(PatternTree, PlaysOneFirstPatternAndThenOthersUntilTheTimeIsOver)
{
    const Models::EnemySkillPatterns patterns({
        {EnemySkillPattern::Infight_First_Normal, 1, {"1", "2", "3"}, EnemySkillPattern::OrderType::Ordered, 1},
        {EnemySkillPattern::Infight_Loop_Normal, 1, {"3"}, EnemySkillPattern::OrderType::Shuffled, 0.7f},
        {EnemySkillPattern::Infight_First_Insanity, 1, {"1"}, EnemySkillPattern::OrderType::Ordered, 0},
    });
    const auto tree = CreateSkillPatternTree(patterns, boss, BehaviourState::Infight);

    // 1.2 seconds, a breath, and then three times 0.8: after the second time, the 2 seconds of the state are not over.
    EXPECT_NEAR(Play(tree), 4.3, 0.3);
    EXPECT_EQ(boss.notes, "bite roar roar roar roar ");

    // Mad, the boss has a first pattern and no others: the state is over when that is.
    boss.notes.clear();
    // The builder was made while he was still sane, so this works only if madness is asked for
    // later than that.
    boss.isInsane = true;
    EXPECT_LT(Play(tree), 0.9);
    EXPECT_EQ(boss.notes, "bite ");
}

// A skill's picture, or a hit a moment ago: what belongs together is shown when one can see it, but he doesn't wait for
// ever.
TEST_F(PatternTree, WaitsForEyesInTheMiddleOfAPattern)
{
    const Models::EnemySkillPatterns patterns({
        {EnemySkillPattern::Anger_Normal, 1, {"1", "3"}, EnemySkillPattern::OrderType::Ordered, 0.2f},
    });
    // Unhindered it is 0.1 for the bite, 0.2 of rest and 0.1 for the roar: 0.4. Blind for a
    // second, he roars from 1.0 to 1.1. Blind for 60, he gives up waiting about 1.5 seconds after
    // the rest: 0.4 + 1.5 = 1.9.
    for (const auto& [blind, lasts] : {std::pair(0.0, 0.4), {1.0, 1.1}, {60.0, 1.9}}) {
        boss.notes.clear();
        // Counted from now, because the clock runs on from one case to the next.
        boss.seenFrom = Time().game + blind;
        EXPECT_NEAR(Play(CreateAngerPatternTree(patterns, boss)), lasts, 0.1);
        EXPECT_EQ(boss.notes, "bite roar ");
    }
}

// Near and far, in his right mind and mad: each has its own patterns, and its own time.
TEST_F(PatternTree, KnowsWhichPatternsBelongToAState)
{
    using Group = EnemySkillPattern;
    boss.enemy.BossInfo = std::make_shared<Models::BossEnemy>(Models::BossEnemy{.NormalInfightStateTime = 1.5f,
                                                                                .InsanityInfightStateTime = 2.5f,
                                                                                .NormalOutrangeStateTime = 3.5f,
                                                                                .InsanityOutrangeStateTime = 4.5f});
    std::vector<Group> all;
    const auto add = [&](const std::string& name, Group::LotteryGroupType group) {
        boss.AddSkill(name, name);
        // Each group gets a single pattern with a single skill, so nothing is left to chance and a
        // letter in the notes names its group.
        all.push_back({group, 1, {name}, Group::OrderType::Shuffled, 0.9f});
    };
    add("a", Group::Infight_First_Normal);
    add("b", Group::Infight_Loop_Normal);
    add("c", Group::Infight_First_Insanity);
    add("d", Group::Infight_Loop_Insanity);
    add("e", Group::Outrange_First_Normal);
    add("f", Group::Outrange_Loop_Normal);
    add("g", Group::Outrange_First_Insanity);
    add("h", Group::Outrange_Loop_Insanity);
    add("i", Group::Anger_Normal);
    add("j", Group::Anger_Insanity);
    const Models::EnemySkillPatterns patterns(all);
    const auto notes = [&](const BehaviourTreeBuilder& tree, bool isInsane) {
        boss.isInsane = isInsane;
        boss.notes.clear();
        Play(tree);
        return boss.notes;
    };
    const auto near = CreateSkillPatternTree(patterns, boss, BehaviourState::Infight);
    const auto far = CreateSkillPatternTree(patterns, boss, BehaviourState::Outrange);
    const auto anger = CreateAngerPatternTree(patterns, boss);
    // A round of a loop takes 0.1 + 0.9 = 1 second, and another begins while the state's time
    // isn't over. With 1.5 seconds that makes two rounds, with 2.5 three, with 3.5 four and with
    // 4.5 five. The first pattern isn't counted in that time.
    EXPECT_EQ(notes(near, false), "a b b ");
    EXPECT_EQ(notes(near, true), "c d d d ");
    EXPECT_EQ(notes(far, false), "e f f f f ");
    EXPECT_EQ(notes(far, true), "g h h h h h ");
    EXPECT_EQ(notes(anger, false), "i ");
    EXPECT_EQ(notes(anger, true), "j ");
}

// Between those that come in any order he may be interrupted; a row of them is one.
TEST_F(PatternTree, TellsWhereATrickEnds)
{
    using Order = EnemySkillPattern::OrderType;
    for (const auto& [order, tricks] : {std::pair(Order::Ordered, "()"), {Order::Shuffled, "()()"}}) {
        boss.tricks.clear();
        // The patterns are a temporary that lives until Play has returned. Keeping the builder for
        // later would need patterns that last as long.
        Play(CreateAngerPatternTree(
            Models::EnemySkillPatterns({{EnemySkillPattern::Anger_Normal, 1, {"1", "3"}, order, 0}}), boss));
        EXPECT_EQ(boss.tricks, tricks);
    }
}

TEST_F(PatternTree, LeavesOutSkillsThatTheBossCannotPerform)
{
    std::string log;
    // The sink holds a reference to the local log, so the former one has to be back before this
    // test ends. The checks in between are EXPECTs, which go on after a failure and so still reach
    // that line.
    const auto before = SetLogSink([&](LogLevel, std::string_view message) { log += message; });
    const Models::EnemySkillPatterns patterns({
        {EnemySkillPattern::Anger_Normal, 1, {"4", "2", "1"}, EnemySkillPattern::OrderType::Shuffled, 0},
    });

    EXPECT_LT(Play(CreateAngerPatternTree(patterns, boss)), 0.3);

    EXPECT_EQ(boss.notes, "bite ");
    // A missing executor has to be reported by name, not just passed over.
    EXPECT_NE(log.find("lost"), std::string::npos);
    SetLogSink(before);
}
