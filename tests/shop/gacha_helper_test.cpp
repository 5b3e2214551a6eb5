/*
 * Checks which gachas are offered, how many draws they allow and when they count as free or new.
 * The fixture fixes the clock and the day the player joined, and the tests then change the player
 * in gv, which the helper's answers follow. Offered puts gachas in as master data, refreshes the
 * list and gives back the IDs as one string, each followed by a blank. The last test asks a
 * scripted server for draws and looks at which of them stay open.
 */
#include "game/shop/gacha_helper.h"

#include <gtest/gtest.h>

#include "framework/clock/backend_chrono.h"
#include "game/data/master_loader.h"
#include "game/server/exceptions.h"
#include "game/shop/gacha/gacha_draws.h"
#include "game/state/gv.h"
#include "tests/server/scripted_server.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

class Gachas : public testing::Test {
protected:
    Gachas()
    {
        // In a zone nine hours ahead of UTC this is noon on 2 May, exactly 24 hours after
        // CreationDate. The limits of 24 and 23 hours and the start at 12:00:01 in the first test
        // are set around that moment.
        BackendChrono::Reset(DateTime(2024, 5, 2, 3, 0, 0, DateTimeKind::Utc));
        state.CurrentUser.CreationDate = DateTime(2024, 5, 1, 12, 0, 0);
    }

    // Open from 1 May to 1 June unless a test changes it. For oneRolls the tests use -1 where
    // draws have no limit and 0 where there is no such draw.
    Models::GachaDetail Gacha(const std::string& id, int oneRolls)
    {
        Models::GachaDetail gacha{.ID = id, .StartDate = {2024, 5, 1}, .EndDate = {2024, 6, 1}};
        gacha.OrbOneRollCount = oneRolls;
        return gacha;
    }
    std::string Offered(const std::vector<Models::GachaDetail>& all)
    {
        auto catalogue = std::make_shared<Models::Gacha>();
        catalogue->MasterName = "GAHCatalogue";
        std::vector<std::shared_ptr<const Models::GachaDetail>> rows;
        for (const auto& gacha : all) rows.push_back(std::make_shared<Models::GachaDetail>(gacha));
        catalogue->Gachas = rows;
        MasterLoader::UpdateMaster<Models::Gacha>({catalogue});
        stage.Run(GachaHelper::RefreshGacha());
        return List();
    }
    std::string List() const
    {
        std::string ids;
        for (const auto& gacha : state.GachaDatas) ids += gacha->GachaMaster->ID + " ";
        return ids;
    }

    TestStage stage;
    gv& state = gv::Instance();
};

}

TEST_F(Gachas, AreOfferedWhileTheyAreOpenAndCanBeDrawn)
{
    auto over = Gacha("over", -1);
    // The end is the midnight with which 2 May begins, so it has passed.
    over.EndDate = {2024, 5, 2};
    auto newcomers = Gacha("newcomers", -1);
    // The edge still counts: after 24 hours a limit of 24 is kept, while the 23 of the next one is
    // over.
    newcomers.ShowLimitedTimeAfterLogin = 24;
    auto late = Gacha("late", -1);
    late.ShowLimitedTimeAfterLogin = 23;
    state.CurrentUser.Gacha.LimitPoint["limited"] = 30;
    auto soon = Gacha("soon", -1);
    soon.StartDate = {2024, 5, 2, 12, 0, 1};

    EXPECT_EQ(Offered({over, newcomers, late, soon, Gacha("never", 0), Gacha("limited", 2)}), "newcomers limited ");
    EXPECT_EQ(state.GachaDatas[1]->GranteePoint, 30);

    // The result says whether the list has changed. The first call finds it as it was; then both
    // draws of "limited" are used up, and it drops out.
    EXPECT_FALSE(GachaHelper::RefreshGachaList());
    state.CurrentUser.Gacha.DrawCounts.Draw1Count["limited"] = 2;
    EXPECT_TRUE(GachaHelper::RefreshGachaList());
    EXPECT_EQ(List(), "newcomers ");
}

