/*
 * Puts a banner's picture into its cell and passes a tap on to Open of the shared context, with
 * the banner that the cell holds at that moment.
 */
#include "game/home/home_banner_scroll_view.h"

#include "engine/ui/button.h"
#include "game/ui/image_asset.h"

namespace Orvane {

FIELDS(BannerButton, BackgroundImage, Button)
FIELDS(HomeBannerScrollView, BASE(CellViewBase), Scroller, OriginalTemplate, ChangePageTime)

void BannerButton::OnCreate()
{
    Button->OnClick().Subscribe([this](Unit) { SharedContext()->Open(*_itemData); }).AddTo(this);
}

void BannerButton::UpdateContent(const HomeBannerPtr& banner)
{
    _itemData = banner;
    ImageAsset::LoadAndSet(BackgroundImage, PictureOf(*banner), LoadingSizeRate::Middle);
}

}
