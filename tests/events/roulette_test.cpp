/*
 * Checks the bingo roulette from the card to the wheel without a server. BingoCard knows which
 * lines a cell fills, RouletteResultData splits one reply into single spins with the help of such
 * a card, and RouletteSpinner turns to a slot and reports once when it stops. The last test covers
 * the arithmetic of slots and sheet numbers.
 */
#include <gmock/gmock.h>

#include "game/events/treasurehunter/bingo/reward_list_dialog.h"
#include "game/events/treasurehunter/bingo/roulette_data.h"
#include "game/events/treasurehunter/bingo/roulette_view.h"
#include "tests/support/test_stage.h"

using namespace Orvane;
using testing::ElementsAre;
using testing::IsEmpty;

TEST(BingoCard, TellsWhichLinesACellHasFilled)
{
    const struct {
        std::vector<int> open;
        int cell;
        std::vector<int> lines;
        int count;   // of lines afterwards
        int closed;  // cells
    } cases[] = {
        {{}, 0, {}, 0, 7},
        {{1, 2, 3, 6}, 0, {1, 4}, 3, 3},
        {{1, 2, 3, 5, 6, 7, 8}, 0, {1, 4, 7}, 8, 0},
        {{0, 2, 3, 5, 6, 7, 8}, 1, {1, 5}, 8, 0},
    };
    for (const auto& [open, cell, lines, count, closed] : cases) {
        BingoCard card(open);
        std::vector<int> filled;
        EXPECT_TRUE(card.TryOpenCell(cell, filled));
        EXPECT_EQ(filled, lines);
        EXPECT_EQ(card.BingoCount(), count);
        EXPECT_EQ(card.CloseCellCount(), closed);
        EXPECT_FALSE(card.TryOpenCell(cell, filled));
        // A cell that is open already is refused, and the list left from the first call is
        // emptied.
        EXPECT_THAT(filled, IsEmpty());
    }
    // Positions count from 1 and skip the middle, so 4 is cell 3 and 5 is cell 5.
    EXPECT_THAT(RouletteBingoExtensions::CellsOf({1, 2, 3, 4, 5, 6, 7, 8}), ElementsAre(0, 1, 2, 3, 5, 6, 7, 8));
}

// Two turns in one draw: the first fills two lines, the second the last one and so the sheet.
TEST(RouletteResult, GivesEachTurnWhatItHasEarned)
{
    const auto coins = [](int count) { return std::make_shared<const GItem>(count); };
    const Server::DrawRouletteResponse reply = [&] {
        Server::DrawRouletteResponse told;
        told.PanelRewards = {{2, coins(10)}, {1, coins(20)}, {1, coins(30)}};
        // The first number is how many lines are full: the first spin brings the fifth, the second
        // the sixth to the eighth.
        told.BingoRewards = {{5, coins(5)}, {6, coins(6)}, {7, coins(7)}, {8, coins(800)}};
        told.IsComplete = true;
        return told;
    }();
    BingoCard card({2, 3, 5, 6, 7, 8});  // cells 0 and 1 are closed: four lines
    ASSERT_EQ(card.BingoCount(), 4);
    const auto result = RouletteResultData::Create(reply, BingoSheet{}, card);

    ASSERT_EQ(result.Spins.size(), 3u);
    const auto counts = [](const std::vector<Gift>& gifts) {
        std::vector<int> all;
        for (const auto& gift : gifts) all.push_back(gift.Count);
        return all;
    };
    EXPECT_THAT(result.Spins[0].NewBingoLines, ElementsAre(5));
    EXPECT_THAT(counts(result.Spins[0].BingoRewards), ElementsAre(5));
    EXPECT_THAT(result.Spins[1].NewBingoLines, ElementsAre(1, 4, 7));
    EXPECT_THAT(counts(result.Spins[1].BingoRewards), ElementsAre(6, 7));  // the eighth is the sheet's own
    EXPECT_FALSE(result.Spins[2].IsCellOpen);
    EXPECT_EQ(result.CompleteReward->Count, 800);
    // From the second spin on the panel prizes are added up, 20 and 30, while the line prizes and
    // the sheet's stay apart.
    EXPECT_THAT(counts(result.RewardsFrom(1)), ElementsAre(50, 6, 7, 800));
}

TEST(RouletteSpinner, StopsWhereTheServerSaidAtAnyFrameRate)
{
    for (const int framesPerSecond : {7, 30, 60, 240}) {
        TestStage stage;
        auto& wheel = engine::World::Current().NewEntity("Wheel");
        const auto spinner = wheel.Add<RouletteSpinner>();
        int stops = 0;
        spinner->OnComplete().Subscribe([&](Unit) { ++stops; }).AddTo(stage.life);
        for (int slot = 1; slot <= 8; ++slot) {
            spinner->StartRoulette(slot);
            double seconds = 0;
            // The limit of 10 seconds ends the loop if the wheel never stops, and the check of
            // stops then fails.
            for (; stops < slot && seconds < 10; seconds += 1.0 / framesPerSecond) stage.Frame(1.0 / framesPerSecond);
            EXPECT_EQ(stops, slot);
            EXPECT_NEAR(spinner->Angle(), (slot - 1) * 45, 0.5) << framesPerSecond << " frames, slot " << slot;
            EXPECT_NEAR(seconds, 5.3, 0.9);
        }
        spinner->StartRoulette(3);
        stage.Frame();
        spinner->Skip();
        stage.Pass(6s);
        // Eight full turns and the skipped one make nine. The 6 seconds would reveal a second
        // report from the turn that was cut short.
        EXPECT_EQ(stops, 9);
        EXPECT_EQ(spinner->Angle(), 90);
    }
}

TEST(Roulette, FindsPositionsAndSheetNumbers)
{
    // The best prize is at position 4, and so at the top.
    EXPECT_EQ(RouletteView::SlotOf(4, 3), 1);
    // Slots go round by eight: 1 less 3 is -2, and that is slot 6.
    EXPECT_EQ(RouletteView::SlotOf(1, 3), 6);

    const struct {
        int sheet, last;
        std::vector<int> numbers;
    } cases[] = {
        {1, 10, {1, 2, 3, 4, 5}}, {6, 10, {4, 5, 6, 7, 8}}, {10, 10, {6, 7, 8, 9, 10}}, {1, 3, {-1, 0, 1, 2, 3}}};
    for (const auto& [sheet, last, numbers] : cases) {
        EXPECT_EQ(RewardListSheetSelector::CalcSheetNumbers(sheet, last, 5), numbers);
    }
}
