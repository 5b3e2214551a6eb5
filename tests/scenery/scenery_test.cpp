/*
 * Checks the projection from world to screen and the order in which the things in a world are
 * drawn. Entities that append their names instead of painting turn a drawing pass into a string,
 * which is read again after a change of position, sorting order or active state.
 */
#include "engine/scenery/scenery.h"

#include <gtest/gtest.h>

#include "engine/render/canvas.h"
#include "engine/scenery/scenic.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace sample {

class Shown : public Scenic {
public:
    static inline std::string order;
    void Draw(Scenery&) override { order += Self().Name(); }
};
FIELDS(Shown, SortingOrder)

}

using namespace sample;

TEST(View, ShowsFeetHorizonAndBendWhereTheyAreWanted)
{
    const View view({.at = {0, 3, 0}}, {}, 375);
    const auto feet = view({0, 3, 0});
    EXPECT_NEAR(feet.at.x, 375, 0.01f);
    EXPECT_NEAR(feet.at.y, 925, 0.1f);
    EXPECT_NEAR(feet.scale, 88, 0.01f);
    EXPECT_NEAR(feet.far, 14, 0.001f);
    EXPECT_NEAR(view({0, 3, 1e6f}).at.y, 350, 0.5f);

    // The bends begin at 12 and 8, so a point at z 7 stays put and one at z 50 moves up the
    // screen.
    const View bent({}, {.across = 0.9f, .acrossFrom = 12, .down = -1.5f, .downFrom = 8}, 375);
    EXPECT_EQ(bent({1, 0, 7}).at, View({}, {}, 375)({1, 0, 7}).at);  // nothing near is bent
    EXPECT_LT(bent({0, 0, 50}).at.y, View({}, {}, 375)({0, 0, 50}).at.y);
}

TEST(Scenery, DrawsFromFarToNearAndKeepsTheOrderOfWhoRunsSideBySide)
{
    TestStage stage;
    const auto canvas = Canvas::InMemory(8, 8);
    Painter painter(*canvas, 1);
    const View view({}, {}, 375);
    const Light light;
    const auto order = [&] {
        Shown::order.clear();
        Scenery(painter, view, light).DrawAll(-6, 57);
        return Shown::order;
    };
    const auto put = [&](const char* name, float z) -> Entity& {
        auto& entity = stage.World().NewEntity(name);
        entity.Add<Shown>();
        entity.place.position.z = z;
        return entity;
    };
    auto& a = put("a", 2);
    auto& b = put("b", 2.02f);
    put("c", 30);
    // Behind the -6 at which drawing starts, so its name must not turn up.
    put("gone by", -7);
    EXPECT_EQ(order(), "cab");
    a.place.position.z = 1.95f;  // they tremble
    EXPECT_EQ(order(), "cab");
    // 0.02 and 0.07 apart were too little to swap the two; about half a unit is enough, and b now
    // comes before a as the farther one.
    a.place.position.z = 1.5f;
    EXPECT_EQ(order(), "cba");
    b.Get<Shown>()->SortingOrder = 1;
    EXPECT_EQ(order(), "cab");
    b.SetActive(false);
    EXPECT_EQ(order(), "ca");
}
