/*
 * Declares the mailbox screen, which refreshes itself when enabled and after each reply. Its
 * buttons start coroutines that share the stored letters.
 */
#pragma once

#include "engine/ui/list_view.h"
#include "engine/ui/scroll_view.h"
#include "game/data/server/mail.h"
#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class MailDialog;
class ReceivedDialog;

// The player's letters, the newest first, and what lies in them.
class MailMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
protected:
    void OnEnable() override;
    void OnStart() override;

private:
    using IDs = std::vector<std::string>;

    void Refresh();
    // The coroutines take their arguments by value, since they go on after the caller's own are
    // gone.
    Flow<Unit> OpenMail(UserMail mail);
    Flow<Unit> DeleteAll();
    Flow<Unit> ReceiveAll();
    Flow<Unit> ReceiveOne(std::string id);
    Flow<Unit> Arrive(Server::ReceiveMailAttachmentResponse reply, IDs asked);

    Ref<ScrollView> MailScroll;
    Ref<ListView> MailNodeParent;
    Ref<Entity> NoMailText;
    Ref<Button> AllOpenButton, DeleteAllReaded;
    // The member hides the class of the same name, hence the qualified type.
    Ref<Orvane::MailDialog> MailDialog;
    Ref<ReceivedDialog> RewardDialog;

    // Set by Refresh; the two buttons are bound to them.
    Property<bool> _canReceive, _canDelete;
};

}
