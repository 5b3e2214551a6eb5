#pragma once

#include <string>

#include "engine/rx/flow.h"
#include "framework/app/behaviour.h"
#include "game/data/treasure_hunter_mission.h"

namespace engine {
class Animator;
class Label;
class Rectangle;
}

namespace Orvane {

class RunCoordinator;

// Tells the mission below the boss who is announced, with a star for each level.
class BossMissionPanel : public BrindleBehaviour {
public:
    Flow<Unit> Tell(std::string sentence, int level);

private:
    Ref<Label> Words;
    std::vector<Ref<Entity>> Stars;
    float AnimTime = 2.2f;  // seconds until it comes
    float ReadingTime = 2.5f;
};

// The mission of a treasure hunt's boss: told with his entry, a line that runs during the fight, and a sign when it is
// met or missed.
class BonusStageMissionInBattle : public BrindleBehaviour {
public:
    void Initialize(RunCoordinator& run);

    static std::string GetSubBossMissionText(TreasureHunterSubMission mission, int value);
    static std::string GetBossMissionText(TreasureHunterMission mission, int value);

protected:
    void OnUpdate() override;

private:
    void Decide(const RunCoordinator& run);
    void OpenMissionBeforeBattle();
    void OpenMissionInBattle();
    void MissionClear();
    void MissionFailed();
    void SetText(const std::string& text);

    Ref<BossMissionPanel> BeforeBossBattle;
    Ref<Entity> Line;
    std::vector<Ref<Label>> MissionTexts;  // two copies; a short text needs only the first
    Ref<Entity> ClearUI, FailedUI;
    Ref<Animator> ClearUIAnimator;
    float MoveSpeed = -50;  // units a second

    std::string _sentence;
    int _level = 0;
    float _length = 0;  // from one copy to the next; 0: it stands still
    float _at = 0;
};

}
