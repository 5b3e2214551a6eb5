/*
 * Sets and removes keys in a map that can be watched; replacing 7 keeps its place and, like
 * removing it again, reports no new count.
 */
#include "engine/rx/reactive_map.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using testing::Pair;

TEST(ReactiveMap, KeepsTheOrderOfItsKeysAndCountsChanges)
{
    ReactiveMap<int, char> map;
    std::vector<int> counts;
    map.Count().Subscribe([&](int count) { counts.push_back(count); }).Detach();
    map.Set(7, 'a');
    map.Set(3, 'b');
    map.Set(7, 'c');
    EXPECT_THAT(map.Items(), ElementsAre(Pair(7, 'c'), Pair(3, 'b')));
    map.Remove(7);
    map.Remove(7);
    EXPECT_THAT(counts, ElementsAre(0, 1, 2, 1));
}
