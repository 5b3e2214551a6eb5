#include "game/characters/menu/party_name_dialog.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/gv.h"
#include "game/server/ask_server.h"
#include "game/server/ng_word.h"

namespace Orvane {

FIELDS(PartyNameDialog, BASE(DialogBase), OkButton, CloseButton, CrossButton, NameField, ErrorText)

void PartyNameDialog::OnCreate()
{
    DialogBase::OnCreate();
    BindClose(CloseButton, MenuButtonType::Cancel);
    BindClose(CrossButton);
    Bind(OkButton, _isApproved, MenuButtonType::Ok, [this] {
        auto& state = gv::Instance();
        state.Parties.at(static_cast<std::size_t>(state.SelectPartyIndex)).Name = NameField->Text();
        _backEvent.OnNext();
        return Close(Cause::Complete);
    });
    NameField->OnValueChanged().Subscribe([this](const std::string&) { Withdraw(); }).AddTo(this);
    NameField->OnEndEdit().SwitchMap([this](const std::string& text) { return Check(text); }).Subscribe().AddTo(this);
}

Stream<Unit> PartyNameDialog::Open()
{
    Refresh();
    return DialogBase::Open();
}

void PartyNameDialog::Refresh()
{
    NameField->SetText("");
    Withdraw();
}

// What was approved is no longer what stands there.
void PartyNameDialog::Withdraw()
{
    _isApproved.Set(false);
    ErrorText->SetActive(false);
}

Flow<Unit> PartyNameDialog::Check(std::string text)
{
    const auto reply =
        co_await AskServer([text] { return NGWord::Validate(gv::Instance().CurrentUser.UserID(), text); });
    if (NameField->Text() != text) co_return;
    ErrorText->SetActive(!reply.Approval);
    _isApproved.Set(reply.Approval && !IsBlank(reply.Text));
}

}
