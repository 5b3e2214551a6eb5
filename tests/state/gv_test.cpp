/*
 * Feeds server replies, helper calls and passing time to the shared game state, and checks what
 * the player then owns and is shown. The fixture fills the master data first, because the state
 * joins the player's rows to master rows by ID, and what finds no partner isn't shown. Store
 * returns a stream, so a test has to run it on the stage before it reads CurrentUser, while the
 * results of the EtcHelper calls are read straight away. Tests about dates start from the
 * fixture's clock and move on by letting frames pass.
 */
#include "game/state/gv.h"

#include <gtest/gtest.h>

#include "engine/app/notifications.h"
#include "engine/core/exception.h"
#include "engine/core/json.h"
#include "engine/ui/display.h"
#include "framework/clock/backend_chrono.h"
#include "framework/prefs/player_prefs.h"
#include "game/data/helpers/notifications.h"
#include "game/data/master_loader.h"
#include "game/data/mission_data.h"
#include "game/data/models/character.h"
#include "game/data/models/event.h"
#include "game/data/models/mission.h"
#include "game/data/models/quest.h"
#include "game/data/models/season_pass.h"
#include "game/data/server/functions.h"
#include "game/home/mission_unread.h"
#include "game/shop/season_pass_data.h"
#include "game/state/progress.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

// A player, some rows of master data, and noon of the second of May.
class GameState : public testing::Test {
protected:
    // The clock is set in UTC, while the plain dates in the rows are meant in the game's clock,
    // nine hours ahead: 03:00 plus 9 is noon. The stage is a member, so it already stands when
    // this body fills the tables and takes the state.
    GameState()
    {
        BackendChrono::Reset(DateTime(2024, 5, 2, 3, 0, 0, DateTimeKind::Utc));
        for (const char* id : {"CHR1", "CHR2"}) PutCharacter(id);
        MasterLoader::UpdateMaster<Models::Character>(_characters);

        // Two missions share priority 5, so that the order among equals can be checked as well.
        auto missions = std::make_shared<Models::MissionCatalogue>();
        missions->MasterName = "MISCatalogue";
        missions->Missions = {{Mission("M1", 1), Mission("M5", 5), Mission("M5b", 5), Mission("M3", 3)}};
        MasterLoader::UpdateMaster<Models::MissionCatalogue>({missions});

        // At noon on 2 May only the first pass runs; the second ended as 1 May began.
        auto passes = std::make_shared<Models::SeasonPassCatalogue>();
        passes->MasterName = "SEPCatalogue";
        passes->SeasonPasses = {{Pass("now", {2024, 5, 1}, {2024, 6, 1}), Pass("past", {2024, 4, 1}, {2024, 5, 1})}};
        MasterLoader::UpdateMaster<Models::SeasonPassCatalogue>({passes});

        state = &gv::Instance();
        // Later checks rely on these values staying as they are when a reply doesn't bring them:
        // LV 7, G 100 and 5 orbs.
        state->CurrentUser.Status = {.LV = 7, .G = 100, .FavoriteCharacterID = "CHR1", .Token = 10};
        state->CurrentUser.Orb = {.Free = 5};
    }

