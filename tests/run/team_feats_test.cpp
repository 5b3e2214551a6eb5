/*
 * Adds up feats by member and checks which single honour each is given, by the text shown for it.
 * Who has no feat at all is honoured for finishing.
 */
#include "game/run/team_feats.h"

#include <gtest/gtest.h>

using namespace Orvane;

TEST(TeamFeats, HonourEachForWhatHeDidBest)
{
    TeamFeats feats;
    feats.Add(1, Feat::Damage, 900);
    feats.Add(1, Feat::Felled, 9);
    feats.Add(2, Feat::Damage, 600);
    feats.Add(2, Feat::Rush, 100);
    feats.Add(3, Feat::Damage, 10);
    const auto honours = feats.HonoursOf({1, 2, 3, 4});
    // The first leads in damage as well, but is honoured for the nine felled.
    EXPECT_EQ(TextOf(honours.at(1)), "たおした敵\n9体");
    EXPECT_EQ(TextOf(honours.at(2)), "ラッシュ\n100");
    EXPECT_EQ(TextOf(honours.at(3)), "こうげき\n10");  // less than others, and still his best
    EXPECT_EQ(TextOf(honours.at(4)), "完走");
    EXPECT_EQ(TextOf({Feat::Found, 1}), "ひろいもの\n1こ");
}

// As where there is no boss.
TEST(TeamFeats, HonourTwoForTheSameRatherThanOneForNothing)
{
    // Three kinds of feat for four members, so at least one kind must be given twice.
    TeamFeats feats;
    for (const int member : {1, 2, 3, 4}) {
        feats.Add(member, Feat::Damage, 100 * member);
        feats.Add(member, Feat::Felled, 5);
        feats.Add(member, Feat::Found, 7);
    }
    for (const auto& [member, honour] : feats.HonoursOf({1, 2, 3, 4})) EXPECT_NE(TextOf(honour), "完走") << member;
}
