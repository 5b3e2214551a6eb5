#pragma once

#include "game/data/models/gacha.h"
#include "game/ui/image_asset.h"

namespace Orvane {

// The pictures of gachas, and those of the bells that owned characters bring.
namespace GachaAssetLoader {

void LoadAndSetTab(const Models::GachaDetail& gacha, const Ref<Image>& image);
void LoadAndSetDoor(const Models::GachaDetail& gacha, const Ref<Image>& image);
void LoadAndSetCharacter(const Models::GachaDetail& gacha, std::size_t index, const Ref<Image>& image);
void LoadAndSetAwakeningIcon(const std::string& characterID, const Ref<Image>& image);
std::vector<Stream<Unit>> GetPreLoaders(const Models::GachaDetail& gacha);

}

namespace GachaSceneLoader {

std::vector<Stream<Unit>> GetPreLoaders();  // of every gacha that is offered

}

}
