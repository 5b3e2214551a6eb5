#pragma once

#include <array>

#include "engine/ui/label.h"
#include "framework/app/behaviour.h"
#include "game/ingame/skeleton_graphic_animation_controller.h"

namespace engine {
class Button;
}

namespace Orvane {

class CharacterNode;

// The player on his home screen: who he is, and his party, which greets him and answers to taps.
class HomeUIForSelf : public BrindleBehaviour {
protected:
    void OnEnable() override;
    void OnStart() override;

private:
    static constexpr std::size_t Places = 3;

    void SetPlayerData();
    Flow<Unit> InstantiatePlayer(std::size_t place, std::string characterID);
    void Play(std::size_t place);

    Ref<CharacterNode> PlayerIcon;
    Ref<Label> PlayerNameText;
    Ref<Label> PlayerLevel;
    std::vector<Ref<Entity>> Locations;  // of the party, the leader's first
    std::vector<Ref<Button>> Taps;       // over them

    std::array<Ref<Entity>, Places> SpawnedCharacter;
    std::array<std::shared_ptr<IActionProgress>, Places> _actions;  // after a tap
    Life _figures;
};

}
