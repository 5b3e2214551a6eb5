/*
 * Shows the quests offered to a team as a scrolling list of cells, with a title above each tower.
 * When the list announces a group, Show clears the old content and builds cells from the template.
 * A cell holds its quest: pressing it stores the choice in the shared state and goes back, while
 * its info button opens the details. Both ways in which the list can announce a choice end in the
 * same Show.
 */
#include "game/quest/team_quest_menu.h"

#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/quest/quest_asset_loader.h"
#include "game/quest/team_quest_list.h"
#include "game/quest/view/quest_banner.h"
#include "game/quest/view/quest_detail_dialog.h"
#include "game/state/gv.h"
#include "game/ui/menu_transition_controller.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(TeamQuestCell, QuestBannerCell, QuestName, ConditionText, Button, InfoButton)
FIELDS(TeamQuestMenu, QuestList, Scroll, Contents, QuestTemplate, TowerTitleTemplate, EmptyObject, QuestDetailDialog)

// ---- A quest

void TeamQuestCell::Initialize(Orvane::ButtonBlock& buttonBlock)
{
    BindToOnClick(Button, buttonBlock, MenuButtonType::Common, [this] { return Choose(); }).AddTo(this);
    BindToOnClick(InfoButton, buttonBlock, MenuButtonType::Common, [this] {
        // The quest is read when the button is pressed, not when it is bound, so Initialize may
        // run before Show.
        _openInformation.OnNext(_quest);
    }).AddTo(this);
}

void TeamQuestCell::Show(const Quest::Models::QuestPtr& quest)
{
    _quest = quest;
    QuestBannerCell->UpdateContent(quest);
    QuestName->SetText(quest->Master->Name);
    const auto& conditions = quest->ReleaseConditions;
    InfoButton->Self().SetActive(conditions.IsUnlocked);
    ConditionText->SetText(conditions.IsUnlocked ? "" : conditions.Text);
}

// A locked one would send its own host out of the team as soon as he is ready.
Stream<Unit> TeamQuestCell::Choose()
{
    if (!_quest->ReleaseConditions.IsUnlocked) return MessageBox::Confirm("解放条件", _quest->ReleaseConditions.Text);
    // Both are set before the way back starts, so that the screen returned to can already read the
    // choice.
    gv::Instance().SelectedTeamQuest = _quest->Master;
    gv::Instance().SelectedQuestProperty.Set(_quest->Master);
    return MenuTransitionController::Instance().BackTransition();
}

// ---- All of them

Stream<ILoadableMenu::LoadList> TeamQuestMenu::GetPreLoaders()
{
    return Return(QuestListSceneLoader::GetPreLoaders(QuestListSceneLoader::OpenQuests(OrvaneDateTime::Now())));
}

void TeamQuestMenu::OnStart()
{
    QuestList->OnSelectedQuestMasters().Subscribe([this](const auto& quests) { Show(quests); }).AddTo(this);
    // The ID of the last quest is left aside, since this list starts at the top and has no place
    // to open on.
    QuestList->OnSelectedLastQuest().Subscribe([this](const auto& last) { Show(last.first); }).AddTo(this);
    QuestList->Initialize(ButtonBlock());
}

void TeamQuestMenu::Show(const AbstractQuestList::Quests& quests)
{
    for (const auto& former : Contents->ChildList()) former->Destroy();
    std::string tower;
    for (const auto& quest : quests) {
        const auto name = TeamQuestList::TowerOf(*quest);
        // A title is set where the name changes: floors of towers A, A, B get titles before the
        // first and the third. This needs the floors of a tower to stand together, or its title
        // would appear twice.
        if (name != tower) {
            tower = name;
            TemplateFactory::Clone<Label>(*TowerTitleTemplate, {.parent = Contents.Get()})->SetText(name);
        }
        Add(quest);
    }
    EmptyObject->SetActive(quests.empty());
    Scroll->ScrollToTop();
}

void TeamQuestMenu::Add(const Models::QuestPtr& quest)
{
    const auto cell = TemplateFactory::Clone<TeamQuestCell>(*QuestTemplate, {.parent = Contents.Get()});
    cell->Initialize(ButtonBlock());
    // Built here for each cell, so the lock and the conditions are those of the moment when the
    // list is shown.
    cell->Show(std::make_shared<const Quest::Models::Quest>(quest));
    // Subscribing without a handler is what sets the chain going; the opening of the dialog is its
    // whole effect. It is tied to the cell, not to the menu, so it ends with the cell when the
    // next group replaces it.
    cell->OnOpenInformation()
        .FlatMap([this](const auto& chosen) { return QuestDetailDialog->Open(chosen); })
        .Subscribe()
        .AddTo(*cell);
}

}
