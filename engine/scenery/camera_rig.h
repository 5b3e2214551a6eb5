#pragma once

#include <vector>

#include "engine/animation/ease.h"
#include "engine/object/entity.h"
#include "engine/scenery/view.h"

// Directs the eye on the world: virtual cameras each say how they would look at it, and the brain shows what the most
// important one says, gliding from one to the next.
namespace engine {

// Points through which a view travels.
class SmoothPath : public Component {
public:
    Vector3 PointAt(float share) const;  // 0..1 of the way, in the world

private:
    std::vector<Vector3> Points;  // from its object
};

class VirtualCamera : public Component {
public:
    int Priority = 10;                    // the highest wins; among equals the one switched on last
    Ref<Entity> Follow;                   // whose place shows at the feet's height
    Ref<Entity> LookAt;                   // what is brought to the middle, by shifting the lens
    engine::Eye Eye;                      // its `at` is added to what it follows
    Vector3 Following{0.3f, 0.3f, 0.4f};  // the part of its way that the eye goes too; upwards, above the ground
    float Width = 0;                      // units of the world that show side by side there; 0: as the eye says
    Ref<SmoothPath> Path;                 // on which it travels instead of following
    float PathPosition = 0;               // 0..1

    virtual engine::Eye Now() const;

protected:
    void OnEnable() override;

private:
    friend class CameraBrain;
    int _switchedOn = 0;
};

// Shows a mixture of what the virtual cameras below it say.
class MixingCamera : public VirtualCamera {
public:
    float Weight(std::size_t child) const { return child < Weights.size() ? Weights[child] : 0; }
    void SetWeight(std::size_t child, float weight);

    engine::Eye Now() const override;

private:
    std::vector<float> Weights{1};
};

ENUM(BlendStyle, Cut, EaseInOut, EaseIn, EaseOut, Linear)

// The eye of the scene. It lives on the main camera's object; while that is switched off, nothing of the world shows.
class CameraBrain final : public Component {
public:
    static Ref<CameraBrain> Main();  // the active one

    BlendStyle DefaultStyle = BlendStyle::EaseInOut;
    float DefaultTime = 0.5f;
    float GroundHeight = 0;  // below what is followed, as far as whoever knows the ground has said it

    Ref<VirtualCamera> Active() const { return _active; }
    bool IsBlending() const { return _share < 1; }
    const Eye& Now() const { return _now; }        // with all that shakes it
    Vector3 ToScreen(const Vector3& point) const;  // pixels from the lower left corner; z is the distance

private:
    void OnLateUpdate() override;
    Ref<VirtualCamera> MostImportant() const;

    Ref<VirtualCamera> _active;
    Eye _from;   // where the present blend began
    Eye _still;  // before it is shaken
    Eye _now;
    float _share = 1;  // of the blend's time
};

}
