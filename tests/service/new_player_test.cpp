/*
 * Logs in with a device that the services have never met and holds the answer against the state a
 * player begins with: dates, tokens, characters, parties, missions and mails. A second test moves
 * the tutorial step by calls and counts the mails along the way. Both work on services built for
 * that test alone, and read a refusal from the device after the call that caused it. The expected
 * dates follow from a test clock that stands at noon on 1 May 2024.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "tests/service/device.h"

using namespace Orvane;
using testing::ElementsAre;

namespace {

// The device works through the services it is given, so they are declared first: members are built
// in this order and destroyed in the reverse one.
struct NewPlayer : testing::Test {
    service::Services services{TestSettings()};
    Device device{services};
};

}

TEST_F(NewPlayer, HasAllThatTheFirstScreensNeed)
{
    const auto login = device.Start("a new device");
    ASSERT_EQ(device.refusal, 0);
    EXPECT_EQ(login.Version, "1.0");
    EXPECT_TRUE(login.IsProduction);
    EXPECT_TRUE(login.IsReceivedLoginBonus);
    // Days turn at four in the morning here. From Wednesday noon the next day begins on Thursday 2
    // May, the next week on Sunday 5 May and the next month on 1 June.
    EXPECT_EQ(login.BuyCountResetDateTime.DailyResetDateTime, DateTime(2024, 5, 2, 4, 0, 0));
    EXPECT_EQ(login.BuyCountResetDateTime.WeeklyResetDateTime, DateTime(2024, 5, 5, 4, 0, 0));
    EXPECT_EQ(login.BuyCountResetDateTime.MonthlyResetDateTime, DateTime(2024, 6, 1, 4, 0, 0));

    const auto& data = *login.Data;
    const DateTime now(2024, 5, 1, 12, 0, 0);
    EXPECT_EQ(data.Status.LV, 1);
    EXPECT_EQ(data.Status.Token, 200);
    EXPECT_EQ(data.Status.TokenRecoverTime, now);
    EXPECT_EQ(data.Status.TokenRecoverTime.Kind(), DateTimeKind::Unspecified);  // the game shifts any other
    EXPECT_EQ(data.Status.TutorialStep, TutorialStep::Login);
    EXPECT_EQ(data.CreationDate, now);
    EXPECT_EQ(data.HomeStage.LastRewardAcquisitionTime, now);

    // An ASSERT, since ids[0] below needs an element to read.
    ASSERT_EQ(data.Characters.size(), 3u);
    std::vector<std::string> ids;
    for (const auto& character : data.Characters) {
        ids.push_back(character->ID);
        EXPECT_EQ(character->LV, 1);
        EXPECT_GT(character->ActionSkillCT, 0);
        EXPECT_EQ(character->ReleasedPanelIDs.size(), 1u);  // where the board begins
        EXPECT_FALSE(character->NextReleasePanelIDs.empty());
    }
    EXPECT_EQ(ids[0], "CHR1008001");
    EXPECT_EQ(data.Status.FavoriteCharacterID, ids[0]);
    ASSERT_EQ(data.Parties.Groups.size(), 5u);
    for (const auto& party : data.Parties.Groups) EXPECT_EQ(party.CharacterIDs, ids);

    EXPECT_THAT(data.LoginBonus.Indexes, ElementsAre(std::pair("LGB0001", 1u), std::pair("LGB0002", 1u)));
    EXPECT_EQ(data.Mails.size(), 2u);  // one from each campaign
    const auto stateOf = [&](const char* id) {
        return std::ranges::find(data.Missions, id, &UserMission::ID)->MissionStatus();
    };
    EXPECT_EQ(stateOf("MIS3000001"), MissionState::NotClear);
    EXPECT_EQ(stateOf("MIS3000002"), MissionState::Locked);  // it follows the first
}

TEST_F(NewPlayer, GoesThroughTheTutorialOnceAndForwardOnly)
{
    device.Start("a new device");
    const auto step = [&](TutorialStep to) {
        return device.Call<Server::UpdateTutorialStepResponse>("UpdateTutorialStep",
                                                               Server::UpdateTutorialStepRequest{to});
    };
    // Finish straight from Login is refused; by way of Run it is accepted.
    step(TutorialStep::Finish);
    EXPECT_EQ(device.refusal, 14022);
    EXPECT_EQ(step(TutorialStep::Run).Mails->size(), 2u);
    const auto finished = step(TutorialStep::Finish);
    EXPECT_EQ(finished.Status->TutorialStep, TutorialStep::Finish);
    ASSERT_EQ(finished.Mails->size(), 3u);
    EXPECT_FALSE(finished.Mails->back().Attachments.empty());
    EXPECT_TRUE(finished.Mails->back().IsAvailable(DateTime(2040, 1, 1))) << "who comes back finds it";
    // Telling the same step twice is no error, but the third mail isn't sent again.
    EXPECT_EQ(step(TutorialStep::Finish).Mails->size(), 3u);
    step(TutorialStep::Skip);
    EXPECT_EQ(device.refusal, 14022);
}
