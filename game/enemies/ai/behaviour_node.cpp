/*
 * Runs behaviour trees step by step. Execute wraps each node's OnUpdate with its start and end,
 * and the nodes with children call Execute on those in turn and make their own result from what
 * comes back. Running means that the next step goes on at the same point, so places, counts, draws
 * and timers are kept between steps. Reset passes down the tree and clears what a broken-off run
 * has left.
 */
#include "game/enemies/ai/behaviour_node.h"

#include <numeric>

#include "engine/core/random.h"
#include "engine/rx/time.h"
#include "game/rules/draw.h"

namespace Orvane {

BehaviourNodeStatus AbstractBehaviourNode::Execute()
{
    // Only a Ready node is initialized. One that has finished and is executed again without a
    // Reset updates and ends once more, but does not start anew.
    if (_status == BehaviourNodeStatus::Ready) {
        _status = BehaviourNodeStatus::Running;
        OnInitialize();
    }
    _status = OnUpdate();
    if (_status != BehaviourNodeStatus::Running) OnEnd();
    return _status;
}

void AbstractBehaviourNode::Reset()
{
    // A node that has not run since its last reset has nothing to end, so its OnReset is spared.
    if (_status == BehaviourNodeStatus::Ready) return;
    OnReset();
    _status = BehaviourNodeStatus::Ready;
}

bool BehaviourTimer::IsOver(float seconds)
{
    // Only the first call's seconds count; later calls merely ask, until Stop.
    if (!_isStarted) {
        _isStarted = true;
        _timer = Timer(seconds).Subscribe([this](std::int64_t) { _isOver = true; });
    }
    return _isOver;
}

void BehaviourTimer::Stop()
{
    // The subscription goes too, or the old timer could set _isOver during the next run.
    _timer.Clear();
    _isStarted = _isOver = false;
}

void BehaviourCompositeNode::ResetChildren()
{
    for (const auto& child : _children) child->Reset();
}

BehaviourNodeStatus BehaviourCompositeNode::ExecuteWhile(BehaviourNodeStatus goOn, std::size_t& place,
                                                         const std::vector<int>* order)
{
    // The place stays at the child that stopped the loop. If the first of three succeeds in a
    // sequence and the second is Running, the next step begins at the second. With no children the
    // result is goOn at once: a sequence succeeds, a selector fails.
    for (; place < _children.size(); ++place) {
        const auto index = order ? static_cast<std::size_t>((*order)[place]) : place;
        if (const auto status = _children[index]->Execute(); status != goOn) return status;
    }
    return goOn;
}

void BehaviourSequenceNode::OnReset()
{
    _place = 0;
    ResetChildren();
}

void BehaviourSelectorNode::OnReset()
{
    _place = 0;
    ResetChildren();
}

BehaviourShuffledNode::BehaviourShuffledNode(std::string name, BehaviourNodes children, BehaviourNodeStatus goOn,
                                             Function<int(int)> shuffled)
    : BehaviourCompositeNode(std::move(name), std::move(children)),
      _goOn(goOn),
      _onShuffled(std::move(shuffled)),
      _order(Children().size())
{
    std::iota(_order.begin(), _order.end(), 0);
    // The first order must be drawn here, as Reset does nothing on a node that is still Ready.
    Shuffle();
}

void BehaviourShuffledNode::Shuffle()
{
    if (!_onShuffled) return SharedRandom().Shuffle(_order);
    // Each place is drawn by itself, so three children may give 2, 0, 2. The function must stay
    // below the number it is given, for the result is used as an index unchecked.
    for (auto& index : _order) index = _onShuffled(static_cast<int>(_order.size()));
}

void BehaviourShuffledNode::OnReset()
{
    _place = 0;
    Shuffle();
    ResetChildren();
}

BehaviourNodeStatus BehaviourParallelNode::OnUpdate()
{
    std::size_t succeeded = 0, failed = 0;
    for (const auto& child : Children()) {
        // A child that has finished keeps its result and is counted again in each step without
        // being executed.
        auto status = child->CurrentStatus();
        if (status == BehaviourNodeStatus::Ready || status == BehaviourNodeStatus::Running) status = child->Execute();
        succeeded += status == BehaviourNodeStatus::Succeeded;
        failed += status == BehaviourNodeStatus::Failed;
    }
    const bool needsAll = _policy == ParallelPolicy::BothMust;
    // Success is tested before failure. With no children BothMust succeeds and the other policy
    // fails.
    if (needsAll ? succeeded == Children().size() : succeeded > 0) return BehaviourNodeStatus::Succeeded;
    if (needsAll ? failed > 0 : failed == Children().size()) return BehaviourNodeStatus::Failed;
    return BehaviourNodeStatus::Running;
}

BehaviourNodeStatus BehaviourWeightNode::OnUpdate()
{
    std::size_t first = 0;
    return ExecuteWhile(BehaviourNodeStatus::Succeeded, first, nullptr);
}

BehaviourNodeStatus BehaviourWeightedRandomSelectorNode::OnUpdate()
{
    if (!_selectedNode) _selectedNode = Draw();
    return _selectedNode ? _selectedNode->Execute() : BehaviourNodeStatus::Failed;
}

void BehaviourWeightedRandomSelectorNode::OnEnd()
{
    // Only a finish clears the selection. A Reset from above leaves it, so after an interruption
    // the same child begins anew.
    ResetChildren();
    _selectedNode = nullptr;
}

BehaviourWeightNode* BehaviourWeightedRandomSelectorNode::Draw() const
{
    if (Children().empty()) return nullptr;
    std::vector<int> weights;
    for (const auto& child : Children()) weights.push_back(static_cast<BehaviourWeightNode&>(*child).GetWeight());
    // A negative result of the draw falls back to the first child.
    const int drawn = std::max(Rules::Draw(SharedRandom(), weights), 0);
    return static_cast<BehaviourWeightNode*>(Children()[static_cast<std::size_t>(drawn)].get());
}

BehaviourNodeStatus BehaviourRepeatNode::OnUpdate()
{
    if (_repeatCount == 0) return BehaviourNodeStatus::Succeeded;
    const auto status = Children().front()->Execute();
    // A negative count never ends by itself, even when the child fails.
    if (_repeatCount < 0) return BehaviourNodeStatus::Running;
    if (status != BehaviourNodeStatus::Succeeded) return status;
    // With a count of 3 the first two successes give Running and the third Succeeded.
    return ++_currentRepeatCount < _repeatCount ? BehaviourNodeStatus::Running : BehaviourNodeStatus::Succeeded;
}

void BehaviourRepeatNode::OnReset()
{
    _currentRepeatCount = 0;
    ResetChildren();
}

BehaviourNodeStatus BehaviourRepeatTimeNode::OnUpdate()
{
    // Asked before the child runs, so that the time counts from the first step. A failure of the
    // child does not end the node, and after the time it still goes on until a success.
    const bool isOver = _timer.IsOver(_repeatTime);
    const auto status = Children().front()->Execute();
    return isOver && status == BehaviourNodeStatus::Succeeded ? status : BehaviourNodeStatus::Running;
}

void BehaviourRepeatTimeNode::OnReset()
{
    _timer.Stop();
    ResetChildren();
}

}
