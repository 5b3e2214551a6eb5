/*
 * Draws one row of the mail list from a letter and hands taps to the function given with it.
 */
#include "game/home/mail_node.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/helpers/texts.h"

namespace Orvane {

FIELDS(MailNode, Paper, Whole, Sign, TitleText, ExpiredDate, ExpiredTime, ReadedShow, SelfButton, ReceiveButton)

void MailNode::OnStart()
{
    // Both buttons open the letter; nothing is taken from the list itself. The function is looked
    // up at the tap, so a row can be filled anew without binding again.
    for (const auto& button : {SelfButton, ReceiveButton}) {
        Bind(button, MenuButtonType::OpenWindow, [this] { return _open(); });
    }
}

void MailNode::Initialize(const UserMail& mail, Function<Stream<Unit>()> open)
{
    _open = std::move(open);
    const bool isWaiting = !mail.IsReceived();
    // With gifts a letter is done once they are taken, without them once it is read. One that was
    // read but not emptied stays at full strength.
    const bool isDone = mail.HasAttachments() ? !isWaiting : mail.IsRead();
    Paper->SetStyle(isWaiting ? "special" : "row");
    Whole->SetAlpha(isDone ? 0.6f : 1);
    Sign->SetIcon(mail.HasAttachments() ? "gift" : "mail");
    TitleText->SetText(mail.Subject);
    const auto expiry = mail.ParsedExpireDate();
    const bool endsSoon = EtcHelper::EndsSoon(expiry);
    ExpiredDate->SetText(endsSoon ? expiry.ToString("yyyy/MM/dd") : "");
    ExpiredTime->SetText(endsSoon ? Format("{0}まで", expiry.ToString("HH:mm:ss")) : "");
    ReadedShow->SetActive(isDone);
    ReceiveButton->Self().SetActive(isWaiting);
}

}
