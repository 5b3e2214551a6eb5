/*
 * Plays the timeline of "Staged" in frames of 0.1 s and checks what it switches, plays and calls,
 * and when. A spy component writes down the calls it gets from events, markers and clips, so that
 * one string shows their order. The marker and the clip are the tests' own kinds, registered by
 * name.
 */
#include "engine/animation/timeline.h"

#include <gtest/gtest.h>

#include "engine/animation/animator.h"
#include "engine/core/text.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace staged {

class Spy : public Component, public MarkerReceiver {
public:
    std::string log;
    void Say(const std::string& text) { log += text + " "; }
    void OnNotify(const Marker& marker) override;
};
FIELDS(Spy)
EVENTS(Spy, Say)

struct SpyMarker : Marker {
    std::string Text;
};
// Registered while the program starts, so the name is known before a fixture loads its content.
FIELDS(SpyMarker, Text)
const bool isMarkerKnown = AddKind<Marker, SpyMarker>("SpyMarker");

// A marker of another kind would make this cast throw.
void Spy::OnNotify(const Marker& marker) { Say(dynamic_cast<const SpyMarker&>(marker).Text); }

struct SpyClip : ClipBehaviour {
    std::string Mark;
    int frames = 0;
    void OnStart(const Moment& moment) override { moment.object->Get<Spy>()->Say(Mark + "+"); }
    void OnFrame(const Moment&) override { ++frames; }
    void OnEnd(const Moment& moment) override
    {
        moment.object->Get<Spy>()->Say(Mark + "-" + std::to_string(frames) + "@" + Format("{0:0.0}", moment.share));
    }
};
FIELDS(SpyClip, Mark)
const bool isClipKnown = AddKind<ClipBehaviour, SpyClip>("SpyClip");

// Members are made in this order: the stage before Instantiate, and the room before what is looked
// up in it.
struct Directing : testing::Test {
    TestStage stage{EngineSettings{.content = "tests/animation/content"}};
    Entity& room = Instantiate("Staged");
    Ref<Timeline> timeline = room.Get<Timeline>();
    Ref<Spy> spy = room.Get<Spy>();
    Ref<Entity> light = room.Find("Light");

    void Run(int frames)
    {
        for (int i = 0; i < frames; ++i) stage.Frame(0.1);
    }
};

}

using namespace staged;

TEST_F(Directing, SwitchesPlaysAndCallsInTheOrderOfTime)
{
    Entity& guest = stage.World().NewEntity("guest");
    const auto heard = guest.Add<Spy>();
    timeline->Bind("Guest", &guest);
    EXPECT_THROW(timeline->Bind("Nobody", &guest), ArgumentException);
    int stopped = 0;
    timeline->OnStopped().Subscribe([&](Unit) { ++stopped; }).AddTo(stage);

    timeline->Play();
    EXPECT_FALSE(light->IsActive());
    Run(1);
    EXPECT_TRUE(room.Find("Figure")->Get<Animator>()->IsIn("Open"));
    Run(2);
    EXPECT_TRUE(light->IsActive());
    Run(3);
    EXPECT_FALSE(light->IsActive());
    EXPECT_EQ(heard->log, "guest ");
    Run(2);
    EXPECT_EQ(spy->log, "zoom+ first zoom-5@1.0 told ");
    EXPECT_EQ(stopped, 1);
    EXPECT_FALSE(timeline->IsPlaying());
}

TEST_F(Directing, EndsWhatItBeganWhenItIsStopped)
{
    timeline->Play();
    Run(3);
    room.SetActive(false);
    EXPECT_FALSE(timeline->IsPlaying());
    // It asks for IsActiveSelf because the room around the light is off, which would hide whether
    // the timeline switched the light itself back.
    EXPECT_FALSE(light->IsActiveSelf());
    EXPECT_EQ(spy->log, "zoom+ first zoom-3@0.5 ");
}
