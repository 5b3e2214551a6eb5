/*
 * Fills its parts from one quest and then opens as a dialog.
 */
#include "game/quest/view/quest_detail_dialog.h"

#include "engine/ui/button.h"

namespace Orvane::Quest::View {

FIELDS(QuestDetailDialog, BASE(DialogBase), Caption, CloseButton, QuestInformations, RewardGroup, MissionGroup)

void QuestDetailDialog::OnStart() { BindClose(CloseButton, MenuButtonType::Return); }

Stream<Unit> QuestDetailDialog::Open(const Models::QuestPtr& quest)
{
    // The quest is captured by value, since the parts are filled on subscription, when the
    // caller's reference may be gone.
    return Defer([this, quest] {
        Caption->SetText(quest->Master->Name);
        QuestInformations->Show(quest->Informations);
        RewardGroup->Show(quest->RewardGroup);
        MissionGroup->Show(quest->MissionGroup);
        return DialogBase::Open();
    });
}

}
