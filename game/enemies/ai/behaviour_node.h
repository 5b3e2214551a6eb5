#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/fields.h"
#include "engine/core/function.h"
#include "engine/rx/subscription.h"
#include "framework/names.h"
#include "game/data/helpers/pickers.h"

// Behaviour trees: what an enemy does next. The owner of a tree executes its root once in each physics step, a node
// executes its children. A node that has finished keeps its result until it is reset; one that holds children resets
// them when it ends, so that its next run begins anew and nothing of the old one goes on.
namespace Orvane {

ENUM(BehaviourNodeStatus, Ready = 0, Succeeded = 1, Failed = 2, Running = 3)

class AbstractBehaviourNode {
public:
    explicit AbstractBehaviourNode(std::string name) : _name(std::move(name)) {}
    virtual ~AbstractBehaviourNode() = default;

    BehaviourNodeStatus Execute();
    void Reset();  // whatever runs below ends

    const std::string& Name() const { return _name; }  // for people only
    BehaviourNodeStatus CurrentStatus() const { return _status; }

protected:
    virtual void OnInitialize() {}
    virtual BehaviourNodeStatus OnUpdate() = 0;
    virtual void OnEnd() {}
    virtual void OnReset() {}

private:
    std::string _name;
    BehaviourNodeStatus _status = BehaviourNodeStatus::Ready;
};

using BehaviourNodePtr = std::unique_ptr<AbstractBehaviourNode>;
using BehaviourNodes = std::vector<BehaviourNodePtr>;

// ---- Leaves

class BehaviourActionNode : public AbstractBehaviourNode {
public:
    // The end comes also when the action is broken off. Start and end may be missing.
    BehaviourActionNode(std::string name, Function<void()> onStart, Function<BehaviourNodeStatus()> onUpdate,
                        Function<void()> onEnd)
        : AbstractBehaviourNode(std::move(name)),
          _onStart(std::move(onStart)),
          _onUpdate(std::move(onUpdate)),
          _onEnd(std::move(onEnd))
    {
    }

private:
    void OnInitialize() override
    {
        if (_onStart) _onStart();
    }
    BehaviourNodeStatus OnUpdate() override { return _onUpdate(); }
    void OnEnd() override
    {
        if (_onEnd) _onEnd();
    }
    void OnReset() override { OnEnd(); }

    Function<void()> _onStart;
    Function<BehaviourNodeStatus()> _onUpdate;
    Function<void()> _onEnd;
};

class BehaviourConditionalNode : public AbstractBehaviourNode {
public:
    BehaviourConditionalNode(std::string name, Function<bool()> condition)
        : AbstractBehaviourNode(std::move(name)), _onCondition(std::move(condition))
    {
    }

private:
    BehaviourNodeStatus OnUpdate() override
    {
        return _onCondition() ? BehaviourNodeStatus::Succeeded : BehaviourNodeStatus::Failed;
    }

    Function<bool()> _onCondition;
};

class BehaviourWaitConditionNode : public AbstractBehaviourNode {
public:
    BehaviourWaitConditionNode(std::string name, Function<bool()> condition)
        : AbstractBehaviourNode(std::move(name)), _onCondition(std::move(condition))
    {
    }

private:
    BehaviourNodeStatus OnUpdate() override
    {
        return _onCondition() ? BehaviourNodeStatus::Succeeded : BehaviourNodeStatus::Running;
    }

    Function<bool()> _onCondition;
};

// Counts on the game's clock from its first execution on.
class BehaviourTimer {
public:
    bool IsOver(float seconds);
    void Stop();

private:
    SerialSubscription _timer;
    bool _isStarted = false;
    bool _isOver = false;
};

class BehaviourWaitNode : public AbstractBehaviourNode {
public:
    BehaviourWaitNode(std::string name, float waitTime) : AbstractBehaviourNode(std::move(name)), _waitTime(waitTime) {}

private:
    BehaviourNodeStatus OnUpdate() override
    {
        return _timer.IsOver(_waitTime) ? BehaviourNodeStatus::Succeeded : BehaviourNodeStatus::Running;
    }
    void OnEnd() override { _timer.Stop(); }
    void OnReset() override { _timer.Stop(); }

    float _waitTime;
    BehaviourTimer _timer;
};

// ---- Nodes with children

class BehaviourCompositeNode : public AbstractBehaviourNode {
public:
    BehaviourCompositeNode(std::string name, BehaviourNodes children)
        : AbstractBehaviourNode(std::move(name)), _children(std::move(children))
    {
    }
    const BehaviourNodes& Children() const { return _children; }

protected:
    void OnEnd() override { OnReset(); }
    void OnReset() override { ResetChildren(); }
    void ResetChildren();

