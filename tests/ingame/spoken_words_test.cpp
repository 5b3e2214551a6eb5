/*
 * Puts pairs of world texts into a small scene and checks which of them SpokenWords silences, and
 * that a text moves out of the way of an open bubble. What decides is the styles of the two, the
 * distance between them and which came first. SpokenWords does its work as frames pass, so each
 * check comes after at least one frame.
 */
#include "game/ingame/spoken_words.h"

#include <gtest/gtest.h>

#include "engine/object/template.h"
#include "engine/scenery/camera_rig.h"
#include "engine/scenery/world_text.h"
#include "game/bosses/boss_lines.h"
#include "tests/support/test_stage.h"

using namespace Orvane;

namespace {

struct Talk : TestStage {
    Talk()
    {
        World().NewEntity("Eye").Add<engine::CameraBrain>();
        World().NewEntity("View").Add<engine::VirtualCamera>();
        World().NewEntity("Words").Add<SpokenWords>();
        // One frame with the cameras and SpokenWords in place, before any text exists.
        Frame();
    }
    engine::Ref<engine::WorldText> Say(const std::string& text, const std::string& style, const engine::Vector3& at)
    {
        // The entity bears the text itself as its name, and its place is set before the next frame
        // can look at it.
        const auto words = World().NewEntity(text).Add<engine::WorldText>();
        words->Text = text;
        words->Style = style;
        words->Place().SetWorldPosition(at);
        return words;
    }
};

}

TEST(SpokenWords, OnlyTheNewestStaysInAPlace)
{
    struct Case {
        const char* style;
        const char* later;
        float aside;
        bool isAtOnce, staysFirst, staysLater;
    };
    for (const auto& [style, later, aside, isAtOnce, staysFirst, staysLater] : {
             // Two shouts one unit apart leave the later one, and six units apart both stay.
             // Between a shout and a murmur the murmur stays, whether it comes second or first. A
             // damage text and a shout don't disturb each other.
             Case{"shout", "shout", 1, false, false, true},
             Case{"shout", "shout", 6, false, true, true},
             Case{"shout", "murmur", 1, true, false, true},
             Case{"murmur", "shout", 1, false, true, false},
             Case{"damage", "shout", 1, false, true, true},
         }) {
        Talk talk;
        const auto first = talk.Say("どすん！", style, {0, 1, 0});
        // Without this frame both texts are new to SpokenWords in the same one.
        if (!isAtOnce) talk.Frame();
        const auto second = talk.Say("ひらり！", later, {aside, 1, 0});
        talk.Frame();
        EXPECT_EQ(!first->IsSilent(), staysFirst) << style << ' ' << later << ' ' << aside;
        EXPECT_EQ(!second->IsSilent(), staysLater) << style << ' ' << later << ' ' << aside;
    }
}

TEST(SpokenWords, StepOffABubble)
{
    Talk talk;
    auto& bubble = engine::Instantiate("Run/Bubble");
    bubble.SetActive(true);
    const auto near = talk.Say("ぴくっ", "boom", {0, 1, 0});
    // Nine units to the side is too far for the bubble to matter, so this one must keep its
    // height.
    const auto far = talk.Say("ぽこん", "boom", {9, 1, 0});
    talk.Frames(2);
    EXPECT_FALSE(near->IsSilent());
    EXPECT_NE(near->Shift.y, 0);
    EXPECT_EQ(far->Shift.y, 0);
    // The shift isn't kept: one frame after the bubble has closed, the text is back where it was
    // put.
    bubble.Get<WorldBubble>()->Close();
    talk.Frame();
    EXPECT_EQ(near->Shift.y, 0);
}
