/*
 * Plays the ribbon's animation, with _isAnimation as the guard against a second start until Stop
 * or OnComplete releases it.
 */
#include "game/home/telop.h"

namespace Orvane {

FIELDS(Telop, Animator)
EVENTS(Telop, OnComplete)

Stream<Unit> Telop::PlayTelop()
{
    return Defer([this] {
        if (!std::exchange(_isAnimation, true)) Animator->Play(Start_Animation_Name);
        return ReturnUnit();
    });
}

void Telop::Stop()
{
    _isAnimation = false;
    Animator->Play("TelopStop");
}

void Telop::OnComplete()
{
    _isAnimation = false;
    _onComplete.OnNext();
}

}
