/*
 * Shows a quest before it starts, with the tokens the player has and those left after its cost.
 */
#include "game/quest/view/quest_confirm_dialog.h"

#include "engine/ui/button.h"

namespace Orvane::Quest::View {

FIELDS(QuestConfirmDialog, BASE(DialogBase), CloseButton, CancelButton, QuestBannerCell, QuestName, BeforeToken,
       AfterToken, CautionObject)

void QuestConfirmDialog::OnStart()
{
    BindClose(CancelButton);
    BindClose(CloseButton);
}

Stream<Unit> QuestConfirmDialog::Open(const Orvane::Models::QuestPtr& quest, int tokens, bool hasAssist)
{
    // Captures the arguments by value, because the dialog is filled only when somebody subscribes.
    return Defer([this, quest, tokens, hasAssist] {
        Initialize(std::make_shared<const Models::Quest>(quest), tokens, hasAssist);
        return DialogBase::Open();
    });
}

void QuestConfirmDialog::Initialize(const Models::QuestPtr& quest, int tokens, bool hasAssist)
{
    QuestBannerCell->UpdateContent(quest);
    QuestName->SetText(quest->Master->Name + "に出発します。");
    CautionObject->SetActive(!hasAssist);
    // Only a preview, nothing is spent here: 10 tokens and a cost of 15 give -5, which is shown in
    // the style for too few.
    const int after = tokens - quest->Master->StaminaCost;
    BeforeToken->SetText(tokens);
    AfterToken->SetText(after);
    AfterToken->SetStyle(after < 0 ? "number-short" : "text-bold");
}

}
