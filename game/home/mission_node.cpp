/*
 * Fills one row of the mission list and keeps it current. Initialize stores the mission and the
 * receive function, then sets texts, rewards and buttons from the mission's state, while OnStart
 * binds the buttons and starts a timer. The handlers read the stored members at the time of the
 * tap, so a row can be given another mission without binding again. Each second the timer writes
 * the remaining time anew.
 */
#include "game/home/mission_node.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/helpers/texts.h"
#include "game/data/models/event.h"
#include "game/quest/quest_helper.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(MissionNode, Paper, Whole, MissionName, ProgressBarText, RemainingTimeText, ProgressBar, RewardIcons,
       ReceiveButton, ChallengeButton, ReceiveText)

void MissionNode::OnStart()
{
    Bind(ReceiveButton, _canReceive, MenuButtonType::Common, [this] { return _receive(_mission->MissionMaster->ID); });
    Bind(ChallengeButton, QuestHelper::MayStart(), MenuButtonType::Common, [this] {
        const auto& master = *_mission->MissionMaster;
        return SceneParameter::ChangeTargetScene(master.TransitionType, master.TransitionParam);
    });
    Interval(1, 1, Clock::Real).Subscribe([this](std::int64_t) { ShowRemainingTime(); }).AddTo(this);
}

// By state only Claimed rules the button out, so a Cleared mission that has a target scene can
// show it beside ReceiveButton. An Event mission also needs its EventID among the current events.
bool MissionNode::IsShowChallengeButton(const MissionData& mission)
{
    const auto& master = *mission.MissionMaster;
    if (master.TransitionType == SceneType::NoTransition) return false;
    if (mission.UserMission.MissionStatus() == MissionState::Claimed) return false;
    if (master.MissionType != Models::MissionType::Event) return true;
    return std::ranges::count(gv::Instance().CurrentEvents, master.EventID, &Models::GameEvent::ID) > 0;
}

bool MissionNode::IsShowRemainingTime(const MissionData& mission)
{
    const auto type = mission.MissionMaster->MissionType;
    return type != Models::MissionType::Campaign && type != Models::MissionType::Achievement;
}

void MissionNode::Initialize(const Mission& mission, Function<Stream<Unit>(const std::string& id)> receive)
{
    _mission = mission;
    _receive = std::move(receive);
    const auto& master = *mission->MissionMaster;
    const auto state = mission->UserMission.MissionStatus();
    const auto progress = mission->UserMission.Progress;
    const int needed = master.ClearConditionCount;

    MissionName->SetText(master.Name);
    ProgressBarText->SetText(EtcHelper::ProgressText(progress, needed));
    // The casts keep the fraction: 3 of 4 gives 0.75, where whole numbers would give 0. A needed
    // count of zero cannot be divided by, so the bar stands full instead.
    ProgressBar->SetValue(needed > 0 ? static_cast<float>(progress) / static_cast<float>(needed) : 1);
    const auto gifts = Gift::Of(master);
    for (std::size_t i = 0; i < RewardIcons.size(); ++i) {
        // With three icons and two gifts the third icon is hidden, and gifts[2] is not read.
        RewardIcons[i]->SetActive(i < gifts.size());
        if (i < gifts.size()) RewardIcons[i]->Show(gifts[i]);
    }

    const bool isReady = state == MissionState::Cleared;
    const bool isDone = state == MissionState::Claimed;
    Paper->SetStyle(isReady ? "special" : "row");
    Whole->SetAlpha(isDone ? 0.6f : 1);
    _canReceive.Set(isReady);
    ReceiveButton->Self().SetActive(isReady);
    ChallengeButton->Self().SetActive(IsShowChallengeButton(*mission));
    ReceiveText->Self().SetActive(isDone);
    ShowRemainingTime();
}

void MissionNode::ShowRemainingTime()
{
    // The timer may tick before Initialize has given the row a mission.
    if (!_mission) return;
    RemainingTimeText->Self().SetActive(IsShowRemainingTime(*_mission));
    const auto type = _mission->MissionMaster->MissionType;
    const bool isRepeated = type == Models::MissionType::Daily || type == Models::MissionType::Weekly;
    const auto& master = *_mission->MissionMaster;
    // Daily and weekly missions end at the expiry date kept in UserMission, the others at the
    // EndDate of the master.
    const auto end = isRepeated ? _mission->UserMission.ParsedExpireDate() : master.EndDate;
    if (!isRepeated && QuestHelper::IsPermanent(master.StartDate, end)) return RemainingTimeText->SetText("いつでも");
    RemainingTimeText->SetText("あと" + EtcHelper::UIDisplayTimespan(OrvaneDateTime::Now() - end));
}

}
