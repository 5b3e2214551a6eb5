/*
 * Takes the missions from the content tables and plays each one, so a new row is tested without a
 * change here unless it brings a new kind of condition. Begin makes a rich new player, Do turns a
 * condition into requests, WorthOf tells how far one such deed should bring the mission, and
 * StateOf reads the stored progress. The second test does the same for the stars of quests, with
 * run results that just reach or just miss what is asked. Deeds build on the clock and on the
 * player that Begin has set up, so it has to come first.
 */
#include <gtest/gtest.h>

#include <functional>
#include <map>
#include <optional>

#include "game/data/server/follow.h"
#include "game/data/server/gacha.h"
#include "game/data/server/growth.h"
#include "game/data/server/home_stage.h"
#include "game/data/server/mail.h"
#include "game/data/server/run.h"
#include "game/data/server/shop.h"
#include "game/data/tables/event_tables.h"
#include "game/data/tables/growth_tables.h"
#include "game/data/tables/mission_tables.h"
#include "game/data/tables/quest_tables.h"
#include "service/game/content.h"
#include "tests/service/change_player.h"
#include "tests/service/device.h"

using namespace Orvane;
using namespace Orvane::Server;

// Every mission of the content is done here as a player does it, through the services, by somebody who could play every
// quest and lacks nothing.

namespace {

using Mission = Models::MissionMasterCatalogue::MasterData;
using Condition = MissionCondition;

struct Missions : testing::Test {
    TemporaryFolder folder;
    service::Services services{TestSettings(folder.path)};
    service::Content content{"content"};
    // Empty until Begin, which puts a new device here for each mission, so what was done for one
    // does not count for the next.
    std::optional<Device> device;
    // Goes up for devices, draws and friends alike and is never set back, so no name or draw ID
    // comes twice within a test.
    int number = 0;

    template<class Table> const Table& Rows() const { return content.Tables.Get<Table>(); }

    void Change(const std::function<void(service::Player&)>& change) { ChangePlayer(folder, device->player, change); }

    void Begin(const std::string& notBefore = "2024-01-01")
    {
        // Steps of seven days keep the weekday and the hour: for a start on 2024-05-06 the clock
        // comes to 2024-05-12, 03:00 UTC.
        testTime = engine::DateTime(2024, 5, 5, 3, 0, 0, engine::DateTimeKind::Utc);  // the first day of a week
        while (testTime < engine::DateTime::Parse(notBefore)) testTime = testTime.AddDays(7);
        device.emplace(services);
        device->Start("device " + std::to_string(++number));
        Change([&](service::Player& player) {
            player.Status.TutorialStep = TutorialStep::Finish;
            player.Status.EXP = 40000;
            player.Status.LV = 30;
            player.Status.Token = 90000;
            player.Status.G = 50'000'000;
            player.Orb.Free = 90000;
            for (const auto& item : Rows<Models::ItemMasterCatalogue>().Items) {
                if (item.ItemType == ItemType::MaterialItem) player.Materials.push_back({item.ID, 90000});
            }
            // A record of one clear for each quest opens those that need another to be finished
            // before.
            for (const auto& quest : Rows<Models::QuestMasterCatalogue>().Quests) {
                player.Quest.QuestRecords[quest.ID].ClearCount = 1;
            }
        });
    }

    // A mission the player does not have comes back as an empty state, not as an error.
    UserMission StateOf(const std::string& id)
    {
        UserMission state;
        Change([&](service::Player& player) {
            const auto found = std::ranges::find(player.Missions, id, &UserMission::ID);
            if (found != player.Missions.end()) state = *found;
        });
        return state;
    }

    // Puts the player one point of experience below the row at this index, so that the next run
    // brings the level. Indices count from 0: for a mission that asks for level 10, Do passes 9,
    // the tenth row. Experience is never lowered.
    void ComeTo(int level)
    {
        const auto& levels = Rows<Models::GrowthPlayerGroupCatalogue>().GrowthPlayerGroups;
        Change([&](service::Player& player) {
            const auto most = levels[static_cast<std::size_t>(level)].Experience - 1;
            player.Status.EXP = std::max(player.Status.EXP, static_cast<int>(most));
        });
    }

    // ---- Deeds: once, and how much of the mission that is

    std::string QuestFor(const Mission& mission)
    {
        // A quest named by the mission comes before everything else. Otherwise bosses and total
        // scores have fixed quests, then the first quest of the named type is taken, and the last
        // line serves conditions that name neither.
        if (!Models::IsNone(mission.ClearConditionParam3)) return mission.ClearConditionParam3;
        if (mission.ConditionType == Condition::DefeatBosses) return "QST1001003";
        if (mission.ConditionType == Condition::TotalScore) return "QST6001003";
        for (const auto& quest : Rows<Models::QuestMasterCatalogue>().Quests) {
            if (Name(quest.QuestType) == mission.ClearConditionParam1) return quest.ID;
        }
        return "QST1001001";
    }

