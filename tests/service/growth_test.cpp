/*
 * Raises one character through the service by food, skills, panels, evolutions and bursts, and
 * checks what it costs, what is refused and which marks the player sees. Each test prepares the
 * stored player with Change or ChangeCharacter, sends requests from the device, and then reads the
 * stored player again through Kept, Chiriri and Held. The helpers that send a request return the
 * refusal, where 0 means that it was granted. A refused request has to leave coins, materials and
 * character as they were, so many checks look at the store after several refusals in a row.
 */
#include <gmock/gmock.h>

#include <functional>
#include <map>

#include "game/data/server/growth.h"
#include "tests/service/change_player.h"
#include "tests/service/device.h"
#include "tests/support/temporary_folder.h"

using namespace Orvane;
using namespace Orvane::Server;
using testing::ElementsAre;

namespace {

constexpr auto chiriri = "CHR1008001";

struct Growth : testing::Test {
    TemporaryFolder folder;
    service::Services services{TestSettings(folder.path)};
    Device device{services};

    void SetUp() override
    {
        device.Start("device");
        Change([](service::Player& player) {
            player.Status.G = 1000000;
            player.Materials = {{"ITM2000001", 99}, {"ITM2000002", 99}};
        });
    }

    void Change(const std::function<void(service::Player&)>& change) { ChangePlayer(folder, device.player, change); }

    // The character is copied, changed and put back under a new pointer, so whoever still holds
    // the old one sees no change. If nobody has the ID, nothing happens.
    void ChangeCharacter(const std::function<void(UserCharacter&)>& change)
    {
        Change([&](service::Player& player) {
            for (auto& owned : player.Characters) {
                if (owned->ID != chiriri) continue;
                const auto changed = std::make_shared<UserCharacter>(*owned);
                change(*changed);
                owned = changed;
            }
        });
    }

    // Reads by way of Change with a function that only copies the player out, so what comes back
    // is a snapshot that later requests do not touch.
    service::Player Kept()
    {
        service::Player kept;
        Change([&](service::Player& player) { kept = player; });
        return kept;
    }

    // Throws if the character is missing, so that a test stops there and does not compare the
    // values of an empty one.
    UserCharacter Chiriri()
    {
        for (const auto& owned : Kept().Characters) {
            if (owned->ID == chiriri) return *owned;
        }
        throw std::runtime_error("nobody there");
    }

    // A material that is not in the list counts as 0. The pointer leads into kept, which therefore
    // has to live until the count is read.
    int Held(const std::string& id)
    {
        const auto kept = Kept();
        const auto* material = kept.GetMaterial(id);
        return material ? material->Count : 0;
    }

    int Eat(std::vector<ConsumeItem> items)
    {
        device.Call<StrengthenResponse>("Strengthen", StrengthenRequest{chiriri, std::move(items)});
        return device.refusal;
    }

    // Panels are given by their last two digits: "06" is sent as CGB100800106.
    int Release(std::vector<std::string> panels)
    {
        for (auto& panel : panels) panel = "CGB1008001" + panel;
        device.Call<ReleasePanelResponse>("ReleasePanel", ReleasePanelRequest{chiriri, std::move(panels)});
        return device.refusal;
    }
};

}

TEST_F(Growth, EatingIsPaidOnceHoweverOftenItIsSent)
{
    // The request is packed once and the same one is sent four times, at once and again after 0, 5
    // and 10 minutes. Packing it anew each time would make separate meals of it.
    const auto request = device.Pack("/api/Strengthen", StrengthenRequest{chiriri, {{"ITM2000001", 1}}});
    const auto first = device.Send<StrengthenResponse>(request);
    for (int minutes = 0; minutes <= 10; minutes += 5) {
        device.Send<StrengthenResponse>(request);
        testTime = testTime.AddMinutes(5);
    }
    EXPECT_EQ(Held("ITM2000001"), 98);
    EXPECT_GT(Chiriri().EXP, 0);
    EXPECT_LT(Kept().Status.G, 1000000);
    EXPECT_EQ(first.Status->G, Kept().Status.G);
}

