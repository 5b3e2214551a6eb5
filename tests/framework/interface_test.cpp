/*
 * Checks the interface parts on a simulated screen: safe areas, cameras that canvases share or
 * create, buttons that block while busy, and streams that wait for motions, particles and fades.
 * The fixture offers one panel to attach components to, and a test sets the screen, passes frames
 * or seconds and then reads the result. Several streams start at the call and others only when
 * subscribed; the tests pin down which, since callers depend on it.
 */
#include <gtest/gtest.h>

#include "engine/ui/camera.h"
#include "engine/ui/display.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/ui_canvas.h"
#include "framework/app/application_settings.h"
#include "framework/ui/extensions.h"
#include "framework/ui/gui.h"
#include "framework/ui/ui_components.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_stage.h"

using namespace Brindle;

namespace sample {

struct SlowButton : UI::UIButton {
    int clicks = 0;
    // The click is counted at once, while the returned stream takes a second to end.
    Stream<Unit> OnClick() override { return ++clicks, Timer(1).ToUnit(); }
};
FIELDS(SlowButton)

struct Interface : testing::Test {
    TestStage stage{EngineSettings{.content = "tests/framework/content"}};
    Entity& panel = stage.World().NewEntity("panel");
    // Gives a device without notches: the safe area is the whole screen.
    void Show(Vector2 pixels) { Display::Current().SetDevice(pixels, {0, 0, pixels.x, pixels.y}, 100); }
};

}

using namespace sample;

TEST_F(Interface, PanelsStayClearOfNotchesAlsoWhenTheDeviceIsTurned)
{
    Display::Current().SetDevice({1080, 2340}, {0, 102, 1080, 2148}, 100);
    const Ref<Rectangle> rectangle = panel.Add<Rectangle>();
    panel.Add<UI::SafeArea>();
    // The safe area starts at 102 of 2340 pixels, which is 0.0436, and ends at 102 + 2148 = 2250,
    // which is 0.9615.
    EXPECT_NEAR(rectangle->LowerAnchor().y, 0.0436f, 1e-4f);
    EXPECT_NEAR(rectangle->UpperAnchor().y, 0.9615f, 1e-4f);
    Display::Current().SetDevice({2000, 1000}, {100, 0, 1900, 1000}, 100);
    // The component follows the changed screen with the next frame. Now the left edge is 100 /
    // 2000 = 0.05 and the right one (100 + 1900) / 2000 = 1.
    stage.Frame();
    EXPECT_EQ(rectangle->LowerAnchor(), Vector2(0.05f, 0));
    EXPECT_EQ(rectangle->UpperAnchor(), Vector2(1, 1));
}

TEST_F(Interface, CanvasesFindTheirCameraOrMakeIt)
{
    const Ref<UICanvas> canvas = panel.Add<UICanvas>();
    // Asked for twice, the camera must still be made only once.
    for (int i = 0; i < 2; ++i) panel.Add<UI::UINeedsMainCamera>();
    stage.Frame();
    EXPECT_EQ(stage.World().FindAll<Camera>().size(), 1u);
    EXPECT_EQ(canvas->Camera(), Camera::Main());
    EXPECT_EQ(canvas->PlaneDistance(), 100);
    Camera::Main()->Self().Destroy();
    stage.Frames(2);
    EXPECT_FALSE(canvas->Camera());

    auto& above = stage.World().NewEntity("above");
    above.Add<UICanvas>();
    for (auto* each : {&panel, &above}) each->Add<UI::UINeedsUICamera>();
    // Both canvases get one camera between them, already within Add and without a frame.
    const auto camera = canvas->Camera();
    EXPECT_EQ(above.Get<UICanvas>()->Camera(), camera);
    EXPECT_EQ(camera->Self().tag, "UICamera");
    EXPECT_EQ(std::tuple(camera->cullingMask, camera->isOrthographic, camera->depth), std::tuple(0x20u, true, -1.0f));
}

TEST_F(Interface, CanvasAndCameraFitTheReferenceResolution)
{
    panel.Add<UICanvas>();
    panel.Add<UI::ScalableCanvas>();
    const auto camera = stage.Clone<Camera>("Eye");
    Show({1080, 2340});
    stage.Frame();
    EXPECT_EQ(panel.Get<UICanvas>()->ReferenceSize(), Vector2(640, 1136));
    // This screen is narrower than 640 by 1136, so the width is kept and the height grows: 640 *
    // 2340 / 1080 is about 1387, half of it over 100 is 6.93.
    EXPECT_NEAR(camera->orthographicSize, 6.93f, 0.01f);
    Show({1536, 2048});
    stage.Frame();
    // This one is wider, so the reference height stays: 1136 / 2 / 100 = 5.68.
    EXPECT_NEAR(camera->orthographicSize, 5.68f, 1e-3f);
}

TEST_F(Interface, SignsTurnToTheCameraAndStayUpright)
{
    auto& eye = stage.World().NewEntity("eye");
    eye.tag = "MainCamera";
    eye.Add<Camera>();
    eye.place.position = {3, 4, 0};
    auto& sign = Instantiate("Sign");
    stage.Frame();
    // Seen from the origin, the camera stands at (3, 4, 0). The sign leaves out the height and
    // turns to (1, 0, 0); its child faces the camera fully, (3, 4, 0) / 5 = (0.6, 0.8, 0).
    EXPECT_NEAR((sign.place.Forward() - Vector3(1, 0, 0)).Length(), 0, 1e-5f);
    EXPECT_NEAR((sign.Child(0).place.Forward() - Vector3(0.6f, 0.8f, 0)).Length(), 0, 1e-5f);
}

