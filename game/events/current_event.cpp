/*
 * Keeps which of the running events is the current one and gives the menus what they tell about
 * it. EnterEvent chooses the event and writes it to the shared state, where the event screens and
 * their dialogs read it. The rest works on an event handed in: its end as text, the explanation at
 * a first visit, and the loads its menu needs beforehand. GetPreLoaders enters the event itself
 * before it gathers them.
 */
#include "game/events/current_event.h"

#include "engine/core/text.h"
#include "framework/core/exceptions.h"
#include "framework/prefs/player_prefs.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/helpers/texts.h"
#include "game/data/master_loader.h"
#include "game/data/models/mission.h"
#include "game/events/event_asset_loader.h"
#include "game/quest/quest_helper.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/full_screen_tap_window.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/picture_loads.h"

namespace Orvane {

const Models::GameEvent& EnterEvent(Models::GameEventType kind)
{
    auto& state = gv::Instance();
    if (state.CurrentEvent && state.CurrentEvent->EventType == kind) return *state.CurrentEvent;
    // Otherwise the first of this kind in the list becomes the current one, for all who read the
    // shared state.
    for (const auto& event : state.CurrentEvents) {
        if (event->EventType != kind) continue;
        state.CurrentEvent = event;
        return *event;
    }
    // A reference is returned, so there is no empty answer to give.
    throw KeyNotFoundException("no event of the kind " + Name(kind) + " runs");
}

std::string EndOf(const Models::GameEvent& event)
{
    // This goes by the end of play, whereas the time left below goes by the later-read EndDate;
    // the two may differ.
    const bool isPermanent = QuestHelper::IsPermanent(event.StartDate, event.AchievableEndDate);
    return isPermanent ? "" : event.AchievableEndDateString + " まで";
}

std::string TimeUntilItsGone(const Models::GameEvent& event)
{
    if (QuestHelper::IsPermanent(event.StartDate, event.EndDate)) return "いつでも";
    return "あと" + EtcHelper::UIDisplayTimespan(OrvaneDateTime::Now() - event.EndDate);
}

// Asking also leaves the mark: a second call for the same scene and event gives false. What counts
// is that the key exists, not the 0 stored under it.
bool IsFirstVisit(Models::TipsSceneID scene, const Models::GameEvent& event)
{
    const auto key = Format("{0}_{1}", Name(scene), event.EventID);
    if (PlayerPrefsStaticInstance::HasKey(key)) return false;
    PlayerPrefsStaticInstance::SetInt(key, 0);
    return true;
}

Stream<Unit> ExplainAtFirstVisit(Models::TipsSceneID scene, const Models::GameEvent& event)
{
    if (!IsFirstVisit(scene, event)) return ReturnUnit();
    return ImageAsset::Load("event_info_" + event.EventID + ".png")
        .FlatMap([](const Sprite& picture) { return FullScreenTapWindow::Open(picture); })
        .Do([](Unit) { SoundPlayer::Instance().PlaySFX("se_menu_window_close"); });
}

Stream<Unit> OpenEventMissions()
{
    return SceneParameter::ChangeTargetScene(SceneType::Mission,
                                             std::to_string(static_cast<int>(MissionSceneEnum::Event)));
}

Stream<ILoadableMenu::LoadList> EventSceneLoader::GetPreLoaders(Models::GameEventType kind)
{
    // Put off until someone subscribes, because entering changes the current event.
    return Defer([kind] {
        const auto& event = EnterEvent(kind);
        auto loads = EventAssetLoader::PreLoadAll(event);
        const auto master = MasterLoader::GetMaster<Models::MissionCatalogue>("MISCatalogue");
        for (const auto& mission : master->Missions) {
            if (mission->EventID != event.ID || !mission->MissionReward) continue;
            for (const auto& reward : mission->MissionReward->ItemDatas) {
                // Other kinds of prizes add no load here; each character prize adds one for its
                // square icon.
                if (reward.Type != ItemType::Character) continue;
                const CharacterIconSettings icon(reward.ItemID, CharacterAssetType::SquareIcon);
                loads.push_back(Pictures({icon.SpriteName}));
            }
        }
        return Return(std::move(loads));
    });
}

}
