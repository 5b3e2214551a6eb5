#include "game/home/event_logo.h"

#include "engine/ui/button.h"
#include "game/data/gv.h"
#include "game/data/models/event.h"
#include "game/home/event_asset_loader.h"
#include "game/quest/quest_helper.h"
#include "game/ui/menu_transition_controller.h"

namespace Orvane {

FIELDS(EventLogo, EventLogoButton, EventLogoImage, OngoingDateText, DateTitle)

namespace {

SceneType ScreenOf(Models::GameEventType type)
{
    switch (type) {
        case Models::GameEventType::TreasureHunter:
            return SceneType::TreasureHunterEvent;
        case Models::GameEventType::Challenge:
            return SceneType::ChallengeEvent;
        case Models::GameEventType::BossBattle:
            return SceneType::BossBattleEvent;
        case Models::GameEventType::TrialTower:
            return SceneType::TrialTowerEvent;
    }
    return SceneType::NoTransition;
}

}

void EventLogo::OnStart()
{
    const auto event = gv::Instance().CurrentEvent;
    const bool isOn = event && !event->EventID.empty();
    EventLogoButton->Self().SetActive(isOn);
    if (!isOn) return;

    Bind(EventLogoButton, MenuTransitionController::MayLeaveHome(), MenuButtonType::Common, [event] {
        const auto screen = ScreenOf(event->EventType);
        if (screen == SceneType::NoTransition) return ReturnUnit();
        gv::Instance().SceneParameter.SelectedEventID = event->ID;
        return SceneParameter::ChangeTargetScene(screen, {});
    });
    EventAssetLoader::LoadAndSetEventBanner(*event, EventLogoImage);
    ShowRemainingTime();
    Interval(10, 10).Subscribe([this](auto) { ShowRemainingTime(); }).AddTo(this);
}

void EventLogo::ShowRemainingTime()
{
    const auto& event = gv::Instance().CurrentEvent;
    const auto left = event ? QuestHelper::IsInEventRemainingTime(*event) : std::nullopt;
    const bool isPermanent = left && QuestHelper::IsPermanent(event->StartDate, event->AchievableEndDate);
    DateTitle->SetActive(left && !isPermanent);
    OngoingDateText->SetText(isPermanent ? "" : left ? "あと" + *left : "イベントは終了しました");
}

}
