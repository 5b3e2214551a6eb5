#include "game/ui/tips_details_ui.h"

namespace Orvane {

FIELDS(TipsDetailsUI, TipsImage, TipsDescription, Animator)

void TipsDetailsUI::UpdateContent(const Models::TipsData& tip)
{
    TipsDescription->SetText(tip.Description);
    TipsImage->SetPicture(tip.BackgroundAssetName);
}

void TipsDetailsUI::UpdatePosition(float position)
{
    _currentPosition = position;
    if (!Animator || !Animator->IsActiveAndEnabled()) return;
    Animator->Play("scroll", -1, position);
    Animator->SetSpeed(0);
}

}