    // Growth is added to the base: ATK is 90 at LV 1 and 90 + 10 = 100 at LV 2. The third passive
    // has an empty table, for the case of a skill that adds nothing.
    void PutCharacter(const std::string& id)
    {
        auto row = std::make_shared<Models::Character>();
        row->MasterName = row->ID = id;
        row->ATKLR = 90;
        row->DEF = 50;
        row->HP = 1000;
        row->Growth = {{.LV = 1}, {.LV = 2, .EXP = 40, .ATK = 10}};
        row->ActionCP = {20};
        row->PassiveCP = {{{10}, {1, 5}, {}}};
        _characters.push_back(row);
    }
    // Runs through the whole of May, so the fixture's clock lies within it. The type isn't set and
    // keeps its default.
    static std::shared_ptr<const Models::Mission> Mission(const std::string& id, int priority)
    {
        auto mission = std::make_shared<Models::Mission>();
        mission->ID = id;
        mission->Priority = priority;
        mission->StartDate = DateTime(2024, 5, 1);
        mission->EndDate = DateTime(2024, 6, 1);
        return mission;
    }
    static std::shared_ptr<const Models::SeasonPass> Pass(const std::string& id, DateTime start, DateTime end)
    {
        auto pass = std::make_shared<Models::SeasonPass>();
        pass->ID = id;
        pass->PassType = Models::SeasonPassType::Normal;
        pass->StartDate = start;
        pass->EndDate = end;
        // Totals from the start of the pass, not steps: the tiers cost 100, 150 and 200.
        for (const int points : {100, 250, 450}) pass->Tiers.Points.push_back(points);
        return pass;
    }
    // Compares the two states field by field as JSON text. The fields come from reflection, so one
    // added to UserData and registered there is compared without a change here. A space follows
    // each name that differs, which is why the expected lists end in one, and they have to keep
    // the order of the fields. A change that the JSON doesn't show goes unnoticed.
    static std::string Changes(const UserData& before, const UserData& after)
    {
        std::string names;
        for (const auto& field : TypeOf<UserData>().fields().All()) {
            std::string was, is;
            WriteJson(was, field.type(), field.In(&before));
            WriteJson(is, field.type(), field.In(&after));
            if (was != is) names += std::string(field.name) + " ";
        }
        return names;
    }
    // Reads the list that is meant for showing, already filtered and sorted, and not the player's
    // raw missions in CurrentUser.
    std::string ShownMissions() const
    {
        std::string ids;
        for (const auto& mission : state->Missions) ids += mission->UserMission.ID + " ";
        return ids;
    }

    TestStage stage;
    gv* state = nullptr;

private:
    std::vector<std::shared_ptr<const Models::Character>> _characters;
};

}

TEST_F(GameState, TakesOnlyThePartsThatAReplyHas)
{
    // The list holds a character with a master row, one without and a null, and just the first may
    // come through. Orbs and status aren't in the reply and keep the fixture's values.
    const auto reply = FromJson<Server::BuyResponse>(R"({"Materials":[{"ID":"ITM1","Count":3}],
        "Characters":[{"ID":"CHR2","LV":2,"ReleasedPanelIDs":["P1"]},{"ID":"CHR9"},null],
        "Badge":{"CanReleasePanelCharacterIDs":["CHR2"]}})");
    stage.Run(state->Store(reply));

    const auto& user = state->CurrentUser;
    EXPECT_EQ(user.Orb.Total(), 5);
    EXPECT_EQ(user.Status.G, 100);
    EXPECT_EQ(user.GetMaterial("ITM1")->Count, 3);
    ASSERT_EQ(user.Characters.size(), 1u);  // nobody can show what has no master row
    // The growth board draws on two parts of the reply: the badge's list says that a panel can be
    // released, the character's row which ones already are.
    EXPECT_TRUE(state->GetUserGrowthBoard("CHR2")->CanRelease);
    EXPECT_TRUE(state->GetUserGrowthBoard("CHR2")->IsReleased("P1"));
    // Asking for a character the player doesn't have throws and doesn't give null.
    EXPECT_THROW(state->GetUserCharacter("CHR9"), InvalidOperationException);
}

