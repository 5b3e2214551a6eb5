#pragma once

#include <memory>

#include "engine/rx/flow.h"
#include "framework/app/behaviour.h"

namespace engine {
class Animator;
}

namespace Orvane {

class Fader;

// Large words between two acts. Behind them the music changes and the white clears.
class Announcement : public BrindleBehaviour {
public:
    Flow<Unit> Show(Ref<Fader> white);  // that covers the screen

protected:
    struct Script {
        std::string show, hide;  // flags of the animator
        std::string state;       // in which the words have come
    };
    virtual Script Lines() const = 0;
    virtual void Begin() const {}
    virtual void ChangeMusic() const = 0;

    Ref<Animator> DirectionAnimator;
    float LoopTime = 1;  // seconds for reading
};

class AppearExtraBossDirector final : public Announcement {
    Script Lines() const override { return {"Warning_Show", "Warning_Hide", "Show_Warning"}; }
    void ChangeMusic() const override;
};

class BonusStageDirector final : public Announcement {
    Script Lines() const override { return {"Show", "Hide", "Show_BonusStage"}; }
    void Begin() const override;
    void ChangeMusic() const override;
};

}
