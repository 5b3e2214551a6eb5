/*
 * Switches between the panels of a menu and colours the chosen tab's button.
 */
#include "tools/debugger/debugger_main.h"

#include "engine/ui/graphic.h"
#include "tools/debugger/debugger_manager.h"

namespace Orvane {

FIELDS(DebuggerMain, CloseButton, MainSelect, SubSelection, NormalButtonColor, SelectedButtonColor)

void DebuggerMain::OnStart()
{
    CloseButton->OnClick().Subscribe([](Unit) { DebuggerManager::Instance().CloseDebugger(); }).AddTo(this);
    for (std::size_t tab = 0; tab < MainSelect.size(); ++tab) {
        MainSelect[tab]->OnClick().Subscribe([this, tab](Unit) { Press(tab); }).AddTo(this);
    }
}

void DebuggerMain::Press(std::size_t tab)
{
    // With tab 2 open, pressing 2 gives None and just hides it; pressing 1 hides 2, then shows 1.
    const auto before = std::exchange(_nowSelect, _nowSelect == tab ? None : tab);
    if (before != None) Choose(before, false);
    if (_nowSelect != None) Choose(_nowSelect, true);
}

void DebuggerMain::Choose(std::size_t tab, bool isChosen)
{
    if (const auto ground = MainSelect[tab]->Get<engine::Graphic>()) {
        ground->SetColor(isChosen ? SelectedButtonColor : NormalButtonColor);
    }
    // A tab without a panel only changes its colour.
    if (tab < SubSelection.size()) SubSelection[tab]->SetActive(isChosen);
}

}
