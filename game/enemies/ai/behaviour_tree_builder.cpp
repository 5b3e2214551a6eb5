/*
 * Turns a fluent chain of calls into a recipe of parts, and the recipe into behaviour nodes as
 * often as wanted. PushLeaf hangs a finished part into the innermost open one; PushComposite does
 * the same if something is open, and then becomes the innermost itself. End takes it off the stack
 * and keeps it as the last closed part, which is where Build and SubTree start. No node exists
 * until Build calls the stored factories, children before their parent.
 */
#include "game/enemies/ai/behaviour_tree_builder.h"

#include "engine/core/exception.h"
#include "engine/core/text.h"

namespace Orvane {

// The children are built depth first in the order in which they were added. The factory gets the
// finished nodes by reference: that of a composite moves them into its node, that of a leaf leaves
// the empty list alone. The part itself isn't changed, so it can be built again.
BehaviourNodePtr BehaviourTreeBuilder::Part::Build() const
{
    BehaviourNodes nodes;
    for (const auto& child : children) nodes.push_back(child->Build());
    return BehaviourNodePtr(make(nodes));
}

BehaviourNodePtr BehaviourTreeBuilder::Build() const
{
    // A chain without any End stops here: Sequence("A").Wait("", 1) has a part that is open but
    // none that is closed. With an inner part closed and the outer one still open, the inner one
    // alone would be built.
    if (!_closed) throw InvalidOperationException("no part of the tree is closed");
    return _closed->Build();
}

BehaviourTreeBuilder& BehaviourTreeBuilder::PushLeaf(Function<AbstractBehaviourNode*(BehaviourNodes&)> make)
{
    // A leaf can't be the root, since only End sets what Build starts from and End closes
    // composites alone.
    if (_open.empty()) throw InvalidOperationException("a leaf needs something that holds it");
    _open.back()->children.push_back(std::make_shared<Part>(std::move(make)));
    return *this;
}

BehaviourTreeBuilder& BehaviourTreeBuilder::PushComposite(Function<AbstractBehaviourNode*(BehaviourNodes&)> make)
{
    // The part is entered with its parent while it is still empty. Both lists share it, so
    // children that come later through _open reach the tree too, and siblings keep the order in
    // which they were opened.
    const auto part = std::make_shared<Part>(std::move(make));
    if (!_open.empty()) _open.back()->children.push_back(part);
    _open.push_back(part);
    return *this;
}

BehaviourTreeBuilder& BehaviourTreeBuilder::End()
{
    if (_open.empty()) throw InvalidOperationException("nothing is open");
    // Sequence("A").Selector("B").End().End() opens A, then B; the first End leaves B closed and A
    // open, the second leaves A closed and nothing open. So the outermost End must come last for
    // Build to give the whole tree.
    _closed = std::move(_open.back());
    _open.pop_back();
    return *this;
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Condition(std::string name, Function<bool()> condition)
{
    return PushLeaf([=](BehaviourNodes&) { return new BehaviourConditionalNode(name, condition); });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Do(std::string name, Function<BehaviourNodeStatus()> action)
{
    // The empty functions stand where EnemyAction puts its start and its end: a plain function has
    // only a state to tell.
    return PushLeaf([=](BehaviourNodes&) { return new BehaviourActionNode(name, {}, action, {}); });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Wait(std::string name, float waitTime)
{
    return PushLeaf([=](BehaviourNodes&) { return new BehaviourWaitNode(name, waitTime); });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::WaitCondition(std::string name, Function<bool()> condition)
{
    return PushLeaf([=](BehaviourNodes&) { return new BehaviourWaitConditionNode(name, condition); });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::SubTree(const BehaviourTreeBuilder& subTree)
{
    if (!subTree._closed) throw InvalidOperationException("no part of the tree is closed");
    // Holds the closed part, not the builder, so the other builder may go away or close something
    // else meanwhile. Part::Build wraps what a factory returns into an owner of its own, hence the
    // release.
    return PushLeaf([part = subTree._closed](BehaviourNodes&) { return part->Build().release(); });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::EnemyAction(std::string name, std::shared_ptr<ActionExecutor> executor)
{
    // The executor is captured by pointer in each of the three functions, so it lives as long as
    // the recipe or a node made from it.
    return PushLeaf([=](BehaviourNodes&) {
        return new BehaviourActionNode(
            name, [executor] { executor->OnStart(); }, [executor] { return executor->GetState(); },
            [executor] { executor->OnEnd(); });
    });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::EnemyActionAndWait(std::string name,
                                                               std::shared_ptr<ActionExecutor> executor, float waitTime)
{
    // Brings its own composite, so unlike EnemyAction it may also stand where nothing is open. Its
    // End makes this pair the last closed part until an outer End follows.
    return Sequence(Format("アクション実行後[{0}]秒待機", waitTime))
        .EnemyAction(std::move(name), std::move(executor))
        .Wait("待機", waitTime)
        .End();
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Sequence(std::string name)
{
    return PushComposite([=](BehaviourNodes& nodes) { return new BehaviourSequenceNode(name, std::move(nodes)); });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::RandomSequence(std::string name)
{
    return PushComposite([=](BehaviourNodes& nodes) {
        // The same node class as in CustomRandomSelector; what differs is the status handed to it,
        // and that no shuffle function can be given.
        return new BehaviourShuffledNode(name, std::move(nodes), BehaviourNodeStatus::Succeeded, {});
    });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::RandomSelector(std::string name)
{
    return CustomRandomSelector(std::move(name), {});
}

BehaviourTreeBuilder& BehaviourTreeBuilder::CustomRandomSelector(std::string name, Function<int(int)> shuffle)
{
    return PushComposite([=](BehaviourNodes& nodes) {
        return new BehaviourShuffledNode(name, std::move(nodes), BehaviourNodeStatus::Failed, shuffle);
    });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::RefrainRandomSelector(std::string name, float refrainRatio)
{
    return PushComposite([=](BehaviourNodes& nodes) {
        return new BehaviourRefrainRandomSelectorNode(name, std::move(nodes), refrainRatio);
    });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Parallel(std::string name, ParallelPolicy policy)
{
    return PushComposite(
        [=](BehaviourNodes& nodes) { return new BehaviourParallelNode(name, std::move(nodes), policy); });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Selector(std::string name)
{
    return PushComposite([=](BehaviourNodes& nodes) { return new BehaviourSelectorNode(name, std::move(nodes)); });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::WeightedRandomSelector(std::string name)
{
    return PushComposite(
        [=](BehaviourNodes& nodes) { return new BehaviourWeightedRandomSelectorNode(name, std::move(nodes)); });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Weight(std::string name, Function<int()> onGetWeight)
{
    return PushComposite(
        [=](BehaviourNodes& nodes) { return new BehaviourWeightNode(name, std::move(nodes), onGetWeight); });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::Repeat(std::string name, int repeatCount)
{
    return PushComposite(
        [=](BehaviourNodes& nodes) { return new BehaviourRepeatNode(name, std::move(nodes), repeatCount); });
}

BehaviourTreeBuilder& BehaviourTreeBuilder::RepeatTime(std::string name, float repeatTime)
{
    return PushComposite(
        [=](BehaviourNodes& nodes) { return new BehaviourRepeatTimeNode(name, std::move(nodes), repeatTime); });
}

}
