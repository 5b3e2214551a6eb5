/*
 * Makes tweens that count a number up in a label, with a sound at each step, or make the label
 * hop. They are handed to the caller, who puts them in a sequence.
 */
#include "game/result/score_text_animator.h"

#include "engine/core/text.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(ScoreTextAnimator, ScoreText, _scaleDurationTime)

void ScoreTextAnimator::Tick() { SoundPlayer::Instance().PlaySFX("se_ui_exp_counter_increase"); }

Ptr<Tween> ScoreTextAnimator::GetScoreUpAnimation(std::int64_t start, std::int64_t end, const std::string& format,
                                                  float duration)
{
    // The format is captured by value, as the tween runs on after this call has returned.
    return Count<std::int64_t>(this, start, end, duration, [this, format](std::int64_t value) {
        SetText(Format(format, value));
        Tick();
    });
}

Ptr<Tween> ScoreTextAnimator::GetCoefficientUpAnimation(float start, float end, const std::string& format,
                                                        float duration)
{
    return Count<float>(this, start, end, duration, [this, format](float value) {
        SetText(Format(format, value));
        Tick();
    });
}

Ptr<Tween> ScoreTextAnimator::GetScaleAnimation()
{
    // Up and back are two loops, so with the default of 0.25 the hop takes half a second.
    const auto tween = ScaleTo(ScoreText->Self(), {2, 2, 2}, _scaleDurationTime);
    // A tween killed halfway would leave the text enlarged. The label is held by its own Ref and
    // tested, as it may be gone by then.
    tween->SetEase(Ease::OutExpo)->SetLoops(2, true)->OnKill([text = ScoreText] {
        if (text) text->Self().place.scale = Vector3::One;
    });
    return tween;
}

}
