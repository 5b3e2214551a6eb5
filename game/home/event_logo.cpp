/*
 * Shows the events that are on as logos and opens the screen of the one tapped. EventLogos hands
 * out the events whenever it is enabled; each EventLogo keeps its own for the tap and for the text
 * of the remaining time. Opening a logo makes its event the current one in the shared state, which
 * EventLogos reads to fill the large logo.
 */
#include "game/home/event_logo.h"

#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "game/events/event_asset_loader.h"
#include "game/quest/quest_helper.h"
#include "game/state/gv.h"
#include "game/ui/menu_transition_controller.h"

namespace Orvane {

FIELDS(EventLogo, EventLogoButton, EventLogoImage, OngoingDateText, Time)
FIELDS(EventLogos, Current, Others, OtherTemplate)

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
    // An event type without a screen ends here, and Open then leaves the shared state untouched.
    return SceneType::NoTransition;
}

}

void EventLogo::OnStart()
{
    Bind(EventLogoButton, MenuTransitionController::MayLeaveHome(), MenuButtonType::Common, [this] { return Open(); });
    // A small logo has no Time and so needs no timer.
    if (Time) Interval(10, 10).Subscribe([this](auto) { ShowRemainingTime(); }).AddTo(this);
}

Stream<Unit> EventLogo::Open() const
{
    const auto screen = ScreenOf(_event->EventType);
    if (screen == SceneType::NoTransition) return ReturnUnit();
    // The choice is stored before the scene change is asked for, so the target screen can find it.
    gv::Instance().CurrentEvent = _event;
    gv::Instance().SceneParameter.SelectedEventID = _event->ID;
    return SceneParameter::ChangeTargetScene(screen, {});
}

void EventLogo::Show(const Models::GameEventPtr& event)
{
    _event = event;
    // Null is a valid argument: it hides the logo, and ShowRemainingTime then returns early.
    SetActive(event != nullptr);
    if (!event) return;
    Self().SetName(event->EventID);  // several look alike to who searches by name
    EventAssetLoader::LoadAndSetEventBanner(*event, EventLogoImage);
    ShowRemainingTime();
}

void EventLogo::ShowRemainingTime()
{
    if (!Time || !_event) return;
    Time->SetActive(!QuestHelper::IsPermanent(_event->StartDate, _event->AchievableEndDate));
    // Without a remaining time the text says that the event has ended.
    const auto left = QuestHelper::IsInEventRemainingTime(*_event);
    OngoingDateText->SetText(left ? "あと" + *left : "イベントは終了しました");
}

void EventLogos::OnEnable()
{
    const auto& state = gv::Instance();
    Current->Show(state.CurrentEvent);
    // Clones are kept and used again. With three logos from last time and two other events now,
    // the first two are filled and the third is hidden by the loop at the end.
    std::size_t used = 0;
    for (const auto& event : state.CurrentEvents) {
        if (event == state.CurrentEvent) continue;
        if (used == _others.size()) {
            _others.push_back(TemplateFactory::Clone<EventLogo>(*OtherTemplate, {.parent = Others.Get()}));
        }
        _others[used++]->Show(event);
    }
    for (; used < _others.size(); ++used) _others[used]->Show(nullptr);
}

}
