/*
 * Shows the account's id and password, copies either to the clipboard, and has a new password
 * issued. The labels are filled at the start, while the copy buttons ask the authenticator when
 * pressed.
 */
#include "game/options/account_binding_options.h"

#include "engine/ui/button.h"
#include "game/data/helpers/texts.h"
#include "game/server/orvane_authenticator.h"
#include "game/state/gv.h"
#include "game/ui/message_box.h"
#include "game/ui/orvane_loading.h"

namespace Orvane {

FIELDS(AccountBindingOptions, AccountConnect, UserIDCopyButton, PasswordCopyButton, AccountID, AccountPassword)

namespace {

Stream<Unit> Copy(const std::string& text, const std::string& name)
{
    EtcHelper::CopyToClipboard(text);
    return MessageBox::Confirm(name + "コピー", name + "をコピーしました", MenuButtonType::CloseWindow);
}

}

void AccountBindingOptions::OnStart()
{
    auto& login = gv::Instance().Authenticator();
    AccountID->SetText(login.AccountID());
    AccountPassword->SetText(login.AccountPassword());
    Bind(UserIDCopyButton, MenuButtonType::Common, [&login] { return Copy(login.AccountID(), "プレイヤーID"); });
    // Reads the password at the press, so after Reissue the new one is copied.
    Bind(PasswordCopyButton, MenuButtonType::Common,
         [&login] { return Copy(login.AccountPassword(), "引き継ぎパスワード"); });
    Bind(AccountConnect, MenuButtonType::Common, [this] { return Reissue(); });
}

Flow<Unit> AccountBindingOptions::Reissue()
{
    // Stands before the request because that replaces the password.
    co_await MessageBox::Consent("引き継ぎパスワード再発行",
                                 "引き継ぎパスワードを再発行します。\n本当によろしいでしょうか？");
    auto& login = gv::Instance().Authenticator();
    co_await OrvaneLoading::OrvaneWaitForCompleted([&login] { return login.ResetPassword(); });
    // The label holds only the text it was given, so it must be set again after the reset.
    AccountPassword->SetText(login.AccountPassword());
    co_await MessageBox::Confirm("引き継ぎパスワード更新", "引き継ぎパスワードを更新しました。");
}

}
