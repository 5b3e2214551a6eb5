#pragma once

#include <array>

#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/server/home_stage.h"
#include "game/motions/skeleton_graphic_animation_controller.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class CharacterNode;
class HomeCourseEditor;
class HomeReceiveRewardButton;
class HomeStageListDialog;
class ReceivedDialog;

// The player on his home screen: who he is, his party, which greets him and answers to taps, and the stroll behind all
// that, with its place and what is gathered there.
class HomeUIForSelf : public ScreenPart {
protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    static constexpr std::size_t Places = 3;

    void ShowName(const std::string& name);

    // ---- The party
    void SetPlayerData();
    Flow<Unit> InstantiatePlayer(std::size_t place, std::string characterID);
    void Play(std::size_t place);

    // ---- The stroll
    void BeginStroll();
    Flow<Unit> Stroll();
    Flow<Unit> ChangeTo(std::string stageID);
    Flow<Unit> Receive();
    Stream<Unit> ShowRewards(const Server::HomeStageRewards& rewards);
    void ShowStage();

    Ref<engine::Rectangle> ToPlayer;  // holds the next three
    Ref<CharacterNode> PlayerIcon;
    Ref<Label> PlayerNameText;
    Ref<Label> PlayerLevel;
    std::vector<Ref<Entity>> Locations;  // of the party, the leader's first
    std::vector<Ref<Button>> Taps;       // over them
    std::vector<Ref<Image>> AttributeBG;

    Ref<CanvasGroup> StillSky;  // until the course shows
    Ref<Button> ChangeStage, ReceiveButton;
    Ref<Label> StageName;
    Ref<HomeReceiveRewardButton> Countdown;
    Ref<HomeStageListDialog> StageListDialog;
    Ref<ReceivedDialog> RewardResultDialog;

    std::array<Ref<Entity>, Places> SpawnedCharacter;
    std::array<std::shared_ptr<IActionProgress>, Places> _actions;  // after a tap
    Life _figures;
    Ref<HomeCourseEditor> _course;
    SerialSubscription _stroll;
};

}
