/*
 * Shows a tip's text and picture, and poses the cell by holding an animation at its position.
 */
#include "game/ui/tips_details_ui.h"

#include "engine/render/pictures.h"
#include "game/ui/image_asset.h"

namespace Orvane {

FIELDS(TipsDetailsUI, TipsImage, TipsDescription, Animator)

void TipsDetailsUI::UpdateContent(const Models::TipsData& tip)
{
    TipsDescription->SetText(tip.Description);
    // Some pictures come with the program, for the time before anything is downloaded.
    const auto own = "Graphics/Tips/" + tip.BackgroundAssetName;
    if (HasPicture(own)) return ImageAsset::Set(TipsImage, {own});
    ImageAsset::LoadAndSet(TipsImage, tip.BackgroundAssetName, LoadingSizeRate::Large);
}

void TipsDetailsUI::UpdatePosition(float position)
{
    // Kept even when the animator can't play now, since OnEnable poses the cell from it.
    _currentPosition = position;
    if (!Animator || !Animator->IsActiveAndEnabled()) return;
    Animator->Play("scroll", -1, position);
    // Holds the clip where Play has put it; otherwise it would run on between two positions.
    Animator->SetSpeed(0);
}

}
