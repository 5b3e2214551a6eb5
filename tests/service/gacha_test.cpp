/*
 * Draws heroes in two ways: through the service, as a player's device does, and straight from the
 * rules with a seeded random source. The service side checks prices, limits, refusals and repeated
 * requests; the other side checks that what comes out of many draws agrees with the rates the
 * service shows. Change edits the stored player between calls, anna.refusal tells how the latest
 * call ended, with 0 for granted, and days pass by moving testTime. The content is opened by a
 * relative path, so the directory the tests are run from matters.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <functional>
#include <map>
#include <set>

#include "game/data/server/gacha.h"
#include "game/data/tables/character_tables.h"
#include "game/rules/draw.h"
#include "game/rules/gacha_chances.h"
#include "service/game/content.h"
#include "tests/service/change_player.h"
#include "tests/service/device.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane;

namespace {

// The folder is declared first because the services need its path, and members are destroyed in
// reverse order, so it outlives both the services and the device.
struct GachaDraws : testing::Test {
    TemporaryFolder folder;
    service::Services services{TestSettings(folder.path)};
    Device anna{services};

    void SetUp() override { anna.Start("anna's device"); }

    void Change(const std::function<void(service::Player&)>& change) { ChangePlayer(folder, anna.player, change); }
    Server::DrawResult Draw(const std::string& function, const std::string& gacha, const std::string& uniqueID)
    {
        return anna.Call<Server::Draw1Response>(function, Server::Draw1Request{{gacha, uniqueID}}).DrawResult;
    }
    Server::DrawResult DrawTicket(const std::string& ticket, const std::string& uniqueID)
    {
        const Server::DrawGachaTicketRequest asked{"GAH002", ticket, uniqueID};
        return anna.Call<Server::Draw1Response>("DrawGachaTicket", asked).DrawResult;
    }
};

}

TEST_F(GachaDraws, EachKindHasItsPriceItsLimitAndItsNumber)
{
    // Free orbs are spent before paid ones: 330 free ones pay for ten at 300 and one at 30, and
    // the 300 paid ones must still be whole when Draw10Paid comes further down.
    Change([](auto& player) {
        player.Orb = {.Paid = 300, .Bonus = 0, .Free = 330};
        player.GachaTickets = {{"ITM5000001", 1}, {"ITM5000002", 1}};
    });
    // One player goes through the rows in order, so each row starts from the orbs and limits that
    // the rows above have left. Moving a row changes what the later ones should expect.
    const struct {
        const char* function;
        const char* gacha;
        int drawn;  // 0: refused
        int orbs;   // that are left
        int refusal;
    } cases[] = {
        {"Draw10", "GAH002", 10, 330, 0},        {"Draw1", "GAH002", 1, 300, 0},
        {"Draw1Free", "GAH001", 1, 300, 0},      {"Draw1Free", "GAH001", 0, 300, 14022},
        {"Draw10Free", "GAH002", 0, 300, 14022}, {"Draw1Paid", "GAH002", 0, 300, 14022},
        {"Draw10", "GAH003", 0, 300, 14022},     {"Draw10Paid", "GAH003", 10, 0, 0},
        {"Draw10Free", "GAH004", 10, 0, 0},      {"Draw10Free", "GAH004", 0, 0, 14022},
        {"Draw1", "GAH002", 0, 0, 14020},        {"Draw1", "GAH999", 0, 0, 11002},
    };
    int number = 0;
    for (const auto& [function, gacha, drawn, orbs, refusal] : cases) {
        const auto result = Draw(function, gacha, "draw " + std::to_string(++number));
        EXPECT_EQ(anna.refusal, refusal) << number;
        EXPECT_EQ(result.Draw.size(), static_cast<std::size_t>(drawn)) << number;
        // A refused draw may come without a balance, so it is compared only where there is one.
        if (result.Orb) EXPECT_EQ(result.Orb->Total(), orbs) << number;
    }
    EXPECT_EQ(DrawTicket("ITM5000002", "ten").Draw.size(), 10u);
    const auto one = DrawTicket("ITM5000001", "one");
    EXPECT_EQ(one.Draw.size(), 1u);
    // Ten and one for orbs, then ten and one by ticket: each hero drawn from GAH002 adds a point,
    // and the refused draws add none.
    EXPECT_EQ(one.Gacha->LimitPoint.at("GAH002"), 22);
    DrawTicket("ITM5000001", "another");
    EXPECT_EQ(anna.refusal, 14005);

    testTime = testTime.AddDays(1);  // brings the daily one again, and no other
    Draw("Draw1Free", "GAH001", "tomorrow");
    EXPECT_EQ(anna.refusal, 0);
    Draw("Draw10Free", "GAH004", "never");
    EXPECT_EQ(anna.refusal, 14022);
}

TEST_F(GachaDraws, ADrawThatIsAskedForAgainIsTheSameAndCostsNothing)
{
    Change([](auto& player) { player.Orb = {.Paid = 0, .Bonus = 0, .Free = 630}; });
    const auto first = Draw("Draw10", "GAH002", "lost");
    const auto known = first.Characters->size();
    Draw("Draw1", "GAH002", "lost");  // another kind is another draw
    const auto again = Draw("Draw10", "GAH002", "lost");
    EXPECT_EQ(again.Draw, first.Draw);
    EXPECT_EQ(again.Duplicate, first.Duplicate);
    // 630 less 300 for the ten and 30 for the single one. Had the repeated ten been paid again,
    // nothing would be left.
    EXPECT_EQ(again.Orb->Free, 300);
    // The single draw in between may have added a hero, so the repeated answer can list more of
    // them than the first did.
    EXPECT_GE(again.Characters->size(), known);
    // A new player owns three, and each draw that is no duplicate adds one: with four duplicates
    // that is 3 + 10 - 4 = 9.
    EXPECT_EQ(known, 3 + first.Draw.size() - first.Duplicate.size());
    EXPECT_EQ(Draw("Draw1", "GAH001", "lost").Orb->Free, 270) << "so is that of another gacha";
}

TEST_F(GachaDraws, TheLastOfTenIsAsRareAsItIsPromised)
{
    Change([](auto& player) { player.Orb.Paid = 300; });
    const service::Content content("content");
    const auto drawn = Draw("Draw10Paid", "GAH003", "ten").Draw;
    const auto rarityOf = [&](const std::string& id) {
        return content.Tables.Get<Models::CharacterCatalogue>().GetCharacter(id)->Rarity;
    };
    EXPECT_EQ(rarityOf(drawn.back()), 3);
    EXPECT_LT(std::ranges::count(drawn, 3, rarityOf), 6);  // the others take their chance
}

// Whoever has just begun owns three heroes.
TEST_F(GachaDraws, TheWelcomeBringsNewFriendsAndIsAsItsRatesSay)
{
    constexpr int players = 20'000;
    const service::Content content("content");
    const auto& gacha = *content.Tables.Get<Models::GachaCatalogue>().Gachas.Find("GAH004");
    const auto first = Rules::ChancesOf(gacha, Rarity::R, content.Tables);
    const auto last = Rules::ChancesOf(gacha, gacha.DrawsLastLowRarity, content.Tables);
    std::set<std::string> owned;
    Change([&](const auto& player) {
        for (const auto& hero : player.Characters) owned.insert(hero->ID);
    });
    const std::vector<std::string> known(owned.begin(), owned.end());
    // A fixed seed gives the same draws on each run, so the bounds below cannot fail by chance now
    // and then.
    engine::RandomSource random(7);
    std::map<std::string, int> counts;  // of all but the last ones
    int different = 0, fresh = 0, disappointed = 0;
    for (int i = 0; i < players; ++i) {
        std::vector<std::string> drawn;
        for (int draw = 1; draw <= 10; ++draw) {
            const auto& chances = draw < 10 ? first : last;
            // DrawVaried returns an index into the chances. It is told what this round has drawn
            // so far and whom the player owned before, so drawn must grow by one after each step
            // and start empty for each player.
            drawn.push_back(chances.Characters.at(Rules::DrawVaried(random, chances, drawn, known)).ID);
            if (draw < 10) ++counts[drawn.back()];
        }
        const std::set<std::string> friends(drawn.begin(), drawn.end());
        const auto isNew = [&](const std::string& id) { return !owned.contains(id); };
        const auto others = std::ranges::count_if(friends, isNew);
        for (const auto& id : friends) ASSERT_LE(std::ranges::count(drawn, id), 2) << id;
        different += static_cast<int>(friends.size());
        fresh += static_cast<int>(others);
        disappointed += others < 5;
    }
    EXPECT_GE(different, 7 * players);
    EXPECT_GE(fresh, 6.7 * players);
    // At most 400 of the 20,000 may find fewer than five heroes they did not own.
    EXPECT_LE(disappointed, players / 50);
    const auto shown = anna.Call<Server::GetGachaResponse>("GetGacha", Server::GetGachaRequest{gacha.ID});
    // Nine draws a player are counted, so a rate of 1 percent means 20,000 * 9 / 100 = 1,800
    // draws, and dividing by players * 0.09 turns the count back into percent. A hero who never
    // came counts as 0.
    for (const auto& [id, percent] : shown.Rate) EXPECT_NEAR(counts[id] / (players * 0.09), percent, 0.5) << id;
}

// What is asked of the service comes by the same rule.
TEST_F(GachaDraws, TheWelcomeNeverBringsSomebodyThreeTimes)
{
    for (int i = 0; i < 20; ++i) {
        // The gacha is free only once, so the count is cleared before each round; the ID changes
        // too, since a known one would bring the old draw back.
        Change([](auto& player) { player.Gacha.DrawCounts = {}; });
        const auto drawn = Draw("Draw10Free", "GAH004", "welcome " + std::to_string(i)).Draw;
        ASSERT_EQ(drawn.size(), 10u);
        for (const auto& id : drawn) EXPECT_LE(std::ranges::count(drawn, id), 2) << id;
    }
}

TEST_F(GachaDraws, AGachaForNewcomersEnds)
{
    DateTime begun;
    // CreationDate runs nine hours ahead of UTC, while testTime is in UTC.
    Change([&](auto& player) { begun = player.CreationDate.AddHours(-9); });
    // The late attempt goes first: it is refused and leaves the free draw unspent for the attempt
    // at exactly seven days, which is still in time.
    for (const int late : {1, 0}) {
        testTime = DateTime(begun.Ticks(), DateTimeKind::Utc).AddDays(7).AddSeconds(late);
        Draw("Draw10Free", "GAH004", "late");
        EXPECT_EQ(anna.refusal, late ? 11011 : 0);
    }
}

// Each rate that is shown, against as many draws as a busy day has. Five deviations: by chance once in a million.
TEST_F(GachaDraws, WhatComesIsWhatTheRatesSay)
{
    constexpr int draws = 1'000'000;
    const service::Content content("content");
    engine::RandomSource random(7);
    for (const auto& gacha : content.Tables.Get<Models::GachaCatalogue>().Gachas) {
        const auto shown = anna.Call<Server::GetGachaResponse>("GetGacha", Server::GetGachaRequest{gacha.ID});
        const auto compare = [&](Rarity lowest, const auto& rates, const auto& rarityRates) {
            const auto chances = Rules::ChancesOf(gacha, lowest, content.Tables);
            std::map<std::string, int> counts;
            std::map<int, int> rarityCounts;
            for (int i = 0; i < draws; ++i) {
                const auto& drawn = chances.Characters.at(Rules::Draw(random, chances.Weights));
                ++counts[drawn.ID];
                // The catalogue counts rarities from 1 and the shown rates from 0, so a 3 is
                // counted under 2.
                ++rarityCounts[static_cast<int>(drawn.Rarity) - 1];
            }
            const auto expect = [&](int count, double percent, const std::string& what) {
                const double share = percent / 100;
                // The deviation of a count is the root of n * p * (1 - p). For 1 percent that is
                // about 99.5 around 10,000, which allows some 498 either way. The added 1 leaves
                // room where the share is 0 or 1.
                EXPECT_NEAR(count, draws * share, 5 * std::sqrt(draws * share * (1 - share)) + 1) << gacha.ID << what;
            };
            // This has to stand before the loop, because counts[id] adds an entry for a hero who
            // was never drawn.
            EXPECT_EQ(counts.size(), rates.size());
            for (const auto& [id, percent] : rates) expect(counts[id], percent, id);
            for (const auto& [rarity, percent] : rarityRates) {
                expect(rarityCounts[static_cast<int>(rarity)], percent, " rarity");
            }
        };
        compare(Rarity::R, shown.Rate, shown.RarityRate);
        compare(gacha.DrawsLastLowRarity, shown.LastDrawRate, shown.LastDrawRarityRate);
    }
}
