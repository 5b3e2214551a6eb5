/*
 * Lets a name through only with the server's approval. Every edit withdraws the approval, the end
 * of an edit sends the text to Check, and a good answer sets _isApproved, to which the OK button
 * is bound. OK hands the approved text to Keep and closes the dialog after that.
 */
#include "game/ui/name_dialog.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/helpers/texts.h"
#include "game/server/ask_server.h"
#include "game/server/ng_word.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(NameDialog, BASE(DialogBase), OkButton, CloseButton, CrossButton, NameField, ErrorText, ShortestName)

void NameDialog::OnCreate()
{
    DialogBase::OnCreate();
    BindClose(CloseButton, MenuButtonType::Cancel);
    BindClose(CrossButton);
    Bind(OkButton, _isApproved, MenuButtonType::Ok,
         [this] { return Keep(_approvalText).FlatMap([this](Unit) { return Close(Cause::Complete); }); });
    NameField->SetFilter(&EtcHelper::OnValidateName);
    NameField->OnValueChanged().Subscribe([this](const std::string&) { Withdraw(); }).AddTo(this);
    // SwitchMap drops a check still under way when the next edit ends, so that a late answer can't
    // overrule a newer one.
    NameField->OnEndEdit().SwitchMap([this](const std::string& text) { return Check(text); }).Subscribe().AddTo(this);
}

Stream<Unit> NameDialog::Open()
{
    NameField->SetText("");
    Withdraw();
    return DialogBase::Open();
}

// What was approved is no longer what stands there.
void NameDialog::Withdraw()
{
    _isApproved.Set(false);
    ErrorText->SetActive(false);
}

Flow<Unit> NameDialog::Check(std::string text)
{
    const auto reply =
        co_await AskServer([text] { return NGWord::Validate(gv::Instance().CurrentUser.UserID(), text); });
    // The player may have typed on during the request. The answer then belongs to another text,
    // and Withdraw has already cleared the approval.
    if (NameField->Text() != text) co_return;
    _approvalText = reply.Text;
    ErrorText->SetActive(!reply.Approval);
    // The length counts UTF-16 units, so a character beyond the basic plane, such as most emoji,
    // counts as two.
    const bool isEnough = !IsBlank(reply.Text) && static_cast<int>(Utf16Length(reply.Text)) >= ShortestName;
    _isApproved.Set(reply.Approval && isEnough);
}

}
