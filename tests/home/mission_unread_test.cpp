/*
 * Gives CheckNewMission() one list of mission IDs after another and checks which category flags go
 * up. Each list is compared with the one before it, which is kept in the preferences, and a flag
 * stays up until SetCategoryFlagDown() lowers it. The steps therefore build on each other.
 */
#include "game/home/mission_unread.h"

#include <gtest/gtest.h>

#include "engine/app/preferences.h"
#include "game/data/master_loader.h"
#include "game/data/models/mission.h"
#include "tests/support/test_stage.h"

using namespace Orvane;
using namespace MissionSaveUnreadCategory;
using Models::MissionType;

TEST(MissionUnread, FlagsTheCategoriesOfWhatTheLastReplyDidNotHave)
{
    TestStage stage;
    const auto master = std::make_shared<Models::MissionCatalogue>();
    master->MasterName = "MISCatalogue";
    std::vector<std::shared_ptr<const Models::Mission>> rows;
    for (const auto& [id, type] : {std::pair("day", MissionType::Daily), std::pair("week", MissionType::Weekly),
                                   std::pair("boss", MissionType::BossBattleEvent)}) {
        const auto row = std::make_shared<Models::Mission>();
        row->ID = id;
        row->MissionType = type;
        rows.push_back(row);
    }
    master->Missions = rows;
    MasterLoader::UpdateMaster<Models::MissionCatalogue>({master});
    // Puts both flags into one number: 10 means that only Daily is new, 11 that Weekly is new as
    // well.
    const auto isNew = [] { return IsCategoryNew(MissionType::Daily) * 10 + IsCategoryNew(MissionType::Weekly); };
    const auto look = [] {
        SetCategoryFlagDown(MissionType::Daily);
        SetCategoryFlagDown(MissionType::Weekly);
    };

    CheckNewMission({"boss", "unknown"});
    EXPECT_FALSE(HasNewCategoty());
    CheckNewMission({"boss", "day"});
    EXPECT_EQ(isNew(), 10);
    CheckNewMission({"boss", "day", "week"});
    EXPECT_EQ(isNew(), 11);

    look();
    CheckNewMission({"week"});
    EXPECT_FALSE(HasNewCategoty());
    CheckNewMission({"week", "day"});  // it was gone in between
    EXPECT_EQ(isNew(), 10);

    look();
    // A saved list that can't be read counts as none, so even the IDs of the last call are new
    // again.
    PlainPreferences().Set("SavedMissionID", Json("{damaged"));
    CheckNewMission({"week", "day"});
    EXPECT_EQ(isNew(), 11);
}
