/*
 * Opens the mission screen by its menu or by the event missions and checks how it deals with time
 * that has run out, be it the day or an event.
 */
#include "framework/clock/backend_chrono.h"
#include "game/data/models/event.h"
#include "game/events/current_event.h"
#include "game/state/progress.h"
#include "game/ui/menu_transition_controller.h"
#include "tests/home/at_home.h"

using namespace Orvane;

namespace {

struct MissionScreen : AtHome {
    void Open(const Stream<Unit>& way)
    {
        stage->Run(way);
        // The tips come up with the screen and have to be gone before a test can use what lies
        // behind them.
        stage->hand.Tap("Tips/CloseButton");
        stage->hand.WaitUntilGone("Tips");
    }
};

}

// What was done yesterday can't be claimed any more, and the screen is still yesterday's.
TEST_F(MissionScreen, TellsWhoLooksAtItAcrossTheMorningThatTheDayHasChanged)
{
    Open(MenuTransitionController::Instance().Transition("Mission"));
    BackendChrono::Reset(testTime.AddDays(1));
    stage->hand.Tap("Menu_Mission/ReceiveButton");
    stage->hand.Expect("日付が変わりました\nタイトル画面に戻ります", "MessageBox/Message");
}

TEST_F(MissionScreen, LeadsNobodyToATowerThatIsClosed)
{
    for (auto& event : State().CurrentEvents) {
        // The change is made to a copy, so whoever else holds the event keeps the old end date.
        auto over = std::make_shared<Models::GameEvent>(*event);
        if (event->EventType == Models::GameEventType::TrialTower) over->AchievableEndDate = DateTime(2024, 5, 1);
        event = over;
    }
    auto missions = State().CurrentUser.Missions;
    std::ranges::find(missions, "MIS4000009", &UserMission::ID)->Status = 1;  // done in time
    EtcHelper::OverwriteNewMission(missions);
    Open(OpenEventMissions());
    const auto said = Says("Menu_Mission");
    // The other tower's mission must be listed, or an empty screen would pass the next check too.
    EXPECT_NE(said.find("西風の塔をのぼりきる"), said.npos);
    EXPECT_EQ(said.find("北風の塔をのぼりきる"), said.npos);
}