// Which parts of the player's data each reply may change, though this one text has them all.
TEST_F(GameState, StoresTheRepliesOfAllFunctions)
{
    // With one text for nearly all replies, a field missing from a list means that this reply
    // doesn't change it, not that nothing was sent. Names differ in places: Tickets lands in
    // GachaTickets. GrowthBoards isn't sent at all and changes wherever Characters does.
    const std::string parts = R"({"Status":{"LV":8},"Orb":{"Free":9},"TokenRecover":{"Free":1},"BuyCounts":[{"ID":"B"}],
        "Materials":[{"ID":"ITM"}],"Tickets":[{"ID":"T"}],"ScoutTickets":[{"ID":"S"}],"TreHun":[{"ID":"H"}],
        "Characters":[{"ID":"CHR1"}],"Missions":[{"ID":"M1"}],"Mails":[{"ID":"L"}],"Badge":{"CanStrengthCharacterIDs":["C"]},
        "Passes":[{"ID":"now"}],"Gacha":{"LimitPoint":{"G":1}},"Quest":{"EntryQuestID":"Q"},"Score":{"TotalScores":{"E":1}}})";
    // A finished run nests the parts one level deeper. They hold a TreHun too, yet of the three
    // finishing replies only FinishTreHunResponse changes that field.
    const auto result = R"({"QuestResult":)" + parts + R"(,"TreasureHunterResult":{"TreHun":[{"ID":"H"}]}})";
    const UserData before = state->CurrentUser;

    // The first argument gives the type and is also the empty reply, which has to change nothing.
    // The user is put back for each type, so that no list inherits changes from the check before.
    const auto check = [&]<class Reply>(Reply none, const std::string& text, const char* changed) {
        state->CurrentUser = before;
        stage.Run(state->Store(none));
        EXPECT_EQ(Changes(before, state->CurrentUser), "") << TypeName(typeid(Reply));
        stage.Run(state->Store(FromJson<Reply>(text)));
        EXPECT_EQ(Changes(before, state->CurrentUser), changed) << TypeName(typeid(Reply));
    };
    using namespace Server;
    const char* drawn = "Status Orb Characters Materials Gacha Mails GachaTickets GrowthBoards Badge ";
    check(DrawResult{}, parts, drawn);
    check(Draw10Response{}, R"({"DrawResult":)" + parts + "}", drawn);
    check(BuyResponse{}, parts,
          "Status Orb TokenRecover Characters Materials TreHun BuyCounts Passes Gacha Mails Missions GachaTickets "
          "ScoutTickets GrowthBoards Badge ");
    check(StrengthenResponse{}, parts, "Status Characters Materials GrowthBoards Badge ");
    // Unlike StrengthenResponse, this one and the next leave the badge as it was.
    check(StrengthenForSkillResponse{}, parts, "Status Characters Materials GrowthBoards ");
    check(EvolveResponse{}, parts, "Status Characters Materials GrowthBoards ");
    check(ReleasePanelResponse{}, parts, "Status Orb Characters Materials Mails Missions GrowthBoards Badge ");
    check(SetAgeZoneResponse{}, parts, "Status ");
    check(RecoverTokenResponse{}, parts, "Status Orb TokenRecover ");
    const char* gifts =
        "Status Orb TokenRecover Characters Materials Passes Mails Missions GachaTickets ScoutTickets GrowthBoards "
        "Badge ";
    check(ReceiveMissionResponse{}, parts, gifts);
    check(ReceivePassRewardResponse{}, parts, gifts);
    check(SkipPassTierResponse{}, parts, "Orb Passes ");
    // Differs from gifts in one place: TreHun stands where Passes was.
    const char* treasures =
        "Status Orb TokenRecover Characters Materials TreHun Mails Missions GachaTickets ScoutTickets GrowthBoards "
        "Badge ";
    check(DrawRouletteResponse{}, parts, treasures);
    check(ReceiveMailAttachmentResponse{}, parts, treasures);
    check(UpdateHomeStageResponse{}, R"({"HomeStageInfo":{"SelectedStageID":"S"}})", "HomeStage ");
    // The gifts with Quest and Score added.
    const char* run =
        "Status Orb TokenRecover Characters Materials Passes Quest Score Mails Missions GachaTickets ScoutTickets "
        "GrowthBoards Badge ";
    check(FinishResponse{}, result, run);
    check(FinishTowerResponse{}, result, run);
    check(FinishTreHunResponse{}, result,
          "Status Orb TokenRecover Characters Materials TreHun Passes Quest Score Mails Missions GachaTickets "
          "ScoutTickets "
          "GrowthBoards Badge ");
}

TEST_F(GameState, BeginsAnewWithEachLogin)
{
    // Selected counts from zero, so 1 means group B. An empty ID is a free place in the party.
    const auto login = FromJson<Server::LoginResponse>(R"({"IsReceivedLoginBonus":true,"Data":{"Status":{"LV":1},
        "Parties":{"Selected":1,"Groups":[{"Name":"A","CharacterIDs":["CHR1","",""]},
                                          {"Name":"B","CharacterIDs":["CHR2","CHR1",""]}]},
        "Characters":[{"ID":"CHR1","LV":1},{"ID":"CHR2","LV":1}]}})");
    // For a player who comes from the finished tutorial the bonus isn't announced, though the
    // reply reports one. Without this option the same reply announces it.
    state->TitleTransitionOption = {TitleRoll::TutorialComplete};
    stage.Run(state->Store(login));
    EXPECT_FALSE(state->NeedShowLoginBonus);
    state->TitleTransitionOption.reset();
    stage.Run(state->Store(login));
    EXPECT_TRUE(state->NeedShowLoginBonus);

    const auto& party = state->CurrentParty();
    EXPECT_EQ(party.Name, "B");
    EXPECT_EQ(party.LeaderCharacter()->ID, "CHR2");
    // The free third place gives null and is left out of Characters(), so the HP is 2 × 1000.
    EXPECT_EQ(party.AssistCharacter02(), nullptr);
    EXPECT_EQ(party.Characters().size(), 2u);
    EXPECT_EQ(party.TotalHP(), 2000);

    // A login without its data throws, and the player keeps the two characters from before.
    EXPECT_THROW(stage.Run(state->Store(Server::LoginResponse{})), InvalidOperationException);
    EXPECT_EQ(state->CurrentUser.Characters.size(), 2u);
}

