#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/list_view.h"
#include "engine/ui/scroll_view.h"
#include "game/events/trialtower/trial_tower_ranking.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class CharacterNode;
namespace Quest::View {
class TabGroup;
}

// A row of a ranking. The first places have a crown, and the player's own row is golden.
class TrialTowerRankingNode : public UIBase {
public:
    void SetData(const TrialTowerRankData& data);

private:
    Ref<Image> Paper;
    Ref<Label> RankText, ScoreText, UserName;
    Ref<Image> RankIcon;
    std::vector<Ref<CharacterNode>> Characters;
    std::vector<Sprite> RankImages;
};

// What a ranking gives: one picture tells it.
class TrialTowerRewardDialog : public DialogBase {
public:
    Stream<Unit> Show(const std::string& picture);

protected:
    void OnStart() override { BindClose(CloseButton, MenuButtonType::Cancel); }

private:
    Ref<Button> CloseButton;
    Ref<engine::Image> Image;
};

// The best of a ranking, and the stretch around the player. Both are asked for at each opening; the tabs show what is
// there.
class TrialTowerRankingDialog : public DialogBase {
public:
    enum RankingMode { Top = 0, MyRank = 1 };

    void SetData(const std::shared_ptr<TrialTowerRankingData>& data);  // and then Open

protected:
    explicit TrialTowerRankingDialog(Server::RankingType type) : _type(type) {}
    void OnCreate() final;
    void OnDisable() final { _loading = Subscription(); }

private:
    Flow<Unit> LoadData();
    void ChangeMode(int mode);
    void UpdateListView(const TrialTowerRankingData::List& list);
    void AdjustScroll(int row);

    Ref<Button> CloseButton, RewardDialogButton;
    Ref<TrialTowerRewardDialog> RewardDialog;
    Ref<ScrollView> Scroll;
    Ref<ListView> Content;
    Ref<Quest::View::TabGroup> ModeSelector;
    Ref<Entity> LoadingIcon, NoDataText;

    Server::RankingType _type;
    std::shared_ptr<TrialTowerRankingData> _data;
    SerialSubscription _loading;
};

class TrialTowerScoreRankingDialog : public TrialTowerRankingDialog {
public:
    TrialTowerScoreRankingDialog() : TrialTowerRankingDialog(Server::RankingType::TotalScore) {}
};

class TrialTowerDamageRankingDialog : public TrialTowerRankingDialog {
public:
    TrialTowerDamageRankingDialog() : TrialTowerRankingDialog(Server::RankingType::BestRushDamage) {}
};

}
