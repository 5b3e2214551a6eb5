#pragma once

#include "engine/core/geometry.h"
#include "engine/object/component.h"

namespace engine {

class Camera;

// The root of what is drawn on the screen. Canvases with a higher order lie above; among equals, the later one.
class UICanvas : public Component {
public:
    int Order() const { return _order; }
    void SetOrder(int order);

    // The size that is always shown whole, scaled to the screen; more shows where the shape differs. 0 is the design's.
    Vector2 ReferenceSize() const { return _referenceSize; }
    void SetReferenceSize(Vector2 size);

    // Kept for those who ask: an orthographic camera shows a canvas as the screen itself does.
    void SetCamera(const Ref<engine::Camera>& camera, float planeDistance);
    Ref<engine::Camera> Camera() const { return _camera; }
    float PlaneDistance() const { return _distance; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    int _order = 0;
    Vector2 _referenceSize;
    Ref<engine::Camera> _camera;
    float _distance = 100;
};

}
