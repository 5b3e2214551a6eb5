/*
 * Works the widgets of one form as a player would and compares what they show with what they tell.
 * The hand of the stage taps and types by name, while the tests of finer points put fingers and
 * keys into the input themselves. Streams are recorded from the moment of subscribing. Those
 * called Values begin with the present value, those called OnValueChanged only with the next
 * change.
 */
#include <gtest/gtest.h>

#include "engine/render/theme.h"
#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "tests/support/test_stage.h"

using namespace engine;

namespace {

struct Widgets : testing::Test {
    TestStage stage{EngineSettings{.content = "tests/ui/content"}};
    Entity& form = Instantiate("Form");
    template<class T> Ref<T> The(const char* name) { return form.Find(name)->Get<T>(); }

    // What a widget tells from now on.
    template<class T> std::shared_ptr<std::vector<T>> Hear(const Stream<T>& stream)
    {
        // Shared by the subscription and the test, so the list lives as long as either of them
        // needs it.
        const auto heard = std::make_shared<std::vector<T>>();
        stream.Subscribe([heard](const T& value) { heard->push_back(value); }).AddTo(stage);
        return heard;
    }
};

}

TEST_F(Widgets, HaveTheColoursOfTheTheme)
{
    EXPECT_EQ(The<Label>("Warning")->Color(), Theme::Instance().ColorOf("red"));  // a plain red has the same name
}

TEST_F(Widgets, ATextFieldTakesWhatItsFilterLetsThrough)
{
    const auto field = The<InputField>("Name");
    const auto changes = Hear(field->OnValueChanged());
    const auto ends = Hear(field->OnEndEdit());
    EXPECT_EQ(The<Label>("Name")->Text(), "なまえ");
    // The index is the place in the field, not in what was typed: without the x the last of the
    // six characters lands at 4 and just gets in.
    field->SetFilter([](const std::string&, int index, char32_t c) { return c == U'x' || index > 4 ? U'\0' : c; });
    stage.hand.Type("空x王国です", "Name");
    EXPECT_EQ(field->Text(), "空王国です");
    // Typing by the hand also ends the edit, which is why the field has to be tapped again before
    // the backspace.
    EXPECT_EQ(*ends, std::vector<std::string>{"空王国です"});
    stage.hand.Tap("Name");
    stage.hand.Press("backspace");
    EXPECT_EQ(changes->back(), "空王国で");
    field->SetPassword(true);
    // One mark for each of the four characters; only the label hides them, while Text goes on
    // giving what was written.
    EXPECT_EQ(The<Label>("Name")->Text(), "●●●●");

    stage.hand.Type("ひみつ", "Secret");
    EXPECT_EQ(The<InputField>("Secret")->Text(), "ひみつ");
    EXPECT_EQ(The<Label>("Secret")->Text(), "●●●");

    // Typing reaches only the field that is being edited; a tap elsewhere ends that.
    stage.hand.Tap("Sound");
    EXPECT_FALSE(field->IsEditing());
    Input::Current().Type("い");
    stage.Frame();
    EXPECT_EQ(field->Text(), "空王国で");
    // One end for the typing, one for the edit with the backspace.
    EXPECT_EQ(ends->size(), 2u);
}

TEST_F(Widgets, ATextFieldShowsWhatAnInputMethodIsStillAtWorkOn)
{
    const auto field = The<InputField>("Name");
    const auto label = The<Label>("Name");
    auto& input = Input::Current();
    stage.hand.Tap("Name");
    input.Type("空");
    input.Compose("おうこく");
    input.PressKey(Key::Return);  // it chooses a word, and neither ends the editing nor is seen by others
    stage.Frame();
    // The label already shows what is being composed, while the field holds only what has been
    // settled.
    EXPECT_EQ(label->Text(), "空おうこく");
    EXPECT_EQ(field->Text(), "空");
    EXPECT_FALSE(input.IsKeyDown(Key::Return));
    EXPECT_TRUE(field->IsEditing());
    input.Type("王国");
    // Composing ends with an empty text; only then does the return key belong to the field and end
    // the editing.
    input.Compose("");
    stage.hand.Press("return");
    EXPECT_EQ(label->Text(), "空王国");
    EXPECT_FALSE(field->IsEditing());

    // What a player writes is never taken for a tag.
    field->SetText("あ<size=1>い</size>");
    // Taken as tags, the text would shrink to two characters, one of them tiny. Shown as written
    // it has 17, which need more than 200.
    EXPECT_GT(label->TextSize().x, 200);

    // Who begins by code takes the keyboard from the one before.
    field->BeginEdit();
    const auto other = stage.World().NewEntity("Other", &form).Add<InputField>();
    other->BeginEdit();
    // Only one field is edited at a time, so the text that follows can't land in both.
    EXPECT_FALSE(field->IsEditing());
    input.Type("雲");
    stage.Frame();
    EXPECT_EQ(other->Text(), "雲");
}

