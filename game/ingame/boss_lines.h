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
class EnemyController;
class RunCoordinator;

// What a boss says, each once in a fight.
struct BossLines {
    std::string Meeting, Anger, Defeat;
    std::string Thanks;  // with what he leaves
    std::string Music;   // by which one knows him, wherever he is met
};
const BossLines& LinesOf(const Models::Enemy& boss);  // all empty for one who is silent

// The bubble of the boss who is being fought.
class BossSpeech : public BrindleBehaviour {
public:
    void Listen(EnemyController& boss, RunCoordinator& run);
    void Say(const std::string& line);

private:
    Ref<Label> Words;
    Ref<engine::Animator> Bubble;
    Life _fight;
};

}
