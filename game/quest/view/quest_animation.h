#pragma once

#include "engine/animation/animator.h"
#include "framework/app/behaviour.h"

namespace Orvane::Quest::View {

// Swaps what an object shows while it can't be seen: it plays the exit, whose motion leads back to the entrance, and
// tells when that begins.
class QuestAnimation : public BrindleBehaviour {
public:
    Stream<Unit> OnEnter() const { return _onEnter; }
    Stream<Unit> OnExit() const { return _onExit; }

    void Initialize(std::string enter, std::string exit);
    void PlayExit();

protected:
    void OnEnable() override;
    void OnDisable() override { _watch.Clear(); }

private:
    Ref<engine::Animator> Animator;
    std::string _enter;
    std::string _exit;
    Subject<Unit> _onEnter;
    Subject<Unit> _onExit;
    Life _watch;
};

}
