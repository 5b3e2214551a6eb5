#include "game/options/option_menu.h"

#include "game/state/gv.h"
#include "game/ui/tab_pages.h"

namespace Orvane {

FIELDS(OptionMenu, TabPages)

namespace {

int PageOf(const std::string& name)
{
    if (name == SceneParameter::Option_Data) return 1;
    if (name == SceneParameter::Option_Account) return 2;
    return 0;
}

}

void OptionMenu::OnEnable() { TabPages->Show(PageOf(gv::Instance().SceneParameter.GetOptionParameter())); }

}
