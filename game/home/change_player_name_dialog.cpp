#include "game/home/change_player_name_dialog.h"

#include "game/state/gv.h"
#include "game/state/user_config.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(ChangePlayerNameDialog, BASE(NameDialog))

// If it fails, the player reads why and may try another one.
Stream<Unit> ChangePlayerNameDialog::Keep(const std::string& name)
{
    return UserConfig::UpdateDisplayName(gv::Instance().CurrentUser.UserID(), name)
        .CatchAll([](const std::exception_ptr& error) {
            return std::optional(MessageBox::Error(error).Filter([](Unit) { return false; }));
        });
}

}
