#pragma once

#include <string>
#include <vector>

#include "framework/app/behaviour.h"

namespace engine {
class Animator;
class Label;
class Tween;
}

namespace Orvane {

class RushHero;

// The end of a rush: all who took part stand together, the own party first (all three of it, if it is alone), and the
// team's sum is counted up. Meanwhile the party on the course is put back to its lanes.
class BossRushFinishDirection : public BrindleBehaviour {
public:
    struct Sum {
        int now = 0;
        bool isLast = false;  // and shown as large as can be
    };
    void Play(const std::string& caption, const std::string& sound, Sum sum);  // of what fell on the boss
    void FinishRoundPlayer(float speed);  // who strikes the boss turns away, as thin as paper
    void ResetLaneRushEnd() const;        // each member to a lane of his own, at the front line
    void CloseFinishDirector();

private:
    void CountUp(Sum sum);

    std::vector<Ref<RushHero>> Heroes;
    Ref<Label> Caption, TotalDamageText, Sound;
    Ref<engine::Animator> Animator;
    float CountUpTime = 0.22f;       // before it, and that it takes
    float WinAnimationTime = 0.25f;  // until they rejoice
    Ptr<Tween> _turn;                // of those who turn away
};

}
