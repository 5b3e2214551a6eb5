/*
 * Runs the trial tower event's top screen. GetPreLoaders names the pictures, Load builds a
 * TrialTowerData and adds the player's place in both rankings, and OnEnable draws it all through
 * UpdateView. Load must have finished before the screen is enabled, since UpdateView reads _data
 * at once. Taps on a tower and on the climb button both end in OpenFloors, which moves on to the
 * quest list.
 */
#include "game/events/trialtower/trial_tower_menu.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "game/characters/event_bonus.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_helper.h"
#include "game/events/current_event.h"
#include "game/events/event_asset_loader.h"
#include "game/events/sprite_changer.h"
#include "game/events/trialtower/trial_tower_ranking_dialog.h"
#include "game/quest/quest_asset_loader.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/menu_transition_controller.h"
#include "game/ui/picture_loads.h"
#include "game/ui/resource_load_view.h"

namespace Orvane {

FIELDS(TrialTowerView, Button, NameLabel, StartDateLabel, LockView, NextView, TowerImage, CompleteImage,
       StageClearSprite, CompleteSprite)
FIELDS(TrialTowerRankingButton, Button, ScoreText, RankText)
FIELDS(TrialTowerMenu, BackgroundImage, EventTitle, TowerName, StageName, Towers, TowerTemplate, BlockView, ClimbButton,
       EventMissionButton, EventBonusButton, ScoreRankingButton, DamageRankingButton, ScoreRankingDialog,
       DamageRankingDialog, EventBonusDialog)

namespace {

// Takes the ID by value, because the coroutine still needs it after its first wait, when a
// reference into a view or into _data might have gone stale.
Flow<Unit> OpenFloors(std::string towerID)
{
    const auto towers = co_await MasterHelper::LoadMaster<Models::TowerCatalogue>("TWRCatalogue");
    std::vector<Models::QuestPtr> quests;
    for (const auto& floor : towers->GetTower(towerID)->GetFloors()) {
        // Floors without a quest have nothing to load and are left out.
        if (const auto quest = floor.GetQuest()) quests.push_back(quest);
    }
    // The list is handed over before the transition starts, as the same ResourceLoadView serves as
    // the transition.
    ResourceLoadView::Instance().SetLoadList(QuestListSceneLoader::GetPreLoaders(quests));
    co_await MenuTransitionController::Instance().Transition("TrialTowerQuest", ResourceLoadView::AsTransition(),
                                                             TrialTowerQuestTransitionData(towerID));
}

}

// ---- A tower

void TrialTowerView::OnStart()
{
    // The ID is read at the tap and not at binding, so a view that is filled again opens the tower
    // it shows now.
    Bind(Button, _isOpen, MenuButtonType::Common, [this] { return OpenFloors(_towerID); });
}

void TrialTowerView::UpdateView(const TrialTower& tower, const std::string& resourceID, bool isNext)
{
    _towerID = tower.TowerID;
    _isOpen.Set(!tower.IsLock);
    NameLabel->SetText(tower.Name);
    StartDateLabel->SetText(tower.StartDateText() + "から");
    LockView->SetActive(tower.IsLock);
    // A locked tower doesn't get the mark, even if it is the next one to clear.
    NextView->SetActive(isNext && !tower.IsLock);
    TowerImage->ChangeSprite(resourceID, std::to_string(tower.TowerNo));
    CompleteImage->Self().SetActive(tower.CompleteStatus != TowerCompleteStatus::None);
    // A tower that isn't complete gets the stage clear picture too, but the line before has hidden
    // the image.
    CompleteImage->SetPicture(tower.CompleteStatus == TowerCompleteStatus::AllComplete ? CompleteSprite
                                                                                       : StageClearSprite);
}

void TrialTowerRankingButton::UpdateView(const TrialTowerRankingData& data)
{
    // Without a place of their own in the list, the player sees dashes for both score and rank.
    ScoreText->SetText(data.MyRank ? data.MyRank->ScoreText() : "--");
    RankText->SetText(data.MyRank ? data.MyRank->RankText() + "位" : "--");
}

// ---- The menu

Stream<ILoadableMenu::LoadList> TrialTowerMenu::GetPreLoaders()
{
    // Adds to the list of the event loader once that arrives, and reads the current event only
    // then. Resource 7 and tower 3, for example, give "event_tower_7_3.png".
    return EventSceneLoader::GetPreLoaders(Models::GameEventType::TrialTower).Map([](LoadList loads) {
        const auto tower = gv::Instance().CurrentEvent->GetTrialTowerEvent();
        std::vector<std::string> pictures{tower->EventTopBackgroundName()};
        for (const auto& row : tower->GetTowers()) {
            pictures.push_back(Format("event_tower_{0}_{1}.png", tower->ResourceID, row.TowerNo));
        }
        loads.push_back(Pictures(pictures));
        return loads;
    });
}

Stream<Unit> TrialTowerMenu::Load()
{
    return Defer([this]() -> Stream<Unit> { return LoadData(); });
}

Flow<Unit> TrialTowerMenu::LoadData()
{
    const auto& event = EnterEvent(Models::GameEventType::TrialTower);
    // The event is read only here, before the first wait; what follows works on the new object
    // alone.
    const auto data = std::make_shared<TrialTowerData>(*event.GetTrialTowerEvent(), OrvaneDateTime::Now());
    using enum Server::RankingType;
    // The buttons show only score and rank, so the variant without names is enough and saves a
    // profile request per player.
    data->ScoreRanking.SetMyRankList(co_await TrialTowerRanking::Load(TotalScore, Server::ListType::Range));
    data->DamageRanking.SetMyRankList(co_await TrialTowerRanking::Load(BestRushDamage, Server::ListType::Range));
    // Set last, so that the screen keeps its former data until both rankings are in, and also if
    // one of them fails.
    _data = data;
}

void TrialTowerMenu::OnEnable()
{
    auto& sound = SoundPlayer::Instance();
    if (!sound.IsPlayingBGM("bgm_home")) sound.PlayBGM("bgm_home");
    UpdateView();
    ExplainAtFirstVisit(Models::TipsSceneID::TrialTowerEvent, *gv::Instance().CurrentEvent).Subscribe().AddTo(this);
}

void TrialTowerMenu::OnStart()
{
    Bind(ScoreRankingButton->Button, MenuButtonType::OpenWindow,
         [this] { return ShowRanking(*ScoreRankingDialog, &TrialTowerData::ScoreRanking); });
    Bind(DamageRankingButton->Button, MenuButtonType::OpenWindow,
         [this] { return ShowRanking(*DamageRankingDialog, &TrialTowerData::DamageRanking); });
    // The tower is looked up at the tap, so the button follows whatever data was loaded last.
    Bind(ClimbButton, _canClimb, MenuButtonType::Common,
         [this] { return OpenFloors(_data->GetLastAttackTower().TowerID); });
    Bind(EventMissionButton, MenuButtonType::Common, &OpenEventMissions);
    Bind(EventBonusButton, MenuButtonType::Common, [this] { return EventBonusDialog->Open(); });
}

Stream<Unit> TrialTowerMenu::ShowRanking(TrialTowerRankingDialog& dialog,
                                         TrialTowerRankingData TrialTowerData::* ranking)
{
    // This pointer refers to one ranking but shares ownership of the whole TrialTowerData. The
    // dialog can thus keep using it after a new Load has replaced _data, and what it fetches goes
    // into the shared object rather than into a copy.
    dialog.SetData(std::shared_ptr<TrialTowerRankingData>(_data, &((*_data).*ranking)));
    return dialog.Open();
}

void TrialTowerMenu::UpdateView()
{
    const auto& event = *gv::Instance().CurrentEvent;
    EventTitle->SetText(event.EventName);
    EventAssetLoader::LoadAndSetEventTopBackGround(event, BackgroundImage);
    // The end itself no longer counts as playable: at exactly AchievableEndDate the event is over.
    const bool isOver = event.AchievableEndDate <= OrvaneDateTime::Now();
    BlockView->SetActive(isOver);

    const auto& next = _data->GetLastAttackTower();
    // Both checks are needed, as the next tower may not have started yet and the event may have
    // ended.
    _canClimb.Set(!next.IsLock && !isOver);
    TowerName->SetText(next.Name);
    // A missing quest counts as complete as well, so the line below reads a name only where there
    // is a quest.
    const bool isComplete = next.CompleteStatus != TowerCompleteStatus::None || !next.NowChallengingQuest;
    // Takes the tower's name out of the quest's, since TowerName shows it already: "Red Tower 3F"
    // in "Red Tower" leaves " 3F".
    StageName->SetText(isComplete ? "Complete" : Replace(next.NowChallengingQuest->Name, next.Name, ""));
    ScoreRankingButton->UpdateView(_data->ScoreRanking);
    DamageRankingButton->UpdateView(_data->DamageRanking);

    // Views are added when there are too few and are kept afterwards. With five views and three
    // towers, the loop below fills the first three and hides the other two.
    while (_views.size() < _data->Towers.size()) {
        _views.push_back(TemplateFactory::Clone<TrialTowerView>(*TowerTemplate, {.parent = Towers.Get()}));
    }
    for (std::size_t i = 0; i < _views.size(); ++i) {
        _views[i]->SetActive(i < _data->Towers.size());
        if (i < _data->Towers.size()) {
            // The next tower is recognised by its address, which works only because next is a
            // reference into this same vector. A copy would match none of them.
            _views[i]->UpdateView(_data->Towers[i], _data->ResourceID, &_data->Towers[i] == &next);
        }
    }
}

}
