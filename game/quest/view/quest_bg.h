#pragma once

#include "engine/ui/image.h"
#include "framework/app/behaviour.h"
#include "game/data/models/quest.h"

namespace Orvane::Quest::View {

// The place where a quest is run, behind the screens on the way there.
class QuestBG : public BrindleBehaviour {
public:
    void Show(const Orvane::Models::QuestPtr& quest);  // none, and a place without a picture, change nothing

private:
    Ref<Image> BackGroundImage;
};

}
