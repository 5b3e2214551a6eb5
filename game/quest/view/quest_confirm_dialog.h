#pragma once

#include "game/quest/view/quest_banner.h"
#include "game/ui/dialog_base.h"

namespace Orvane::Quest::View {

// The last question before a run: where to, and what it takes. Its start button belongs to whoever starts runs.
class QuestConfirmDialog : public DialogBase {
public:
    using DialogBase::Open;
    Stream<Unit> Open(const Orvane::Models::QuestPtr& quest, int tokens, bool hasAssist);

protected:
    void OnStart() override;

private:
    void Initialize(const Models::QuestPtr& quest, int tokens, bool hasAssist);

    Ref<Button> CloseButton, CancelButton;
    Ref<Orvane::Quest::View::QuestBannerCell> QuestBannerCell;
    Ref<Label> QuestName, BeforeToken, AfterToken;
    Ref<Entity> CautionObject;  // nobody comes along
};

}
