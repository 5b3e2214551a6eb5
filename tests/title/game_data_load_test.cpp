/*
 * Checks how GameData::FindEvents picks the current event and the start of the next one from a
 * catalogue. The results land in the shared state of gv, which the test reads again after each
 * call with a later day.
 */
#include "game/title/game_data_load.h"

#include <gtest/gtest.h>

#include "game/data/models/event.h"
#include "game/state/gv.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

TEST(GameData, KnowsWhichEventsRunAndWhenTheNextBegins)
{
    TestStage stage;
    const auto day = [](int number) { return DateTime(2024, 5, number); };
    const auto event = [&](const char* id, int start, int achievable, int end) {
        const auto made = std::make_shared<Models::GameEvent>();
        made->ID = id;
        made->StartDate = day(start);
        made->AchievableEndDate = day(achievable);
        made->EndDate = day(end);
        return std::shared_ptr<const Models::GameEvent>(made);
    };
    Models::EventCatalogue all;
    all.Events = std::vector{event("backwards", 20, 12, 14), event("shown", 1, 8, 20),  event("played", 9, 10, 20),
                             event("later", 15, 16, 17),     event("next", 12, 13, 14), event("over", 1, 2, 3)};

    auto& state = gv::Instance();
    GameData::FindEvents(all, day(10));
    // Both run on day 10, but "shown" could be achieved until day 8 only, so "played" wins
    // although it is listed later.
    EXPECT_EQ(state.CurrentEvent->ID, "played");
    EXPECT_EQ(state.CurrentEvents.size(), 2u);
    EXPECT_EQ(state.NextEventTime, day(12));

    GameData::FindEvents(all, day(19));
    EXPECT_EQ(state.CurrentEvent->ID, "shown");
    // "backwards" would start on day 20, but it ends before that and doesn't count as a next
    // event.
    EXPECT_EQ(state.NextEventTime, DateTime::MinValue);

    GameData::FindEvents(all, day(25));
    EXPECT_FALSE(state.CurrentEvent);
}
