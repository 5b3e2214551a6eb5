/*
 * Checks how a list of items is merged: equal type and ID are added up at the place where they
 * first came.
 */
#include "service/game/items.h"

#include <gtest/gtest.h>

#include "game/data/item_id.h"

using namespace Orvane;

TEST(Items, AreGatheredByWhatTheyAreAndCharactersStayAlone)
{
    std::string all;
    // The fruit becomes 1 + 3 = 4. The ticket has the same ID but another type and stays apart,
    // and the hero is listed twice because characters are never added up.
    for (const auto& item : service::Gathered({service::MakeItem(ItemType::MaterialItem, "fruit", 1),
                                               service::MakeItem(ItemType::MaterialItem, "stone", 2),
                                               service::MakeItem(ItemType::GachaTicket, "fruit", 5),
                                               service::MakeItem(ItemType::Character, "hero", 1),
                                               service::MakeItem(ItemType::MaterialItem, "fruit", 3),
                                               service::MakeItem(ItemType::Character, "hero", 1)})) {
        all += Name(ItemExtensionis::GetItemType(item->Type())) + " " + IDOf(*item) + " " +
               std::to_string(item->Value) + ", ";
    }
    EXPECT_EQ(all,
              "MaterialItem fruit 4, MaterialItem stone 2, GachaTicket fruit 5, Character hero 1, Character hero 1, ");
}
