/*
 * Keeps a canvas's settings and tells the shared Layout how far a change reaches: order, enabling
 * and disabling report a changed tree, the reference size a changed layout, the camera nothing.
 */
#include "engine/ui/ui_canvas.h"

#include "engine/ui/camera.h"
#include "engine/ui/layout.h"

namespace engine {

FIELDS(UICanvas, _order, _referenceSize, _camera, _distance)

void UICanvas::SetOrder(int order)
{
    _order = order;
    Layout::Current().TreeChanged();
}
void UICanvas::SetReferenceSize(Vector2 size)
{
    _referenceSize = size;
    Layout::Current().Changed();
}
void UICanvas::SetCamera(const Ref<engine::Camera>& camera, float planeDistance)
{
    _camera = camera;
    _distance = planeDistance;
}

void UICanvas::OnEnable() { Layout::Current().TreeChanged(); }
void UICanvas::OnDisable() { Layout::Current().TreeChanged(); }

}