TEST_F(Interface, AButtonWaitsForWhatItStarted)
{
    const Ref<Button> button = panel.Add<Button>();
    const auto slow = panel.Add<SlowButton>();
    button->Click();
    // The stream of the first click is still running, so this click is dropped and not kept for
    // later.
    button->Click();
    EXPECT_EQ(slow->clicks, 1);
    stage.Pass(1.1s);
    button->Click();
    EXPECT_EQ(slow->clicks, 2);
}

TEST_F(Interface, DevelopersButtonsShowAsLongAsSomebodyAsksForThem)
{
    int clicks = 0;
    // The button exists only as long as this call comes again each frame. It returns true for one
    // frame per tap, hence one click after three frames.
    auto asking =
        EveryFrame().Subscribe([&](Unit) { clicks += GUIExtention::Button({0.5f, 0, 0.5f, 0.1f}, "API テスト"); });
    stage.hand.Tap("API テスト/Button");
    stage.Frames(3);
    EXPECT_EQ(clicks, 1);
    const auto place = stage.World().Find<engine::Button>()->Get<Rectangle>()->ScreenArea();
    // The two rectangles count their height from opposite edges: 1 - 0 - 0.1 = 0.9.
    const auto pixels = GUIExtention::MakeRect(0.5f, 0.9f, 0.5f, 0.1f);
    EXPECT_NEAR(place.x, pixels.x, 1);
    EXPECT_NEAR(place.y, pixels.y, 1);
    asking.Dispose();
    stage.Frames(3);
    EXPECT_FALSE(stage.World().Find<engine::Button>());
}

TEST_F(Interface, AMotionIsAwaitedUntilItsStateIsLeft)
{
    const auto door = stage.Clone<Animator>("Door");
    SetActive(door, false);
    int starts = 0, ends = 0;
    door->OnStateEntered()
        .Subscribe([&](const Animator::Change& change) { starts += change.state == "Opening"; })
        .AddTo(stage);
    // Making the stream does nothing yet, and the door stays off through the next frame.
    // Subscribing switches it on and enters the state at once.
    const auto open = PlayAndWait(door, "Opening", 0, 0, true);
    stage.Frame();
    EXPECT_FALSE(door->Self().IsActive());
    open.Subscribe([&](const Ref<Animator>& played) { ends += played == door; }).AddTo(stage);
    EXPECT_TRUE(IsCurrentStateMatched(door, "Opening", 0));
    stage.Pass(0.4s);
    EXPECT_EQ(ends, 0);
    stage.Pass(0.2s);
    // With the last argument true the door is switched off again when the motion ends; the plain
    // call below leaves it on.
    EXPECT_EQ(std::tuple(starts, ends, door->Self().IsActive()), std::tuple(1, 1, false));

    stage.Run(PlayAndWait(door, "Opening"));
    EXPECT_TRUE(door->Self().IsActive());
}

TEST_F(Interface, ParticlesAreAwaitedUntilTheLastHasFaded)
{
    const Ref<ParticleSystem> particles = panel.Add<ParticleSystem>();
    particles->Duration = 0.5f;
    bool ended = false;
    PlayAndWait(particles, true).Subscribe([&](Unit) { ended = true; }).AddTo(stage);
    stage.Pass(0.6s);
    // After 0.6 s the system has stopped giving out particles, but those already in the air are
    // still awaited.
    EXPECT_FALSE(particles->IsPlaying());
    EXPECT_FALSE(ended);
    stage.Pass(1s);
    EXPECT_TRUE(ended);
}

TEST_F(Interface, StreamsFadeSwitchAndWrite)
{
    const Ref<Image> image = panel.Add<Image>();
    const auto fade = AlphaTo(image, 1, 0, 1);  // begins at the call
    EXPECT_EQ(image->Alpha(), 1);
    // The fade is already moving although nobody has subscribed; running it later waits only for
    // the rest.
    stage.Pass(0.5s);
    EXPECT_LT(image->Alpha(), 1);
    stage.Run(fade);
    EXPECT_EQ(image->Alpha(), 0);

    Subject<bool> shown;
    SubscribeToActive(shown, &panel).AddTo(stage);
    shown.OnNext(false);
    EXPECT_FALSE(panel.IsActive());

    LogLines log;
    // The lines below are wanted in the log, so the level is lowered before the stream runs.
    Logging::SetMinimumLevel(LogLevel::Debug);
    int sum = 0;
    Log(FromList<int>({1, 2}), [](int n) {
        return "{" + std::to_string(n) + "}";
    }).Subscribe([&](int n) {
          sum += n;
      }).AddTo(stage);
    // Logging passes the values on unchanged: 1 + 2 = 3, with one line for each.
    EXPECT_EQ(sum, 3);
    EXPECT_EQ(log.lines.size(), 2u);
    EXPECT_EQ(log.Last(), "{2}");
}

TEST_F(Interface, AListTellsItsTexts)
{
    const Ref<Dropdown> list = panel.Add<Dropdown>();
    list->SetOptions({"15歳以下", "16歳以上"});
    list->SetValue(1);
    EXPECT_EQ(GetSelectOptionText(*list), "16歳以上");
    EXPECT_EQ(GetOptionText(*list, 0), "15歳以下");
    // Two options have the indexes 0 and 1, so 2 is the first one out of range.
    EXPECT_THROW(GetOptionText(*list, 2), IndexOutOfRangeException);
}
