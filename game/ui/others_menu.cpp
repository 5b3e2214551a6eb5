/*
 * Fills the pages anew whenever they are enabled: the menu goes back to its first tab, and an
 * article is laid out one frame later.
 */
#include "game/ui/others_menu.h"

#include "engine/core/text.h"
#include "game/state/gv.h"
#include "game/ui/layout_viewer.h"
#include "game/ui/tab_pages.h"

namespace Orvane {

FIELDS(OthersMenu, TabPages)
FIELDS(OthersPage, Category, Viewer)
FIELDS(PurchaseInformation, PaidOrb, FreeOrb)

void OthersMenu::OnEnable() { TabPages->Show(0); }

void OthersPage::OnEnable()
{
    // Pictures take their size from the page's, which is known with the next frame.
    NextFrame()
        .FlatMap([this](Unit) { return Viewer->CreateLayout(gv::Instance().GetOthersData(Category).Article); })
        .Subscribe()
        .AddTo(this);
}

void PurchaseInformation::OnEnable()
{
    // Read once per showing and not observed: a balance that changes while the page is open
    // appears when it is next enabled.
    const auto& orbs = gv::Instance().CurrentUser.Orb;
    PaidOrb->SetText(Format("{0:N0}個", orbs.Paid));
    FreeOrb->SetText(Format("{0:N0}個", orbs.FreeTotal()));
}

}
