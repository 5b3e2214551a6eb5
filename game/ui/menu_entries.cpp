/*
 * Binds the buttons for service pages, account deletion and the return to the title. The page
 * addresses are read from the shared state at the press, not at the start.
 */
#include "game/ui/menu_entries.h"

#include "engine/ui/button.h"
#include "game/state/gv.h"
#include "game/ui/delete_account_dialog.h"
#include "game/ui/message_box.h"
#include "game/ui/navigation.h"
#include "game/ui/outside_pages.h"

namespace Orvane {

FIELDS(MenuEntries, TitleButton, DeleteAccountButton, FAQButton, PrivacyPolicyButton, DeleteAccountDialog)

void MenuEntries::OnStart()
{
    Bind(TitleButton, MenuButtonType::OpenWindow, &ReturnToTitle);
    Bind(DeleteAccountButton, MenuButtonType::OpenWindow, [this] { return DeleteAccountDialog->Open(); });
    Bind(FAQButton, MenuButtonType::OpenWindow, [] { return OpenOutside(gv::Instance().FAQURL); });
    Bind(PrivacyPolicyButton, MenuButtonType::OpenWindow, [] { return OpenOutside(gv::Instance().PrivacyPolicyURL); });
}

Stream<Unit> ReturnToTitle()
{
    gv::Instance().NoCheckLeaveHome = true;
    // Consent yields nothing when the player refuses, so the step to the title runs after a yes
    // alone.
    return MessageBox::Consent("タイトルへ戻る", "タイトルに戻りますがよろしいですか？").FlatMap([](Unit) {
        return EtcHelper::TransitionToTitle();
    });
}

}
