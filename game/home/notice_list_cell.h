#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/server/information.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

std::string DateOfNotice(DateTime date);  // none for one that always holds

// What kind of notice it is, as a word on the kind's colour, and since when it stands there.
struct NoticeHead {
    Ref<Label> TypeText;
    Ref<Image> TypeBackGroundImage;
    Ref<Label> StartDate;

    void Show(InformationType type, DateTime start) const;
};

// A notice in the list: its title, or a picture with it, and a mark until it has been read.
class NoticeListCell : public ScreenPart {
public:
    void Initialize(const Server::InformationTitleData& info, bool isNew, Function<void(const std::string&)> open);

private:
    void ShowBanner(bool hasBanner);
    Flow<Unit> GetBannerImageFromURL(std::string url);

    Ref<Label> Title;
    Ref<Image> Banner;
    NoticeHead Head;
    Ref<Entity> NewLogo;
    Ref<engine::Button> Button;
};

}
