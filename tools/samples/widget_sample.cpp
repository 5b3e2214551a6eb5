/*
 * Fills a screen with made-up friends and connects its widgets with one another; nothing is asked
 * of a server or stored. OnCreate makes the rows and subscribes to every control, and from then on
 * Choose, Search and Say each turn one kind of input into what is shown. The rows are made once
 * and kept, so that a search only hides or shows them.
 */
#include "engine/object/template.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"

// A screen with one widget of each kind, to look at and to play a journey on.
namespace tools {

using namespace engine;

class SampleFriendRow : public Component {
public:
    Ref<Label> FriendName;
    Ref<Label> LastLogin;
    Ref<Button> SendButton;
};

class WidgetSample : public Component {
private:
    void OnCreate() override;
    void Choose(const Ref<Button>& tab);
    void Search(const std::string& text);
    void Say(const std::string& answer);

    Ref<Button> FriendTab;
    Ref<Button> SearchTab;
    Ref<Button> OptionTab;
    Ref<Entity> FriendPage;
    Ref<Entity> OptionPage;
    Ref<Entity> Rows;
    Ref<Entity> EmptyText;
    Ref<InputField> SearchField;
    Ref<Slider> MusicSlider;
    Ref<Label> MusicValue;
    Ref<Button> InviteButton;
    Ref<Entity> InviteDialog;
    Ref<Button> YesButton;
    Ref<Button> NoButton;
    Ref<Label> Title;
    std::vector<Ref<SampleFriendRow>> _rows;
};

FIELDS(SampleFriendRow, FriendName, LastLogin, SendButton)
FIELDS(WidgetSample, FriendTab, SearchTab, OptionTab, FriendPage, OptionPage, Rows, EmptyText, SearchField, MusicSlider,
       MusicValue, InviteButton, InviteDialog, YesButton, NoButton, Title)

void WidgetSample::OnCreate()
{
    static constexpr const char* names[] = {"ソラ", "ミオ", "レン", "ヒナ", "ゴウ",
                                            "コト", "ナギ", "ユズ", "トワ", "リク"};
    // Ten names serve for twenty rows, the second ten with a suffix: row 13 is "ヒナ・2", last seen 3
    // * 13 + 1 = 40 minutes ago.
    for (int i = 0; i < 20; ++i) {
        const auto row = Instantiate("Samples/FriendRow", Rows.Get()).Get<SampleFriendRow>();
        row->FriendName->SetText(names[i % 10] + std::string(i < 10 ? "" : "・2"));
        row->LastLogin->SetText(std::to_string(3 * i + 1) + "分前");
        // A greeting can be sent once for each row, as the button switches itself off. The
        // subscription belongs to the row's life, not to the screen's.
        row->SendButton->OnClick()
            .Subscribe([button = row->SendButton](Unit) { button->SetInteractable(false); })
            .AddTo(row->life);
        _rows.push_back(row);
    }
    for (const auto& tab : {FriendTab, SearchTab, OptionTab}) {
        // The tab is captured by value, since the list that the loop runs over is gone when
        // somebody clicks.
        tab->OnClick().Subscribe([this, tab](Unit) { Choose(tab); }).AddTo(this);
    }
    Choose(FriendTab);
    SearchField->OnValueChanged().Subscribe([this](const std::string& text) { Search(text); }).AddTo(this);
    // The cast drops the fraction: 79.9 is shown as 79.
    MusicSlider->Values().Subscribe([this](float value) { MusicValue->SetText(std::int64_t(value)); }).AddTo(this);
    InviteButton->OnClick().Subscribe([this](Unit) { InviteDialog->SetActive(true); }).AddTo(this);
    YesButton->OnClick().Subscribe([this](Unit) { Say("いってきます"); }).AddTo(this);
    NoButton->OnClick().Subscribe([this](Unit) { Say("ともだち"); }).AddTo(this);
}

void WidgetSample::Choose(const Ref<Button>& tab)
{
    for (const auto& one : {FriendTab, SearchTab, OptionTab}) one->SetSelected(one == tab);
    // The search tab has no page of its own and shows the friends too; only the option tab changes
    // the page.
    FriendPage->SetActive(tab != OptionTab);
    OptionPage->SetActive(tab == OptionTab);
}

void WidgetSample::Search(const std::string& text)
{
    bool isAny = false;
    for (const auto& row : _rows) {
        // Any part of a name will do: "ソラ" finds rows 0 and 10, and a cleared field finds all of
        // them.
        const bool fits = row->FriendName->Text().find(text) != std::string::npos;
        row->Self().SetActive(fits);
        isAny |= fits;
    }
    EmptyText->SetActive(!isAny);
}

void WidgetSample::Say(const std::string& answer)
{
    InviteDialog->SetActive(false);
    Title->SetText(answer);
}

}
