#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/ui/camera.h"
#include "engine/ui/display.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/ui_canvas.h"
#include "framework/app/application_settings.h"
#include "framework/prefs/i_player_prefs.h"
#include "framework/ui/extensions.h"
#include "framework/ui/ui_components.h"
#include "tests/support/test_stage.h"

using namespace Brindle;
using namespace Brindle::Host;

TEST(ScreenSettings, KnowsTheSizeOfEachDevice)
{
    using enum ScreenSettings::Pixels;
    const std::tuple<ScreenSettings::Pixels, Size> cases[] = {
        {iPhone, {320, 480}},
        {w320x480, {320, 480}},
        {iPhone_SE, {640, 1136}},
        {iPhone_8, {750, 1334}},
        {iPhone_13_mini, {1080, 2340}},
        {w1179x2556, {1179, 2556}},
        {iPad_Pro_12_9, {2048, 2732}},
        {static_cast<ScreenSettings::Pixels>(100), {320, 480}},
        {static_cast<ScreenSettings::Pixels>(-1), {320, 480}},
    };
    for (const auto& [device, size] : cases) EXPECT_EQ(ScreenSettings::GetSizeCore(device), size) << Name(device);
    EXPECT_EQ(ScreenSettings::GetSize(iPhone_X, ScreenSettings::Orientation::Landscape), (Size{2436, 1125}));
}

TEST(ApplicationSettings, ReadsItsFileAndShrinksOnWideScreens)
{
    TestStage stage;
    EXPECT_EQ(ApplicationSettings::Settings().Resolution(), (Size{750, 1334}));
    const auto upright = ScreenSettings::Orientation::Portrait;
    Display::Current().SetDevice({1080, 2340}, {}, 100);
    ApplicationSettings::SetResolution({640, 1136}, upright);
    EXPECT_EQ(Display::Current().Resolution(), Vector2(379, 673));
    Display::Current().SetDevice({600, 1000}, {}, 100);
    ApplicationSettings::SetResolution({640, 1136}, upright);
    EXPECT_EQ(Display::Current().Resolution(), Vector2(640, 1136));
    const auto summary = ApplicationSettings().Summary();
    EXPECT_NE(summary.find("    FPS=30(Enable)\n"), std::string::npos) << summary;
    EXPECT_NE(summary.find("    Resolution=Width=640, Height=1136,\n"), std::string::npos) << summary;
}

TEST(PlayerPrefs, TwoStoresAndAPropertyOverOne)
{
    TestStage stage;
    CachedPlayerPrefs plain;
    SecurePlayerPrefs secure;
    plain.SetInt("a", 5);
    EXPECT_EQ(secure.GetInt("a", 7), 7);
    EXPECT_THROW(plain.DeleteKey(""), ArgumentNullException);
    {
        StringPlayerPrefsProperty name("name", "ソラ");
        EXPECT_EQ(plain.GetString("name"), "ソラ");
        name.SetValue("カゼ");
    }
    EXPECT_EQ(plain.GetString("name"), "カゼ");
    const auto erase = plain.DeleteAllAsObservable();
    EXPECT_TRUE(plain.HasKey("a"));
    stage.Run(erase);
    EXPECT_FALSE(plain.HasKey("a"));
}

namespace sample {

struct SlowButton : UI::UIButton {
    int clicks = 0;
    Stream<Unit> OnClick() override { return ++clicks, Timer(1).ToUnit(); }
};
FIELDS(SlowButton)

}

TEST(UIComponents, FitCanvasesToCamerasAndScreens)
{
    TestStage stage;
    const auto before = SetLogSink([](LogLevel, std::string_view) {});
    Display::Current().SetDevice({1080, 2340}, {0, 102, 1080, 2148}, 100);
    auto& panel = stage.World().NewEntity("panel");
    const Ref<Rectangle> rectangle = panel.Add<Rectangle>();
    panel.Add<UICanvas>();
    panel.Add<UI::SafeArea>();
    EXPECT_NEAR(rectangle->LowerAnchor().y, 0.0436f, 1e-4f);
    EXPECT_NEAR(rectangle->UpperAnchor().y, 0.9615f, 1e-4f);

    panel.Add<UI::UINeedsMainCamera>();
    panel.Add<UI::UINeedsMainCamera>();
    stage.Frame();
    EXPECT_EQ(stage.World().FindAll<Camera>().size(), 1u);
    EXPECT_EQ(panel.Get<UICanvas>()->Camera(), Camera::Main());

    auto& clicked = stage.World().NewEntity("button");
    const Ref<Button> button = clicked.Add<Button>();
    const auto slow = clicked.Add<sample::SlowButton>();
    button->Click();
    button->Click();
    EXPECT_EQ(slow->clicks, 1);
    stage.Pass(1.1s);
    button->Click();
    EXPECT_EQ(slow->clicks, 2);
    SetLogSink(before);
}

TEST(Particles, AreWaitedForUntilTheLastHasFaded)
{
    TestStage stage;
    auto& sparks = stage.World().NewEntity("sparks");
    const Ref<ParticleSystem> particles = sparks.Add<ParticleSystem>();
    particles->Duration = 0.5f;
    bool ended = false;
    PlayAndWait(particles, true).Subscribe([&](Unit) { ended = true; }).AddTo(stage);
    stage.Pass(0.6s);
    EXPECT_FALSE(particles->IsPlaying());
    EXPECT_FALSE(ended);
    stage.Pass(1s);
    EXPECT_TRUE(ended);
}