TEST_F(Growth, TheBoardsFirstPanelNeedsNoRelease)
{
    Change([](service::Player& player) { player.Materials = {{"ITM3010001", 99}, {"ITM3021001", 99}}; });
    ChangeCharacter([](UserCharacter& one) { one.ReleasedPanelIDs.clear(); });  // from before the board had one
    // The panel 03 is the one a character begins with. It cannot be released even when the list
    // lacks it, and 06 opens as if it were there.
    EXPECT_NE(Release({"03"}), 0);                                              // nor can it have another
    EXPECT_EQ(Release({"06"}), 0);
}

TEST_F(Growth, NothingIsEatenThatTheHighestLevelDoesNotNeed)
{
    // Far more is offered than level 10 takes. The service uses the less nourishing food first and
    // stops once the level is full, so some of it is left and the better food is not touched.
    EXPECT_EQ(Eat({{"ITM2000001", 99}, {"ITM2000002", 99}}), 0);
    const auto full = Chiriri();
    EXPECT_EQ(full.LV, 10);
    EXPECT_EQ(Held("ITM2000002"), 99) << "the least nourishing are enough";
    EXPECT_GT(Held("ITM2000001"), 0);
    EXPECT_EQ(Eat({{"ITM2000001", 1}}), 14008);
    EXPECT_EQ(Chiriri().EXP, full.EXP);
}

TEST_F(Growth, WhatCannotBePaidOrEatenChangesNothing)
{
    EXPECT_EQ(Eat({{"ITM2000001", 100}}), 14007);
    // One missing item refuses the whole meal, although the other could be paid.
    EXPECT_EQ(Eat({{"ITM2000001", 1}, {"ITM2000003", 1}}), 14007);
    EXPECT_EQ(Eat({{"ITM2000001", -1}}), 11002);
    // Each entry alone is within the 99 held, but together they ask for 120. An item named twice
    // is refused as a bad request and not as a lack of material.
    EXPECT_EQ(Eat({{"ITM2000001", 60}, {"ITM2000001", 60}}), 11002);
    // This material is no food, and the answer is the one for a bad request although the player
    // holds none of it either.
    EXPECT_EQ(Eat({{"ITM3010001", 1}}), 11002);
    EXPECT_EQ(Eat({}), 11002);
    Change([](service::Player& player) { player.Status.G = 0; });
    EXPECT_EQ(Eat({{"ITM2000001", 9}}), 14019);
    // None of the refusals above has taken an item or given experience.
    EXPECT_EQ(Held("ITM2000001"), 99);
    EXPECT_EQ(Chiriri().EXP, 0);
}

TEST_F(Growth, ASkillRisesWhenItIsLearnedAndCanRise)
{
    const auto rise = [&](StrengthenSkillType type) {
        device.Call<StrengthenForSkillResponse>("StrengthenForSkill", StrengthenForSkillRequest{chiriri, type});
        return device.refusal;
    };
    Change([](service::Player& player) { player.Materials = {{"ITM3010001", 5}}; });
    EXPECT_EQ(rise(StrengthenSkillType::Action), 0);
    EXPECT_EQ(Chiriri().ActionLV, 2);
    // The first rise takes 4 of the 5 and 300 coins. The one left is too little for the next rise,
    // and that refusal costs no coins.
    EXPECT_EQ(Held("ITM3010001"), 1);
    EXPECT_EQ(rise(StrengthenSkillType::Action), 14007);
    EXPECT_EQ(Kept().Status.G, 1000000 - 300);
    EXPECT_EQ(rise(StrengthenSkillType::Passive2), 14022);

    // These levels are set by hand to reach the limits: the action skill waits for an evolution,
    // while the other two are at their highest and get a different refusal.
    ChangeCharacter([](UserCharacter& character) {
        character.ActionLV = 5;
        character.PassiveLV = {7, 1, 1};
        character.BossLV = 3;
    });
    EXPECT_EQ(rise(StrengthenSkillType::Action), 14022);  // before the last evolution
    EXPECT_EQ(rise(StrengthenSkillType::Passive1), 14012);
    EXPECT_EQ(rise(StrengthenSkillType::Special), 14012);  // of the lowest rarity
    EXPECT_EQ(rise(static_cast<StrengthenSkillType>(9)), 11002);
}

