#pragma once

#include "engine/ui/label.h"
#include "game/state/title_data.h"
#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class LayoutViewer;
class TabPages;

// Terms, legal notices, and what the player has bought.
class OthersMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
protected:
    void OnEnable() override;

private:
    Ref<Orvane::TabPages> TabPages;
};

// A page of it: the article of the category, drawn anew each time that the page is shown.
class OthersPage : public UIBase {
protected:
    void OnEnable() override;

private:
    OthersCategory Category = {};
    Ref<LayoutViewer> Viewer;
};

class PurchaseInformation : public UIBase {
protected:
    void OnEnable() override;

private:
    Ref<Label> PaidOrb, FreeOrb;
};

}
