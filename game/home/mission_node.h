#pragma once

#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/data/mission_data.h"
#include "game/ui/gift.h"

namespace Orvane {

// A mission in the list: golden when its reward waits, pale when that was taken. Others lead to where they are
// fulfilled.
class MissionNode : public ScreenPart {
public:
    using Mission = std::shared_ptr<const MissionData>;

    void Initialize(const Mission& mission, Function<Stream<Unit>(const std::string& id)> receive);

    static bool IsShowChallengeButton(const MissionData& mission);
    static bool IsShowRemainingTime(const MissionData& mission);

protected:
    void OnStart() override;

private:
    void ShowRemainingTime();

    Ref<Image> Paper;
    Ref<CanvasGroup> Whole;
    Ref<Label> MissionName, ProgressBarText, RemainingTimeText;
    Ref<Slider> ProgressBar;
    std::vector<Ref<GiftSlot>> RewardIcons;
    Ref<Button> ReceiveButton, ChallengeButton;
    Ref<Label> ReceiveText;

    Mission _mission;
    Function<Stream<Unit>(const std::string& id)> _receive;
    Property<bool> _canReceive;
};

}
