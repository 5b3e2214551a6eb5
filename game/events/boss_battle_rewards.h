#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/ui/dialog_base.h"
#include "game/ui/gift.h"

namespace Orvane {

class BossBattleMenu;
struct MissionData;

namespace Models {
struct GameEvent;
}

std::int64_t TotalScoreOf(const Models::GameEvent& event);  // the player's

// What a best score of one quest gives.
class BossBattleHighestScoreRewardNode : public UIBase {
public:
    void Initialized(const MissionData& mission, int rank);

private:
    Ref<Image> RankImage;
    Ref<Label> ScoreText;
    std::vector<Ref<GiftSlot>> ItemIcon;
    Ref<Entity> ClaimedBlank;
};

// What the sum of all scores gives.
class BossBattleTotalScoreRewardNode : public UIBase {
public:
    void Initialize(const MissionData& mission);

private:
    Ref<Label> RequiredScore;
    std::vector<Ref<GiftSlot>> ItemIcons;
    Ref<Entity> ClaimedBlank;
};

namespace Models {

// All prizes for the best score of the chosen quest, the highest first.
class HighestScoreRewardDialog : public DialogBase {
public:
    static constexpr int Boss_Battle_Highest_Rank = 6;

    Stream<Unit> Open() override;

protected:
    void OnStart() override;

private:
    Ref<Button> CloseButton1, CloseButton2;
    Ref<Label> QuestName, EndDate;
    std::vector<Ref<Image>> CurrentDifficulty;
    Ref<Entity> RankRewardParent, RankRewardTemplate;
    Ref<BossBattleMenu> BossBattle;
};

// All prizes for the sum of the event. It opens where the player is.
class TotalScoreDialog : public DialogBase {
public:
    Stream<Unit> Open() override;

protected:
    void OnStart() override;

private:
    Ref<Button> CloseButton1, CloseButton2;
    Ref<Label> TotalScore, EndDate;
    Ref<Entity> RewardNodeParent, RewardNodeTemplate;
    Ref<ScrollView> ScrollStatus;
};

}

// Where the list of total scores opens: the player's progress is in view. 1 is the top.
float ScrollFor(int claimed, int count);

}
