#pragma once

#include "game/quest/shown_quest.h"
#include "game/quest/view/quest_animation.h"
#include "game/ui/boss_icon.h"
#include "game/ui/common_item_icon.h"
#include "game/ui/dialog_base.h"

// What the screens tell of one quest: who waits at its end, what it takes, what it gives.
namespace Orvane::Quest::View {

class QuestInformations : public ScreenPart {
public:
    void Show(const Models::QuestInformations& informations);

protected:
    void OnCreate() override;

private:
    void ShowBoss();
    void ShowBoss(const Models::QuestBossInformation& boss);
    void Move(int steps);
    void ChangeByItself();

    Ref<Button> LeftButton, RightButton;
    Ref<QuestAnimation> BossAnimation;
    Ref<Entity> Boss, NoBoss;  // all that tells of the boss, or that there is none
    Ref<Orvane::BossIcon> BossIcon;
    Ref<Label> BossName;
    std::vector<Ref<Image>> BossWeakElementIcons;
    Ref<Label> BossCount, NeedStamina, NeedCP;

    Models::QuestInformations _informations;
    int _bossIndex = 0;
    SerialSubscription _nextBoss;
};

class ReleaseConditions : public UIBase {
public:
    void Show(const Models::ReleaseConditions& conditions);  // only while they aren't met

private:
    Ref<Label> ConditionText;
};

class Reward : public CommonItemIcon {
public:
    void Show(const Models::Reward& reward);

private:
    Ref<Entity> ReceivedImage, FirstRewardImage, MissionRewardImage;  // each may be missing
};

// All rewards, when there are more than the screen has room for.
class RewardDialog : public DialogBase {
public:
    using DialogBase::Open;
    Stream<Unit> Open(const Models::RewardGroup& rewards);

protected:
    void OnStart() override;

private:
    void Initialize(const Models::RewardGroup& rewards);

    Ref<Button> CloseButton, CancelButton;
    Ref<Entity> RewardTemplate;
    Ref<Entity> Contents;
};

class RewardGroup : public ScreenPart {
public:
    void Show(const Models::RewardGroup& rewards);

protected:
    void OnStart() override;

private:
    std::vector<Ref<Reward>> Rewards;
    Ref<Button> OpenRewardDialogButton;
    Ref<Orvane::Quest::View::RewardDialog> RewardDialog;
    std::optional<Models::RewardGroup> _shown;
};

class MissionCell : public UIBase {
public:
    void Show(const Models::Mission& mission);

private:
    Ref<Orvane::Quest::View::Reward> Reward;
    Ref<Label> Description;
    Ref<Entity> ClearStarObject;
};

class MissionCellGroup : public UIBase {
public:
    void Show(const Models::MissionGroup& missions);

private:
    std::vector<Ref<MissionCell>> MissionCells;
};

}
