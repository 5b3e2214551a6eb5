#pragma once

#include "game/enemies/ai/behaviour_node.h"

namespace Orvane {

// Runs one action of an enemy for a leaf of its tree.
class ActionExecutor {
public:
    virtual ~ActionExecutor() = default;
    virtual void OnStart() = 0;
    virtual BehaviourNodeStatus GetState() = 0;
    virtual void OnEnd() = 0;  // stops listening; the action goes its own way
};

// Writes a tree as one chain. What holds children is open until its End:
//
//     BehaviourTreeBuilder::Create().Sequence("Greet").Wait("", 1).Do("Wave", wave).End().Build()
//
// Each Build makes a new tree; the functions and executors that were given are shared by all of them.
class BehaviourTreeBuilder {
public:
    static BehaviourTreeBuilder Create() { return {}; }

    BehaviourTreeBuilder& Condition(std::string name, Function<bool()> condition);
    BehaviourTreeBuilder& Do(std::string name, Function<BehaviourNodeStatus()> action);
    BehaviourTreeBuilder& Wait(std::string name, float waitTime);
    BehaviourTreeBuilder& WaitCondition(std::string name, Function<bool()> condition);
    BehaviourTreeBuilder& SubTree(const BehaviourTreeBuilder& subTree);  // as far as it is closed by now
    BehaviourTreeBuilder& EnemyAction(std::string name, std::shared_ptr<ActionExecutor> executor);
    BehaviourTreeBuilder& EnemyActionAndWait(std::string name, std::shared_ptr<ActionExecutor> executor,
                                             float waitTime);

    BehaviourTreeBuilder& Sequence(std::string name);
    BehaviourTreeBuilder& RandomSequence(std::string name);
    BehaviourTreeBuilder& Selector(std::string name);
    BehaviourTreeBuilder& RandomSelector(std::string name);  // called by nobody yet
    BehaviourTreeBuilder& CustomRandomSelector(std::string name, Function<int(int)> shuffle);
    BehaviourTreeBuilder& RefrainRandomSelector(std::string name, float refrainRatio);  // called by nobody yet
    BehaviourTreeBuilder& Parallel(std::string name, ParallelPolicy policy);
    BehaviourTreeBuilder& WeightedRandomSelector(std::string name);  // of nothing but weights
    BehaviourTreeBuilder& Weight(std::string name, Function<int()> onGetWeight);
    BehaviourTreeBuilder& Repeat(std::string name, int repeatCount);       // of the first child; -1: for ever
    BehaviourTreeBuilder& RepeatTime(std::string name, float repeatTime);  // likewise
    BehaviourTreeBuilder& End();

    BehaviourNodePtr Build() const;  // of what was closed last

private:
    struct Part {
        Function<AbstractBehaviourNode*(BehaviourNodes&)> make;
        std::vector<std::shared_ptr<Part>> children;
        BehaviourNodePtr Build() const;
    };

    BehaviourTreeBuilder& PushLeaf(Function<AbstractBehaviourNode*(BehaviourNodes&)> make);
    BehaviourTreeBuilder& PushComposite(Function<AbstractBehaviourNode*(BehaviourNodes&)> make);

    std::vector<std::shared_ptr<Part>> _open;
    std::shared_ptr<Part> _closed;
};

}
