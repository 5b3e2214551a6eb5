#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/events/trialtower/trial_tower.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class EventBonusDialog;
class SpriteChanger;
class TrialTowerDamageRankingDialog;
class TrialTowerRankingDialog;
class TrialTowerScoreRankingDialog;

// One tower. A tap leads to its floors.
class TrialTowerView : public ScreenPart {
public:
    void UpdateView(const TrialTower& tower, const std::string& resourceID, bool isNext);

protected:
    void OnStart() override;

private:
    Ref<engine::Button> Button;
    Ref<Label> NameLabel, StartDateLabel;
    Ref<Entity> LockView, NextView;
    Ref<SpriteChanger> TowerImage;
    Ref<Image> CompleteImage;
    Sprite StageClearSprite, CompleteSprite;

    std::string _towerID;
    Property<bool> _isOpen;
};

// The player's place in a ranking, and the way to all of it.
class TrialTowerRankingButton : public ScreenPart {
public:
    void UpdateView(const TrialTowerRankingData& data);

    Ref<engine::Button> Button;

private:
    Ref<Label> ScoreText, RankText;
};

// The towers of an event, and how far up the player is.
class TrialTowerMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
public:
    Stream<Unit> Load() override;
    Stream<LoadList> GetPreLoaders() override;

protected:
    void OnEnable() override;
    void OnStart() override;

private:
    Flow<Unit> LoadData();
    void UpdateView();
    Stream<Unit> ShowRanking(TrialTowerRankingDialog& dialog, TrialTowerRankingData TrialTowerData::* ranking);

    Ref<Image> BackgroundImage;
    Ref<Label> EventTitle, TowerName, StageName;
    Ref<Entity> Towers, TowerTemplate;
    Ref<Entity> BlockView;    // once it can't be played any more
    Ref<Button> ClimbButton;  // to the next floor
    Ref<Button> EventMissionButton, EventBonusButton;
    Ref<TrialTowerRankingButton> ScoreRankingButton, DamageRankingButton;
    Ref<TrialTowerScoreRankingDialog> ScoreRankingDialog;
    Ref<TrialTowerDamageRankingDialog> DamageRankingDialog;
    Ref<Orvane::EventBonusDialog> EventBonusDialog;

    std::shared_ptr<TrialTowerData> _data;
    Property<bool> _canClimb;
    std::vector<Ref<TrialTowerView>> _views;
};

}