TEST_F(Gachas, OfferAsManyDrawsAsLimitAndPurseAllow)
{
    const auto draws = [](Models::GachaDetail gacha, int cost, int owned) {
        return GachaHelper::OneDrawCount({0, std::make_shared<Models::GachaDetail>(std::move(gacha))}, cost, owned);
    };
    state.CurrentUser.Gacha.DrawCounts.Draw1Count["g"] = 3;
    // Of 5 draws 3 are used, so 2 are left although 50 would pay for 10. Next, 4 can't pay for a
    // single one; without a limit 35 / 5 gives 7; and a cost of 0 gives 0 draws.
    EXPECT_EQ(draws(Gacha("g", 5), 5, 50), 2);
    EXPECT_EQ(draws(Gacha("g", 5), 5, 4), 0);
    EXPECT_EQ(draws(Gacha("g", -1), 5, 35), 7);
    EXPECT_EQ(draws(Gacha("g", -1), 0, 35), 0);
}

TEST_F(Gachas, OfTicketsAskForTicketsAlone)
{
    auto gacha = Gacha("g", 0);
    gacha.Type = Models::GachaType::GachaTicket;
    // Only the ticket for one draw is named, so holding T1 opens that draw and not the ten.
    gacha.OneGachaTicket = "T1";
    EXPECT_FALSE(GachaHelper::CanDraw(gacha));
    state.CurrentUser.GachaTickets = {{"T1", 1}};
    EXPECT_TRUE(GachaHelper::CanOneDraw(gacha));
    EXPECT_FALSE(GachaHelper::CanTenDraw(gacha));
}

TEST_F(Gachas, AreFreeAsOftenAsTheySay)
{
    auto& drawn = state.CurrentUser.Gacha.DrawCounts;
    for (const bool isTen : {false, true}) {
        auto gacha = Gacha("g", 0);
        (isTen ? gacha.FreeTenRollCount : gacha.FreeOneRollCount) = 2;
        // A reference into the player's own counts: the loop's ++count is itself the draw that the
        // helper sees. With 2 free draws the gacha is offered at 0 and 1 and gone at 2.
        auto& count = (isTen ? drawn.Draw10FreeCount : drawn.Draw1FreeCount)["g"];
        for (; count < 3; ++count) {
            EXPECT_EQ(GachaHelper::CanFreeTenDraw(gacha), isTen && count < 2);
            EXPECT_EQ(GachaHelper::CanFreeOneDraw(gacha), !isTen && count < 2);
            EXPECT_EQ(Offered({gacha}), count < 2 ? "g " : "");
            EXPECT_EQ(GachaHelper::ExistsDrawFreeGacha(), count < 2);
        }
    }
}

TEST_F(Gachas, AreNewUntilThePlayerHasLooked)
{
    Offered({Gacha("a", -1), Gacha("b", -1)});
    GachaHelper::SetFlagDown("a");
    // Looking twice must not list the ID twice.
    GachaHelper::SetFlagDown("a");
    EXPECT_EQ(GachaHelper::ReadedGachaID(), std::vector<std::string>{"a"});
    EXPECT_TRUE(GachaHelper::GotNewGacha());
    GachaHelper::SetFlagDown("b");
    EXPECT_FALSE(GachaHelper::GotNewGacha());
    EXPECT_FALSE(GachaHelper::ExistsDrawFreeGacha());
}

// What the services have looked at and refused was never paid. After any other failure it may have been.
TEST_F(Gachas, AreAskedForAgainUnlessTheServicesHaveRefused)
{
    ScriptedServer server;
    // The flag says whether the draw stays unanswered after the failure. An answer that is no
    // number counts among those that leave it open.
    const std::pair<const char*, bool> cases[] = {
        {"14005", false}, {"15010", false}, {"11001", true}, {"-999993", true}, {"words", true}};
    for (const auto& [answer, isOpen] : cases) {
        server.Refuse(answer);
        EXPECT_THROW(stage.Run(GachaDraws::Ask({.GachaID = "GAH1000001", .UniqueID = "once"})), OrvaneBaseException);
        EXPECT_EQ(GachaDraws::Unanswered().has_value(), isOpen) << answer;
    }
}