TEST_F(GameState, CopiesOnlyWhatAProfileOrTutorialReplyIsAbout)
{
    // Each of these values differs from what the player has, so a copy that takes too much shows
    // up.
    UserStatus status{.LV = 1, .G = 1, .FavoriteCharacterID = "CHR2", .TutorialStep = TutorialStep::Finish};
    Server::UpdateProfileResponse profile;
    profile.Status = status;
    stage.Run(state->Store(profile));
    EXPECT_EQ(state->CurrentUser.Status.FavoriteCharacterID, "CHR2");
    EXPECT_EQ(state->CurrentUser.Status.TutorialStep, TutorialStep::Login);

    Server::UpdateTutorialStepResponse tutorial;
    tutorial.Status = status;
    stage.Run(state->Store(tutorial));
    EXPECT_EQ(state->CurrentUser.Status.TutorialStep, TutorialStep::Finish);
    // The reply said 1. The level stays at 7, because only the tutorial step is taken over.
    EXPECT_EQ(state->CurrentUser.Status.LV, 7);
}

TEST_F(GameState, ShowsMissionsByPriorityAndLeavesOutWhatItDoesNotKnow)
{
    using enum MissionState;
    const auto mission = [](const char* id, MissionState status) {
        return UserMission{.ID = id, .Status = static_cast<int>(status)};
    };
    // Of these five, "?" has no master row and M3 is locked, which leaves three to show. The
    // higher priority comes first and equals keep their order, M5 before M5b. The player's own
    // list still holds all five.
    EtcHelper::OverwriteNewMission({mission("M1", NotClear), mission("M5", NotClear), mission("?", NotClear),
                                    mission("M5b", NotClear), mission("M3", Locked)});

    EXPECT_EQ(ShownMissions(), "M5 M5b M1 ");
    EXPECT_EQ(state->CurrentUser.Missions.size(), 5u);
    EXPECT_EQ(PlayerPrefsStaticInstance::GetString("Unread_Mission"), "M5,M5b,M1");

    EXPECT_TRUE(EtcHelper::ShouldShowBadge(BadgeType::Mission));  // all are new to this device
    // The fixture's missions all have the default type, and lowering the daily mark is enough to
    // clear the badge.
    MissionSaveUnreadCategory::SetCategoryFlagDown(Models::MissionType::Daily);
    EXPECT_FALSE(EtcHelper::ShouldShowBadge(BadgeType::Mission));
    EtcHelper::OverwriteNewMission({mission("M1", Cleared)});
    EXPECT_TRUE(EtcHelper::ShouldShowBadge(BadgeType::Mission));  // there is something to take
}

TEST_F(GameState, PairsRunningPassesAndTellsOfRewards)
{
    // The player's only pass has ended and drops out. The running pass, for which he has no row,
    // still gets an entry under its ID, and with nothing to collect there the badge stays off.
    EtcHelper::OverwriteNewSeasonPass({{.ID = "past"}});
    ASSERT_EQ(state->SeasonPasses.size(), 1u);
    EXPECT_EQ(state->SeasonPasses[0]->UserSeasonPass.ID, "now");
    EXPECT_FALSE(EtcHelper::ShouldShowBadge(BadgeType::SeasonPass));

    // Tier 2 is reached, and the tracks have been collected up to 2, 1 and 0. Normal counts the
    // first track alone, so nothing is waiting. Black opens more, at least one of them lags
    // behind, and the badge comes on.
    UserPass pass{.ID = "now", .Rank = PassRank::Normal, .CurrentTierPosition = 2, .ReceivedTierPosition = {2, 1, 0}};
    EtcHelper::OverwriteNewSeasonPass({pass});
    EXPECT_FALSE(EtcHelper::ShouldShowBadge(BadgeType::SeasonPass));
    pass.Rank = PassRank::Black;
    EtcHelper::OverwriteNewSeasonPass({pass});
    EXPECT_TRUE(EtcHelper::ShouldShowBadge(BadgeType::SeasonPass));
}

