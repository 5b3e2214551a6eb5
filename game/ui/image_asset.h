#pragma once

#include "engine/ui/image.h"
#include "game/ui/loading_icon_creator.h"

namespace Orvane {

// Pictures that may have to be loaded first. An image shows what it was told last: a picture that comes too late for it
// is dropped, and for one that can't be had it shows the error icon.
namespace ImageAsset {

Stream<Sprite> Load(const std::string& address);

// With a spinner until it is there. No address leaves the image as it is.
void LoadAndSet(const Ref<Image>& image, const std::string& address, LoadingSizeRate spinner,
                Function<void()> finishAction = {});

// One that is there already.
void Set(const Ref<Image>& image, const Sprite& sprite);

}

}
