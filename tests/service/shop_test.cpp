/*
 * Plays a player's purchases, orb exchanges and pass rewards against a set of services and checks
 * the refusal codes and balances that come back. An item paid with money goes through Buy twice:
 * first an order without a receipt, which can be refused, then a call with a signed receipt, which
 * delivers. The tests share state through the fixture: Change rewrites the player, testTime moves
 * the clock, and anna.refusal tells how her latest call ended, so it has to be read before the
 * next one. After moving the clock the tests log in again before they go on.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "game/data/server/mail.h"
#include "game/data/server/shop.h"
#include "game/rules/receipt.h"
#include "service/game/content.h"
#include "tests/service/change_player.h"
#include "tests/service/device.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane;

namespace {

constexpr const char* season = "SEP1000001";
constexpr const char* festival = "SEP2000001";

// The order of the members matters, as they are built from top to bottom: the services need the
// folder's path and the device needs the services. They are destroyed the other way round, so the
// folder goes after both.
struct ShopFunctions : testing::Test {
    TemporaryFolder folder;
    service::Services services{TestSettings(folder.path)};
    Device anna{services};
    std::string key = service::Content("content").LocalStoreKey;

    void SetUp() override { anna.Start("anna's device"); }

    void Change(const std::function<void(service::Player&)>& change) { ChangePlayer(folder, anna.player, change); }
    Server::BuyResponse Buy(const std::string& item, int count = 1, const std::string& receipt = "")
    {
        // The shop's ID comes from the two digits after "SPT", so SPT0300003 is bought in SHP03.
        // An item whose shop has other digits can't be bought through this helper.
        return anna.Call<Server::BuyResponse>("Buy",
                                              Server::BuyRequest{"SHP" + item.substr(3, 2), item, count, receipt});
    }
    std::string Paid(const std::string& product, const std::string& transaction)
    {
        // The receipt names its owner as well as the product and the transaction, and it is always
        // anna here, even when another device hands it in.
        return Rules::Sign({transaction, "com.nimbra.skyvault." + product, anna.player}, key);
    }
    // The position is the last tier to take, not a single one: what waits below it comes along.
    Server::ReceivePassRewardResponse Take(const std::string& pass, int position)
    {
        return anna.Call<Server::ReceivePassRewardResponse>("ReceivePassReward",
                                                            Server::ReceivePassRewardRequest{pass, position});
    }
    // The result is dereferenced unchecked, so the pass has to be there. It is a reference into
    // the given list, which must outlive it.
    static const UserPass& Find(const std::vector<UserPass>& passes, const std::string& id)
    {
        return *std::ranges::find(passes, id, &UserPass::ID);
    }
};

int CountOf(const std::optional<std::vector<UserCount>>& counts, const std::string& id)
{
    // An ID that isn't listed counts as 0, but the list itself has to be present, as the optional
    // is opened without a check.
    const auto found = std::ranges::find(*counts, id, &UserCount::ID);
    return found == counts->end() ? 0 : found->Count;
}

}

TEST_F(ShopFunctions, AnExchangeTakesItsPriceAndGivesItsGoodsOrChangesNothing)
{
    Change([](auto& player) {
        player.Orb = {.Paid = 150, .Bonus = 0, .Free = 20};
        player.Status.G = 3000;
        player.Materials = {{"ITM40901001", 60}, {"ITM41008001", 2}};
        player.Gacha.LimitPoint["GAH002"] = 25;
        player.ScoutTickets = {{"ITM5100001", 1}};
        player.TreHun = {{"ITM6000001", 5}};
    });
    const struct {
        const char* item;
        int count;
        int refusal;
    } cases[] = {
        {"SPT0300003", 3, 0},      // 25 orbs each, the free ones first
        {"SPT0300003", 1, 15010},  // three a day
        {"SPT0300004", 1, 14020},  // 100 bought orbs, of which 95 are left
        {"SPT1200002", 1, 0},      // 25 pieces and 3000 gold
        {"SPT1200002", 1, 14019}, {"SPT1100001", 3, 15012}, {"SPT1100001", 2, 0},     {"SPT1300003", 3, 14006},
        {"SPT1300003", 2, 0},     {"SPT1400001", 1, 0},     {"SPT1400002", 1, 15012}, {"SPT2300005", 1, 0},
        {"SPT2300005", 0, 11002}, {"SPT9900001", 1, 11002},
    };
    // The rows run in order on one player, and each starts from what the earlier ones left. The
    // first costs 75 orbs: 20 free ones and 55 of the 150 bought ones, which leaves the 95 that
    // the third row is short with.
    for (const auto& [item, count, refusal] : cases) {
        Buy(item, count);
        EXPECT_EQ(anna.refusal, refusal) << item << " x" << count;
    }
    // The reply to this last exchange carries the balances after the whole table, so a refused row
    // that had taken or given something would show up in the sums below.
    const auto reply = Buy("SPT1200001");
    EXPECT_EQ(ToJson(*reply.Orb), R"({"Paid":95,"Bonus":0,"Free":0})");
    EXPECT_EQ(reply.Status->G, 0);
    EXPECT_EQ(reply.TokenRecover->Free, 9);
    EXPECT_EQ(CountOf(reply.Materials, "ITM40901001"), 60 - 25 + 2 - 10);
    EXPECT_EQ(CountOf(reply.Materials, "ITM42901001"), 1);
    EXPECT_EQ(reply.Gacha->LimitPoint.at("GAH002"), 5);
    EXPECT_EQ(CountOf(reply.TreHun, "ITM6000001"), 2);
    EXPECT_EQ(CountOf(reply.BuyCounts, "SPT0300003"), 3);
    EXPECT_EQ(reply.Characters->size(), 4u);

    testTime = testTime.AddDays(1);
    anna.LogIn();
    // She has 100 orbs, as many as the item costs, but they are free ones, so the refusal can't
    // come from the total. The next exchange succeeds with them, and also shows that yesterday's
    // three no longer count.
    Change([](auto& player) { player.Orb = {.Free = 100}; });
    Buy("SPT0300004");
    EXPECT_EQ(anna.refusal, 14020) << "only bought orbs pay for it";
    Buy("SPT0300003");
    EXPECT_EQ(anna.refusal, 0);
    Buy("SPT0300002");
    for (const int days : {2, 1}) {  // to Saturday, to Sunday
        testTime = testTime.AddDays(days);
        // The expected count is 1 after the step of two days and 0 after the step of one, so the
        // weekly count starts anew on Sunday.
        EXPECT_EQ(CountOf(anna.LogIn().Data->BuyCounts, "SPT0300002"), days - 1) << "it is sold by the week";
    }
    testTime = testTime.AddDays(7);
    EXPECT_EQ(CountOf(anna.LogIn().Data->BuyCounts, "SPT1200001"), 1) << "it is sold by the month";
    testTime = testTime.AddDays(31);
    EXPECT_EQ(CountOf(anna.LogIn().Data->BuyCounts, "SPT1200001"), 0);
}

TEST_F(ShopFunctions, WhatIsPaidForComesOnceAndNothingElse)
{
    const auto before = anna.LogIn().Data->Orb;
    EXPECT_EQ(Buy("SPT0100002").Orb->Total(), before.Total());  // the order alone brings nothing

    const auto receipt = Paid("orb180", "T1");
    auto forged = receipt;
    // The receipt carries its transaction in readable form. Changing it leaves the old signature
    // on new contents, which must not pass as a second payment.
    forged.replace(forged.find("T1"), 2, "T2");
    const std::string other = Rules::Sign({"T3", "com.nimbra.skyvault.orb180", "SOMEBODY"}, key);
    // The others have a valid signature or none at all: a receipt for an unknown player, an
    // unknown product, a missing transaction, and plain text. They share one refusal code.
    for (const auto& worthless : {forged, other, Paid("orb77", "T4"), Paid("orb180", ""), std::string("paid")}) {
        Buy("SPT0100002", 1, worthless);
        EXPECT_EQ(anna.refusal, 15008) << worthless;
    }
    for (int time = 0; time < 3; ++time) {  // the answer may get lost, and the game start anew
        // The expected values are the same in every round: the transaction T1 is booked once, and
        // repeating it is answered as a success with the current balance.
        const auto reply = Buy("SPT0100002", 1, receipt);
        EXPECT_EQ(reply.Orb->Paid, before.Paid + 180);
        EXPECT_EQ(reply.Orb->Free, before.Free + 15);
        EXPECT_EQ(reply.Status->AmountCharged, 480);
        anna.LogIn();
    }
    // The same product under a new transaction is a new payment, so the bought orbs rise by 180
    // again.
    EXPECT_EQ(Buy("SPT0100002", 1, Paid("orb180", "T5")).Orb->Paid, before.Paid + 360);
    Buy("SPT0100002", 2);
    EXPECT_EQ(anna.refusal, 11002);
}

TEST_F(ShopFunctions, AnAnswerThatGotLostIsGivenAgain)
{
    // The request is packed once and sent twice, unlike the repeated receipt above, which goes out
    // in a new call each time.
    const auto request = anna.Pack("/api/Buy", Server::BuyRequest{"SHP01", "SPT0100002", 1, Paid("orb180", "T1")});
    const auto first = anna.Send<Server::BuyResponse>(request);
    const auto again = anna.Send<Server::BuyResponse>(request);
    EXPECT_EQ(anna.refusal, 0);
    EXPECT_EQ(again.Orb->Paid, first.Orb->Paid);
}

TEST_F(ShopFunctions, APaidItemComesEvenWhenItCouldNoLongerBeOrdered)
{
    Buy("SPT0300001");
    EXPECT_EQ(Buy("SPT0300001", 1, Paid("pack.start", "T1")).Orb->Paid, 180);
    Buy("SPT0300001");
    EXPECT_EQ(anna.refusal, 15010);
    // The limit that has just refused an order doesn't hold for a receipt: the money is already
    // spent, so the goods have to come.
    EXPECT_EQ(Buy("SPT0300001", 1, Paid("pack.start", "T2")).Orb->Paid, 360);  // two devices paid at once

    Change([](auto& player) { player.Status.Age = AgeZone::U15, player.Status.AmountCharged = 5000; });
    testTime = DateTime(2100, 1, 1, 3, 0, 0, DateTimeKind::Utc);  // nothing is for sale any more
    anna.LogIn();
    // The order is refused for the date, while the receipt after it still brings the item itself,
    // 180 more orbs and no notice of a replacement.
    Buy("SPT0300001");
    EXPECT_EQ(anna.refusal, 11011);
    const auto late = Buy("SPT0300001", 1, Paid("pack.start", "T3"));
    EXPECT_EQ(late.Orb->Paid, 540);
    EXPECT_EQ(late.Notice, "");
}

TEST_F(ShopFunctions, APaymentForWhatCantBeGivenBringsOrbsForTheSameMoney)
{
    const struct {
        const char* product;
        int rank;  // that he has come to on another device meanwhile
        int rankAfter;
        const char* orbs;
    } cases[] = {
        {"pass.gold", 0, 1, ""},        {"pass.gold", 1, 1, "380+45"},
        {"pass.gold", 2, 2, "380+45"},  {"pass.black", 1, 3, "380+45"},  // for the gold one that is part of it
        {"pass.black", 3, 3, "760+90"}, {"pass.upgrade", 3, 3, "380+45"},
    };
    int payment = 0;
    for (const auto& [product, rank, rankAfter, orbs] : cases) {
        SCOPED_TRACE(std::string(product) + " with rank " + std::to_string(rank));
        // Each case starts without mails and orbs, so that the mail count and the orbs at its end
        // come from this one payment.
        Change([&](auto& player) {
            std::ranges::find(player.Passes, season, &UserPass::ID)->Rank = PassRank{rank};
            player.Mails.clear();
            player.Orb = {};
        });
        const auto receipt = Paid(product, std::to_string(++payment));
        // The item stays the same in all cases while the product changes: what is delivered
        // follows the receipt, not the item in the request.
        const auto reply = Buy("SPT0200001", 1, receipt);
        EXPECT_EQ(static_cast<int>(Find(*reply.Passes, season).Rank), rankAfter);
        // Sending the receipt again must repeat the notice without a second mail, which the count
        // below would reveal.
        EXPECT_EQ(Buy("SPT0200001", 1, receipt).Notice, reply.Notice);  // he didn't hear it
        const auto mails = anna.LogIn().Data->Mails;
        ASSERT_EQ(mails.size(), *orbs ? 1u : 0u);
        if (!*orbs) continue;
        EXPECT_EQ(mails[0].Body, reply.Notice);
        // The orbs for a payment that can't be used wait in the mail, so they reach the balance
        // only once the attachment is taken.
        anna.Call<Server::ReceiveMailAttachmentResponse>("ReceiveMailAttachmentAll",
                                                         Server::ReceiveMailAttachmentAllRequest{});
        const auto orb = anna.LogIn().Data->Orb;
        EXPECT_EQ(std::to_string(orb.Paid) + "+" + std::to_string(orb.Free), orbs);
    }

    // The order is accepted while the event runs, and the payment arrives after its end. The pass
    // would be of no use by then, so its price comes back as orbs.
    Buy("SPT0200004");
    testTime = DateTime(2100, 1, 1, 3, 0, 0, DateTimeKind::Utc);
    anna.LogIn();
    const auto late = Buy("SPT0200004", 1, Paid("pass.event", "late"));
    EXPECT_EQ(late.Notice,
              "「イベントパス」は、お届けする前に期間が終わりました。\n¥480のお支払い分を、オーブでお届けします。");
}

TEST_F(ShopFunctions, APaymentLeftOnAFormerDeviceReachesItsOwner)
{
    Device newcomer{services};
    newcomer.Start("the former device");
    const auto before = anna.LogIn().Data->Orb.Paid;
    Change([](auto& player) {  // one of her characters leaves the tables while she is away
        // The character is copied before its ID changes, so that the one she already has stays as
        // it is. Delivery has to cope with an owner who holds an ID that the tables don't know.
        auto lost = *player.Characters[0];
        lost.ID = "CHR9999999";
        player.Characters.push_back(std::make_shared<UserCharacter>(lost));
    });
    for (int time = 0; time < 2; ++time) {
        // The receipt is anna's but the newcomer sends it, without naming an item. The newcomer's
        // orbs stay at 0, and the second round must not credit anna again.
        const auto reply =
            newcomer.Call<Server::BuyResponse>("Buy", Server::BuyRequest{.Count = 1, .Receipt = Paid("orb180", "T1")});
        EXPECT_EQ(newcomer.refusal, 0);
        EXPECT_EQ(reply.Orb->Paid, 0);
        EXPECT_EQ(anna.LogIn().Data->Orb.Paid, before + 180);
    }
}

TEST_F(ShopFunctions, OtherMachinesPayOnlyWhereTheSettingsAllowIt)
{
    // The request is packed by hand so that its sender can be changed before it goes out. It has
    // no receipt, so already the order is refused.
    auto request = anna.Pack("/api/Buy", Server::BuyRequest{"SHP01", "SPT0100001", 1, ""});
    request.From = "203.0.113.7";
    anna.Send<Server::BuyResponse>(request);
    EXPECT_EQ(anna.refusal, 15015);
}

TEST_F(ShopFunctions, MinorsSpendNoMoreThanTheirMonthAllows)
{
    const auto setAge = [&](AgeZone age) {
        return anna.Call<Server::SetAgeZoneResponse>("SetAgeZone", Server::SetAgeZoneRequest{age}).Status;
    };
    const auto status = setAge(AgeZone::U15);
    EXPECT_EQ(status->CanBeSettingDateTime, DateTime(2024, 6, 1, 4, 0, 0));
    setAge(AgeZone::O20);
    // The age was set a moment ago and is fixed until the time checked above, so the second change
    // fails.
    EXPECT_EQ(anna.refusal, 11008);

    const auto order = [&] {
        Buy("SPT0100004");  // 2960
        return anna.refusal;
    };
    EXPECT_EQ(order(), 0);
    Buy("SPT0100004", 1, Paid("orb1200", "T1"));
    // An order is refused if it would lift the month's sum above the limit: 2960 paid and 2960
    // more make 5920, over the 5000 for U15. The first order didn't count towards it, as only the
    // payment is booked.
    EXPECT_EQ(order(), 15011);
    testTime = testTime.AddDays(1);
    anna.LogIn();
    EXPECT_EQ(order(), 15011);
    // The month turns at 04:00 in UTC+9, which is 19:00 UTC on the day before. From this moment
    // both the sum and the lock on the age are released.
    testTime = DateTime(2024, 5, 31, 19, 0, 0, DateTimeKind::Utc);  // 04:00 of the first
    anna.LogIn();
    EXPECT_EQ(order(), 0);
    EXPECT_EQ(setAge(AgeZone::U19)->Age, AgeZone::U19);
    for (const auto& [age, limit] : {std::pair(AgeZone::U15, 5000), std::pair(AgeZone::U19, 20000)}) {
        for (const int above : {0, 1}) {  // to the last yen
            // The age is written directly, since a second SetAgeZone in the same month would be
            // refused. With 5000 as the limit, 2040 already charged leads to exactly 5000 and
            // passes, while 2041 leads to 5001 and doesn't.
            Change([&](auto& player) { player.Status.Age = age, player.Status.AmountCharged = limit - 2960 + above; });
            EXPECT_EQ(order(), above ? 15011 : 0) << limit;
        }
    }
}

TEST_F(ShopFunctions, PassesAreBoughtOneAfterTheOther)
{
    int payment = 0;
    // A refused order ends here without a payment, as a receipt would be honoured regardless and
    // hide the refusal. Each payment gets its own number, or it would be taken for a repeat.
    const auto buy = [&](const char* item, const std::string& product) {
        Buy(item);
        if (anna.refusal) return anna.refusal;
        Buy(item, 1, Paid("pass." + product, std::to_string(++payment)));
        return anna.refusal;
    };
    EXPECT_EQ(buy("SPT0200003", "upgrade"), 15004);  // from gold only
    EXPECT_EQ(buy("SPT0200001", "gold"), 0);
    // Whoever has gold can't buy black on top of it and goes on by the upgrade, which leads to
    // rank 3.
    EXPECT_EQ(buy("SPT0200002", "black"), 15004);
    EXPECT_EQ(buy("SPT0200003", "upgrade"), 0);
    EXPECT_EQ(buy("SPT0200004", "event"), 0);
    EXPECT_EQ(buy("SPT0200004", "event"), 15004);
    EXPECT_EQ(buy("SPT0200005", "boost"), 0);
    const auto passes = anna.LogIn().Data->Passes;
    EXPECT_EQ(static_cast<int>(Find(passes, season).Rank), 3);
    EXPECT_EQ(static_cast<int>(Find(passes, festival).Rank), 1);
    EXPECT_TRUE(Find(passes, festival).Boostable);
}

TEST_F(ShopFunctions, APassGivesEachRewardOnceFromTheFirstTierToTheRepeatedOnes)
{
    const auto passes = anna.LogIn().Data->Passes;
    ASSERT_EQ(passes.size(), 2u);
    EXPECT_EQ(Find(passes, season).RepeatPassPoint, 2250);
    EXPECT_EQ(Find(passes, season).ReceivedTierPosition, (std::vector<int>{0, 0, 0}));

    // It sets points, tier and rank together but leaves the received positions alone, so later
    // steps build on what was taken before. Points and tier have to be given to match, as nothing
    // here derives one from the other.
    const auto reach = [&](const char* id, int points, int tier, int rank) {
        Change([&](auto& player) {
            auto& pass = *std::ranges::find(player.Passes, id, &UserPass::ID);
            pass.PassPoint = points;
            pass.CurrentTierPosition = tier;
            pass.Rank = PassRank{rank};
            pass.Boostable = true;
        });
    };
    reach(season, 150, 3, 0);
    auto reply = Take(season, 2);  // 500 gold, 2 fruits
    EXPECT_EQ(reply.Status->G, 500);
    EXPECT_EQ(CountOf(reply.Materials, "ITM2000002"), 2);
    EXPECT_EQ(Find(*reply.Passes, season).ReceivedTierPosition, (std::vector<int>{2, 0, 0}));
    // Tier 2 has been taken already, and 4 and 5 lie beyond the current tier 3.
    for (const int nothing : {2, 4, 5}) {
        Take(season, nothing);
        EXPECT_EQ(anna.refusal, 14022) << nothing;
    }
    reach(season, 150, 3, 2);  // black brings gold with it, from the first tier on
    reply = Take(season, 1);
    EXPECT_EQ(reply.Status->G, 2500);
    // The three positions move separately: the first stays at 2 and isn't paid again, while the
    // two others start at tier 1 and bring the 2000 gold that lift 500 to 2500.
    EXPECT_EQ(Find(*reply.Passes, season).ReceivedTierPosition, (std::vector<int>{2, 1, 1}));

    const auto skip = [&](const char* pass = season) {
        return anna.Call<Server::SkipPassTierResponse>("SkipPassTier", Server::SkipPassTierRequest{pass});
    };
    Change([](auto& player) { player.Orb = {.Paid = 0, .Bonus = 0, .Free = 20}; });
    skip(festival);  // has none that one may buy
    EXPECT_EQ(anna.refusal, 14022);
    // One skip costs 15 orbs and adds 50 points, from 150 to 200, which is tier 4. The 5 orbs left
    // are too few for another. The refused skip of the festival pass must have cost nothing, or
    // this sum would be off.
    const auto skipped = skip();
    EXPECT_EQ(skipped.Orb->Free, 5);
    EXPECT_EQ(Find(*skipped.Passes, season).PassPoint, 200);
    EXPECT_EQ(Find(*skipped.Passes, season).CurrentTierPosition, 4);
    skip();
    EXPECT_EQ(anna.refusal, 14020);

    reach(season, 2250 + 450, 30, 0);
    // Tier 30 is the last one, so there is nothing left to skip to, whatever the orbs.
    skip();
    EXPECT_EQ(anna.refusal, 15007);
    reply = Take(season, 31);  // all that waits, and the repeated one twice
    EXPECT_EQ(Find(*reply.Passes, season).ReceivedTierPosition, (std::vector<int>{30, 1, 1}));
    // The 450 points above 2250 hold two full steps of 200. The mark moves on by 400 and the
    // remaining 50 points wait, which is too little for the next call to give anything.
    EXPECT_EQ(Find(*reply.Passes, season).RepeatPassPoint, 2250 + 400);
    EXPECT_EQ(reply.Status->G, 2500 + 5 * 500 + 2 * 1000);
    Take(season, 31);
    EXPECT_EQ(anna.refusal, 14022);

    reach(festival, 30, 1, 0);
    Take(festival, 1);  // the one that he has just reached
    EXPECT_EQ(anna.refusal, 0);
    // The counts below are what the player holds in total, so whatever the take of tier 1 brought
    // is part of them. The single 5 at the end of the second sum is the repeated reward, which
    // isn't doubled.
    reach(festival, 450 + 100, 15, 0);  // boosted: 10 for 5, but the repeated one stays as it is
    reply = anna.Call<Server::ReceivePassRewardResponse>("ReceivePassRewardAll",
                                                         Server::ReceivePassRewardAllRequest{festival});
    EXPECT_EQ(CountOf(reply.Materials, "ITM6200001"), 5 * 10);
    EXPECT_EQ(CountOf(reply.Materials, "ITM6100001"), 5 * 10 + 5);
    EXPECT_EQ(reply.Status->G, 2500 + 5 * 500 + 2 * 1000 + 5 * 1000);
}
