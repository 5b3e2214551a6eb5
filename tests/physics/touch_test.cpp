/*
 * Tests who is told when colliders begin, go on and cease to touch. Feelers write each call into
 * one shared string, with + for enter, = for stay and - for exit, so a comparison checks the order
 * of the calls as well as their number. StepAndTell clears that string, runs one step and returns
 * what was written. The fixture's attack and foe overlap from the start, so the first step already
 * tells of a touch.
 */
#include <gtest/gtest.h>

#include "tests/support/physics_stage.h"

using namespace engine;

namespace {

std::string told;

class Feeler final : public Component {
public:
    std::function<void(const Touch&)> onEnter;

protected:
    void Say(const char* what, const Touch& touch) { told += Self().Name() + what + touch.other->Self().Name() + " "; }
    void OnTriggerEnter(const Touch& touch) override
    {
        Say("+", touch);
        // The line is written before the hook runs, so it is there even if the hook destroys one
        // of the two.
        if (onEnter) onEnter(touch);
    }
    void OnTriggerStay(const Touch& touch) override { Say("=", touch); }
    void OnTriggerExit(const Touch& touch) override { Say("-", touch); }
};

}

FIELDS(Feeler)

namespace {

// An enemy's box, and a hero whose attack hangs below it.
struct CollisionTest : testing::Test, PhysicsStage {
    // These are made in the order they are declared: the attack needs the hero as its parent, and
    // the feelers need the objects they sit on.
    Entity& hero = Make("hero", {});
    Ref<Body> body = hero.Add<Body>();
    BoxCollider& attack = MakeBox("attack", {}, {1, 1, 1}, party, &hero);
    BoxCollider& foe = MakeBox("foe", {0.5f, 0, 0}, {1, 1, 1}, enemy);
    Ref<Feeler> heroFeels = hero.Add<Feeler>(), foeFeels = foe.Self().Add<Feeler>();

    CollisionTest()
    {
        attack.isTrigger = true;
        // Touches between these two layers have to be allowed first. Their boxes overlap by half a
        // unit.
        physics.LetTouch(party, enemy);
        told.clear();
    }
    std::string StepAndTell()
    {
        told.clear();
        Step();
        return told;
    }
};

}

TEST_F(CollisionTest, BothObjectsAndTheOneThatCarriesTheColliderAreTold)
{
    attack.Self().Add<Feeler>();
    // The attack's touch also goes to the hero, whose body carries it, but the foe hears of the
    // attack and not of the hero. All enters come before the first stay, and both come in the same
    // step.
    EXPECT_EQ(StepAndTell(), "attack+foe hero+foe foe+attack attack=foe hero=foe foe=attack ");
    EXPECT_EQ(StepAndTell(), "attack=foe hero=foe foe=attack ");
    body->PlaceAt({5, 0, 0});
    // An exit is told once, in the first step after they part, and takes the place of the stay.
    EXPECT_EQ(StepAndTell(), "attack-foe hero-foe foe-attack ");
    EXPECT_EQ(StepAndTell(), "");
}

TEST_F(CollisionTest, WhatIsSwitchedOffDoesNotExitAndEntersAnew)
{
    Step();
    attack.Self().SetActive(false);
    EXPECT_EQ(StepAndTell(), "");
    attack.Self().SetActive(true);
    EXPECT_EQ(StepAndTell(), "hero+foe foe+attack hero=foe foe=attack ");
    // The pair looks the same in both steps, yet it must count as new, so comparing which
    // colliders overlap wouldn't be enough.
    attack.SetEnabled(false);  // off and on between two steps
    attack.SetEnabled(true);
    EXPECT_EQ(StepAndTell(), "hero+foe foe+attack hero=foe foe=attack ");
    foe.Self().Destroy();
    Frame(0);
    EXPECT_EQ(StepAndTell(), "");
}

TEST_F(CollisionTest, OnlyLayersThatMayAndOnlyIfOneIsATrigger)
{
    attack.isTrigger = false;
    EXPECT_EQ(StepAndTell(), "");
    attack.isTrigger = true;
    // Layers and the trigger flag are changed between steps and hold from the next step on. No
    // touch was allowed between party and ground.
    foe.Self().layer = ground;
    EXPECT_EQ(StepAndTell(), "");
    foe.Self().layer = enemy;
    EXPECT_EQ(StepAndTell(), "hero+foe foe+attack hero=foe foe=attack ");
}

// A hook may do anything; nobody hears of what no longer is.
TEST_F(CollisionTest, WhoIsToldMayEndTheOther)
{
    auto& second = MakeBox("second", {-0.5f, 0, 0}, {1, 1, 1}, enemy);
    second.Self().Add<Feeler>();
    heroFeels->onEnter = [&](const Touch& touch) {
        // In the second step this hook runs again for "second". Returning here keeps it from
        // reaching for the foe, which is gone by then.
        if (touch.other->Self().Name() != "foe") return;
        foe.Self().DestroyNow();
        second.SetEnabled(false);
    };
    // The foe's own enter, both stays and everything about "second" were still to come when the
    // hook ran, and all are dropped.
    EXPECT_EQ(StepAndTell(), "hero+foe ");
    second.SetEnabled(true);
    EXPECT_EQ(StepAndTell(), "hero+second second+attack hero=second second=attack ");
}
