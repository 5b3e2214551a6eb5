#include "game/run/challenge_ui.h"

#include "engine/core/fields.h"

namespace Orvane {

FIELDS(ChallengeUI, ChallengeNameText, ProgressText, AchieveImage, FailureImage, ResultAnimator, MainAnimator)

void ChallengeUI::StartChallenge(const std::string& name)
{
    ChallengeNameText->SetText(name);
    ProgressText->Self().SetActive(true);
    AchieveImage->SetActive(false);
    FailureImage->SetActive(false);
    ResultAnimator->Play("Idle");
    MainAnimator->Play("Entered");  // also where the last one is still to be read
}

void ChallengeUI::UpdateProgressText(int norma, int now)
{
    ProgressText->SetText(norma < 1 ? std::string() : std::to_string(now) + "/" + std::to_string(norma));
}

// In the place of its number.
void ChallengeUI::ShowResult(bool isAchieved)
{
    ProgressText->Self().SetActive(false);
    (isAchieved ? AchieveImage : FailureImage)->SetActive(true);
    ResultAnimator->SetTrigger("enter");
}

void ChallengeUI::EndChallenge() { MainAnimator->SetTrigger("exit"); }

}
