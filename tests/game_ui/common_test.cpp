/*
 * These tests play through the shared pieces of the interface: button blocks, message boxes,
 * dialogs, the loading overlay, fades and the load view. Hear records streams in one string, a
 * name for each value and "|" for the end, so order and completion can be compared at once. Time
 * moves when the stage is told to pass or run, which lets a test look at the moment before an
 * animation or a load has finished. Much of it concerns endings: failures, dropped subscribers and
 * closings that come too early.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "game/ui/dialog_base.h"
#include "game/ui/fade_controller.h"
#include "game/ui/message_box.h"
#include "game/ui/orvane_loading.h"
#include "game/ui/resource_load_view.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

struct CommonUI : testing::Test {
    std::string log;  // outlives what writes to it
    TestStage stage;
    template<class T> void Hear(const char* name, const Stream<T>& stream)
    {
        // Errors get an empty handler, so a stream that fails leaves no mark in the log.
        stream.Subscribe([this, name](const T&) { log += std::string(name) + " "; }, {}, [this] { log += "|"; })
            .AddTo(stage);
    }
    bool IsThere(const char* name) { return bool(stage.World().FindByName(name)); }
};

}

TEST_F(CommonUI, ButtonsOfABlockWaitForEachOther)
{
    ButtonBlock block;
    Ref<Button> buttons[2];
    for (auto& button : buttons) button = stage.World().NewEntity("button").Add<Button>();
    int runs = 0;
    for (const auto& button : buttons) {
        // The count rises when the action starts; the two-second timer it returns then keeps the
        // whole block busy.
        BindToOnClick(button, block, MenuButtonType::None, [&] { return ++runs, Timer(2); }).AddTo(stage);
    }
    buttons[0]->Click();
    // This click falls into those two seconds and is lost, not saved for later.
    buttons[1]->Click();
    EXPECT_EQ(runs, 1);
    EXPECT_FALSE(buttons[1]->IsInteractable());
    stage.Pass(2.1s);
    EXPECT_TRUE(buttons[1]->IsInteractable());
    buttons[1]->Click();
    EXPECT_EQ(runs, 2);
}

TEST_F(CommonUI, AnActionThatFailsFreesItsBlock)
{
    const LogLines expected;
    ButtonBlock block;
    Property<bool> allowed(false);
    const Ref<Button> button = stage.World().NewEntity("button").Add<Button>();
    BindToOnClick(button, block, allowed, MenuButtonType::None, [] {
        // The action fails before it returns a stream, so the block has to be freed without one
        // ending.
        throw InvalidOperationException("no");
    }).AddTo(stage);
    EXPECT_FALSE(button->IsInteractable());
    allowed.Set(true);
    button->Click();
    EXPECT_TRUE(button->IsInteractable());
}

TEST_F(CommonUI, AMessageBoxYieldsTheFirstAnswerAndGoes)
{
    Hear("yes", MessageBox::Choice("質問", "雲の上まで行きますか？").IsTrue([](MessageBoxReason r) {
        return r == MessageBoxReason::Yes;
    }));
    stage.Pass(0.5s);
    stage.hand.Shoot("build/message_box.png");
    stage.hand.Tap("Yes");
    // The answer is held back until the box has closed, so right after the tap there is none.
    EXPECT_EQ(log, "");
    stage.Pass(0.5s);
    EXPECT_EQ(log, "yes |");
    EXPECT_FALSE(IsThere("MessageBox"));
}

TEST_F(CommonUI, AMessageBoxClosedFromOutsideEndsWithoutAnAnswer)
{
    Subject<Unit> early, late;
    Hear("a", MessageBox::NoButton("待機", "つないでいます", early));
    // This signal must be remembered while the template loads, or the box would appear afterwards
    // and stay.
    early.OnNext();  // before its template has loaded
    Hear("b", MessageBox::NoButton("待機", "つないでいます", late));
    stage.Pass(0.5s);
    EXPECT_TRUE(IsThere("MessageBox"));
    late.OnNext();
    stage.Pass(0.1s);
    EXPECT_FALSE(IsThere("MessageBox"));
    // Both streams end without a value, since a value would have written "a" or "b".
    EXPECT_EQ(log, "||");
}

TEST_F(CommonUI, AMessageBoxClosesFromOutsideAlsoWhenNobodyWaitsForIt)
{
    Subject<Unit> done;
    Life screen;
    MessageBox::NoButton("待機", "つないでいます", done).Subscribe().AddTo(screen);
    stage.Pass(0.5s);
    // Dropping the subscriber does not close the box; the signal still has to reach it.
    screen.Dispose();
    EXPECT_TRUE(IsThere("MessageBox"));
    done.OnNext();
    stage.Frame();
    EXPECT_FALSE(IsThere("MessageBox"));
}

TEST_F(CommonUI, ADialogWithoutAWindowComesAndGoesAtOnce)
{
    auto& entity = stage.World().NewEntity("dialog");
    entity.SetActive(false);
    const auto dialog = entity.Add<DialogBase>();
    Hear("stands", dialog->OnCompleteStartAnimation());
    Hear("closed", dialog->OnClose());
    Hear("cancelled", dialog->OnCancel());
    stage.Run(dialog->Open());
    EXPECT_TRUE(entity.IsActive());
    stage.Run(dialog->Close(DialogCause::Cancel));
    // A cancelled dialog reports closing first and cancelling after it. Neither stream has ended,
    // as no "|" follows.
    EXPECT_EQ(log, "stands closed cancelled ");
    EXPECT_FALSE(entity.IsActive());
}

TEST_F(CommonUI, TheLoadingOverlayStaysAsLongAsSomethingRuns)
{
    Subject<int> first, second;
    Hear("one", OrvaneLoading::OrvaneWaitForCompleted([&] { return Stream<int>(first); }));
    {
        // The stream is made but not subscribed to, so it must not count as something running.
        const auto forgotten = OrvaneLoading::OrvaneWaitForCompleted([] { return Return(1); });
    }
    OrvaneLoading::SetContentString("データを読み込んでいます");
    stage.Frames(20);
    stage.hand.Shoot("build/loading.png");
    const auto overlay = stage.World().FindByName("Loading");
    first.OnCompleted();
    // The second wait begins before the next frame, in time to take over the overlay instead of
    // building another.
    Hear("two", OrvaneLoading::OrvaneWaitForCompleted([&] { return Stream<int>(second); }));
    stage.Frame();
    EXPECT_EQ(stage.World().FindByName("Loading"), overlay);
    // A wait that fails releases the overlay just like one that completes.
    second.OnError(std::make_exception_ptr(TimeoutException("late")));
    stage.Frame();
    EXPECT_FALSE(OrvaneLoading::IsNowLoading());
}

TEST_F(CommonUI, AWaitThatBeginsAsTheLoadingOverlayGoesGetsANewOne)
{
    OrvaneLoading::Show().Dispose();
    Scoped next;
    // The overlay given up above is on its way out at the end of the frame. A new wait must not
    // hold on to it, or loading would seem to be over while it still runs.
    EndOfFrame().Subscribe([&](Unit) { next = Scoped(OrvaneLoading::Show()); }).AddTo(stage);
    stage.Frames(2);
    EXPECT_TRUE(OrvaneLoading::IsNowLoading());
}

TEST_F(CommonUI, TwoFadesAtOnceBothEnd)
{
    auto& fades = FadeController::Instance();
    Hear("out", fades.FadeOut(0.5f));
    stage.Pass(0.2s);
    Hear("in", fades.FadeIn(0.5f));
    // Now 0.6 s have passed: the first fade ended at 0.5 s, while the second began at 0.2 s and
    // runs until 0.7 s.
    stage.Pass(0.4s);
    EXPECT_EQ(log, "out |");
    stage.Pass(0.2s);
    EXPECT_EQ(log, "out |in |");
    EXPECT_EQ(stage.World().FindByName("FadeImage")->Get<Image>()->Color().a, 0);
}

TEST_F(CommonUI, FadesCoverAndClearTheScreen)
{
    auto& fades = FadeController::Instance();
    stage.Run(fades.WhiteFadeOut(0.2f));
    stage.Run(fades.WhiteFadeIn(0.2f));
    Hear("skipped", fades.FadeOutWithSkipped(1));
    stage.Frame();
    // Takes the listener away in the middle of the one-second fade. Skipping and the iris that
    // follows must work all the same.
    stage.life.Clear();
    fades.Skip(0);
    stage.Run(fades.IrisOut());
    EXPECT_TRUE(fades.IsActiveIris());
    stage.hand.Shoot("build/iris.png");
    stage.Run(fades.IrisIn());
    EXPECT_FALSE(fades.IsActiveIris());
    stage.World().LoadScene("next", LoadMode::Single, [] {});
    // The controller must outlive a scene that replaces the others, so the same object is
    // expected.
    EXPECT_EQ(&FadeController::Instance(), &fades);
}

TEST_F(CommonUI, TheLoadViewRunsItsLoadsOnceAndNoFailureHoldsItUp)
{
    const LogLines expected;
    auto& view = ResourceLoadView::Instance();
    int loads = 0;
    // Each subscription starts a timer of its own and is counted when that timer ends.
    const auto load = Defer([&] { return Timer(0.5).Do([&](auto) { ++loads; }).ToUnit(); });
    view.SetLoadList({load, load, load});
    const auto leaving = view.Leave();
    leaving.Subscribe().AddTo(stage);
    stage.Pass(0.4s);
    stage.hand.Shoot("build/load_view.png");
    stage.Pass(0.4s);
    // After 0.8 s three loads of half a second are done, so they ran side by side; in a row they
    // would need 1.5 s.
    EXPECT_EQ(loads, 3);
    stage.Run(view.Entry());
    EXPECT_FALSE(view.IsLoading());
    stage.Run(view.Leave());
    // Leaving again does not repeat the loads of the last time.
    EXPECT_EQ(loads, 3);
    // One load fails at once and the other never ends, so Leave cannot get through by waiting for
    // both to complete.
    view.SetLoadList({Throw<Unit>(TimeoutException("x")), Never<Unit>()});
    stage.Run(view.Leave(), 2s);
    stage.Run(view.Entry());
}
