#pragma once

#include <string>

#include "engine/scenery/environment.h"
#include "engine/scenery/view.h"
#include "engine/ui/graphic.h"
#include "framework/names.h"

namespace Orvane {

// The run as one sees it: sky, what drifts by, the ground, and all that stands on it. The scene's camera brain says how
// one looks, its environment in which light; a new one comes gently.
class RunView : public Graphic {
public:
    RunView() { _touch = false; }

    void SetStageRoot(const Ref<Entity>& root) { StageRoot = root; }  // the course, which moves past the eye

    void Draw(Painter& painter, const Rect& area) override;

protected:
    void OnUpdate() override;

private:
    float Travelled() const;
    bool IsReady(Painter& painter, const Rect& area);
    void DrawSkies(Painter& painter, const Rect& area) const;
    void DrawWorld(Painter& painter, float middle) const;

    Ref<Entity> StageRoot;
    float ChangeTime = 1;  // seconds that a new light takes

    Air _air;
    std::string _sky, _skyBefore;  // none before the first frame
    bool _isOpen = false;          // all drawings of the beginning are made
    float _change = 1;             // how much of the present sky has come
    float _travelled = 0;          // as of the last frame
    float _wind = 0;               // 0..1
};

}
