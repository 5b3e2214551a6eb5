/*
 * Shows how far the player has come in the event missions and hands out the prizes he has passed
 * on the way. GetNewestMissionData counts the claimed missions and gathers the special ones,
 * SpawnSpecialRewardIcon places their prizes along the bar by those counts, and ClaimReward asks
 * the server for what is reached. After a claim the first two run once more. The counts and the
 * special missions are shared by all three, so the reading has to come first.
 */
#include "game/events/challenge_menu.h"

#include <algorithm>

#include "engine/animation/tween.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_loader.h"
#include "game/data/server/mail.h"
#include "game/quest/quest_helper.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/state/gv.h"
#include "game/ui/received_dialog.h"

namespace Orvane {

FIELDS(ChallengeRewardPointIcon, GetImage, LongPeg, ItemIcon)
FIELDS(ChallengeMenu, BASE(EventBase), MissionProgressSlider, LitLanterns, RewardPointTemplate, RewardPointParent,
       TopReward, RewardDialog)

void ChallengeRewardPointIcon::Initialize(const MissionData& mission)
{
    // The lanterns hang in a zigzag, the first of them on the prizes' side.
    LongPeg->SetActive(mission.MissionMaster->ClearConditionCount % 2 == 0);
    GetImage->SetActive(mission.UserMission.MissionStatus() == MissionState::Claimed);
    const auto& reward = mission.MissionMaster->MissionReward;
    // Without a prize the peg and the tick are set all the same, and the icon stays as it was.
    if (!reward || reward->ItemDatas.empty()) return;
    const auto& item = reward->ItemDatas.front();
    ItemIcon->Show({item.Type, item.ItemID, item.ItemCount});
}

void ChallengeMenu::OnShow()
{
    GetNewestMissionData();
    SpawnSpecialRewardIcon();
    ClaimReward().Subscribe().AddTo(this);
}

void ChallengeMenu::GetNewestMissionData()
{
    // This runs again after a claim, so the old counts and missions must go first.
    _totalMissionCount = _achievedMissionCount = 0;
    _specialMission.clear();
    const auto now = OrvaneDateTime::Now();
    const auto master = MasterLoader::GetMaster<Models::MissionCatalogue>("MISCatalogue");
    for (const auto& mission : gv::Instance().CurrentUser.Missions) {
        const MissionData data{mission, master->Missions.Find(mission.ID)};
        if (!data.MissionMaster) continue;
        if (data.MissionMaster->MissionType == Models::MissionType::Event) {
            ++_totalMissionCount;
            // Claimed missions move the bar; one that is merely cleared counts in the total alone.
            _achievedMissionCount += mission.MissionStatus() == MissionState::Claimed;
        } else if (data.MissionMaster->MissionType == Models::MissionType::ChallengeEvent &&
                   data.IsAvailableTime(now)) {
            _specialMission.push_back(data);
        }
    }
    ShowMissionProgress(_achievedMissionCount, _totalMissionCount);
}

float ChallengeMenu::FractionOf(int missions) const
{
    // Without missions the bar is empty, and nothing is divided by zero.
    if (_totalMissionCount == 0) return 0;
    return static_cast<float>(missions) / static_cast<float>(_totalMissionCount);
}

void ChallengeMenu::SpawnSpecialRewardIcon()
{
    DestroyChildren(*RewardPointParent);
    TopReward->SetActive(false);
    for (const auto& mission : _specialMission) {
        const int needed = mission.MissionMaster->ClearConditionCount;
        // A prize that needs every mission has its own place at the top instead of one along the
        // bar. If several need that many, the last one stays there.
        if (needed == _totalMissionCount) {
            TopReward->Initialize(mission);
            TopReward->SetActive(true);
            continue;
        }
        const auto icon =
            TemplateFactory::Clone<ChallengeRewardPointIcon>(*RewardPointTemplate, {.parent = RewardPointParent.Get()});
        const float length = Highest_Special_Reward_Y - Lowest_Special_Reward_Y;
        // With 5 of 20 missions needed the icon hangs at 0.25 * 680 - 400 = -230.
        icon->Self().Get<Rectangle>()->SetAnchoredPosition(
            {Special_Reward_X, FractionOf(needed) * length + Lowest_Special_Reward_Y});
        icon->Initialize(mission);
    }
    const float done = FractionOf(_achievedMissionCount);
    MissionProgressSlider->SetValue(done);
    // It starts from the present fill, so after a claim the light goes on from where it stands.
    Count(this, LitLanterns->Fill(), done, 0.8f, [this](float share) { LitLanterns->SetFill(share); });
}

// What the bar has passed, all of it with one call.
Flow<Unit> ChallengeMenu::ClaimReward()
{
    std::vector<std::string> ids;
    for (const auto& mission : _specialMission) {
        const bool isReached = mission.MissionMaster->ClearConditionCount <= _achievedMissionCount;
        // Reached means by the claimed count. The state must be Cleared too, so what has been
        // claimed before isn't asked for again.
        if (isReached && mission.UserMission.MissionStatus() == MissionState::Cleared) {
            ids.push_back(mission.UserMission.ID);
        }
    }
    // Nothing to claim: no request goes out and no window opens.
    if (ids.empty()) co_return;
    const auto reply = co_await AskServer([ids] { return ServerAPI::ReceiveMissionAsObservable({.MissionIDs = ids}); });
    std::vector<Gift> gifts;
    for (const auto& item : reply.Rewards) gifts.push_back(Gift::Of(*item));
    RewardDialog->Show(std::move(gifts));
    co_await gv::Instance().Store(reply);
    co_await QuestHelper::SelectNewQuest();
    co_await RewardDialog->OnClose().First();
    // The reply is stored and the window closed by now, so the missions are read with their new
    // state and the ticks appear. No further claim is made from here.
    GetNewestMissionData();
    SpawnSpecialRewardIcon();
}

}
