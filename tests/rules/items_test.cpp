/*
 * Checks that items of the same type and ID are added up in the place of the first one, while
 * equal characters stay separate entries.
 */
#include "game/rules/items.h"

#include <gtest/gtest.h>

#include "game/data/item_id.h"

using namespace Orvane;

TEST(Items, AreGatheredByWhatTheyAreAndCharactersStayAlone)
{
    std::string all;
    // Fruit 1 and 3 become 4, the ticket named fruit stays apart because its type differs, and
    // both heroes remain.
    for (const auto& item : Rules::Gathered(
             {Rules::MakeItem(ItemType::MaterialItem, "fruit", 1), Rules::MakeItem(ItemType::MaterialItem, "stone", 2),
              Rules::MakeItem(ItemType::GachaTicket, "fruit", 5), Rules::MakeItem(ItemType::Character, "hero", 1),
              Rules::MakeItem(ItemType::MaterialItem, "fruit", 3), Rules::MakeItem(ItemType::Character, "hero", 1)})) {
        all += Name(ItemExtensionis::GetItemType(item->Type())) + " " + IDOf(*item) + " " +
               std::to_string(item->Value) + ", ";
    }
    EXPECT_EQ(all,
              "MaterialItem fruit 4, MaterialItem stone 2, GachaTicket fruit 5, Character hero 1, Character hero 1, ");
}
