#pragma once

#include <map>
#include <string>
#include <vector>

#include "framework/app/behaviour.h"

namespace engine {
class Animator;
class Label;
class Scenic;
}

namespace Orvane {

namespace Models {
struct Enemy;
}
class EnemyController;
class RunCoordinator;

// What a boss says in a fight.
struct BossLines {
    std::string Meeting, Anger, Defeat;
    float Silence = 0;                // seconds longer until he says the last of them: something is to be seen first
    float Finale = 0;                 // seconds longer after it: something is to be seen then
    std::vector<std::string> Rushed;  // after each rush that he has stood up to, in turn
    std::string Thanks;               // with what he leaves
    std::string Music;                // by which one knows him, wherever he is met
};
const BossLines& LinesOf(const Models::Enemy& boss);  // all empty for one who is silent

// The bubble of the boss who is being fought.
class BossSpeech : public BrindleBehaviour {
public:
    void Listen(EnemyController& boss, RunCoordinator& run);
    void Say(const std::string& line);
    void FallSilent();                         // in the middle of it, gently
    void Wait(bool waits) { _waits = waits; }  // with what he thinks of a rush: he has no eye for that yet
    Rect OnScreen() const;

private:
    Ref<Label> Words;
    Ref<engine::Animator> Bubble;
    bool _isLosingTemper = false;  // he is about to say so
    bool _waits = false;
    std::size_t _rushes = 0;
    Life _fight;
};

// A bubble that stands in the world, beside somebody's head. It never leaves the picture. One hears one thing at a
// time: whatever is said closes all that was said before.
class WorldBubble : public BrindleBehaviour {
public:
    void MoveAside(Vector2 pixels);
    void Close();           // until it is shown anew
    Rect OnScreen() const;  // pixels; empty while it is closed

protected:
    void OnEnable() override;
    void OnLateUpdate() override;

private:
    void Show(bool isShown);
    float Half() const;
    void CenterWords() const;
    void PushNumbers() const;

    float HalfWidth = 0;  // of words that stand there without paper
};

}
