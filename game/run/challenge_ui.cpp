#include "game/run/challenge_ui.h"

#include "engine/core/fields.h"

namespace Orvane {

FIELDS(ChallengeUI, ChallengeNameText, ProgressText, AchieveImage, FailureImage, ResultAnimator, MainAnimator)

void ChallengeUI::StartChallenge(const std::string& name)
{
    ChallengeNameText->SetText(name);
    AchieveImage->SetActive(false);
    FailureImage->SetActive(false);
    ResultAnimator->SetTrigger("exit");
    MainAnimator->SetTrigger("enter");
}

void ChallengeUI::UpdateProgressText(int norma, int now)
{
    ProgressText->SetText(norma < 1 ? std::string() : std::to_string(now) + "/" + std::to_string(norma));
}

void ChallengeUI::ShowResult(bool isAchieved)
{
    (isAchieved ? AchieveImage : FailureImage)->SetActive(true);
    ResultAnimator->SetTrigger("enter");
}

void ChallengeUI::EndChallenge() { MainAnimator->SetTrigger("exit"); }

}
