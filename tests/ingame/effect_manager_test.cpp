/*
 * Plays copies of one inactive particle effect through EffectManager and counts them under their
 * parent. A copy whose time is over is switched off but stays there, and a later play under the
 * same parent takes it up again. Time moves only through Run(), so each count belongs to a known
 * moment.
 */
#include "game/motions/effect_manager.h"

#include <gtest/gtest.h>

#include "engine/animation/particle_system.h"
#include "tests/support/test_stage.h"

using namespace Orvane;
using namespace engine;

namespace {

struct Effects : testing::Test {
    TestStage stage;
    EffectManager& effects = EffectManager::Instance();
    Entity& original = stage.World().NewEntity("original");
    Effects()
    {
        original.SetActive(false);
        original.Add<ParticleSystem>();
    }
    void Run(double seconds)
    {
        // The small margin keeps rounding from adding a frame: 0.7 seconds make 14 steps of 0.05.
        for (double t = 0; t < seconds - 0.001; t += 0.05) stage.Frame(0.05);
    }
    std::pair<int, int> Copies(const Entity& below) const  // all, and those that play
    {
        std::pair<int, int> count;
        for (const auto& system : below.GetAllInChildren<ParticleSystem>()) {
            // Copies bear the name of their original, which tells them from particle systems
            // nested inside them.
            if (system->Self().Name() != "original") continue;
            ++count.first;
            count.second += system->Self().IsActive();
        }
        return count;
    }
};

}

TEST_F(Effects, CopiesPlayForTheirTimeAndAreUsedAgain)
{
    auto& parent = stage.World().NewEntity("parent");
    effects.PlayEffect({1, 2, 3}, &original, 0.5f, &parent);
    effects.PlayEffect({0, 0, 0}, &original, 0.5f, &parent);
    EXPECT_EQ(Copies(parent), std::pair(2, 2));
    EXPECT_EQ(parent.Child(0).place.WorldPosition(), Vector3(1, 2, 3));
    Run(0.7);
    EXPECT_EQ(Copies(parent), std::pair(2, 0));
    // One of the two waiting copies is taken, so the total stays at 2 instead of growing to 3.
    effects.PlayEffect({4, 0, 0}, &original, 9, &parent);
    EXPECT_EQ(Copies(parent), std::pair(2, 1));
    EXPECT_TRUE(parent.Child(0).IsActive());
    Run(0.7);  // the first play's time holds
    EXPECT_EQ(Copies(parent), std::pair(2, 0));

    parent.DestroyNow();  // with those that wait
    auto& other = stage.World().NewEntity("other");
    effects.PlayEffect({}, &original, 0.5f, &other);
    EXPECT_EQ(Copies(other), std::pair(1, 1));

    effects.ResetPool();  // what plays ends by itself
    // After the reset the copy that still plays is no longer known to the pool, so this play makes
    // a second one.
    effects.PlayEffect({}, &original, 0.5f, &other);
    Run(0.7);
    EXPECT_EQ(Copies(other), std::pair(2, 0));
}

TEST_F(Effects, OneWithATailEndsWithItsLastParticle)
{
    auto& parent = stage.World().NewEntity("parent");
    // A looping effect would never end by itself. After 0.5 s it stops giving off particles, but
    // the copy stays active until the last of them is gone.
    original.Get<ParticleSystem>()->Loop = true;
    effects.PlayEffectEmitting({}, &original, 0.5f, &parent);
    Run(0.6);
    EXPECT_EQ(Copies(parent), std::pair(1, 1));
    EXPECT_FALSE(parent.Child(0).Get<ParticleSystem>()->IsPlaying());
    Run(1);
    EXPECT_EQ(Copies(parent), std::pair(1, 0));
}
