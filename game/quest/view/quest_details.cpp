/*
 * Fills the parts of a quest's screens: bosses, conditions, rewards and missions. The bosses take
 * turns: an arrow or a timer changes the index and starts the exit motion, and when the animator
 * enters the show state, the new boss is drawn and the timer set again. Rewards and missions go
 * into a fixed number of slots, and a dialog lists the rewards when the slots are too few.
 */
#include "game/quest/view/quest_details.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/alarm.h"
#include "game/ui/common_sprite.h"

namespace Orvane::Quest::View {

FIELDS(QuestInformations, LeftButton, RightButton, BossAnimation, Boss, NoBoss, BossIcon, BossName,
       BossWeakElementIcons, BossCount, NeedStamina, NeedCP)
FIELDS(ReleaseConditions, ConditionText)
FIELDS(Reward, BASE(CommonItemIcon), ReceivedImage, FirstRewardImage, MissionRewardImage)
FIELDS(RewardDialog, BASE(DialogBase), CloseButton, CancelButton, RewardTemplate, Contents)
FIELDS(RewardGroup, Rewards, OpenRewardDialogButton, RewardDialog)
FIELDS(MissionCell, Reward, Description, ClearStarObject)
FIELDS(MissionCellGroup, MissionCells)

// ---- Bosses

void QuestInformations::OnCreate()
{
    BossAnimation->Initialize("BossChange_Show", "BossChange_Hide");
    BossAnimation->OnEnter().Subscribe([this](Unit) { ShowBoss(); }).AddTo(this);
    Bind(LeftButton, MenuButtonType::Common, [this] { Move(-1); });
    Bind(RightButton, MenuButtonType::Common, [this] { Move(1); });
}

void QuestInformations::Show(const Models::QuestInformations& informations)
{
    // Copied, because the timer and the arrows read it long after this call.
    _informations = informations;
    _bossIndex = 0;
    ShowBoss();
    NeedStamina->SetText(informations.NeedStamina);
    NeedCP->SetText(FormatNumber(informations.NeedCP, "N0"));
}

void QuestInformations::ShowBoss()
{
    const auto& bosses = _informations.Bosses;
    const int last = static_cast<int>(bosses.size()) - 1;
    // Move doesn't check its bounds, and two quick taps may come before one redraw: among three
    // bosses an index of 3 comes back to 2 here.
    _bossIndex = std::clamp(_bossIndex, 0, std::max(last, 0));
    Boss->SetActive(!bosses.empty());
    if (NoBoss) NoBoss->SetActive(bosses.empty());
    LeftButton->Self().SetActive(_bossIndex > 0);
    // Without bosses last is -1 and the index 0, so both arrows are hidden.
    RightButton->Self().SetActive(_bossIndex < last);
    BossCount->SetText(last >= 0 ? Format("{0}/{1}体目", _bossIndex + 1, last + 1) : "");
    if (!bosses.empty()) ShowBoss(bosses[static_cast<std::size_t>(_bossIndex)]);
    // Every boss shown gets a full pause, whether he came by an arrow or by the timer.
    ChangeByItself();
}

void QuestInformations::ShowBoss(const Models::QuestBossInformation& boss)
{
    BossName->SetText(boss.Name);
    BossIcon->Show(boss.ID);
    // Spare icons are hidden, and weaknesses beyond the last icon are left out.
    for (std::size_t i = 0; i < BossWeakElementIcons.size(); ++i) {
        const bool isShown = i < boss.WeakElements.size();
        BossWeakElementIcons[i]->Self().SetActive(isShown);
        if (isShown) BossWeakElementIcons[i]->SetPicture(CommonSprite::GetAttributeIcon(boss.WeakElements[i]));
    }
}

void QuestInformations::Move(int steps)
{
    _bossIndex += steps;
    BossAnimation->PlayExit();
}

void QuestInformations::ChangeByItself()
{
    constexpr float pause = 1.5f;
    const int count = static_cast<int>(_informations.Bosses.size());
    // Drops the timer that still runs. This stands before the return, so that a quest with a
    // single boss also stops the timer of the quest before it.
    _nextBoss = Subscription();
    if (count < 2) return;
    _nextBoss = Alarm::Timer(pause).Subscribe([this, count](std::int64_t) {
        // Goes round, unlike the arrows: among three bosses index 2 is followed by 0.
        _bossIndex = (_bossIndex + 1) % count;
        BossAnimation->PlayExit();
    });
}

void ReleaseConditions::Show(const Models::ReleaseConditions& conditions)
{
    SetActive(!conditions.IsUnlocked);
    ConditionText->SetText(Trim(conditions.Text));
}

// ---- Rewards

void Reward::Show(const Models::Reward& reward)
{
    Initialize(reward.ItemID, reward.ItemType, reward.Amount, true, true);
    if (ReceivedImage) ReceivedImage->SetActive(reward.IsReceived);
    const bool isFirst = reward.RewardType == Models::Reward::Type::First;
    // Once received, a first reward loses this mark and keeps the one for received.
    if (FirstRewardImage) FirstRewardImage->SetActive(isFirst && !reward.IsReceived);
    if (MissionRewardImage) MissionRewardImage->SetActive(reward.RewardType == Models::Reward::Type::Mission);
}

void RewardGroup::OnStart()
{
    // Opens what Show stored last, so Show must have run before the button can be tapped.
    Bind(OpenRewardDialogButton, MenuButtonType::OpenWindow, [this] { return RewardDialog->Open(*_shown); });
}

void RewardGroup::Show(const Models::RewardGroup& rewards)
{
    _shown = rewards;
    for (std::size_t i = 0; i < Rewards.size(); ++i) {
        const bool isShown = i < rewards.Rewards.size();
        Rewards[i]->SetActive(isShown);
        if (isShown) Rewards[i]->Show(rewards.Rewards[i]);
    }
    // With five slots, six rewards bring up the button and five don't.
    OpenRewardDialogButton->Self().SetActive(rewards.Rewards.size() > Rewards.size());
}

void RewardDialog::OnStart()
{
    BindClose(CancelButton, MenuButtonType::CloseWindow, Cause::Cancel);
    BindClose(CloseButton);
}

Stream<Unit> RewardDialog::Open(const Models::RewardGroup& rewards)
{
    // Works on its own copy, so a later Show of the group can't change what this opening lists.
    return Defer([this, rewards] {
        Initialize(rewards);
        return DialogBase::Open();
    });
}

void RewardDialog::Initialize(const Models::RewardGroup& rewards)
{
    // The dialog is filled at each opening, and the icons of the last one would pile up.
    DestroyChildren(*Contents);
    // First rewards are listed before the drops.
    for (const auto& group : {rewards.FirstRewards(), rewards.DropRewards()}) {
        for (const auto& reward : group) {
            TemplateFactory::Clone<Reward>(*RewardTemplate, {.parent = Contents.Get()})->Show(reward);
        }
    }
}

// ---- Missions

void MissionCell::Show(const Models::Mission& mission)
{
    Reward->Show(mission.Reward);
    Description->SetText(mission.Description);
    ClearStarObject->SetActive(mission.IsClear());
}

void MissionCellGroup::Show(const Models::MissionGroup& missions)
{
    // Spare cells are hidden. Missions beyond the last cell aren't shown, as there is no dialog
    // for them.
    for (std::size_t i = 0; i < MissionCells.size(); ++i) {
        const bool isShown = i < missions.Missions.size();
        MissionCells[i]->SetActive(isShown);
        if (isShown) MissionCells[i]->Show(missions.Missions[i]);
    }
}

}
