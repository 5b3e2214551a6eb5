/*
 * Plays the exit on demand and turns the animator's state changes into two streams.
 */
#include "game/quest/view/quest_animation.h"

namespace Orvane::Quest::View {

FIELDS(QuestAnimation, Animator)

void QuestAnimation::Initialize(std::string enter, std::string exit)
{
    _enter = std::move(enter);
    _exit = std::move(exit);
}

void QuestAnimation::PlayExit() { Animator->Play(_exit); }

void QuestAnimation::OnEnable()
{
    // Listens only while enabled. Without the clearing in OnDisable, each enabling would add
    // another report of the same state.
    Animator->OnStateEntered()
        .Subscribe([this](const engine::Animator::Change& change) {
            if (change.state == _enter) _onEnter.OnNext();
            if (change.state == _exit) _onExit.OnNext();
        })
        .AddTo(_watch);
}

}
