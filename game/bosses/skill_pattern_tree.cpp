/*
 * Turns a boss's skill patterns from the data into behaviour trees: one that opens and then
 * repeats a table for a state, and one for anger. Both hold a branch for the normal and one for
 * the insanity phase, and which is taken is asked of the boss while the tree runs. A branch draws
 * a pattern from its table by weight, and the pattern becomes a sequence of rest, count and
 * skills. The nodes keep a reference to the boss, so he has to outlive the tree; patterns are
 * copied into them.
 */
#include "game/bosses/skill_pattern_tree.h"

#include "engine/core/log.h"
#include "engine/core/text.h"

namespace Orvane {

namespace {

using Models::EnemySkillPattern;
using Patterns = std::vector<EnemySkillPattern>;

// The executor is made once, while the tree is built, and the node uses the same one each time it
// comes round.
struct SkillStep {
    std::string action;
    std::shared_ptr<ActionExecutor> executor;
    bool isLast;  // nothing waits behind it
};

// The pattern's skills that the boss can perform. One without an action is nothing but a pause in the data.
std::vector<SkillStep> StepsOf(const EnemySkillPattern& pattern, PatternBoss& boss)
{
    std::vector<SkillStep> steps;
    for (const auto& id : pattern.SkillIDs) {
        for (const auto& skill : boss.Master().Skills) {
            // An entry without an action is passed over, so such an ID usually yields no step. The
            // first entry with an action decides: if no executor can be made for it, a warning is
            // logged and the search for this ID ends.
            if (skill.SkillData->SkillID != id || skill.SkillTemplateName.empty()) continue;
            if (auto executor = boss.CreateSkillExecutor(skill)) {
                // The last is told by its address, so an ID that occurs twice isn't mistaken for
                // it. It is the last in the data, not among the steps: in A, B, pause, B isn't
                // last and keeps its wait behind it.
                steps.push_back({skill.SkillTemplateName, std::move(executor), &id == &pattern.SkillIDs.back()});
            } else {
                LogWarning(Format("{0} has no action {1} for {2}", boss.Master().ID, skill.SkillTemplateName, id));
            }
            break;
        }
    }
    return steps;
}

// Only what belongs together comes close together: the skills of a pattern in order. Shuffled, each is a trick of its
// own.
void AddRest(BehaviourTreeBuilder& builder, const PatternBoss& boss)
{
    // Whichever comes first ends the rest, so a boss whose last attack doesn't pass still goes on
    // after 3 seconds.
    constexpr float longest = 3;
    builder.Parallel("Rest", ParallelPolicy::OnlyOneMust)
        .WaitCondition("HasPassed", [&boss] { return boss.HasPassed(); })
        .Wait("Longest", longest)
        .End();
}

// Between skills that belong together.
void AddPause(BehaviourTreeBuilder& builder, const PatternBoss& boss, float seconds)
{
    // The interval is waited in full, then up to 1.5 seconds more until he is seen. With an
    // interval of 1 the next skill comes after 1 to 2.5 seconds.
    constexpr float longest = 1.5f;
    builder.Wait("Wait", seconds)
        .Parallel("Pause", ParallelPolicy::OnlyOneMust)
        .WaitCondition("IsSeen", [&boss] { return boss.IsSeen(); })
        .Wait("Longest", longest)
        .End();
}

// The steps are fixed while building, but the calls to the boss happen when the tree gets there.
// OnPattern comes after the rest, so a pattern is counted when it really begins and not when it is
// drawn.
void AddSkills(BehaviourTreeBuilder& builder, const EnemySkillPattern& pattern, PatternBoss& boss)
{
    const auto steps = StepsOf(pattern, boss);
    // This helper may hold the builder by reference because it is used only in here. The inner
    // function stays in the tree and therefore copies its flag.
    const auto tell = [&](bool begins) {
        builder.Do("Tell", [&boss, begins] {
            boss.OnTrick(begins);
            return BehaviourNodeStatus::Succeeded;
        });
    };
    builder.Sequence("Sequence");
    AddRest(builder, boss);
    builder.Do("Count", [&boss, pattern] {
        boss.OnPattern(pattern);
        return BehaviourNodeStatus::Succeeded;
    });
    // Each skill has its own rest, its own pair of tells and the interval behind it, whatever
    // isLast says, since the order changes.
    if (pattern.Order == EnemySkillPattern::OrderType::Shuffled) {
        builder.RandomSequence("RandomSkillSequence");
        for (const auto& [action, executor, isLast] : steps) {
            builder.Sequence(action);
            AddRest(builder, boss);
            tell(true);
            builder.EnemyAction(action, executor);
            tell(false);
            builder.Wait("Wait", pattern.SkillInterval).End();
        }
    } else {
        // Here one pair of tells encloses the whole chain, so to the boss it is a single trick.
        builder.Sequence("SkillSequence");
        tell(true);
        for (const auto& [action, executor, isLast] : steps) {
            builder.EnemyAction(action, executor);
            if (!isLast) AddPause(builder, boss, pattern.SkillInterval);
        }
        tell(false);
    }
    builder.End().End();
}

void AddTable(BehaviourTreeBuilder& builder, const Patterns& patterns, PatternBoss& boss)
{
    builder.WeightedRandomSelector("SkillTable");
    for (const auto& pattern : patterns) {
        // Patterns of the two Infight_First groups may be drawn even while the boss goes on; for
        // the others GoesOn brings the weight down to 0.
        const bool begins = ((pattern.LotteryGroup & EnemySkillPattern::Infight_First_Normal) |
                             (pattern.LotteryGroup & EnemySkillPattern::Infight_First_Insanity)) != 0;
        // Weights are worked out when the tree asks, not when it is built. Of two patterns with
        // weights 3 and 1, the first has three chances in four while both are due, and none while
        // it isn't due itself.
        builder.Weight("Weight", [&boss, begins, pattern, patterns] {
            return (begins || !boss.GoesOn()) && boss.IsDue(pattern, patterns) ? pattern.Weight : 0;
        });
        AddSkills(builder, pattern, boss);
        builder.End();
    }
    builder.End();
}

// Leaves its sequence open: the caller adds what belongs to the phase and then has to close it
// with End.
void AddPhase(BehaviourTreeBuilder& builder, PatternBoss& boss, bool isInsanity, const std::string& name,
              const std::string& condition)
{
    builder.Sequence(name).Condition(condition, [&boss, isInsanity] { return boss.IsInsanity() == isInsanity; });
}

// Put last in a selector, it is reached when no branch before it succeeds. The selector then
// succeeds as well, and a sequence around it isn't broken off.
void AddSuccess(BehaviourTreeBuilder& builder)
{
    builder.Do("Do Success", [] { return BehaviourNodeStatus::Succeeded; });
}

}

// Even if no first pattern is played, the selector succeeds, so the rest and OnOpened still
// follow.
BehaviourTreeBuilder CreateOpeningTree(const Models::EnemySkillPatterns& patterns, PatternBoss& boss,
                                       BehaviourState state)
{
    auto builder = BehaviourTreeBuilder::Create();
    builder.Sequence("Opening");

    builder.Selector("FirstSkillPatternSelector");
    bool hasFirst = false;
    for (const bool isInsanity : {false, true}) {
        const std::string phase = isInsanity ? "Insanity" : "Normal";
        const auto table = patterns.GetPatterns(ToLotteryGroupType(state, true, isInsanity));
        hasFirst |= !table.empty();
        AddPhase(builder, boss, isInsanity, phase + " First", Format("Condition {0} First {1}", Name(state), phase));
        builder.Condition("Opens", [&boss, isInsanity] { return boss.Opens(isInsanity); });
        AddTable(builder, table, boss);
        builder.End();
    }
    AddSuccess(builder);
    builder.End();

    AddRest(builder, boss);
    builder.Do("Opened", [&boss] {
        boss.OnOpened();
        return BehaviourNodeStatus::Succeeded;
    });
    constexpr float breath = 0.7f;  // now is the party's moment
    // Decided while building: a first pattern in either phase is enough to add the breath,
    // whichever phase the boss is in later.
    if (hasFirst) builder.Wait("Breath", breath);
    return builder.End();
}

// The opening is the first child of the sequence, so the loop starts only after it has succeeded.
// A phase with an empty table holds nothing but its condition and is done at once.
BehaviourTreeBuilder CreateSkillPatternTree(const Models::EnemySkillPatterns& patterns, PatternBoss& boss,
                                            BehaviourState state)
{
    auto builder = BehaviourTreeBuilder::Create();
    builder.Sequence("SkillPatternSequence").SubTree(CreateOpeningTree(patterns, boss, state));

    builder.Selector("Selector State Loop");
    for (const bool isInsanity : {false, true}) {
        const std::string phase = isInsanity ? "Insanity" : "Normal";
        const auto table = patterns.GetPatterns(ToLotteryGroupType(state, false, isInsanity));
        AddPhase(builder, boss, isInsanity, phase + " Loop", Format("Condition {0} Loop {1}", Name(state), phase));
        if (!table.empty()) {  // nothing to repeat would be repeated for ever
            // The time is read from the boss's data here, once, and doesn't change while the tree
            // lives.
            builder.RepeatTime("Repeat Pattern Table", GetRepeatTime(boss.Master(), state, isInsanity));
            AddTable(builder, table, boss);
            builder.End();
        }
        builder.End();
    }
    AddSuccess(builder);
    return builder.End().End();
}

// Has neither an opening nor a repeat: one run draws one pattern from the table of the current
// phase.
BehaviourTreeBuilder CreateAngerPatternTree(const Models::EnemySkillPatterns& patterns, PatternBoss& boss)
{
    auto builder = BehaviourTreeBuilder::Create();
    builder.Selector("SkillPatternSequence");
    for (const bool isInsanity : {false, true}) {
        const std::string group = isInsanity ? "Anger_Insanity" : "Anger_Normal";
        AddPhase(builder, boss, isInsanity, "Sequence " + group, "Condition " + group);
        AddTable(builder,
                 patterns.GetPatterns(isInsanity ? EnemySkillPattern::Anger_Insanity : EnemySkillPattern::Anger_Normal),
                 boss);
        builder.End();
    }
    AddSuccess(builder);
    return builder.End();
}

EnemySkillPattern::LotteryGroupType ToLotteryGroupType(BehaviourState state, bool isFirst, bool isInsanity)
{
    if (state != BehaviourState::Infight && state != BehaviourState::Outrange) return EnemySkillPattern::None;
    // Each group is one bit: Outrange adds 4 to its place, insanity 2, and a loop 1. Infight,
    // normal, first gives place 0 and the value 1; Outrange, insanity, loop gives place 7 and 128.
    // The enum has to keep this order.
    const int place = (state == BehaviourState::Outrange ? 4 : 0) + (isInsanity ? 2 : 0) + (isFirst ? 0 : 1);
    return static_cast<EnemySkillPattern::LotteryGroupType>(1 << place);
}

// An enemy without BossInfo, or a state other than these two, gets 0.
float GetRepeatTime(const Models::Enemy& enemy, BehaviourState state, bool isInsanity)
{
    if (!enemy.BossInfo) return 0;
    const auto& boss = *enemy.BossInfo;
    if (state == BehaviourState::Infight)
        return isInsanity ? boss.InsanityInfightStateTime : boss.NormalInfightStateTime;
    if (state == BehaviourState::Outrange) {
        return isInsanity ? boss.InsanityOutrangeStateTime : boss.NormalOutrangeStateTime;
    }
    return 0;
}

}
