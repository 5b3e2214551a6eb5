/*
 * Checks what the door and the dash before the results promise about a draw, and that each dash
 * brings the door to its results. CalculateEffect gives different effects for the same draw, so
 * StageOften calls it 2000 times and gathers the doors and dashes it saw and whether the rules
 * held in all runs. GachaStaging opens the real menu and keeps its door, which the last test sets
 * up anew for each dash.
 */
#include "game/shop/gacha/gacha_door.h"
#include "tests/home/at_home.h"

using namespace Orvane;

namespace {

constexpr const char* R = "CHR1008001";
constexpr const char* SR = "CHR2068004";
constexpr const char* SSR = "CHR3064004";
// An SSR as well, but the only one that StageOften puts into the table, marked as pick up.
constexpr const char* PickUp = "CHR3065003";

struct Seen {
    std::set<DoorStatus> doors;
    std::set<DashStatus> dashes;
    bool isTrue = true;  // whoever isn't hidden shows as rare as he is, and a hidden one as less
};

Seen StageOften(const std::vector<std::string>& drawn)
{
    Models::GachaDetail gacha;
    gacha.RaritySSRGachaTable = {{.CharacterID = PickUp, .IsPickUp = true}};
    Seen seen;
    for (int i = 0; i < 2000; ++i) {
        const auto effect = CalculateEffect(drawn, gacha);
        seen.doors.insert(effect.Door);
        seen.dashes.insert(effect.Dash);
        for (std::size_t k = 0; k < drawn.size(); ++k) {
            const auto& result = effect.Results.at(k);
            // With &= a single breach in any run keeps isTrue false to the end.
            seen.isTrue &=
                result.RealRarity == GetCurrentIDRarity(drawn[k]) &&
                (result.IsHide ? result.HidedRarity < result.RealRarity : result.HidedRarity == result.RealRarity);
        }
        const bool hidesSSR = std::ranges::any_of(effect.Results, [](const GachaResultHide& result) {
            return result.IsHide && result.RealRarity == Rarity::SSR;
        });
        // Syokaku is allowed only where an SSR is hidden among the results; any other dash passes
        // whatever is hidden.
        seen.isTrue &= hidesSSR || effect.Dash != DashStatus::Syokaku;
    }
    return seen;
}

class GachaStaging : public AtHome {
protected:
    GachaStaging()
    {
        stage->hand.Tap("OpenToGacha");
        stage->hand.WaitFor("Menu_Gacha");
        stage->hand.WaitUntilGone("RaycastBlock");
        door = stage->World().Find<GachaDoor>();
    }

    Ref<GachaDoor> door;
};

}

TEST(GachaEffect, PromisesWhatTheDrawHolds)
{
    using Doors = std::set<DoorStatus>;
    const TestStage stage;
    const auto onlyR = StageOften({R, R});
    // Compares whole sets, so nothing else may turn up and everything expected must turn up at
    // least once. An outcome with a chance of 1 in 100 would be missed in all 2000 runs about
    // twice in a thousand million.
    EXPECT_EQ(onlyR.doors, Doors{DoorStatus::Bronze});
    EXPECT_EQ(onlyR.dashes, (std::set{DashStatus::Koke, DashStatus::R}));

    const auto oneSSR = StageOften({R, SR, SSR});  // it is in no table: no reason to fail after the draw was paid
    // One SSR outside the table never brings the gold door. Below, a pick up alone or two SSR do.
    EXPECT_EQ(oneSSR.doors, (Doors{DoorStatus::Bronze, DoorStatus::Silver}));
    EXPECT_TRUE(oneSSR.dashes.contains(DashStatus::Syokaku));

    for (const auto& drawn : {std::vector<std::string>{PickUp}, {SSR, SSR}}) {
        const auto best = StageOften(drawn);
        EXPECT_TRUE(best.doors.contains(DoorStatus::Gold));
        EXPECT_TRUE(best.dashes.contains(DashStatus::Rocket));
        EXPECT_TRUE(best.isTrue);
    }
    EXPECT_TRUE(onlyR.isTrue && oneSSR.isTrue);
    EXPECT_THROW(GetCurrentIDRarity("CHR4000001"), ArgumentException);
}

TEST_F(GachaStaging, EachWayBringsTheBells)
{
    for (const auto way :
         {DashStatus::Koke, DashStatus::R, DashStatus::SR, DashStatus::SSR, DashStatus::Syokaku, DashStatus::Rocket}) {
        GachaResults results(10);
        // One SSR among ten is hidden as an R, so that there is something to come out on the way.
        results[4] = {true, Rarity::SSR, Rarity::R};
        std::optional<GachaResults> shown;
        door->Initialize({DoorStatus::Gold, way, results})
            .Subscribe([&](const GachaResults& all) { shown = all; })
            .AddTo(stage->life);
        stage->hand.Tap("SecondDoorTap");
        stage->Pass(6s);
        // Stops here if the door has not given its results, since the next line reads them.
        ASSERT_TRUE(shown) << static_cast<int>(way);
        EXPECT_EQ(shown->at(4).IsHide, way != DashStatus::Syokaku);  // on that way it has come out
        // The same door serves all six ways, so it is left before the next Initialize.
        door->Leave();
    }
}