    // Reports a good run with the given number of team mates. The 60 and 7 of RunBonuses and the
    // 250 enemies are counted on by WorthOf and have to change together with it.
    void Run(const std::string& quest, int others)
    {
        Run(quest, {.ClearTime = 20000,
                    .RunBonuses = {60, 7, 0, 0, 0, 0, 0},
                    .TeamMemberCount = others,
                    .ResidualTeamHP = 100,
                    .MaxTeamHP = 100,
                    .OutEnemyCount = 250});
    }
    // Each type of quest is finished by a request of its own, so the type is looked up in the
    // table. A fatal check here leaves only this function, and the test has to look for the
    // failure itself.
    void Run(const std::string& quest, const QuestData& told)
    {
        device->Call<RunResponse>("Run", RunRequest{.QuestID = quest});
        ASSERT_EQ(device->refusal, 0) << quest;
        testTime = testTime.AddSeconds(300);
        using enum Models::QuestType;
        const auto type = Rows<Models::QuestMasterCatalogue>().GetMaster(quest)->QuestType;
        const auto& boss = Rows<Models::QuestMasterCatalogue>().GetMaster(quest)->BossEnemyID;
        if (type == Boss) {
            // The boss is reported under the ID that the quest names and just once, so a run is
            // worth one boss.
            device->Call<FinishBossResponse>(
                "FinishBoss",
                FinishBossRequest{told, {.BossRushCount = 10, .OutEnemyCounts = {{boss, 1}}, .SuccessLiftCount = 6}});
        } else if (type == TrialTower) {
            device->Call<FinishTowerResponse>("FinishTower", FinishTowerRequest{told, {}});
        } else if (type == TreasureHunter) {
            device->Call<FinishTreHunResponse>("FinishTreHun", FinishTreHunRequest{told, {{1, 1, 1}}});
        } else {
            device->Call<FinishResponse>("Finish", FinishRequest{told});
        }
        ASSERT_EQ(device->refusal, 0) << quest;
    }

    void Strengthen() { Grow("Strengthen", StrengthenRequest{"CHR1008001", {{"ITM2000001", 1}}}); }
    void StrengthenMuch()
    {
        // A character who has not evolved stops at level 10, so all of them are evolved twice
        // first, and then the food can raise the level in one leap.
        Change([](service::Player& player) {
            for (auto& owned : player.Characters) {
                auto awakened = *owned;
                awakened.Evolution = 2;
                owned = std::make_shared<UserCharacter>(awakened);
            }
        });
        Grow("Strengthen", StrengthenRequest{"CHR1008001", {{"ITM2000004", 5000}}});
    }
    template<class Asked> void Grow(const std::string& function, const Asked& asked)
    {
        device->Call<StrengthenResponse>(function, asked);
        ASSERT_EQ(device->refusal, 0) << function;
    }
    void ReleasePanels()
    {
        std::vector<std::string> next;
        std::string hero;
        Change([&](service::Player& player) {
            for (auto& owned : player.Characters) {
                auto grown = *owned;
                grown.LV = 30;
                owned = std::make_shared<UserCharacter>(grown);
                // Both assignments belong to the if. They stop at the first hero who has a panel
                // to release, so next and hero fit together, while the loop goes on to raise the
                // others.
                if (next.empty()) next = grown.NextReleasePanelIDs, hero = grown.ID;
            }
        });
        ASSERT_FALSE(next.empty());
        Grow("ReleasePanel", ReleasePanelRequest{hero, {next.front()}});
    }
    void Draw()
    {
        // A new ID for each call, since a known one would only bring the earlier draw back without
        // counting.
        device->Call<Draw1Response>("Draw10", Draw1Request{{"GAH001", "draw " + std::to_string(++number)}});
        ASSERT_EQ(device->refusal, 0);
    }
    // Sends the parties back as they are: the request itself is what counts, not a difference in
    // them.
    void EditParty()
    {
        UserParty parties;
        Change([&](service::Player& player) { parties = player.Parties; });
        device->Call<EditResponse>("Edit", EditRequest{parties});
    }
    void ComeAgainTomorrow()
    {
        testTime = testTime.AddDays(1);
        device->LogIn();
    }
    void FinishOthers(const Mission& mission)
    {
        Change([&](service::Player& player) {
            int left = mission.ClearConditionCount;
            for (auto& other : player.Missions) {
                const auto* row = Rows<Models::MissionMasterCatalogue>().Missions.Find(other.ID);
                // Skips rows that are gone from the table, the mission itself, and those of
                // another type than the one asked for.
                if (!row || row == &mission || Name(row->MissionType) != mission.ClearConditionParam1 || left == 0) {
                    continue;
                }
                other.Status = static_cast<int>(MissionState::Claimed);
                --left;
            }
        });
        // The states above were written directly to the store, so a harmless request follows to
        // let the service count them.
        EditParty();
    }

