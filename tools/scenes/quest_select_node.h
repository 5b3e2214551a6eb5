#pragma once

#include "engine/core/color.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "framework/app/behaviour.h"
#include "game/data/models/quest.h"

namespace Orvane {

// A quest in a list of which one is selected at a time. A tap selects it; its list deselects the one before.
class QuestSelectNode : public BrindleBehaviour {
public:
    void SetQuest(Models::QuestPtr quest);
    void Select() { BackImage->SetColor(SelectedColor); }
    void Deselect() { BackImage->SetColor(DefaultColor); }
    Stream<Models::QuestPtr> OnClickAsObservable();

private:
    void OnStart() override;

    Ref<Button> SelectButton;
    Ref<Image> BackImage;
    Ref<Label> QuestID;  // shows the name
    Color SelectedColor;
    Color DefaultColor;

    Models::QuestPtr _quest;
};

}
