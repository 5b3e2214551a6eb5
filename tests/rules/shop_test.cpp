/*
 * Checks whether pass contents are offered at each rank, and what unlocking them does to the pass.
 */
#include "game/rules/shop.h"

#include <gtest/gtest.h>

#include "game/data/user/user_pass.h"

using namespace Orvane;
using enum Rules::PassOffer;

TEST(Shop, OffersOfAPassWhatItsOwnerStillLacks)
{
    // With no pass, gold, black alone, and both.
    const struct {
        ItemType type;
        // Indexed by the number of the rank, 0 to 3, whereas rankAfter is the rank reached by
        // unlocking from Normal.
        Rules::PassOffer offers[4];
        int rankAfter;
    } cases[] = {
        {ItemType::PassGold, {ForSale, Owned, Hidden, Hidden}, 1},
        {ItemType::PassBlack, {ForSale, Hidden, Owned, Owned}, 2},
        {ItemType::PassBlackOnly, {Hidden, ForSale, Hidden, Hidden}, 2},
        {ItemType::PassEvent, {ForSale, Owned, Owned, Owned}, 1},
        {ItemType::PassEventBoost, {ForSale, ForSale, ForSale, ForSale}, 0},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(Name(one.type));
        UserPass pass;
        for (int rank = 0; rank < 4; ++rank) {
            pass.Rank = PassRank{rank};
            EXPECT_EQ(Rules::OfferOf(one.type, pass), one.offers[rank]) << rank;
        }
        // The loop left the pass on rank 3, so it returns to Normal before the unlocking is tried.
        pass.Rank = PassRank::Normal;
        Rules::Unlock(one.type, pass);
        EXPECT_EQ(static_cast<int>(pass.Rank), one.rankAfter);
        // The boost leaves the rank at 0 and shows in this flag instead.
        EXPECT_EQ(pass.Boostable, one.type == ItemType::PassEventBoost);
        if (pass.Boostable) EXPECT_EQ(Rules::OfferOf(one.type, pass), Owned);
    }
}