// The recorded states begin with true, the tap adds false, and the silent change adds nothing. The
// click on a toggle that isn't interactable does nothing either, while SetIsOn by code still works
// and adds the last false.
TEST_F(Widgets, AToggleTellsItsStateAndThenItsChanges)
{
    const auto toggle = The<Toggle>("Sound");
    const auto states = Hear(toggle->Values());
    const auto changes = Hear(toggle->OnValueChanged());
    stage.hand.Tap("Sound");
    toggle->SetIsOnSilently(true);
    toggle->SetInteractable(false);
    toggle->PointerClick({});
    toggle->SetIsOn(false);
    EXPECT_EQ(*states, (std::vector<bool>{true, false, false}));
    EXPECT_EQ(*changes, (std::vector<bool>{false, false}));
}

TEST_F(Widgets, OneToggleOfAGroupIsOn)
{
    const auto a = The<Toggle>("A"), b = The<Toggle>("B");
    const auto group = The<ToggleGroup>("Group");
    stage.Frame();
    EXPECT_EQ(group->Active(), a);
    stage.hand.Tap("B");
    EXPECT_FALSE(a->IsOn());
    // Tapping the active one again doesn't switch it off, so the group is never left without one.
    stage.hand.Tap("B");  // it stays
    EXPECT_EQ(group->Active(), b);
}

// The values are 4 at first, 5 from the tap in the middle and 10 from the finger far beyond the
// end. The silent 2.4 becomes 2 and isn't told, but the new range from 5 to 8 lifts it to 5, and
// that is told.
TEST_F(Widgets, ASliderFollowsTheFingerWithinItsRange)
{
    const auto slider = The<Slider>("Volume");
    const auto values = Hear(slider->Values());
    stage.hand.Tap("Volume");
    const Rect area = The<Rectangle>("Volume")->ScreenArea();
    Input::Current().Press(1, area.Center());
    Input::Current().Move(1, {area.XMax() + 500, area.Center().y});
    stage.Frame();
    EXPECT_EQ(slider->Value(), 10);
    Input::Current().Release(1, {area.XMax() + 500, area.Center().y});
    slider->SetValueSilently(2.4f);
    EXPECT_EQ(slider->Value(), 2);
    slider->SetRange(5, 8);
    EXPECT_EQ(*values, (std::vector<float>{4, 5, 10, 5}));
}

// Told are only the 0 at the start and the 2 for the third row. Neither choosing the first again
// nor the new options add a value.
TEST_F(Widgets, ADropdownOpensItsListAboveAll)
{
    const auto choice = The<Dropdown>("Choice");
    const auto values = Hear(choice->Values());
    stage.hand.Tap("Choice");
    ASSERT_TRUE(choice->IsOpen());
    stage.hand.Tap("DropdownList/Rows/Option");  // the first, which is chosen already
    EXPECT_FALSE(choice->IsOpen());
    choice->Open();
    stage.Frame();
    form.Find("DropdownList/Rows")->Child(2).Get<Button>()->Click();
    EXPECT_EQ(choice->SelectedText(), "三");
    // The chosen index 2 doesn't exist among the new options, so the only one left is shown.
    choice->SetOptions({"四"});
    EXPECT_EQ(choice->SelectedText(), "四");
    EXPECT_EQ(*values, (std::vector<int>{0, 2}));
    EXPECT_EQ(The<Dropdown>("Beyond")->SelectedText(), "五");  // its template asks for one that isn't there
}
