/*
 * Checks when the player is sent back to the title: after the game's day has changed, and when an
 * event begins or ends. Each step sets the clock, calls one check, lets a few frames pass and
 * reads the first line of the message. The fixture catches that message and the way to the title,
 * so neither really opens.
 */
#include "game/state/schedule.h"

#include <gtest/gtest.h>

#include "framework/clock/backend_chrono.h"
#include "game/data/models/event.h"
#include "game/server/error_desk.h"
#include "game/state/gv.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

struct Schedule : testing::Test {
    Schedule()
    {
        Own<ErrorDesk>().OpenBox = [this](const std::string& message, const std::string&) {
            read = message.substr(0, message.find('\n'));  // below it stands where this leads
            return ReturnUnit();
        };
        Own<ErrorDesk>().GoToTitle = [] { return ReturnUnit(); };
    }
    // What the player reads when he comes home at a time of the game's clock.
    std::string At(DateTime time, void (*check)())
    {
        read.clear();
        // The game's clock is nine hours ahead of UTC, so 04:00 is set as 19:00 of the day before.
        BackendChrono::Reset(DateTime::SpecifyKind(time.AddHours(-9), DateTimeKind::Utc));
        check();
        stage.Frames(3);
        return read;
    }

    TestStage stage;
    gv& state = gv::Instance();
    std::string read;
};

}

TEST_F(Schedule, SendsThePlayerBackWhenTheDayHasChanged)
{
    const auto check = [] { (void)EtcHelper::CheckDayChangedSinceLastScene(); };
    EXPECT_EQ(At({2024, 5, 1, 3, 59, 0}, check), "");
    // The day turns at 04:00 and not at midnight, so 03:59 of the next date still belongs to it.
    EXPECT_EQ(At({2024, 5, 1, 4, 0, 0}, check), "日付が変わりました");
    EXPECT_EQ(At({2024, 5, 2, 3, 59, 0}, check), "");

    state.NoCheckLeaveHome = true;
    EXPECT_EQ(At({2024, 5, 3, 12, 0, 0}, check), "");
    state.NoCheckLeaveHome = false;
    EXPECT_EQ(At({2024, 5, 3, 12, 0, 0}, check), "");  // the last look counts, whatever came of it
}

TEST_F(Schedule, SendsThePlayerBackWhenAnEventBeginsOrEnds)
{
    auto event = std::make_shared<Models::GameEvent>();
    event->EventID = "E1";
    event->EndDate = DateTime(2024, 5, 2);
    state.CurrentEvents = {event};
    EXPECT_EQ(At({2024, 5, 1, 12, 0, 0}, EtcHelper::CheckNewEvent), "");
    // The event ended at midnight, twelve hours before this look.
    EXPECT_EQ(At({2024, 5, 2, 12, 0, 0}, EtcHelper::CheckNewEvent), "データが更新されました");
    state.NextEventTime = DateTime(2024, 5, 2);
    EXPECT_EQ(At({2024, 5, 2, 12, 0, 0}, EtcHelper::CheckNewEvent), "新しいデータがあります");
}
