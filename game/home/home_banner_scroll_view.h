/*
 * Defines the cells of the turning banners and the context they share, through which a tap reaches
 * the owner of the view.
 */
#pragma once

#include "engine/ui/image.h"
#include "game/home/current_banners.h"
#include "game/ui/turning_view.h"

namespace engine {
class Button;
}

namespace Orvane {

struct BannerContext {
    int SelectedIndex = 0;
    // Must be set before a cell can be tapped, as the cells call it unchecked.
    Function<void(const Models::HomeBannerData&)> Open;
};

// A banner: its picture, which leads somewhere.
class BannerButton : public Cell<HomeBannerPtr, BannerContext> {
public:
    void UpdateContent(const HomeBannerPtr& banner) override;

private:
    void OnCreate() override;

    Ref<Image> BackgroundImage;
    Ref<engine::Button> Button;
    HomeBannerPtr _itemData;
};

class HomeBannerScrollView : public TurningView<HomeBannerPtr, BannerContext> {};

}
