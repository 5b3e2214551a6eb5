/*
 * Makes one placeholder menu per entry of Menus from a shared template; the entry Shop, for
 * example, becomes Menu_Shop.
 */
#include "game/home/coming_later.h"

#include "engine/object/template.h"
#include "engine/ui/label.h"

namespace Orvane {

FIELDS(ComingLaterMenu)

namespace ComingLater {

void AddMenus()
{
    for (const auto& [name, title] : Menus) {
        auto& menu = Instantiate("Home/ComingLater");
        menu.SetName(std::string("Menu_") + name);
        menu.Find("Title")->Get<Label>()->SetText(title);
    }
}

}

}
