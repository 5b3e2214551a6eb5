#include "game/ui/menu_entries.h"

#include "engine/ui/button.h"
#include "game/data/gv.h"
#include "game/data/helpers/navigation.h"
#include "game/ui/delete_account_dialog.h"
#include "game/ui/menu_transition_controller.h"
#include "game/ui/message_box.h"
#include "game/ui/outside_pages.h"

namespace Orvane {

FIELDS(MenuEntries, OptionsButton, OthersButton, ItemListButton, FriendButton, TitleButton, DeleteAccountButton,
       FAQButton, PrivacyPolicyButton, DeleteAccountDialog)

void MenuEntries::OnStart()
{
    const auto menu = [](const char* name) {
        return [name] { return MenuTransitionController::Instance().Transition(name); };
    };
    Bind(OptionsButton, MenuButtonType::Common, menu("Option"));
    Bind(OthersButton, MenuButtonType::Common, menu("Other"));
    Bind(ItemListButton, MenuButtonType::Common, menu("ItemList"));
    Bind(FriendButton, MenuButtonType::Common, [] { return MenuTransitionController::Instance().Open("Friend"); });
    Bind(TitleButton, MenuButtonType::OpenWindow, &ReturnToTitle);
    Bind(DeleteAccountButton, MenuButtonType::OpenWindow, [this] { return DeleteAccountDialog->Open(); });
    Bind(FAQButton, MenuButtonType::OpenWindow, [] { return OpenOutside(gv::Instance().FAQURL); });
    Bind(PrivacyPolicyButton, MenuButtonType::OpenWindow, [] { return OpenOutside(gv::Instance().PrivacyPolicyURL); });
}

Stream<Unit> ReturnToTitle()
{
    gv::Instance().NoCheckLeaveHome = true;
    return MessageBox::Consent("タイトルへ戻る", "タイトルに戻りますがよろしいですか？").FlatMap([](Unit) {
        return EtcHelper::TransitionToTitle();
    });
}

}
