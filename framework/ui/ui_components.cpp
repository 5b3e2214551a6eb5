/*
 * Small behaviours that tie interface objects and cameras to the screen, to the scene's cameras
 * and to the application's reference resolution. They look up the component they drive on their
 * own object. Changes that come later are followed in two ways: by subscriptions to observed
 * values, which AddTo(this) ends with the behaviour, or by working the result out anew in
 * OnUpdate. A camera that a canvas lacks is made here and tagged with its name.
 */
#include "framework/ui/ui_components.h"

#include "engine/app/engine.h"
#include "engine/ui/camera.h"
#include "engine/ui/display.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/ui_canvas.h"
#include "framework/app/application_settings.h"
#include "framework/core/logging.h"
#include "framework/rx/observable.h"

namespace Brindle::Host::UI {

FIELDS(UIText)
FIELDS(UINeedsMainCamera, distance)
FIELDS(UINeedsUICamera, distance, depth)
FIELDS(SafeArea)
FIELDS(ScalableCanvas)

void UIButton::OnCreate()
{
    const auto button = Component();
    button->OnClick()
        .Subscribe([this, button](Unit) {
            if (!button->IsInteractable()) return;
            // Locked before OnClick() is called, so a press that comes while its stream still runs
            // stops at the check above.
            button->SetInteractable(false);
            OnClick()
                .Finally([button] {
                    // Finally also runs when the stream fails, so an error doesn't leave the
                    // button locked. The button may be gone by then, hence the check.
                    if (button) button->SetInteractable(true);
                })
                .Subscribe()
                .AddTo(this);
        })
        .AddTo(this);
}

namespace {

Ref<Camera> MakeCamera(const std::string& name)
{
    auto& entity = World::Current().NewEntity(name);
    // The tag is what FindByTag searches by: the next canvas that needs the UI camera gets this
    // one and makes no second.
    entity.tag = name;
    return entity.Add<Camera>();
}

}

void UINeedsMainCamera::OnCreate()
{
    if (Camera::Main()) return;
    Logging::LogInformation("UINeedsMainCamera::Awake: メインカメラが存在しないため作成します。");
    MakeCamera("MainCamera");
}

void UINeedsMainCamera::OnStart()
{
    const auto show = [this](const Ref<Camera>& camera) {
        Self().Get<UICanvas>()->SetCamera(camera, static_cast<float>(distance));
    };
    // Set once directly, so the canvas has its camera from the start; the subscription below takes
    // care of later changes.
    show(Camera::Main());
    Observable::ObserveEveryValueChanged([] { return Camera::Main(); }).Subscribe(show).AddTo(this);
}

void UINeedsUICamera::OnCreate()
{
    // A subclass that answers false here leaves both canvas and cameras untouched.
    if (!IsNeeded()) return;
    const auto found = World::Current().FindByTag("UICamera");
    Ref<Camera> camera;
    if (found.empty()) {
        Logging::LogInformation("UINeedsUICamera::Awake: UI カメラが存在しないため作成します。");
        camera = MakeCamera("UICamera");
    } else {
        camera = found.front()->GetOrAdd<Camera>();
    }
    // These settings go to a camera that was found as well as to a new one, so with several such
    // canvases the last one created decides the depth.
    camera->clearsToColor = true;
    // Only bit 5 is set, so the camera draws layer 5 and nothing else.
    camera->cullingMask = 1u << 5;
    camera->isOrthographic = true;
    camera->depth = depth;
    Self().Get<UICanvas>()->SetCamera(camera, static_cast<float>(distance));
}

void SafeArea::OnCreate()
{
    Adjustment();
    Observable::ObserveEveryValueChanged([] {
        return Display::Current().Orientation();
    }).Subscribe([this](Orientation) {
          Adjustment();
      }).AddTo(this);
}

void SafeArea::Adjustment()
{
    const auto area = Display::Current().SafeArea();
    const auto pixels = Display::Current().Pixels();
    Logging::LogInformation(
        "SafeArea::Adjustment: Root={0}, Name={1}, SafeArea={2}", Self().Root().Name(), Self().Name(),
        Format("(x:{0:F2}, y:{1:F2}, width:{2:F2}, height:{3:F2})", area.x, area.y, area.width, area.height));
    const auto rectangle = Self().Get<Rectangle>();
    // Anchors are shares of the screen: on 2000 pixels of height, an area from y 100 to 1900 gives
    // 0.05 to 0.95. With no size offset the rectangle then matches the area exactly.
    rectangle->SetAnchors({area.x / pixels.x, area.y / pixels.y}, {area.XMax() / pixels.x, area.YMax() / pixels.y});
    rectangle->SetSizeOffset({0, 0});
}

void ScalableCanvas::OnStart()
{
    Self().Get<UICanvas>()->SetReferenceSize(ApplicationSettings::Settings().Resolution());
}

}

namespace Brindle::Host {

FIELDS(Billboard, target, enableVerticalRoration)
FIELDS(CameraOrthographicSize, origin, pixelPerUnit, target)

void Billboard::OnStart()
{
    // Fills in only a target that wasn't set, and keeps the camera that is the main one at this
    // moment.
    if (const auto camera = Camera::Main(); camera && !target) target = &camera->Self();
}

void Billboard::OnUpdate()
{
    if (!target) return;
    const auto own = Place().WorldPosition();
    auto point = target->place.WorldPosition();
    // With both points at one height the direction is level, so the object turns about the
    // vertical axis alone.
    if (!enableVerticalRoration) point.y = own.y;
    Place().SetWorldRotation(Quaternion::LookRotation(point - own));
}

void CameraOrthographicSize::OnUpdate()
{
    if (!target) target = Self().Get<Camera>();
    const auto& settings = ApplicationSettings::Settings();
    const float reference = settings.Aspect(), screen = ApplicationSettings::DeviceAspect();
    // Both widens the view only where the factor is at least 1, so it never gets smaller than the
    // reference; Width applies the factor either way, Height not at all. With a height of 1920,
    // 100 pixels per unit and aspects of 1.5 and 2 (screen), 9.6 becomes 12.8.
    const bool fitsWidth = origin == OriginType::Width || (origin == OriginType::Both && reference <= screen);
    target->orthographicSize =
        settings.Resolution().Height / pixelPerUnit * 0.5f * (fitsWidth ? screen / reference : 1);
}

}
