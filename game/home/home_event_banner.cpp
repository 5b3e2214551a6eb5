/*
 * Fills the row of banners whenever it is enabled and opens the target of a tapped one.
 */
#include "game/home/home_event_banner.h"

#include "game/home/home_banner_scroll_view.h"
#include "game/session/session_manager.h"
#include "game/state/gv.h"
#include "game/ui/data_download_pager.h"

namespace Orvane {

FIELDS(HomeEventBanner, ScrollView, PagerTemplate, PagerParent)

void HomeEventBanner::LoadContents()
{
    const auto banners = CurrentBanners();
    // Without banners the part hides itself, which also keeps the modulo below from dividing by
    // zero.
    if (banners.empty()) return SetActive(false);

    const auto showDot = ShowPagers(PagerTemplate, PagerParent, banners.size());
    ScrollView->OnSeleted = showDot;
    ScrollView->SharedContext().Open = [this](const Models::HomeBannerData& banner) { Open(banner); };
    ScrollView->UpdateData(banners);
    // Index 4 with three banners left lights dot 1.
    showDot(ScrollView->SelectedIndex() % static_cast<int>(banners.size()));  // there may be fewer than before
}

void HomeEventBanner::Open(const Models::HomeBannerData& banner)
{
    // A tap does nothing while the home buttons are restricted or another player is host.
    if (gv::Instance().IsHomeButtonRestricted().Value() || !SessionManager::Instance().IsHost().Value()) return;
    // Type and parameter are copied, so the action does not depend on the banner that was passed
    // in.
    ScreenBlock().Run({[type = banner.TransitionType, parameter = banner.SceneParameter] {
        PlayMenuSFX(MenuButtonType::Common);
        return SceneParameter::ChangeTargetScene(type, parameter);
    }});
}

}
