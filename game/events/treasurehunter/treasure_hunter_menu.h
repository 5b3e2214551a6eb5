#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/models/event.h"
#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class EventBonusDialog;
class ImageInfoWindow;
class RouletteBingoView;
class SpriteChanger;

// A treasure hunt's top screen: the medals that its quests bring, and the roulette that takes them.
class TreasureHunterMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
public:
    Stream<Unit> Load() override;
    Stream<LoadList> GetPreLoaders() override;

protected:
    void OnEnable() override;
    void OnStart() override;

private:
    void ShowRoulette(bool isShown);
    Stream<Unit> OpenTipsWindow();

    Ref<Button> MissionButton, BonusCharacterButton, TipsButton, RouletteBingoButton, QuestButton;
    Ref<Image> BackgroundImage, EventTitleImage, RouletteItemIcon;
    std::vector<Ref<SpriteChanger>> UiSpriteChangers;  // what each hunt draws in its own way
    Ref<Label> RouletteItemCount;
    Ref<Orvane::EventBonusDialog> EventBonusDialog;
    Ref<Orvane::ImageInfoWindow> ImageInfoWindow;
    Ref<Entity> Overview;  // whose place the roulette takes
    Ref<Orvane::RouletteBingoView> RouletteBingoView;

    Models::GameEventPtr _currentEvent;
};

}