    // Executes the children one after the other, from where the last execution stopped, as long as they give `goOn`.
    BehaviourNodeStatus ExecuteWhile(BehaviourNodeStatus goOn, std::size_t& place, const std::vector<int>* order);

private:
    BehaviourNodes _children;
};

class BehaviourSequenceNode : public BehaviourCompositeNode {
public:
    using BehaviourCompositeNode::BehaviourCompositeNode;

private:
    BehaviourNodeStatus OnUpdate() override { return ExecuteWhile(BehaviourNodeStatus::Succeeded, _place, nullptr); }
    void OnReset() override;

    std::size_t _place = 0;
};

class BehaviourSelectorNode : public BehaviourCompositeNode {
public:
    using BehaviourCompositeNode::BehaviourCompositeNode;

private:
    BehaviourNodeStatus OnUpdate() override { return ExecuteWhile(BehaviourNodeStatus::Failed, _place, nullptr); }
    void OnReset() override;

    std::size_t _place = 0;
};

// A selector (which goes on at a failure) or a sequence (at a success) in another order each time.
class BehaviourShuffledNode : public BehaviourCompositeNode {
public:
    // The function names a child for each place, given their number; without one each gets its turn once.
    BehaviourShuffledNode(std::string name, BehaviourNodes children, BehaviourNodeStatus goOn,
                          Function<int(int)> shuffled);

private:
    BehaviourNodeStatus OnUpdate() override { return ExecuteWhile(_goOn, _place, &_order); }
    void OnReset() override;
    void Shuffle();

    BehaviourNodeStatus _goOn;
    Function<int(int)> _onShuffled;
    std::size_t _place = 0;
    std::vector<int> _order;
};

// Stays with one child until its parent resets it, and draws the same one again only with a chance of its own.
class BehaviourRefrainRandomSelectorNode : public BehaviourCompositeNode {
public:
    BehaviourRefrainRandomSelectorNode(std::string name, BehaviourNodes children, float refrainRatio)
        : BehaviourCompositeNode(std::move(name), std::move(children)),
          _random(static_cast<int>(Children().size()), refrainRatio)
    {
    }

private:
    void OnInitialize() override { _index = _random.Draw(); }
    BehaviourNodeStatus OnUpdate() override
    {
        return Children().empty() ? BehaviourNodeStatus::Failed
                                  : Children()[static_cast<std::size_t>(_index)]->Execute();
    }

    RefrainOverlappingRandom _random;
    int _index = 0;
};

enum class ParallelPolicy { BothMust, OnlyOneMust };  // succeed

// Executes all children side by side until that is decided.
class BehaviourParallelNode : public BehaviourCompositeNode {
public:
    BehaviourParallelNode(std::string name, BehaviourNodes children, ParallelPolicy policy)
        : BehaviourCompositeNode(std::move(name), std::move(children)), _policy(policy)
    {
    }

private:
    BehaviourNodeStatus OnUpdate() override;

    ParallelPolicy _policy;
};

// Gives what it holds a weight within a weighted selector.
class BehaviourWeightNode : public BehaviourCompositeNode {
public:
    BehaviourWeightNode(std::string name, BehaviourNodes children, Function<int()> onGetWeight)
        : BehaviourCompositeNode(std::move(name), std::move(children)), _onGetWeight(std::move(onGetWeight))
    {
    }
    int GetWeight() const { return _onGetWeight(); }

private:
    BehaviourNodeStatus OnUpdate() override;

    Function<int()> _onGetWeight;
};

// Draws one child by weight and stays with it until it has finished, interruptions included.
class BehaviourWeightedRandomSelectorNode : public BehaviourCompositeNode {
public:
    using BehaviourCompositeNode::BehaviourCompositeNode;  // each child must be a BehaviourWeightNode

private:
    BehaviourNodeStatus OnUpdate() override;
    void OnEnd() override;
    BehaviourWeightNode* Draw() const;

    BehaviourWeightNode* _selectedNode = nullptr;
};

// Repeats its child as often as it says, or until it fails; with -1 for ever.
class BehaviourRepeatNode : public BehaviourCompositeNode {
public:
    BehaviourRepeatNode(std::string name, BehaviourNodes child, int repeatCount)
        : BehaviourCompositeNode(std::move(name), std::move(child)), _repeatCount(repeatCount)
    {
    }

private:
    BehaviourNodeStatus OnUpdate() override;
    void OnReset() override;

    int _repeatCount;
    int _currentRepeatCount = 0;
};

// Repeats its child until the time has passed and the child then succeeds.
class BehaviourRepeatTimeNode : public BehaviourCompositeNode {
public:
    BehaviourRepeatTimeNode(std::string name, BehaviourNodes child, float repeatTime)
        : BehaviourCompositeNode(std::move(name), std::move(child)), _repeatTime(repeatTime)
    {
    }

private:
    BehaviourNodeStatus OnUpdate() override;
    void OnReset() override;

    float _repeatTime;
    BehaviourTimer _timer;
};

}
