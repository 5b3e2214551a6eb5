/*
 * Carries what the top screens of events have in common: title, background, pass, shop, missions,
 * difficulty and the way into a quest. Load enters the event of this screen's kind, OnEnable takes
 * it from the shared state and draws everything, and OnStart binds the buttons. Subclasses add
 * their own in OnShow and OnBegin, which are called at the end of the common work. SelectedQuest
 * links the parts: setting it redraws the difficulty, and the start button reads it.
 */
#include "game/events/event_base.h"

#include <algorithm>

#include "engine/app/preferences.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "framework/rx/alarm.h"
#include "game/data/helpers/texts.h"
#include "game/data/master_loader.h"
#include "game/data/models/shop.h"
#include "game/events/current_event.h"
#include "game/events/event_asset_loader.h"
#include "game/events/event_difficulty_dialog.h"
#include "game/events/quest_difficulty_appearance.h"
#include "game/quest/quest_asset_loader.h"
#include "game/quest/quest_helper.h"
#include "game/session/session_manager.h"
#include "game/shop/season_pass_data.h"
#include "game/state/gv.h"
#include "game/state/progress.h"
#include "game/ui/menu_transition_controller.h"

namespace Orvane {

FIELDS(EventBase, BackgroundImage, EventTitle, EventPassButton, MissionButton, ShopButton, QuestSelectButton,
       DifficultyButton, EventPassProgressBar, EventPassProgressText, EventPassRankText, MissionProgressText,
       ShopRemainingTime, MissionClearImage, QuestBanner, QuestName, SelectButtonCurrentSkulls, SelectDifficultyDialog)

EventPassGauge::EventPassGauge(const SeasonPassData& pass)
{
    const auto& tiers = pass.SeasonPassMaster->Details;
    const auto& user = pass.UserSeasonPass;
    Tier = user.CurrentTierPosition;
    if (Tier < static_cast<int>(tiers.size())) {
        Current = user.PassPoint;
        // Tier is the index of the next target: at tier 2 of 5 it is the third entry's points. A
        // tier below zero is taken as the first entry.
        Target = tiers[static_cast<std::size_t>(std::max(Tier, 0))].PassPoint;
    } else if (EtcHelper::IsSeasonPassNotRepeatable(pass)) {
        // Both are equal, so the pass reads as complete; without tiers both are 0.
        Current = Target = tiers.empty() ? 0 : tiers.back().PassPoint;
    } else {
        // Beyond the list the points are counted within the tier that repeats, not from the start
        // of the pass.
        Current = EtcHelper::GetCurrentTierOwnedPoint(pass);
        Target = EtcHelper::GetCurrentTierNeededPoint(pass);
    }
}

// ---- Its life

Stream<ILoadableMenu::LoadList> EventBase::GetPreLoaders() { return EventSceneLoader::GetPreLoaders(_kind); }

Stream<Unit> EventBase::Load()
{
    return Defer([this] {
        // This has to be done before OnEnable, which takes over whatever event is current.
        EnterEvent(_kind);
        return ReturnUnit();
    });
}

void EventBase::OnEnable()
{
    // First of all, since the shop, the quests and the subclass's OnShow read the event from this
    // field.
    _currentEvent = gv::Instance().CurrentEvent;
    EventTitle->SetText(_currentEvent->EventName);
    EventAssetLoader::LoadAndSetEventTopBackGround(*_currentEvent, BackgroundImage);
    AroundEventPass();
    ShowShop();
    MissionButton->Self().SetActive(!gv::Instance().GetMissionsByType(Models::MissionType::Event).empty());
    // The quest is chosen before OnShow, so a subclass finds it set there.
    ControlDifficultyButton();
    OnShow();
    ExplainAtFirstVisit(_scene, *_currentEvent).Subscribe().AddTo(this);
}

void EventBase::OnStart()
{
    BindButtons();
    SelectedQuest.Subscribe([this](const Models::EventQuest& quest) { ShowDifficulty(quest); }).AddTo(this);
    OnBegin();
}

void EventBase::BindButtons()
{
    // Unlike the others this button is also given MayStart, for it alone leads into a quest.
    Bind(QuestSelectButton, QuestHelper::MayStart(), MenuButtonType::Common, [this] { return SelectQuestButton(); });
    Bind(DifficultyButton, MenuButtonType::Common,
         [this] { SelectDifficultyDialog->Initialize(GetCurrentEventQuest()); });
    Bind(EventPassButton, MenuButtonType::Common,
         [] { return MenuTransitionController::Instance().Open("EventPass"); });
    Bind(MissionButton, MenuButtonType::Common, &OpenEventMissions);
    // The shop is looked up at the press, so it is that of the event shown then.
    Bind(ShopButton, MenuButtonType::Common,
         [this] { return SceneParameter::ChangeTargetScene(SceneType::EventShop, GetCurrentShopID()); });
}

// ---- Pass and shop

void EventBase::AroundEventPass()
{
    const auto pass = gv::Instance().GetSeasonPassByType(Models::SeasonPassType::Event);
    EventPassButton->Self().SetActive(pass != nullptr);
    // Without a pass its button is hidden and the gauge keeps its old contents.
    if (!pass) return;
    const EventPassGauge gauge(*pass);
    EventPassRankText->SetText(gauge.Tier);
    // Before the first tier there is no rank to show, so the whole plate around the number goes.
    EventPassRankText->Self().Parent()->SetActive(gauge.Tier > 0);
    EventPassProgressText->SetText(EtcHelper::ProgressText(gauge.Current, gauge.Target));
    EventPassProgressBar->SetValue(gauge.Share());
}

void EventBase::ShowShop()
{
    const auto shops = MasterLoader::GetMaster<Models::Shop>("SHPCatalogue");
    const auto isOurs = [this](const auto& shop) { return shop->ID == GetCurrentShopID(); };
    // The button needs the shop to be in the catalogue; an ID in the event's data isn't enough.
    ShopButton->Self().SetActive(shops && std::ranges::any_of(shops->Shops, isOurs));
    const auto showTime = [this](std::int64_t) { ShopRemainingTime->SetText(TimeUntilItsGone(*_currentEvent)); };
    // The subscription is held in a field, as this method runs again each time the screen is
    // enabled.
    _shopTime = Alarm::Snooze(0, 10).Subscribe(showTime);
}

const std::string& EventBase::GetCurrentShopID() const
{
    // Every kind but the boss battle reads the challenge's part of the event, here and for the
    // quests below.
    return _kind == Models::GameEventType::BossBattle ? _currentEvent->BossBattleEvent.ShopID
                                                      : _currentEvent->ChallengeEvent.ShopID;
}

// ---- Missions

void EventBase::MissionOnEnable()
{
    int total = 0;
    int achieved = 0;
    for (const auto& mission : gv::Instance().GetMissionsByType(Models::MissionType::Event)) {
        if (mission->MissionMaster->EventID != _currentEvent->ID) continue;
        ++total;
        achieved += mission->UserMission.MissionStatus() == MissionState::Claimed;
    }
    ShowMissionProgress(achieved, total);
}

void EventBase::ShowMissionProgress(int achieved, int total)
{
    MissionProgressText->SetText(Format("{0}/{1}", achieved, total));
    MissionClearImage->SetActive(achieved == total);
}

// The time comes from the caller, so a whole list can be judged at one moment. The mission must
// have its master data, which is read unchecked.
bool EventBase::IsEventMission(const MissionData& mission, MissionCondition missionType, DateTime nowTime)
{
    const auto& master = *mission.MissionMaster;
    return master.MissionType == Models::MissionType::BossBattleEvent && master.ClearConditionType == missionType &&
           mission.IsAvailableTime(nowTime);
}

// ---- The difficulty

const std::vector<Models::EventQuest>& EventBase::GetCurrentEventQuest() const
{
    return _kind == Models::GameEventType::BossBattle ? _currentEvent->BossBattleEvent.QuestData
                                                      : _currentEvent->ChallengeEvent.QuestData;
}

void EventBase::ControlDifficultyButton()
{
    const auto& quests = GetCurrentEventQuest();
    // An event without quests leaves the former choice as it is.
    if (quests.empty()) return;
    const auto& last = gv::Instance().SelectedQuest;
    const auto found = std::ranges::find(quests, last ? last->ID : "", &Models::EventQuest::QuestID);
    // The quest played or chosen last stays if it belongs to this event, else the first one is
    // taken. Setting it is what redraws the name, the banner and the skulls.
    SelectedQuest.Set(found == quests.end() ? quests.front() : *found);
}

void EventBase::ShowDifficulty(const Models::EventQuest& quest)
{
    const auto master = MasterLoader::GetMaster<Models::QuestCatalogue>("QSTCatalogue")->GetQuest(quest.QuestID);
    // For a quest that the catalogue doesn't know, the former name and picture stay.
    if (!master) return;
    QuestName->SetText(master->Name);
    QuestAssetLoader::LoadThumb(master, QuestBanner);
    QuestDifficultyAppearance::ShowSkulls(SelectButtonCurrentSkulls, quest.Difficulty);
}

// The next run is this one. Home lies behind it, as behind every run, and the party comes next; what is still locked
// tells by itself what opens it.
Flow<Unit> EventBase::SelectQuestButton()
{
    const auto quest = gv::Instance().GetQuestByID(SelectedQuest.Value().QuestID);
    // Thrown before anything is selected or saved, so the former choice remains.
    if (!quest) throw InvalidOperationException("the quest " + SelectedQuest.Value().QuestID + " isn't open");
    QuestHelper::SelectQuest(quest);
    // The choice is also written to the preferences, beside the one in memory.
    PlainPreferences().Set(gv::Saved_Quest, Json(quest->ID));
    auto& menus = MenuTransitionController::Instance();
    // Awaited, so the next menu isn't opened before the change to Home is through.
    co_await menus.Transition("Home");
    if (SessionManager::Instance().CurrentSession().Value()) co_return;  // the team's screen goes on from there
    co_await menus.Open(QuestHelper::IsQuestUnlocked(*quest) ? "DeckSelect" : "Quest");
}

}
