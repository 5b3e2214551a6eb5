#pragma once

#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/data/login_bonus_data.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class LoginBonusRewardNode;

// Shows what the player has got for coming back: the days of each running campaign, one campaign after another, and
// today's reward for itself.
class LoginBonusDialog : public DialogBase {
public:
    Stream<Unit> Open() override;              // with nothing to show it only tells that it has closed
    Stream<Unit> Close(Cause cause) override;  // always as Close
    void SetMailbox(const Ref<Entity>& mailbox) { _mailbox = mailbox; }

protected:
    void OnStart() override;

private:
    static constexpr int MaxLoginBonusRewardCount = 7;  // more need the arrows
    static constexpr int Reward_Pre_Page = 7;
    static constexpr int Reward_On_Center = 4;
    static constexpr float Reward_Icon_Size = 194;

    void Show(const LoginBonusData::Bonus& bonus);
    Flow<Unit> ScrollToToday(int day);
    Flow<Unit> ShowTodaysReward();
    Flow<Unit> SendToMailbox();
    void SelectNextLoginBonusOrClose();
    void DeleteSpawnedIcon();
    float RoomToScroll() const;  // how much longer the row is than what shows of it
    void ScrollTo(float offset);

    Ref<Button> CloseButton, WindowCloseButton, CloseGetRewardDialog, LeftButton, RightButton;
    Ref<Entity> LoginBonusIconTemplate;
    Ref<Entity> RewardListParent;
    Ref<ScrollView> RewardScroll;
    Ref<Entity> GetRewardDialog, RewardCard;
    Ref<LoginBonusRewardNode> GetRewardDialogIcon;
    Ref<Image> LoginBonusBackgroundImage;
    float TimerToShowGetDialog = 1;

    Ref<Entity> _mailbox;                         // where all of it waits to be taken
    std::vector<LoginBonusData::Bonus> _bonuses;  // by priority
    std::size_t _currentLoginBonus = 0;
    std::vector<Ref<Entity>> _spawnedReward;
    Life _showing;  // of the present campaign
};

}
