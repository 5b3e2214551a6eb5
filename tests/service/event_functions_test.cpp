/*
 * Plays the events through the services: the roulette with its bingo sheets, the tower with its
 * rankings and prizes, and the change of seasons. Tests often write a state straight into the
 * database, let a Device call, and look at the reply, the refusal code or the stored player.
 * TestSettings sets the shared testTime back to May 2024, so a test that wants another date
 * assigns it after that call.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <functional>

#include "engine/core/files.h"
#include "game/data/item_id.h"
#include "game/data/server/events.h"
#include "game/data/server/run.h"
#include "game/rules/shop.h"
#include "service/game/rankings.h"
#include "tests/service/change_player.h"
#include "tests/service/device.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane;
using namespace Orvane::Server;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr auto bingo = "RLB1000001";
constexpr auto medal = "ITM6000001";

// The folder stands first, so it exists before the services are set up with it and goes after
// them, as members are destroyed in reverse order.
struct EventFunctions : testing::Test {
    TemporaryFolder folder;
    service::Services services{TestSettings(folder.path)};
    Device anna{services};
    Device ben{services};

    // TestSettings leaves the tutorial unskipped, so its end is written into both players before
    // the events are tried.
    void SetUp() override
    {
        anna.Start("anna's device");
        ben.Start("ben's device");
        for (const auto* one : {&anna, &ben}) {
            Change(*one, [](auto& player) { player.Status.TutorialStep = TutorialStep::Finish; });
        }
    }

    // Works on the database beside the running services, and the tests count on the next call
    // seeing the result. With a change that merely copies the player it serves for reading.
    void Change(const Device& device, const std::function<void(service::Player&)>& change)
    {
        ChangePlayer(folder, device.player, change);
    }
    // Replaces both lists whole, so nothing of earlier draws or medals remains.
    void Give(std::vector<int> openPositions, int sheet, int medals)
    {
        Change(anna, [&](service::Player& player) {
            player.TreHun = {{medal, medals}};
            player.RouletteBingos = {{bingo, 0, openPositions, 0, sheet}};
        });
    }
    DrawRouletteResponse Draw() { return anna.Call<DrawRouletteResponse>("DrawRoulette", DrawRouletteRequest{bingo}); }

    // Starts a tower quest and reports it finished with the given damage, which enters the
    // ranking. It moves the shared clock on by 130 seconds and doesn't check for a refusal itself.
    void Climb(Device& device, int rushDamage)
    {
        Change(device, [](auto& player) {  // to somebody who can do so much
            // Characters are held as shared objects, so a changed copy takes the old one's place.
            auto strong = *player.Characters[0];
            strong.BonusATK = 1000;
            player.Characters[0] = std::make_shared<const UserCharacter>(std::move(strong));
        });
        device.Call<RunResponse>("Run", RunRequest{.QuestID = "QST6004101"});
        testTime = testTime.AddSeconds(130);
        const QuestData told{.ClearTime = 18000, .ResidualTeamHP = 50, .MaxTeamHP = 100, .RushHitCounts = {40}};
        device.Call<FinishTowerResponse>("FinishTower", FinishTowerRequest{told, {.BestRushDamage = rushDamage}});
    }
    std::vector<TowerRankingUserDetail> Ranking(Device& device, ListType list)
    {
        return device
            .Call<GetTowerRankingResponse>("GetTowerRanking", GetTowerRankingRequest{RankingType::BestRushDamage, list})
            .Ranking;
    }
};

}

TEST_F(EventFunctions, AnothersScoreMovesOnesOwnRank)
{
    EXPECT_THAT(Ranking(anna, ListType::Range), IsEmpty());  // she hasn't climbed yet
    Climb(anna, 100'000);
    const auto alone = Ranking(anna, ListType::Top50);
    EXPECT_EQ(alone[0].UserID, anna.player);
    EXPECT_EQ(alone[0].Party.size(), 3u);
    Climb(ben, 200'000);
    const auto top = Ranking(anna, ListType::Top50);
    EXPECT_EQ(top[0].UserID, ben.player);
    EXPECT_EQ(top[1].UserID, anna.player);
    EXPECT_EQ(top[1].Rank, 2);
    EXPECT_EQ(top[1].Score, 100'000);
    // With so few in it, the neighbourhood reaches over the whole list.
    EXPECT_EQ(Ranking(anna, ListType::Range).size(), top.size());

    service::Database database(DatabaseIn(folder.path));
    service::PlayerStore players(database);
    service::Rankings ranks(database);
    database.AsAWhole([&] {
        // Sixty with 150'000 come between Ben's 200'000 and Anna's 100'000. Her score stays, but
        // her rank goes from 2 to 62.
        for (int i = 0; i < 60; ++i) {
            service::Player faster;
            faster.ID = "somebody " + std::to_string(i);
            database.Do("INSERT INTO accounts (id, created, last_login) VALUES (?, 0, 0)", {faster.ID});
            players.Add(faster);
            ranks.Enter(service::RankingOf("EVN1000004", RankingType::BestRushDamage), faster.ID, 150'000, {},
                        testTime);
        }
    });
    const auto around = Ranking(anna, ListType::Range);
    // The list begins 25 places above her, at rank 37, so index 25 is rank 62, herself.
    EXPECT_EQ(around.front().Rank, 62 - 25);
    EXPECT_EQ(around.at(25).UserID, anna.player) << "she stands in the middle";
    EXPECT_EQ(Ranking(anna, ListType::Top50).size(), 50u);
}

TEST_F(EventFunctions, ASpinCostsMedalsAndPaysWhatItHits)
{
    // A spin costs ten medals. Nine are refused; 25 last for two spins, leaving 15 and then 5, and
    // the third is refused.
    Give({}, 1, 9);
    Draw();
    EXPECT_EQ(anna.refusal, 15012);
    Give({}, 1, 25);
    service::Player before, after;
    Change(anna, [&](auto& player) { before = player; });
    // Packed once and sent twice, so the services must recognise the request and repeat their
    // first answer.
    const auto request = anna.Pack("/api/DrawRoulette", DrawRouletteRequest{bingo});
    const auto first = anna.Send<DrawRouletteResponse>(request);
    EXPECT_EQ(ToJson(anna.Send<DrawRouletteResponse>(request)), ToJson(first));  // sent again, paid once
    ASSERT_EQ(first.PanelRewards.size(), 1u);
    EXPECT_THAT(first.RouletteBingo.OpenedPanelPositions, ElementsAre(first.PanelRewards[0].first));
    EXPECT_EQ(first.TreHun->at(0).Count, 15);
    EXPECT_THAT(first.BingoRewards, IsEmpty());
    Change(anna, [&](auto& player) { after = player; });
    const auto& prize = *first.PanelRewards[0].second;
    const auto held = [&](const UserData& player) {
        return Rules::HeldFor(player, ItemExtensionis::GetItemType(prize.Type()), IDOf(prize));
    };
    // Paid twice, the difference would be double the prize.
    EXPECT_EQ(held(after) - held(before), prize.Value);
    // Had the repeated request counted as a spin, this would be the third.
    EXPECT_EQ(Draw().RouletteBingo.DrawCount, 2);
    Draw();
    EXPECT_EQ(anna.refusal, 15012);
    EXPECT_EQ(
        anna.Call<GetRouletteBingoResponse>("GetRouletteBingo", GetRouletteBingoRequest{bingo}).RouletteBingo.DrawCount,
        2);
}

TEST_F(EventFunctions, TheLastCellPaysTheSheetAndBringsTheNextUntilNoneIsLeft)
{
    for (int sheet = 1; sheet <= 2; ++sheet) {
        Give({1, 2, 3, 4, 5, 6, 7}, sheet, 100'000);  // five lines; the corner fills three
        // The loop doesn't rely on the first spin hitting the last closed cell. A refusal ends it
        // too, or it might run forever.
        DrawRouletteResponse reply;
        while (!reply.IsComplete && anna.refusal == 0) reply = Draw();
        std::vector<int> lines;
        for (const auto& [line, item] : reply.BingoRewards) lines.push_back(line);
        // The five lines that were full before aren't paid again.
        EXPECT_THAT(lines, ElementsAre(6, 7, 8));
        // After sheet 1 the reply already shows sheet 2, empty. There is no third, so the second
        // stays with its eight cells open.
        EXPECT_EQ(reply.RouletteBingo.SheetCount, 2);
        EXPECT_EQ(reply.RouletteBingo.OpenedPanelPositions.size(), sheet == 1 ? 0u : 8u);
    }
    Draw();
    EXPECT_EQ(anna.refusal, 14022);
    // A fresh sheet and enough medals leave the date as the reason for the refusal.
    Give({}, 1, 100'000);
    testTime = DateTime(2100, 1, 1, 3, 0, 0, DateTimeKind::Utc);
    anna.LogIn();
    Draw();
    EXPECT_EQ(anna.refusal, 11011) << "the festival is over";
}

TEST(TowerPrizes, ComeTheNextMorningAlsoToWhoHadJustSetOut)
{
    TemporaryFolder folder;
    auto settings = TestSettings(folder.path);
    settings.IsTutorialSkipped = true;
    testTime = DateTime(2030, 1, 1, 3, 0, 0, DateTimeKind::Utc);  // where the clock stood by mistake
    service::Services services(settings);
    Device anna{services};
    anna.Start("anna's device");
    testTime = DateTime(2027, 1, 31, 14, 59, 0, DateTimeKind::Utc);  // the season's last minute
    anna.LogIn();
    // Counts prize mails by their subject, which ends with the place reached. It logs in itself,
    // and that login brings the prizes that are due.
    const auto prizes = [&] {
        const auto mails = anna.LogIn().Data->Mails;
        return std::ranges::count_if(mails, [](const UserMail& mail) { return mail.Subject.ends_with("位"); });
    };
    anna.Call<RunResponse>("Run", RunRequest{.QuestID = "QST6004101"});
    // By the game's clock it was 23:59 and is now 00:01:10 of 1 February. The run begun before
    // midnight may still be finished, but a new one is refused.
    testTime = testTime.AddSeconds(130);
    anna.Call<FinishTowerResponse>(
        "FinishTower", FinishTowerRequest{{.ClearTime = 18000, .RushHitCounts = {30}}, {.BestRushDamage = 1000}});
    ASSERT_EQ(anna.refusal, 0);
    anna.Call<RunResponse>("Run", RunRequest{.QuestID = "QST6004101"});
    EXPECT_EQ(anna.refusal, 16006) << "the tower is closed";
    EXPECT_EQ(prizes(), 0);
    service::Database database(DatabaseIn(folder.path));
    service::Rankings(database).Enter(service::RankingOf("EVN1000004", RankingType::TotalScore), anna.player,
                                      1'000'000'000, {}, testTime);  // nobody is better
    // Four in the morning of 1 February by the game's clock, when the new day begins.
    testTime = DateTime(2027, 1, 31, 19, 0, 0, DateTimeKind::Utc);
    EXPECT_EQ(prizes(), 2);
    testTime = testTime.AddDays(1);
    EXPECT_EQ(prizes(), 2);  // not again
    const auto login = anna.LogIn();
    for (const auto& mail : login.Data->Mails) {
        if (!mail.Subject.ends_with("位")) continue;
        EXPECT_EQ(mail.Attachments.at(0)->Value, mail.Subject.starts_with("総合スコア") ? 1000 : 200) << mail.Subject;
    }
}

// As a folder of before tells it: events by name, and no date.
TEST(TowerPrizes, AreNotPaidAgainAfterAnUpdate)
{
    // Both hold the same score, but Anna's notes call the tower paid and Ben's don't. So she gets
    // nothing more and he gets one prize.
    TemporaryFolder folder;
    auto settings = TestSettings(folder.path);
    settings.IsTutorialSkipped = true;
    service::Services services(settings);
    Device anna{services}, ben{services};
    for (auto* one : {&anna, &ben}) {
        one->Start(one == &anna ? "anna's device" : "ben's device");
        service::Database database(DatabaseIn(folder.path));
        service::Rankings(database).Enter(service::RankingOf("EVN1000004", RankingType::TotalScore), one->player,
                                          1'000'000'000, {}, testTime);
        // Overwrites the notes that Start has stored. Anna's last call lies after the season's
        // end, Ben's before it.
        database.Do(
            "UPDATE player_parts SET json = ? WHERE player = ? AND part = 'Notes'",
            {one == &anna ? R"({"LastCall":"2027-02-01T12:00:00","HasStartGift":true,"PaidTowers":["EVN1000004"]})"
                          : R"({"LastCall":"2027-01-30T12:00:00","HasStartGift":true,"PaidTowers":[]})",
             one->player});
    }
    // March shows that Ben's prize isn't paid a second time.
    for (const int month : {2, 3}) {
        testTime = DateTime(2027, month, 10, 3, 0, 0, DateTimeKind::Utc);
        const auto prizes = [](Device& device) {
            const auto mails = device.LogIn().Data->Mails;
            return std::ranges::count_if(mails, [](const UserMail& mail) { return mail.Subject.ends_with("位"); });
        };
        EXPECT_EQ(prizes(anna), 0);
        EXPECT_EQ(prizes(ben), 1);
    }
}

// The next season has the same floors. Whoever keeps his report until then has no start.
TEST(TowerSeasons, ARunCountsInThatInWhichItBegan)
{
    TemporaryFolder folder;
    auto settings = TestSettings(folder.path);
    settings.IsTutorialSkipped = true;
    testTime = DateTime(2027, 1, 31, 14, 50, 0, DateTimeKind::Utc);  // ten minutes before the end
    service::Services services(settings);
    Device anna{services};
    anna.Start("anna's device");
    anna.Call<RunResponse>("Run", RunRequest{.QuestID = "QST6004101"});
    testTime = testTime.AddDays(5);
    anna.LogIn();
    const auto reply = anna.Call<FinishTowerResponse>(
        "FinishTower", FinishTowerRequest{{.ClearTime = 18000, .RushHitCounts = {30}}, {.BestRushDamage = 1000}});
    // The quest itself still pays experience, but the late report brings no tower score.
    EXPECT_GT(reply.QuestResult.Status->EXP, 0);
    EXPECT_EQ(reply.TowerEventResult.Score.AddScore, 0);
    EXPECT_THAT(reply.QuestResult.Score->TotalScores, testing::Not(testing::Contains(testing::Key("EVN1000005"))));
}

TEST(Seasons, OfferWhoeverComesBackAllThatANewPlayerFinds)
{
    auto settings = TestSettings();
    settings.IsTutorialSkipped = true;
    service::Services services(settings);
    Device old{services};
    old.Start("a device");
    // One old account goes through the dates in turn, missing months and then decades, while a new
    // one starts at each date.
    for (const auto& [year, month] : {std::pair(2024, 6), {2027, 2}, {2027, 5}, {2028, 1}, {2040, 9}, {2099, 12}}) {
        testTime = DateTime(year, month, 10, 3, 0, 0, DateTimeKind::Utc);
        SCOPED_TRACE(testTime.ToString());
        Device young{services};
        const auto missions = [](const LoginResponse& login) {
            std::vector<std::string> ids;
            for (const auto& mission : login.Data->Missions) ids.push_back(mission.ID);
            return ids;
        };
        const auto found = missions(old.LogIn());
        // The device is named after the date, which makes a new player each time. The lists must
        // agree in their order too.
        EXPECT_EQ(found, missions(young.Start(testTime.ToString())));
        // Two equal lists could both lack the limited missions, so they are looked for by prefix.
        EXPECT_THAT(found, testing::Contains(testing::StartsWith("MIS6"))) << "nothing is limited";
        for (auto* one : {&old, &young}) {
            one->Call<RunResponse>("Run", RunRequest{.QuestID = "QST6004101"});
            EXPECT_EQ(one->refusal, 0) << "no tower is open";
            // Neither of the two has finished a climb, so the ranking must have entries without
            // them.
            const auto ranking =
                one->Call<GetTowerRankingResponse>("GetTowerRanking", GetTowerRankingRequest{}).Ranking;
            EXPECT_FALSE(ranking.empty()) << "nobody lives there";
        }
    }
}
