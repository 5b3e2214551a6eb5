#pragma once

#include <string>

#include "engine/rx/flow.h"
#include "framework/app/behaviour.h"
#include "game/ingame/treasure_hunter_mission.h"

namespace engine {
class Animator;
class Label;
class Rectangle;
}

namespace Orvane {

class RunCoordinator;

// The mission of a treasure hunt's boss: told before the fight, a line that runs during it, and a sign when it is met
// or missed.
class BonusStageMissionInBattle : public BrindleBehaviour {
public:
    void Initialize(RunCoordinator& run);
    void OpenMissionBeforeBattle();

    static std::string GetSubBossMissionText(TreasureHunterSubMission mission, int value);
    static std::string GetBossMissionText(TreasureHunterMission mission, int value);

protected:
    void OnUpdate() override;

private:
    void Decide(const RunCoordinator& run);
    Flow<Unit> Tell();
    void OpenMissionInBattle();
    void MissionClear();
    void MissionFailed();
    void SetText(const std::string& text);

    Ref<Entity> BeforeBossBattle;
    Ref<Label> BeforeBossBattleText;
    Ref<Entity> Line;
    std::vector<Ref<Label>> MissionTexts;  // two copies; a short text needs only the first
    Ref<Entity> ClearUI, FailedUI;
    Ref<Animator> ClearUIAnimator;
    float AnimTime = 0.4f;  // seconds before it is told
    float ReadingTime = 3;
    float MoveSpeed = -50;  // units a second

    std::string _sentence;
    float _length = 0;  // from one copy to the next; 0: it stands still
    float _at = 0;
};

}
