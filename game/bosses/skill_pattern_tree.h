#pragma once

#include "game/data/models/enemy.h"
#include "game/enemies/ai/behaviour_state.h"
#include "game/enemies/ai/behaviour_tree_builder.h"

// What a boss does in each of its states is data: patterns of skills that are drawn by weight. Here they become trees.
// A tree follows the boss when it goes mad; it is made once.
namespace Orvane {

// What the trees ask of a boss. It outlives them.
class PatternBoss {
public:
    virtual ~PatternBoss() = default;
    virtual const Models::Enemy& Master() const = 0;
    virtual bool IsInsanity() const = 0;
    // None if the boss has no action for the skill.
    virtual std::shared_ptr<ActionExecutor> CreateSkillExecutor(const Models::EnemySkillData& skill) = 0;
    // Whether all that he has sent has passed the party. Until then he begins nothing new, or there is no way out.
    virtual bool HasPassed() const { return true; }
    virtual bool IsSeen() const { return true; }                    // else he also pauses in the middle of a pattern
    virtual bool Opens(bool /*isInsanity*/) const { return true; }  // with one of his first patterns
    virtual void OnTrick(bool /*begins*/) {}
    // Whether one of a table may be drawn, and that it was.
    virtual bool IsDue(const Models::EnemySkillPattern&, const std::vector<Models::EnemySkillPattern>& /*table*/) const
    {
        return true;
    }
    virtual void OnPattern(const Models::EnemySkillPattern&) {}
    virtual bool GoesOn() const { return false; }  // with such a pattern as he has begun with
    virtual void OnOpened() {}                     // what he begins a state with is over
};

// One first pattern, if there is one for this state, until all of it has passed.
BehaviourTreeBuilder CreateOpeningTree(const Models::EnemySkillPatterns& patterns, PatternBoss& boss,
                                       BehaviourState state);
// Close to the player or out of reach: the opening, then other patterns until the state's time is over.
BehaviourTreeBuilder CreateSkillPatternTree(const Models::EnemySkillPatterns& patterns, PatternBoss& boss,
                                            BehaviourState state);
BehaviourTreeBuilder CreateAngerPatternTree(const Models::EnemySkillPatterns& patterns, PatternBoss& boss);

Models::EnemySkillPattern::LotteryGroupType ToLotteryGroupType(BehaviourState state, bool isFirst, bool isInsanity);
float GetRepeatTime(const Models::Enemy& enemy, BehaviourState state, bool isInsanity);  // seconds

}
