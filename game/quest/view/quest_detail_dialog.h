#pragma once

#include "game/quest/view/quest_details.h"

namespace Orvane::Quest::View {

// Tells a team of a quest before somebody chooses it.
class QuestDetailDialog : public DialogBase {
public:
    using DialogBase::Open;
    Stream<Unit> Open(const Models::QuestPtr& quest);

protected:
    void OnStart() override;

private:
    Ref<Label> Caption;
    Ref<Button> CloseButton;
    Ref<Orvane::Quest::View::QuestInformations> QuestInformations;
    Ref<Orvane::Quest::View::RewardGroup> RewardGroup;
    Ref<MissionCellGroup> MissionGroup;
};

}