    void Do(const Mission& mission)
    {
        switch (mission.ConditionType) {
            case Condition::Login:
                return ComeAgainTomorrow();
            case Condition::PlayerLevel:
                // One point short of the level, and the run that follows earns the rest.
                ComeTo(mission.ClearConditionCount - 1);
                return Run("QST1001001", 0);
            case Condition::MissionsDone:
                return FinishOthers(mission);
            case Condition::Strengthen:
                return Strengthen();
            case Condition::CharacterLevel:
                return StrengthenMuch();
            case Condition::ReleasePanels:
                return ReleasePanels();
            case Condition::OwnCharacters:
            case Condition::DrawGacha:
                return Draw();
            case Condition::EditParty:
                return EditParty();
            case Condition::ClearInTeam:
                return Run(QuestFor(mission), 1);
            case Condition::ClearQuest:
            case Condition::DefeatEnemies:
            case Condition::DefeatBosses:
            case Condition::CollectCoins:
                return Run(QuestFor(mission), 0);
            case Condition::BestScore:
            case Condition::TotalScore:
                return Run(QuestFor(mission), 3);
            case Condition::HomeRewards:
                device->Call<UpdateHomeStageResponse>("UpdateHomeStage", UpdateHomeStageRequest{"HST1000001"});
                device->Call<ReceiveHomeStageRewardResponse>("ReceiveHomeStageReward", ReceiveHomeStageRewardRequest{});
                return;
            case Condition::ExchangeItem:
                device->Call<BuyResponse>("Buy", BuyRequest{"SHP21", "SPT2100005", 1, ""});
                return;
            case Condition::Follow: {
                // Each deed needs somebody new to follow, as the same friend would not count
                // twice. Ben's device ends with the block, but his player stays in the services.
                Device ben{services};
                ben.Start("ben " + std::to_string(++number));
                device->Call<FollowResponse>("Follow", FollowRequest{ben.player});
                return;
            }
            case Condition::UpdateProfile:
                device->Call<UpdateProfileResponse>("UpdateProfile",
                                                    UpdateProfileRequest{"CHR1073002", "CHR1008001", "アンナ"});
                return;
            default:
                // A condition without a case here is a fatal failure, which ends the test at the
                // HasFatalFailure check.
                FAIL() << "nobody knows how to do it";
        }
    }
};

// What one deed of the test counts for; 0 where it leaps.
std::int64_t WorthOf(const Mission& mission)
{
    switch (mission.ConditionType) {
        case Condition::PlayerLevel:
        case Condition::MissionsDone:
        case Condition::CharacterLevel:
        case Condition::OwnCharacters:
        case Condition::BestScore:
        case Condition::TotalScore:
            return 0;
        case Condition::DefeatEnemies:
            return 250;
        case Condition::CollectCoins:
            // The same numbers as in Run: red coins are the second of the bonuses, the others the
            // first.
            return mission.ClearConditionParam1 == "RedCoin" ? 7 : 60;
        default:
            return 1;
    }
}

}

TEST_F(Missions, EachCanBeDoneAndCountsWhatIsDone)
{
    // Leads from a mission back to the one before it, the reverse of NextMissionID.
    std::map<std::string, std::string> before;
    for (const auto& row : Rows<Models::MissionMasterCatalogue>().Missions) before[row.NextMissionID] = row.ID;

    for (const auto& mission : Rows<Models::MissionMasterCatalogue>().Missions) {
        // The dates are compared as text, which works because the year stands first: "2028-01-01"
        // is left out and "2027-12-31" is not.
        if (mission.StartDate > "2028") continue;  // the same again
        SCOPED_TRACE(mission.ID + " " + mission.Name);
        Begin(mission.StartDate);
        // Progress need not begin at 0, since starting the device may already count for something.
        const auto start = StateOf(mission.ID).Progress;
        Do(mission);
        if (HasFatalFailure()) return;
        const auto worth = WorthOf(mission);
        if (worth > 0) {
            // Progress stops at what is asked: 250 enemies bring a mission for 100 from 0 to 100,
            // not to 250.
            EXPECT_EQ(StateOf(mission.ID).Progress, std::min<std::int64_t>(start + worth, mission.ClearConditionCount));
        }
        // A limit for missions that make no progress, which would otherwise never end. Since each
        // run takes 300 seconds, 300 of them move the clock by 25 hours.
        constexpr int patience = 300;  // deeds
        for (int i = 0; i < patience && StateOf(mission.ID).Progress < mission.ClearConditionCount; ++i) Do(mission);

        // One that follows another opens with that one's reward, and is done already.
        if (before.contains(mission.ID)) {
            // However much has been done, it stays locked until the reward of the one before is
            // received. That one is set to cleared by hand, and receiving it opens this one with
            // its progress kept.
            EXPECT_EQ(StateOf(mission.ID).MissionStatus(), MissionState::Locked);
            Change([&](service::Player& player) {
                auto& one = *std::ranges::find(player.Missions, before[mission.ID], &UserMission::ID);
                one.Status = static_cast<int>(MissionState::Cleared);
            });
            device->Call<ReceiveMissionResponse>("ReceiveMission", ReceiveMissionRequest{{before[mission.ID]}});
        }
        const auto state = StateOf(mission.ID).MissionStatus();
        // Score missions pay without being asked, so they pass from open to claimed and are never
        // seen as cleared.
        const bool paysAtOnce =
            mission.ConditionType == Condition::BestScore || mission.ConditionType == Condition::TotalScore;
        EXPECT_EQ(state, paysAtOnce ? MissionState::Claimed : MissionState::Cleared);
    }
}