TEST_F(GameState, CountsThePointsOfATier)
{
    // A copy, because Pass hands out a const row. Each check wraps this same pointer, so a change
    // made to it further down holds for the checks that follow.
    auto master = std::make_shared<Models::SeasonPass>(*Pass("pass", {}, {}));
    const auto check = [&](int tier, int points, int needed, int owned) {
        const SeasonPassData pass{{.CurrentTierPosition = tier, .PassPoint = points}, master};
        EXPECT_EQ(EtcHelper::GetCurrentTierNeededPoint(pass), needed) << tier;
        EXPECT_EQ(EtcHelper::GetCurrentTierOwnedPoint(pass), owned) << tier;
    };
    // The tiers end at 100, 250 and 450. On tier 1 with 120 points the next one costs 250 − 100 =
    // 150, of which 120 − 100 = 20 are there. At the last tier its own step stays in use: 450 −
    // 250 = 200 needed and 520 − 250 = 270 owned.
    check(0, 30, 100, 30);
    check(1, 120, 150, 20);
    check(3, 520, 200, 270);
    check(9, 520, 200, 270);  // beyond the last tier
    // With a repeat step the count begins again at the end of the last tier: 520 − 450 = 70 of
    // 100.
    master->Tiers.RepeatPoint = 100;
    check(3, 520, 100, 70);
    // Replacing the table drops the repeat step with it. A lone tier counts from zero, so all 130
    // points are owned. An empty table needs 0 and still reports the 130.
    master->Tiers = {{100}};
    check(1, 130, 100, 130);
    master->Tiers = {};
    check(0, 130, 0, 130);
}

TEST_F(GameState, RemindsWhenTheTokensAreFull)
{
    const auto& scheduled = Own<Notifications>().Scheduled();
    state->CurrentUser.Status.TokenRecoverTime = DateTime(2024, 5, 2, 12, 0, 0);
    // The first frame schedules nothing, though tokens are missing; the reminder comes with the
    // change to 150.
    stage.Frame();
    EXPECT_TRUE(scheduled.empty());

    state->CurrentUser.Status.Token = 150;
    stage.Frame();
    // The waits fit 120 seconds for each token short of 200: 50 × 120 = 6000 here, and below 190 ×
    // 120 = 22800, less the 30 seconds that have passed by then.
    EXPECT_EQ(scheduled.at(static_cast<int>(NotificationID::Token_Full)).after, 6000);

    state->CurrentUser.Status.Token = 10;
    stage.Frame(30);
    stage.Engine().focusChanged.OnNext(false);
    stage.Engine().focusChanged.OnNext(true);
    EXPECT_NEAR(scheduled.at(0).after, 22770, 1);
}

TEST_F(GameState, KeepsTheQuestsOfAKindUntilTheListIsNew)
{
    const auto quest = [](const char* id, DateTime end) {
        auto made = std::make_shared<Models::Quest>();
        made->ID = id;
        made->Type = Models::QuestType::Normal;
        made->GetStartDate = DateTime(2024, 5, 1);
        made->GetEndDate = end;
        return made;
    };
    // At noon the first has ended, the second has an hour left and the third runs on into the next
    // year.
    const std::vector<Models::QuestPtr> all = {quest("over", {2024, 5, 1}), quest("short", {2024, 5, 2, 13, 0, 0}),
                                               quest("long", {2025, 1, 1})};
    state->ResetQuestList(all);
    EXPECT_EQ(state->GetQuestsByType(Models::QuestType::Normal).size(), 2u);
    EXPECT_EQ(state->GetQuestByID("over"), nullptr);

    // Two hours later "short" is past its end. The lookup by ID goes by the date at the moment of
    // the call, while the list by type is still the one made at the first request. It shrinks to
    // one after ResetQuestList.
    stage.Frame(7200);
    EXPECT_EQ(state->GetQuestByID("short"), nullptr);
    EXPECT_EQ(state->GetQuestsByType(Models::QuestType::Normal).size(), 2u);
    state->ResetQuestList(all);
    EXPECT_EQ(state->GetQuestsByType(Models::QuestType::Normal).size(), 1u);
}

