/*
 * Checks the random sequence and how a 32-bit draw becomes a team code.
 */
#include "game/data/team_code.h"

#include <gmock/gmock.h>

using namespace Orvane;

TEST(TeamCode, UsesEveryBitOfOneDraw)
{
    TeamCodeGenerator::Xorshift32 random(1);
    EXPECT_EQ(random.Next(), 270369u);
    EXPECT_EQ(random.Next(), 67634689u);

    EXPECT_EQ(TeamCodeGenerator::Code(0), "A222222");
    EXPECT_EQ(TeamCodeGenerator::Code(0xffffffff), "DZZZZZZ");
    // The top two bits choose the letter, here 01 for B; six groups of five follow, the last being
    // 1, hence "3".
    EXPECT_EQ(TeamCodeGenerator::Code(0x40000001), "B222223");
    const auto code = TeamCodeGenerator::Generate();
    EXPECT_THAT(code, testing::MatchesRegex("[ABCD][2-9A-HJ-NP-Z]{6}"));
    EXPECT_NE(TeamCodeGenerator::Generate(), code);
}
