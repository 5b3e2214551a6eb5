#include "game/home/coming_later.h"

#include "engine/object/template.h"
#include "engine/ui/label.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(ComingLaterMenu)

namespace ComingLater {

namespace {

Stream<Unit> Say(const char* what) { return MessageBox::Confirm("準備中", what); }

}

Stream<Unit> OpenInvitationDialogLobby() { return Say("フレンドと走れる日を、\nもう少しだけ待っていてください。"); }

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
