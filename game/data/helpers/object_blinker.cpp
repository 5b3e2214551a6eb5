/*
 * Builds an endless tween each time the object is switched on and kills it when switched off. With
 * the default times one round takes 2.5 seconds: 0.5 waiting, 1 there and 1 back.
 */
#include "game/data/helpers/object_blinker.h"

#include "engine/object/entity.h"
#include "engine/ui/fades.h"

namespace Orvane {

FIELDS(ObjectBlinker, Canvas, StartAlpha, EndAlpha, BlinkAnimationTime, BlinkIntervalTime)

void ObjectBlinker::OnEnable()
{
    if (!Canvas) Canvas = Get<CanvasGroup>();
    Canvas->SetAlpha(StartAlpha);
    const auto there = FadeTo(*Canvas, EndAlpha, BlinkAnimationTime);
    there->SetEase(Ease::InExpo);
    const auto back = FadeTo(*Canvas, StartAlpha, BlinkAnimationTime);
    back->SetEase(Ease::OutExpo);

    const auto sequence = Sequence::Make(this);
    sequence->AppendInterval(BlinkIntervalTime)->Append(there)->Append(back);
    // Holds copies instead of this component, and restores the resting alpha if the group still
    // exists when the tween is killed.
    sequence->SetLoops(-1)->OnKill([canvas = Canvas, alpha = StartAlpha] {
        if (canvas) canvas->SetAlpha(alpha);
    });
    _sequence = sequence;
}

void ObjectBlinker::OnDisable()
{
    if (_sequence) _sequence->Kill();
}

}
