/*
 * Plays small behaviour trees and checks which children each node asks and what it answers. Tree
 * scripts the leaves and writes one string, in which the letters of the asked leaves stand before
 * the first letter of each result: "abR bR " means that a and b were asked and the tree runs on,
 * then b alone. The chance test counts the letters of that string; the waiting test steps a
 * stage's frames instead.
 */
#include <gtest/gtest.h>

#include "game/enemies/ai/behaviour_tree_builder.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

// Leaves write their letter each time they are asked, and answer from a list: S, F or R for ever at its end.
struct Tree {
    std::string notes;
    BehaviourTreeBuilder builder = BehaviourTreeBuilder::Create();

    // Each leaf keeps its own place in its answers, so "RRS" gives R, R, S and then S again. The
    // list needs at least one letter. The leaf holds this Tree's address, so the Tree must not
    // move before it is played.
    Tree& Leaf(char letter, std::string answers)
    {
        builder.Do("", [this, letter, answers, next = std::size_t{0}]() mutable {
            notes += letter;
            const char answer = answers[std::min(next++, answers.size() - 1)];
            return answer == 'S'   ? BehaviourNodeStatus::Succeeded
                   : answer == 'F' ? BehaviourNodeStatus::Failed
                                   : BehaviourNodeStatus::Running;
        });
        return *this;
    }
    // What happened in so many executions, with each result.
    std::string Play(int times)
    {
        // Closes one level, the outermost; nodes opened inside it must be closed before.
        builder.End();
        const auto root = builder.Build();
        for (int i = 0; i < times; ++i) notes += Name(root->Execute()).substr(0, 1) + " ";
        return notes;
    }
};

}

TEST(BehaviourTree, GoesOnWhereItStoppedAndBeginsAnewWhenItHasEnded)
{
    Tree sequence, selector, failing;
    sequence.builder.Sequence("");
    EXPECT_EQ(sequence.Leaf('a', "S").Leaf('b', "RRS").Leaf('c', "S").Play(4), "abR bR bcS abcS ");
    selector.builder.Selector("");
    EXPECT_EQ(selector.Leaf('a', "F").Leaf('b', "S").Leaf('c', "S").Play(2), "abS abS ");
    failing.builder.Sequence("");
    EXPECT_EQ(failing.Leaf('a', "S").Leaf('b', "F").Leaf('c', "S").Play(2), "abF abF ");
}

TEST(BehaviourTree, RepeatsAndRunsSideBySide)
{
    const auto repeat = [](int count, const std::string& answers) {
        Tree tree;
        tree.builder.Repeat("", count).Sequence("");
        tree.Leaf('a', answers).builder.End();
        return tree.Play(4);
    };
    // The child runs once per execution; the third success ends the count and the fourth execution
    // starts a new one.
    EXPECT_EQ(repeat(3, "S"), "aR aR aS aR ");
    EXPECT_EQ(repeat(0, "S"), "S S S S ");
    EXPECT_EQ(repeat(-1, "F"), "aR aR aR aR ");
    EXPECT_EQ(repeat(3, "SF"), "aR aF aF aF ");

    const auto parallel = [](ParallelPolicy policy, const std::string& a, const std::string& b) {
        Tree tree;
        tree.builder.Parallel("", policy);
        return tree.Leaf('a', a).Leaf('b', b).Play(2);
    };
    // a has ended in the first execution, so only b is asked in the second.
    EXPECT_EQ(parallel(ParallelPolicy::BothMust, "S", "RS"), "abR bS ");
    EXPECT_EQ(parallel(ParallelPolicy::BothMust, "F", "R"), "abF abF ");
    EXPECT_EQ(parallel(ParallelPolicy::OnlyOneMust, "RS", "F"), "abR aS ");
}

TEST(BehaviourTree, ChoosesByChanceAndByWeight)
{
    TestStage stage;
    const auto count = [](const Function<void(Tree&)>& open, bool isWeighted) {
        Tree tree;
        open(tree);
        for (const char letter : {'a', 'b', 'c'}) {
            // Weights 0, 1 and 2: a is never chosen and b gets 1 of 3, about 1000 of 3000. The
            // weight wraps its leaf and needs an End of its own.
            if (isWeighted) tree.builder.Weight("", [letter] { return letter == 'a' ? 0 : letter - 'a'; });
            tree.Leaf(letter, "S");
            if (isWeighted) tree.builder.End();
        }
        const auto notes = tree.Play(3000);
        return std::array{std::ranges::count(notes, 'a'), std::ranges::count(notes, 'b'),
                          std::ranges::count(notes, 'c')};
    };
    for (const auto times : count([](Tree& tree) { tree.builder.RandomSelector(""); }, false)) {
        EXPECT_NEAR(static_cast<double>(times), 1000, 100);
    }
    const auto weighted = count([](Tree& tree) { tree.builder.WeightedRandomSelector(""); }, true);
    EXPECT_EQ(weighted[0], 0);
    EXPECT_NEAR(static_cast<double>(weighted[1]), 1000, 100);
    const auto chosen =
        count([](Tree& tree) { tree.builder.CustomRandomSelector("", [](int all) { return all - 1; }); }, false);
    EXPECT_EQ(chosen[2], 3000);
}

TEST(BehaviourTree, WaitsAgainEachTime)
{
    TestStage stage;
    int waited = 0;
    const auto tree = BehaviourTreeBuilder::Create()
                          .Sequence("")
                          .Wait("", 1)
                          .Do("", [&] { return ++waited, BehaviourNodeStatus::Succeeded; })
                          .End()
                          .Build();
    // Five waits of a second at 60 frames each, and 10 frames to spare. A wait that did not start
    // afresh would let the count run far past 5.
    for (int i = 0; i < 60 * 5 + 10; ++i) {
        tree->Execute();
        stage.Frame();
    }
    EXPECT_EQ(waited, 5);
}
