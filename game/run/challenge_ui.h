#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/label.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// One challenge as the display shows it: what to do, how far one is, and how it ended.
class ChallengeUI final : public BrindleBehaviour {
public:
    void StartChallenge(const std::string& name);
    void UpdateProgressText(int norma, int now);
    void ShowResult(bool isAchieved);
    void EndChallenge();

private:
    Ref<Label> ChallengeNameText;
    Ref<Label> ProgressText;
    Ref<Entity> AchieveImage;
    Ref<Entity> FailureImage;
    Ref<Animator> ResultAnimator;
    Ref<Animator> MainAnimator;
};

}
