/*
 * Tries the debug menu by itself, without a run: its tabs, its log lines and the state that its
 * form puts together. A fixture opens the menu for each of these tests, which then use it by touch
 * or set its widgets directly and read the result from the screen or from the menu's event. The
 * sizes shown by DebugStats are tested as plain text, without a stage.
 */
#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/toggle.h"
#include "tests/support/game_stage.h"
#include "tools/debugger/debug_stats.h"
#include "tools/debugger/debugger_manager.h"

using namespace Orvane;

namespace {

// The constructor opens the menu with F1, with two frames before it for the scene to settle and
// two after it for the menu to appear. The stage is declared before the menu, so it is built first
// and stands when Instance() is asked.
class DebugMenu : public testing::Test {
protected:
    DebugMenu()
    {
        stage.Frames(2);
        engine::Input::Current().PressKey(engine::Key::F1);
        stage.Frames(2);
    }
    template<class T> engine::Ref<T> Find(const char* name) { return menu.Self().Find(name)->Get<T>(); }

    GameStage stage;
    DebuggerManager& menu = DebuggerManager::Instance();
};

}

// A tab replaces the panel of the one before, and a second tap on the same tab closes its panel
// again.
TEST_F(DebugMenu, ShowsOnePanelAtATime)
{
    const auto isShown = [&](const char* panel) { return menu.Self().Find(panel)->IsActive(); };
    stage.hand.Tap("Tab2");
    EXPECT_TRUE(isShown("SubSelection/自分"));
    stage.hand.Tap("Tab4");
    EXPECT_FALSE(isShown("SubSelection/自分"));
    EXPECT_TRUE(isShown("SubSelection/敵"));
    stage.hand.Tap("Tab4");
    EXPECT_FALSE(isShown("SubSelection/敵"));
    stage.hand.Tap("DebuggerObject/CloseButton");
    EXPECT_FALSE(isShown("DebuggerObject"));
}

TEST_F(DebugMenu, KeepsTheLatestLineOfEachName)
{
    Find<engine::Toggle>("LogButton/Toggle")->SetIsOn(true);
    // The second text for 速さ takes the place of the first, so four messages make three lines. The
    // last number ranks them: 先頭 with 10 stands above 速さ with 1. A warning of the engine arrives
    // here as well, under a name of its own.
    DebuggerManager::OutputLog("速さ", "1", engine::Color::White, 2, 1);
    DebuggerManager::OutputLog("先頭", "はい", engine::Color::White, 1, 10);
    DebuggerManager::OutputLog("速さ", "2", engine::Color::White, 5, 1);
    engine::LogWarning("雨です");
    stage.Frame();
    const auto lines = [&] {
        std::vector<std::string> shown;
        for (const auto& text : menu.Self().Find("TextParent")->GetAllInChildren<engine::Label>(false)) {
            shown.push_back(text->Text());
        }
        return shown;
    };
    EXPECT_EQ(lines(), (std::vector<std::string>{"先頭 : はい", "速さ : 2", "HostWarning : 雨です"}));
    // A little more than the 1 second that 先頭 was given; 速さ got 5 with its second text and stays.
    stage.Pass(1.1s);
    EXPECT_EQ(lines().size(), 2u);
}

TEST_F(DebugMenu, MakesTheStateThatIsChosen)
{
    std::vector<StateSerializeObject> states;
    // Subscribed before the button is tapped, as the event isn't kept for latecomers; the stage
    // ends the subscription.
    menu.OnApplyAllBoss().Subscribe([&](const StateSerializeObject& state) { states.push_back(state); }).AddTo(stage);
    stage.hand.Tap("Tab5");
    // Option 2 is the target that makes the menu send through OnApplyAllBoss.
    Find<engine::Dropdown>("TargetTypeDropDown")->SetValue(2);
    // The enum's number serves as the option's index, so the dropdown must list the types in the
    // order of the enum. The same goes for the next one.
    Find<engine::Dropdown>("StateTypeDropDown")->SetValue(static_cast<int>(StateType::BadStatus));
    Find<engine::Dropdown>("ParamTypeDropDown")->SetValue(static_cast<int>(BadStatusType::Freeze));
    stage.hand.Type("2.5", "TimeInput");
    Find<DebugSelectSlider>("SuccessRateInput")->SetValue(0.25f);
    stage.hand.Tap("ApplyButton");
    ASSERT_EQ(states.size(), 1u);
    EXPECT_EQ(states[0].StateType, StateType::BadStatus);
    EXPECT_EQ(states[0].ParamType, static_cast<int>(BadStatusType::Freeze));
    EXPECT_EQ(states[0].Time, 2.5f);
    // The rate is kept in ten-thousandths: 0.25 on the slider becomes 2500.
    EXPECT_EQ(states[0].SuccessRate, 2500);
}

// Both sides of the first border are tried: 1023 is still in bytes, 1024 is 1.0KB. Gigabytes get
// two decimals, the units below them one.
TEST(DebugStats, TellSizesAsPeopleReadThem)
{
    EXPECT_EQ(DebugStats::SizeToString(1023), "1023byte");
    EXPECT_EQ(DebugStats::SizeToString(1024), "1.0KB");
    EXPECT_EQ(DebugStats::SizeToString(1 << 20), "1.0MB");
    EXPECT_EQ(DebugStats::SizeToString(1 << 30), "1.00GB");
}