TEST_F(Growth, PanelsAreReleasedInTheirOrderAllOrNone)
{
    Change([](service::Player& player) { player.Materials = {{"ITM3010001", 99}, {"ITM3021001", 99}}; });
    // The request would be in order but for the level that 12 needs, so 07 and 06 must stay closed
    // as well. The coins and BonusHP below show it.
    EXPECT_EQ(Release({"07", "06", "12"}), 14022);  // the last one needs a higher level
    EXPECT_EQ(Release({"11"}), 14022);              // before the one that leads there
    EXPECT_EQ(Release({"06", "06"}), 14022);
    EXPECT_EQ(Release({}), 11002);
    EXPECT_EQ(Kept().Status.G, 1000000);
    EXPECT_EQ(Chiriri().BonusHP, 0);

    ChangeCharacter([](UserCharacter& character) { character.LV = 3; });
    EXPECT_EQ(Release({"07", "12"}), 14022);
    ChangeCharacter([](UserCharacter& character) { character.LV = 4; });
    // Level 3 was too low and 4 is enough. The released panels are kept in the order of the
    // request, behind the one the character had from the start.
    EXPECT_EQ(Release({"07", "12", "06"}), 0);
    const auto grown = Chiriri();
    EXPECT_THAT(grown.ReleasedPanelIDs, ElementsAre("CGB100800103", "CGB100800107", "CGB100800112", "CGB100800106"));
    EXPECT_EQ(grown.BonusHP, 40);
    EXPECT_EQ(grown.BonusDEF, 3);
    EXPECT_EQ(Kept().Status.G, 1000000 - 700);
    EXPECT_EQ(Release({"06"}), 14022);
}

TEST_F(Growth, TheBurstItemsOfACharacterAndOfHisRarityStandInForEachOther)
{
    // The first evolution needs one or more of his own item.
    Change([](service::Player& player) {
        player.Materials.clear();
        // Everything is held except his own burst item, ITM41008001, so the release can only
        // succeed by taking the item of his rarity in its place.
        for (const auto* id : {"ITM3010001", "ITM3010002", "ITM3010003", "ITM3021001", "ITM3021002", "ITM3021003",
                               "ITM3022001", "ITM3030001", "ITM41901001"}) {
            player.Materials.push_back({id, 99});
        }
    });
    ChangeCharacter([](UserCharacter& character) {
        character.LV = 10;
        character.ReleasedPanelIDs.push_back("CGB100800118");
    });
    EXPECT_EQ(Release({"23"}), 0);
    EXPECT_EQ(Chiriri().Evolution, 1);
    EXPECT_LT(Held("ITM41901001"), 99);
}

