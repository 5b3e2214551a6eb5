#pragma once

#include <map>
#include <string>

#include "framework/app/behaviour.h"

namespace engine {
class Animator;
class Label;
}

namespace Orvane {

namespace Models {
struct Enemy;
}
class ActionSkillCutIn;
class EnemyController;
class RunCoordinator;

// What a boss says, each once in a fight.
struct BossLines {
    std::string Meeting, Anger, Defeat;
    std::string Thanks;  // with what he leaves
};
const BossLines& LinesOf(const Models::Enemy& boss);  // all empty for one who is silent

// The bubble of the boss who is being fought.
class BossSpeech : public BrindleBehaviour {
public:
    void Listen(EnemyController& boss, RunCoordinator& run);
    void Say(const std::string& line);  // once no band of a skill is in his way

private:
    Ref<Label> Words;
    Ref<engine::Animator> Bubble;
    Ref<ActionSkillCutIn> SkillBand;
    bool _wasAngry = false;
    SerialSubscription _line;
    Life _fight;
};

}
