#pragma once

#include <vector>

#include "game/ui/image_asset.h"

namespace Orvane {

namespace Models {
struct GameEvent;
}

// The pictures of an event: its logo, and what its own screen stands before.
namespace EventAssetLoader {

std::string EventBannerName(const Models::GameEvent& event);
std::string EventTopBackgroundName(const Models::GameEvent& event);

void LoadAndSetEventBanner(const Models::GameEvent& event, const Ref<Image>& image);
void LoadAndSetEventTopBackGround(const Models::GameEvent& event, const Ref<Image>& image);

std::vector<Stream<Unit>> PreLoadAll(const Models::GameEvent& event);  // none for a tower, whose pictures come late

}

}
