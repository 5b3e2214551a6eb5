/*
 * Checks tweens on one box in frames of 0.1 s: where they start, how they end, and what happens
 * when they are killed, fail or run inside a sequence. Callbacks write into a shared log, whose
 * text shows which came, how often and in what order.
 */
#include "engine/animation/tween.h"

#include <gtest/gtest.h>

#include "tests/support/log_lines.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace {

struct Tweening : testing::Test {
    TestStage stage;
    Entity& box = stage.World().NewEntity("box");
    std::string log;
    void Run(int frames)
    {
        for (int i = 0; i < frames; ++i) stage.Frame(0.1);
    }
    float X() const { return box.place.position.x; }
};

}

TEST_F(Tweening, MovesFromWhereItIsAndTellsItsEndOnce)
{
    MoveTo(box, {10, 0, 0}, 1)->SetEase(Ease::Linear)->OnComplete([&] { log += "done "; })->OnKill([&] {
        log += "killed ";
    });
    // The start is taken when the tween first runs, not when it is made: half way from 5 to 10 is
    // 7.5, while from 0 it would be 5.
    box.place.position.x = 5;
    EXPECT_EQ(X(), 5);
    Run(5);
    EXPECT_FLOAT_EQ(X(), 7.5f);
    Run(10);
    EXPECT_EQ(X(), 10);
    EXPECT_EQ(log, "done killed ");
}

TEST_F(Tweening, IsKilledWithItsTargetAsLongAsThatCanBeUsed)
{
    const auto tween = MoveTo(box, {10, 0, 0}, 1);
    tween->OnComplete([&] { log += "done "; })->OnKill([&] { log += "killed " + box.Name(); });
    box.Destroy();
    Run(1);
    EXPECT_FALSE(tween->IsActive());
    EXPECT_EQ(log, "killed box");
}

TEST_F(Tweening, EndsWhenItFailsAndHoldsUpNoOther)
{
    const LogLines told;
    // One logged line for 20 frames: after the throw this tween isn't run again, and the one made
    // after it goes on.
    Count<int>(nullptr, 0, 9, 1, [](int) { throw InvalidOperationException("stuck"); });
    MoveTo(box, {10, 0, 0}, 1);
    Run(20);
    EXPECT_EQ(told.Text(), "tween: InvalidOperationException: stuck");
    EXPECT_EQ(X(), 10);
}

TEST_F(Tweening, LoopsDelaysAndClocks)
{
    MoveTo(box, {10, 0, 0}, 0.5f)->SetEase(Ease::Linear)->SetLoops(3, true)->SetDelay(0.2f)->SetClock(Clock::Real);
    SetTimeScale(0);
    // 0.4 s less the delay of 0.2 leaves 0.2 of 0.5, so 4 of 10. At 0.9 s it is 0.2 s into the
    // second loop, which runs back: 10 - 4 = 6. The third ends at 10.
    Run(4);
    EXPECT_NEAR(X(), 4, 1e-4);
    Run(5);
    EXPECT_NEAR(X(), 6, 1e-4);  // on its way back
    Run(20);
    EXPECT_EQ(X(), 10);
}

TEST_F(Tweening, SequencesRunTheirPartsInOrder)
{
    const auto other = Count<int>(nullptr, 0, 100, 0.2f, [&](int n) { log += std::to_string(n) + " "; });
    other->SetEase(Ease::Linear);
    const auto first = MoveTo(box, {1, 0, 0}, 0.2f);
    const auto sequence = Sequence::Make();
    sequence->Append(first)
        ->AppendCallback([&] { log += "middle "; })
        ->AppendInterval(0.1f)
        ->Append(other)
        ->Join(ScaleTo(box, {2, 2, 2}, 0.1f));
    stage.Run(WaitForCompleted(sequence));
    EXPECT_EQ(X(), 1);
    EXPECT_EQ(box.place.scale.x, 2);
    // The count was made before the sequence; running by itself, it would have written numbers
    // before "middle".
    EXPECT_TRUE(log.starts_with("middle ") && log.ends_with("100 ")) << log;
    EXPECT_FALSE(first->IsActive());
}

TEST_F(Tweening, WaitingEndsWithoutAValueWhenItIsKilled)
{
    const auto tween = MoveTo(box, {10, 0, 0}, 1);
    const auto waiting = WaitForCompleted(tween).Subscribe([&](Unit) { log += "done"; }, {}, [&] { log += "|"; });
    Run(1);
    tween->Kill();
    // Completing it after the kill neither writes "done" nor takes the box to its end.
    tween->Complete();
    EXPECT_EQ(log, "|");
    EXPECT_LT(X(), 10);
}
