/*
 * Gives each tab its index as key, and shows the page of the same index when that key comes back
 * from a tap.
 */
#include "game/ui/tab_pages.h"

#include "game/ui/tab.h"

namespace Orvane {

FIELDS(TabPages, Tabs, Pages)

void TabPages::OnCreate()
{
    for (std::size_t i = 0; i < Tabs.size(); ++i) {
        Tabs[i]->Initialize(static_cast<int>(i));
        Tabs[i]->SubscribeClickButton(ScreenBlock(), MenuButtonType::Tab);
        Tabs[i]->OnTap().Subscribe([this](int index) { Show(index); }).AddTo(this);
    }
}

void TabPages::Show(int index)
{
    // Needs at least as many tabs as pages. An index out of range leaves no page active.
    for (std::size_t i = 0; i < Pages.size(); ++i) {
        const bool isShown = static_cast<int>(i) == index;
        Tabs[i]->ChangeSelected(isShown);
        Pages[i]->SetActive(isShown);
    }
}

}