TEST_F(GameState, KnowsWhetherTheQuestBelongsToTheEvent)
{
    // Both kinds of event data are filled, but the type is BossBattle, so just that list of quests
    // counts.
    auto event = std::make_shared<Models::GameEvent>();
    event->EventType = Models::GameEventType::BossBattle;
    event->BossBattleEvent.QuestData = {{.QuestID = "boss"}};
    event->ChallengeEvent.QuestData = {{.QuestID = "other"}};
    const auto quest = [](const char* id) {
        auto made = std::make_shared<Models::Quest>();
        made->ID = id;
        return made;
    };
    state->SelectedQuest = quest("boss");
    EXPECT_FALSE(state->IsSelectedEvent());
    state->CurrentEvent = event;
    EXPECT_TRUE(state->IsSelectedEvent());
    // In the team menu SelectedTeamQuest is looked at in place of SelectedQuest. At first none is
    // chosen; then it is one from the challenge list, which isn't the list of this event's type.
    state->IsInTeamMenu = true;
    EXPECT_FALSE(state->IsSelectedEvent());
    state->SelectedTeamQuest = quest("other");
    EXPECT_FALSE(state->IsSelectedEvent());
}

TEST_F(GameState, SetsOutForTheSelectedQuestAsThePlayerLikesToPlay)
{
    auto quest = std::make_shared<Models::Quest>();
    quest->ID = "Q1";
    state->SelectedQuest = quest;
    // A selected quest alone gives no parameter, as no matchmaking settings have been loaded yet.
    stage.Frame();
    EXPECT_FALSE(state->MatchmakeParam().HasValue());

    MatchmakeSettingsHelper::Save(MatchmakeSettings::CreateRandomMatchmake());
    // The signal makes the state read the saved settings, and a frame later the parameter is
    // there, joined from them and the quest.
    state->OnLoadSaveData.OnNext();
    stage.Frame();
    EXPECT_EQ(state->MatchmakeParam().Value().QuestID, "Q1");
    EXPECT_TRUE(state->MatchmakeSettings.Value().IsMatching);

    // A value set here is also written to the saved settings, so Load reads solo play straight
    // after.
    state->MatchmakeSettings.Set(MatchmakeSettings::CreateSoloMatchmake());
    EXPECT_FALSE(MatchmakeSettingsHelper::Load().IsMatching);
    EXPECT_FALSE(state->IsHomeButtonRestricted().Value());
}

TEST_F(GameState, KnowsWhatACharacterIsWorth)
{
    const auto row = MasterLoader::GetMaster<Models::Character>("CHR1");
    UserCharacter character(row);
    // Attack counts 1.8 times and defence 0.8 times: 90 × 1.8 = 162 and 50 × 0.8 = 40. HP and the
    // action's 20 go in whole, and of the passives just the first adds its 10.
    EXPECT_EQ(character.CP(), 162 + 40 + 1000 + 20 + 10);
    EXPECT_EQ(character.GetTotalNeedEXP(2), 40);
    EXPECT_EQ(character.SpecialSkill(), nullptr);

    character.LV = 2;
    character.Evolution = 1;
    character.PassiveLV = {1, 2, 1};
    EXPECT_EQ(UserCharacter(character).ModifiedTotalATK(), 100);
    character.SetMaster(row);
    // Attack is now 100 × 1.8 = 180. The second passive, at its level 2, adds the 5 from its
    // table, and the empty third one adds nothing.
    EXPECT_EQ(character.CP(), 180 + 40 + 1000 + 20 + 10 + 5);
    EXPECT_EQ(character.GetMaxLV(), 20);

    character.LV = 99;  // beyond the table
    // A level past the growth table uses its last row: 90 + 10.
    EXPECT_EQ(character.ATK(), 100);
    UserCharacter unknown;
    unknown.ID = "CHR9";
    // Without a master row the worth is 0 and nothing is thrown.
    EXPECT_EQ(unknown.CP(), 0);
}

TEST(GameResolution, IsAsWideAsTheDesignInTheDevicesShape)
{
    TestStage stage;
    // The width becomes 750 and the height follows the device: 750 × 2341 / 1080 = 1625.7, rounded
    // to 1626. The full resolution takes the device's sides as they are.
    Display::Current().SetDevice({1080, 2341}, {}, 100);  // sides without a common divisor
    gv::SetGameResolution();
    EXPECT_EQ(Display::Current().Resolution(), Vector2(750, 1626));
    gv::SetFullGameResolution();
    EXPECT_EQ(Display::Current().Resolution(), Vector2(1080, 2341));
}
