#pragma once

#include "engine/animation/tween.h"
#include "engine/ui/label.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// A text that counts numbers up, and hops when it has something to say.
class ScoreTextAnimator : public BrindleBehaviour {
public:
    void SetText(const std::string& text) { ScoreText->SetText(text); }

    // Each step writes the value and ticks.
    Ptr<Tween> GetScoreUpAnimation(std::int64_t start, std::int64_t end, const std::string& format, float duration);
    Ptr<Tween> GetCoefficientUpAnimation(float start, float end, const std::string& format, float duration);
    Ptr<Tween> GetScaleAnimation();

    static void Tick();

private:
    Ref<Label> ScoreText;
    float _scaleDurationTime = 0.25f;
};

}