// By these marks the player finds what to do next.
TEST_F(Growth, MarksShowExactlyWhatCanBeDone)
{
    // Measures a price by doing the deed with a million coins and counting what is gone, so the
    // cases below need no fixed prices. The deed really happens, and its effects have to be undone
    // afterwards.
    const auto priceOf = [&](const std::function<void()>& deed) {
        Change([](service::Player& player) { player.Status.G = 1000000; });
        deed();
        return 1000000 - Kept().Status.G;
    };
    const int meal = priceOf([&] { Eat({{"ITM2000001", 1}}); });
    const std::map<std::string, int> food{{"ITM2000001", 1}}, burst{{"ITM41008001", 1}}, none;
    // The marks are tried at their edges: exactly the price of a meal and one coin less, level 9
    // and the full level 10, burst 4 and the highest, 5. A burst is marked even with no coins.
    const struct {
        const char* marks;
        int level, evolution, burst, coins;
        std::map<std::string, int> materials;
    } cases[] = {
        {"", 1, 0, 0, 1000000, none},      {"eats ", 1, 0, 0, meal, food},        {"", 1, 0, 0, meal - 1, food},
        {"eats ", 9, 0, 0, 1000000, food}, {"evolves ", 10, 0, 0, 1000000, food}, {"bursts ", 1, 0, 4, 0, burst},
        {"", 1, 0, 5, 0, burst},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << "level " << c.level << ", " << c.coins << " coins, burst " << c.burst);
        Change([&](service::Player& player) {
            player.Status.G = c.coins;
            player.Materials.clear();
            for (const auto& [id, count] : c.materials) player.Materials.push_back({id, count});
        });
        ChangeCharacter([&](UserCharacter& one) {
            one.LV = c.level;
            // The meal was priced for a character without experience, so each case goes back to
            // that.
            one.EXP = 0;
            one.Evolution = c.evolution;
            one.Burst = c.burst;
        });
        // Change writes to the store directly, and logging in lets the service work out the marks
        // for what is there now.
        device.LogIn();
        const auto shown = Chiriri();
        // The marks are joined to one text, so a mark too many fails just as a missing one does.
        EXPECT_EQ(std::string(shown.CanLvUp ? "eats " : "") + (shown.CanEvolution ? "evolves " : "") +
                      (shown.CanBurst ? "bursts " : ""),
                  c.marks);
    }

    const std::vector<UserCount> materials{{"ITM3010001", 99}, {"ITM3021001", 99}};
    Change([&](service::Player& player) { player.Materials = materials; });
    const int panel = priceOf([&] { EXPECT_EQ(Release({"06"}), 0); });
    // Pricing the panel has released it, so the list is emptied to make 06 open for release again.
    ChangeCharacter([](UserCharacter& one) { one.ReleasedPanelIDs.clear(); });
    for (const int coins : {panel, panel - 1}) {
        Change([&](service::Player& player) { player.Status.G = coins, player.Materials = materials; });
        device.LogIn();
        // With the full price the character is listed exactly once, and with one coin less not at
        // all.
        EXPECT_EQ(std::ranges::count(Kept().Badge.CanReleasePanelCharacterIDs, chiriri), coins == panel);
    }
}

TEST_F(Growth, EvolvingNeedsTheLevelAndAPriceAndABurstAnItem)
{
    // Evolve and Burst take the same request, and only the function name tells them apart.
    const auto ask = [&](const char* function) {
        device.Call<EvolveResponse>(function, EvolveRequest{chiriri});
        return device.refusal;
    };
    EXPECT_EQ(ask("Evolve"), 14010);
    ChangeCharacter([](UserCharacter& character) { character.LV = 10; });
    EXPECT_EQ(ask("Evolve"), 14007);
    Change([](service::Player& player) { player.Materials = {{"ITM41008001", 1}}; });
    EXPECT_EQ(ask("Evolve"), 0);
    EXPECT_EQ(Chiriri().Evolution, 1);
    EXPECT_EQ(Held("ITM41008001"), 0);
    EXPECT_EQ(ask("Evolve"), 14010) << "the second one needs a higher level";
    ChangeCharacter([](UserCharacter& character) { character.LV = 20; });
    Change([](service::Player& player) { player.Materials = {{"ITM41008001", 2}}; });
    const int coins = Kept().Status.G;
    EXPECT_EQ(ask("Evolve"), 0);
    EXPECT_EQ(Held("ITM41008001"), 0);
    // The second evolution takes two items and 8100 coins at level 20, where the first took one
    // item at level 10. A third is refused for good.
    EXPECT_EQ(Kept().Status.G, coins - 8100);
    EXPECT_EQ(ask("Evolve"), 14009);

    EXPECT_EQ(ask("Burst"), 14007);
    // One of each kind is held, so three bursts show the order in which they are spent: his own,
    // then the one ending the test before last, ITM41901001, and ITM40901001 at the end.
    Change([](service::Player& player) {
        player.Materials = {{"ITM40901001", 1}, {"ITM41901001", 1}, {"ITM41008001", 1}};
    });
    EXPECT_EQ(ask("Burst"), 0);
    EXPECT_EQ(Held("ITM41008001"), 0) << "his own comes first";
    EXPECT_EQ(ask("Burst"), 0);
    EXPECT_EQ(Held("ITM41901001"), 0);
    EXPECT_EQ(ask("Burst"), 0);
    EXPECT_EQ(Held("ITM40901001"), 0);
    ChangeCharacter([](UserCharacter& character) { character.Burst = 5; });
    EXPECT_EQ(ask("Burst"), 14011);
}
