/*
 * These tests press the escape key and check who receives it. Buttons made by Add write their name
 * when clicked, and Press returns what one key press has written, so an empty result means that no
 * button was reached. Targets that implement IBackable themselves are given to the BackKeyManager
 * directly and count how often they are asked. The order in which things appear, pins, running
 * answers, loading and message boxes decide the outcome.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/ui/button.h"
#include "game/ui/back_button.h"
#include "game/ui/message_box.h"
#include "game/ui/orvane_loading.h"
#include "game/ui/resource_load_view.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

struct BackKey : testing::Test {
    std::string log;  // outlives what writes to it
    TestStage stage;

    Entity& Add(const char* name, bool pinned = false)
    {
        auto& entity = stage.World().NewEntity(name);
        // The entity sleeps while it is put together, so that it appears with its button and its
        // pin already in place. Appearing is what sets its turn.
        entity.SetActive(false);
        entity.Add<Button>()->OnClick().Subscribe([this, name](Unit) { log += name; }).AddTo(stage);
        entity.Add<BackButton>()->Pin = pinned;
        entity.SetActive(true);
        return entity;
    }
    std::string Press()
    {
        // Older names are dropped first, so the result belongs to this press alone.
        log.clear();
        stage.hand.Press("escape");
        stage.Frames(2);
        return log;
    }
};

class SlowTarget : public Component, public IBackable {
public:
    // Counts the question, then hands out a stream that stays open until the test fires it.
    Stream<Unit> TryBackAsObservable() override { return ++asked, answer; }
    Stream<Unit> InactiveAsObservable() override { return Never<Unit>(); }
    Subject<Unit> answer;
    int asked = 0;
};
FIELDS(SlowTarget)

}

TEST_F(BackKey, GoesToWhatAppearedLast)
{
    Add("menu ");
    auto& dialog = Add("dialog ");
    EXPECT_EQ(Press(), "dialog ");
    dialog.SetActive(false);
    EXPECT_EQ(Press(), "menu ");
    // Coming back counts as appearing again and puts the dialog in front of the menu.
    dialog.SetActive(true);
    // A button that cannot be clicked still keeps the key: it is not passed on to the menu.
    dialog.Get<Button>()->SetInteractable(false);
    EXPECT_EQ(Press(), "");
    dialog.Destroy();
    stage.Frame();
    EXPECT_EQ(Press(), "menu ");
    stage.World().NewEntity("block").Add<Models::BackBlocker>();
    EXPECT_EQ(Press(), "");
}

TEST_F(BackKey, StaysWithThePinnedOne)
{
    auto& first = Add("first ", true);
    Add("plain ");
    EXPECT_EQ(Press(), "first ");
    auto& second = Add("second ", true);
    Add("last ");
    EXPECT_EQ(Press(), "second ");
    second.SetActive(false);
    // When the second pinned one goes, the key falls to what appeared last, although the first
    // pinned one is still active.
    EXPECT_EQ(Press(), "last ");
    first.SetActive(false);
    EXPECT_EQ(Press(), "last ");
}

TEST_F(BackKey, WaitsUntilItsTargetIsDoneAndNothingLoads)
{
    const auto target = stage.World().NewEntity("slow").Add<SlowTarget>();
    BackKeyManager::Instance().Add(target);
    Press();
    Press();
    // The first question has not been answered, so the second press is ignored.
    EXPECT_EQ(target->asked, 1);
    target->answer.OnNext();
    {
        Subject<Unit> load;
        OrvaneLoading::OrvaneWaitForCompleted([&] { return Stream<Unit>(load); }).Subscribe().AddTo(stage);
        stage.Frames(2);
        Press();
        EXPECT_EQ(target->asked, 1);
    }
    auto& loadView = ResourceLoadView::Instance();
    // Between Leave and Entry the load view covers the screen and the key is held back.
    stage.Run(loadView.Leave());
    Press();
    EXPECT_EQ(target->asked, 1);
    stage.Run(loadView.Entry());
    stage.Frames(2);
    Press();
    EXPECT_EQ(target->asked, 2);
}

class BrokenTarget : public SlowTarget {
public:
    // Fails in the call itself, before there is a stream that could carry the error.
    Stream<Unit> TryBackAsObservable() override { throw InvalidOperationException("asked " + std::to_string(++asked)); }
};
FIELDS(BrokenTarget)

TEST_F(BackKey, WorksAgainAfterATargetThatFailed)
{
    const LogLines expected;
    const auto target = stage.World().NewEntity("broken").Add<BrokenTarget>();
    BackKeyManager::Instance().Add(target);
    Press();
    Press();
    // A second question shows that the failure did not leave the manager waiting for an answer.
    EXPECT_EQ(target->asked, 2);
}

TEST_F(BackKey, RefusesTheQuestionOfAMessageBox)
{
    Add("menu ");
    std::optional<MessageBoxReason> answer;
    MessageBox::Choice("質問", "雲の上まで行きますか？")
        .Subscribe([&](MessageBoxReason r) { answer = r; })
        .AddTo(stage);
    stage.Pass(0.5s);
    // The box takes the key, so the menu behind it hears nothing. The answer No arrives once the
    // box has had time to close.
    EXPECT_EQ(Press(), "");
    stage.Pass(0.5s);
    EXPECT_EQ(answer, MessageBoxReason::No);
    EXPECT_EQ(Press(), "menu ");
}
