#pragma once

#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

namespace Models {
struct HomeBannerData;
}
class HomeBannerScrollView;

// The banners of home, one after another, with a dot for each. It shares the button block of its screen.
class HomeEventBanner : public ScreenPart {
public:
    void LoadContents();

protected:
    void OnEnable() override { LoadContents(); }

private:
    void Open(const Models::HomeBannerData& banner);

    Ref<HomeBannerScrollView> ScrollView;
    Ref<Entity> PagerTemplate;
    Ref<Entity> PagerParent;
};

}
