/*
 * Checks that the ceiling MostRushDamage sets for a party lies in a band around damage that was
 * really reached with the same heroes. Each row names three heroes and one JSON growth record. The
 * loop builds a party from them, asks for the ceiling and compares it with the row's best.
 */
#include "service/game/rush_limit.h"

#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "engine/core/text.h"
#include "service/game/content.h"

using namespace Orvane;

namespace {

struct Rush {
    const char* heroes;
    const char* grown;  // all three of them
    int best;           // that hands came to which tap 9 times a second
};

constexpr Rush rushes[] = {
    {"CHR1008001,CHR1073002,CHR1071003", R"({"LV": 4, "BonusATK": 10, "ActionLV": 2})", 13'734},
    {"CHR3064004,CHR3065003,CHR3043005",
     R"({"LV": 10, "BonusATK": 24, "ActionLV": 3, "PassiveLV": [3, 1, 1], "BossLV": 2})", 47'171},
    {"CHR2069001,CHR2068004,CHR1071003",
     R"({"LV": 30, "BonusATK": 66, "Evolution": 2, "ActionLV": 7, "PassiveLV": [7, 7, 7], "BossLV": 5})", 91'340},
    {"CHR3043005,CHR3065003,CHR3066002",
     R"({"LV": 30, "BonusATK": 84, "Evolution": 2, "ActionLV": 7, "PassiveLV": [7, 7, 7], "BossLV": 7})", 114'079},
};

}

TEST(RushLimit, LeavesRoomForFasterThumbsAndLittleForInventions)
{
    const service::Content content("content");
    for (const auto& rush : rushes) {
        std::vector<OwnedCharacter> party;
        for (const auto& id : engine::Split(rush.heroes, ",")) {
            auto hero = engine::FromJson<UserCharacter>(rush.grown);
            hero.ID = id;
            party.push_back(std::make_shared<const UserCharacter>(hero));
        }
        const auto most = service::MostRushDamage(content.Tables, party, "");
        // The integer factors widen the measured value to a band, both ends excluded. For 13734
        // the ceiling must be above 19227 and below 41202.
        EXPECT_GT(most, rush.best * 14 / 10) << rush.heroes;
        EXPECT_LT(most, rush.best * 3) << rush.heroes;
    }
}
