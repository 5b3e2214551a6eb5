/*
 * Runs the menu of a treasure hunt, which shows either its overview or the roulette bingo. Load
 * enters the event and fetches the bingo's data, OnEnable dresses the menu for that event, and
 * OnStart binds the buttons. ShowRoulette does the switching, also when the bingo view reports
 * that the player went back.
 */
#include "game/events/treasurehunter/treasure_hunter_menu.h"

#include "engine/core/text.h"
#include "engine/rx/combine.h"
#include "engine/ui/button.h"
#include "game/characters/event_bonus.h"
#include "game/data/mission_data.h"
#include "game/events/current_event.h"
#include "game/events/event_asset_loader.h"
#include "game/events/sprite_changer.h"
#include "game/events/treasurehunter/bingo/roulette_bingo_view.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/state/progress.h"
#include "game/ui/image_info_window.h"
#include "game/ui/menu_transition_controller.h"

namespace Orvane {

FIELDS(TreasureHunterMenu, MissionButton, BonusCharacterButton, TipsButton, RouletteBingoButton, QuestButton,
       BackgroundImage, EventTitleImage, UiSpriteChangers, RouletteItemIcon, RouletteItemCount, EventBonusDialog,
       ImageInfoWindow, Overview, RouletteBingoView)

Stream<ILoadableMenu::LoadList> TreasureHunterMenu::GetPreLoaders()
{
    return EventSceneLoader::GetPreLoaders(Models::GameEventType::TreasureHunter);
}

Stream<Unit> TreasureHunterMenu::Load()
{
    return Defer([this] {
        // Comes first because the bingo's LoadData looks up the current event as soon as it is
        // subscribed.
        EnterEvent(Models::GameEventType::TreasureHunter);
        return RouletteBingoView->LoadData();
    });
}

void TreasureHunterMenu::OnEnable()
{
    // Kept for OpenTipsWindow too, which can be called at the end of this method.
    _currentEvent = gv::Instance().CurrentEvent;
    const auto& medal = _currentEvent->TreasureHunterEvent.TreasureMedalItemID;
    ImageAsset::LoadAndSet(RouletteItemIcon, medal + "_icon.png", LoadingSizeRate::Small);
    EventAssetLoader::LoadAndSetEventBanner(*_currentEvent, EventTitleImage);
    EventAssetLoader::LoadAndSetEventTopBackGround(*_currentEvent, BackgroundImage);
    for (const auto& picture : UiSpriteChangers) {
        picture->ChangeSprite(_currentEvent->TreasureHunterEvent.UIResourceID);
    }
    MissionButton->Self().SetActive(!gv::Instance().GetMissionsByType(Models::MissionType::Event).empty());
    // The menu opens with the overview each time, even if the player left it from the roulette.
    // This also fills in the number of medals.
    ShowRoulette(false);
    auto& sound = SoundPlayer::Instance();
    if (!sound.IsPlayingBGM("bgm_treasure_1")) sound.PlayBGM("bgm_treasure_1");
    const bool isNew = IsFirstVisit(Models::TipsSceneID::TreasureHunterEvent, *_currentEvent);
    if (isNew) OpenTipsWindow().Subscribe().AddTo(this);
}

void TreasureHunterMenu::OnStart()
{
    Bind(BonusCharacterButton, MenuButtonType::Common, [this] { return EventBonusDialog->Open(); });
    Bind(TipsButton, MenuButtonType::Common, [this] { return OpenTipsWindow(); });
    Bind(RouletteBingoButton, MenuButtonType::Common, [this] { ShowRoulette(true); });
    Bind(MissionButton, MenuButtonType::Common, &OpenEventMissions);
    Bind(QuestButton, MenuButtonType::Common,
         [] { return MenuTransitionController::Instance().Open("TreasureHunterQuest"); });
    RouletteBingoView->OnBack().Subscribe([this](Unit) { ShowRoulette(false); }).AddTo(this);
}

// Load must be done before this is called with true, since the bingo view reads its data when it
// is enabled. The medals are counted anew at each switch, as draws may have spent some.
void TreasureHunterMenu::ShowRoulette(bool isShown)
{
    Overview->SetActive(!isShown);
    RouletteBingoView->SetActive(isShown);
    RouletteItemCount->SetText(FormatNumber(EtcHelper::GetCurrentTreasureMedalCount(), "#,0"));
}

// The pictures that explain the hunt, to leaf through.
Stream<Unit> TreasureHunterMenu::OpenTipsWindow()
{
    const auto& hunt = _currentEvent->TreasureHunterEvent;
    // Has its full size from the start, so each load can write to its own place and the order in
    // which pictures arrive doesn't matter. It is shared because the loads go on after this method
    // has returned.
    const auto pictures = std::make_shared<std::vector<Sprite>>(static_cast<std::size_t>(hunt.EventInfoCount));
    std::vector<Stream<Unit>> loads;
    for (std::size_t i = 0; i < pictures->size(); ++i) {
        // The files count from 1 and the places from 0: with an EventInfoCount of 3, pictures 1 to
        // 3 go to places 0 to 2.
        loads.push_back(ImageAsset::Load(Format("event_info_{0}_{1}.png", i + 1, hunt.ResourceID))
                            .Do([pictures, i](const Sprite& picture) { (*pictures)[i] = picture; })
                            .ToUnit());
    }
    // An event without such pictures is done at once, and no empty window opens.
    if (loads.empty()) return ReturnUnit();
    return WaitAll(std::move(loads)).FlatMap([this, pictures](Unit) {
        ImageInfoWindow->SetActive(true);
        ImageInfoWindow->Initialize(*pictures);
        return ImageInfoWindow->Open();
    });
}

}
