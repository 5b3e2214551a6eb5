/*
 * Shows a single letter in a dialog that is used again for each one. The bottom button is bound
 * once and runs whatever _press holds, while Show swaps _press, refills the texts and gifts and
 * then opens the dialog.
 */
#include "game/home/mail_dialog.h"

#include "engine/ui/button.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "game/data/helpers/texts.h"
#include "game/ui/gift.h"

namespace Orvane {

FIELDS(MailDialog, BASE(DialogBase), Caption, BodyText, ReceivedDate, ExpiredDate, TextScrollRect, ItemScrollRect,
       RewardParent, GiftTemplate, CloseButton, BottomButton, ButtonText)

void MailDialog::OnCreate()
{
    BindClose(CloseButton);
    Bind(BottomButton, _canPress, MenuButtonType::Ok, [this] { return _press(); });
}

void MailDialog::Show(const UserMail& mail, Function<Stream<Unit>()> receive)
{
    _press = std::move(receive);
    // With nothing attached there is nothing to receive, so the caller's function is dropped and
    // the button closes.
    if (!mail.HasAttachments()) _press = [this] { return Close(Cause::Close); };
    SetActive(true);
    Caption->SetText(mail.Subject);
    BodyText->SetText(mail.Body);
    ReceivedDate->SetText(mail.ParsedDeliveryDate().ToString("yyyy/MM/dd HH:mm"));
    const auto expiry = mail.ParsedExpireDate();
    ExpiredDate->SetText(EtcHelper::EndsSoon(expiry) ? expiry.ToString("yyyy/MM/dd HH:mm") : "");
    ItemScrollRect->SetActive(mail.HasAttachments());
    // The gifts of the letter shown before are still there.
    DestroyChildren(*RewardParent);
    for (const auto& item : mail.Attachments) {
        TemplateFactory::Clone<GiftSlot>(*GiftTemplate, {.parent = RewardParent.Get()})->Show(Gift::Of(*item));
    }
    // Only a letter whose gifts have been taken locks the button. One without gifts keeps it, as
    // it is needed for closing.
    const bool isEmptied = mail.HasAttachments() && mail.IsReceived();
    _canPress.Set(!isEmptied);
    ButtonText->SetText(!mail.HasAttachments() ? "閉じる" : isEmptied ? "受取済み" : "受け取る");
    TextScrollRect->ScrollToTop();
    Open().Subscribe().AddTo(this);
}

}
