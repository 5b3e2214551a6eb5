/*
 * These tests cover the settings applied at the start of the application, the preference stores,
 * JSON conversion and the return of freed memory. Display, logging and preferences are reached
 * through static access, so a test sets the device it needs and builds a TestStage where frames or
 * streams have to run. Work handed out as a stream, such as erasing or exchanging a store, does
 * nothing until the stage runs it, and several checks stand just before and after that step.
 */
#include <gtest/gtest.h>

#include <unistd.h>

#include <fstream>

#include "engine/ui/camera.h"
#include "engine/ui/display.h"
#include "framework/app/application_settings.h"
#include "framework/app/json_serializer.h"
#include "framework/app/quality_management.h"
#include "framework/prefs/player_prefs.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_stage.h"

using namespace Brindle;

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
    // The device is wider than the 640 asked for, so both sides are multiplied by 640 / 1080: 640
    // becomes 379 and 1136 becomes 673, without fractions.
    EXPECT_EQ(Display::Current().Resolution(), Vector2(379, 673));
    Display::Current().SetDevice({600, 1000}, {}, 100);
    ApplicationSettings::SetResolution({640, 1136}, upright);
    // A device of 600 is narrower than 640, so the size is kept as asked and not enlarged.
    EXPECT_EQ(Display::Current().Resolution(), Vector2(640, 1136));
}

TEST(ApplicationSettings, AreAppliedInSilenceBeforeTheFirstScene)
{
    TestStage stage;
    LogLines log;
    Display::Current().SetDevice({640, 1280}, {}, 100);
    ApplicationSettings settings{.UseUICamera = true};
    settings.Initialize();
    EXPECT_EQ(Display::Current().FrameRate(), 30);
    EXPECT_FALSE(Display::Current().MaySleep());
    EXPECT_EQ(Display::Current().Resolution(), Vector2(640, 1136));
    EXPECT_EQ(log.lines.size(), 1u);  // that it is switched off
    // Initialize has left logging off, so it must be switched on before the summary can be
    // captured.
    settings.SetEnableLog(true);
    Logging::LogInformation(settings.Summary());
    // The aspects are height over width: 1136 / 640 = 1.775 for the resolution, 1280 / 640 = 2 for
    // the device.
    EXPECT_EQ(log.Last(), R"(Game Settinigs {
  Log Settings {
    Log Level=Information
  },
  Game Frame Settings {
    VSYNC=False,
    FPS=30(Enable),
  },
  Screen Settings {
    Sleep=Never,
    Referece Device=iPhone_SE,
    Resolution=Width=640, Height=1136,
    Safe Area=Width=640, Height=1136,
    Aspect=1.775,
    Device Aspect=2
  },
  UI Settings {
  },
})");

    // The camera appears after Initialize and is still adjusted within a frame: bit 5, 0x20,
    // leaves its mask and the other layers stay.
    auto& eye = stage.World().NewEntity("eye");
    eye.tag = "MainCamera";
    const Ref<Camera> camera = eye.Add<Camera>();
    stage.Frame();
    EXPECT_EQ(camera->cullingMask, ~0x20u);
}

TEST(PlayerPrefs, TwoStoresAndAPropertyOverOne)
{
    TestStage stage;
    CachedPlayerPrefs plain;
    SecurePlayerPrefs secure;
    plain.SetInt("a", 5);
    // The stores do not see each other's keys, so the secure one answers with the default.
    EXPECT_EQ(secure.GetInt("a", 7), 7);
    EXPECT_THROW(plain.DeleteKey(""), ArgumentNullException);
    {
        StringPlayerPrefsProperty name("name", "ソラ");
        // Creating the property has already put its default into the plain store.
        EXPECT_EQ(plain.GetString("name"), "ソラ");
        name.SetValue("カゼ");
    }
    // The store is asked after the property has gone, so this does not settle whether SetValue or
    // the destructor writes.
    EXPECT_EQ(plain.GetString("name"), "カゼ");
    const auto erase = plain.DeleteAllAsObservable();
    // Asking for the stream erases nothing yet; running it does.
    EXPECT_TRUE(plain.HasKey("a"));
    stage.Run(erase);
    EXPECT_FALSE(plain.HasKey("a"));
}

TEST(PlayerPrefs, GoThroughOneStoreThatCanBeExchanged)
{
    namespace Prefs = PlayerPrefsStaticInstance;
    TestStage stage;
    Prefs::SetBool("yes", true);
    // This number is far beyond 32 bits and must come back unchanged.
    Prefs::SetValue("ticks", -638'000'000'000'000'000);
    EXPECT_EQ(SecurePlayerPrefs().GetInt("yes"), 1);
    EXPECT_EQ(Prefs::GetValue("ticks", 0), -638'000'000'000'000'000);
    EXPECT_EQ(Prefs::GetValue("other", 7), 7);
    Prefs::SetInt("two", 2);
    // A stored number other than zero counts as true, and a missing key gives the default.
    EXPECT_TRUE(Prefs::GetBool("two") && Prefs::GetBool("other", true));
    Prefs::SetString("name", "ソラ");
    // A value that is there but is no number throws; the default is for missing keys.
    EXPECT_THROW(Prefs::GetValue("name", 0), FormatException);
    EXPECT_THROW(Prefs::DeleteKey(""), ArgumentNullException);

    const auto exchange = Prefs::Initialize(CachedPlayerPrefs());
    // Until the exchange has run, calls still go to the secure store, where the name was written.
    EXPECT_TRUE(Prefs::HasKey("name"));
    stage.Run(exchange);
    EXPECT_FALSE(Prefs::HasKey("name"));
    Prefs::SetFloat("volume", 0.5f);
    EXPECT_EQ(CachedPlayerPrefs().GetFloat("volume"), 0.5f);
    stage.Run(Prefs::DeleteAll());
    EXPECT_FALSE(Prefs::HasKey("volume"));
    // DeleteAll has emptied the current store alone; the one used before keeps its data.
    EXPECT_TRUE(SecurePlayerPrefs().HasKey("name"));
}

TEST(JsonSerializer, TurnsRecordsIntoTextAndBack)
{
    using Numbers = std::map<std::string, int>;
    EXPECT_EQ(JsonStaticSerializer::Serialize(Numbers{{"a", 1}}), R"({"a":1})");
    EXPECT_EQ(JsonStaticSerializer::Deserialize<Numbers>(R"({"a":1})").at("a"), 1);
    EXPECT_THROW(JsonStaticSerializer::Deserialize<Numbers>(R"({"a":"b"})"), FormatException);
}

#if !__has_feature(address_sanitizer)  // which keeps what was freed, to find who still uses it
TEST(QualityManagement, GivesFreedMemoryBackToTheDevice)
{
    const auto megabytes = [] {
        // The first two fields of statm are total and resident size, counted in pages. The product
        // with the page size is shifted by 20 bits to give megabytes.
        long all = 0, resident = 0;
        std::ifstream("/proc/self/statm") >> all >> resident;
        return resident * sysconf(_SC_PAGESIZE) >> 20;
    };
    std::vector<std::unique_ptr<std::string>> pieces(100'000);
    // At 1000 characters a string cannot lie inside its object, so each piece has its own heap
    // block, nearly 100 MB together. The limit of 50 below leaves room for what the allocator
    // keeps.
    for (auto& piece : pieces) piece = std::make_unique<std::string>(1000, 'x');
    const auto last = std::make_unique<std::string>(1000, 'x');  // above them, so that they don't go by themselves
    pieces.clear();
    const auto before = megabytes();
    QualityManagement::Refresh();
    EXPECT_LT(megabytes(), before - 50);
}
#endif