// What a quest asks for besides its end: just enough of it earns the star, and a little less doesn't.
TEST_F(Missions, OfAQuestAskForWhatTheySay)
{
    using Row = Models::QuestMissionCatalogue::MasterData;
    const auto tell = [](const Row& mission, bool isEnough) {
        // Conditions of at least so much use less, those of at most so much use more. For a count
        // of 5, less is 4 and more is 6 when it shall not be enough, and both are 5 when it shall.
        const int count = mission.ClearConditionCount, less = isEnough ? count : count - 1;
        const int more = isEnough ? count : count + 1;
        // The rest of the run is told as badly as possible, with damage, little health and 99
        // hits, so that a star can only come from the condition set below.
        QuestData told{
            .ClearTime = 1000, .IsNoDamage = false, .ResidualTeamHP = 1, .MaxTeamHP = 100, .GimmickConflictCount = 99};
        switch (mission.ConditionType) {
            case Condition::ClearQuest:
                told.ClearTime = isEnough ? 1000 : -1;
                break;
            case Condition::ClearWithinSeconds:
                // ClearTime is what is left of 30000, at 100 for each second used: a limit of 60
                // seconds is just kept with 24000 and missed with 23900.
                told.ClearTime = 30000 - more * 100;
                break;
            case Condition::DefeatEnemies:
                told.OutEnemyCount = less;
                break;
            case Condition::GimmickHits:
                told.GimmickConflictCount = more;
                break;
            case Condition::NoDamage:
                told.IsNoDamage = isEnough;
                break;
            case Condition::BreakShields:
                told.BreakShieldCount = less;
                break;
            case Condition::DamageAtOnce:
                told.MaxDamage = less;
                break;
            case Condition::RemainingHP:
                // With a maximum of 100 the remaining health is also its percentage.
                told.ResidualTeamHP = less;
                break;
            case Condition::CollectCoins:
                told.RunBonuses[mission.ClearConditionParam1 == "RedCoin" ? 1 : 0] = less;
                break;
            default:
                // FAIL would return without a value, which a function that returns QuestData
                // cannot do, so the failure is only noted here.
                ADD_FAILURE() << "nobody knows how to do it";
        }
        return told;
    };
    Begin();
    for (const auto& mission : Rows<Models::QuestMissionCatalogue>().Missions) {
        SCOPED_TRACE(mission.ID + " " + mission.Name);
        const auto& quests = Rows<Models::QuestMasterCatalogue>().Quests;
        // The IDs of a quest's missions stand together in one text, so the first quest whose text
        // contains this ID is taken.
        const auto quest = std::ranges::find_if(
            quests, [&](const auto& one) { return one.QuestMissionIDs.find(mission.ID) != std::string::npos; });
        ASSERT_NE(quest, quests.end());
        const auto hasStar = [&] {
            bool has = false;
            Change([&](service::Player& player) {
                const auto& states = player.Quest.QuestRecords[quest->ID].QuestMissions;
                const auto state = std::ranges::find(states, mission.ID, &UserQuestMission::ID);
                // A star counts only once it is claimed. A quest without a state for this mission
                // has none.
                has = state != states.end() && state->Status == MissionState::Claimed;
            });
            return has;
        };
        // The poor run has to come first, because the player is the same throughout and a star
        // once earned would still be there after it.
        Run(quest->ID, tell(mission, false));
        EXPECT_FALSE(hasStar());
        Run(quest->ID, tell(mission, true));
        EXPECT_TRUE(hasStar());
    }
}
