/*
 * Turns the sprite names in a gacha's master data into image loads. The LoadAndSet functions put
 * one picture into a given image, small for tabs and icons and large for doors and characters. The
 * preloaders instead return the loads as streams without a value, and the scene's list strings
 * together those of each gacha in gv.
 */
#include "game/shop/gacha/gacha_asset_loader.h"

#include "engine/core/exception.h"
#include "engine/core/text.h"
#include "game/shop/gacha_data.h"
#include "game/state/gv.h"

namespace Orvane {

namespace GachaAssetLoader {

void LoadAndSetTab(const Models::GachaDetail& gacha, const Ref<Image>& image)
{
    ImageAsset::LoadAndSet(image, gacha.TabSpriteName, LoadingSizeRate::Small);
}

void LoadAndSetDoor(const Models::GachaDetail& gacha, const Ref<Image>& image)
{
    ImageAsset::LoadAndSet(image, gacha.DoorSpriteName, LoadingSizeRate::Large);
}

void LoadAndSetCharacter(const Models::GachaDetail& gacha, std::size_t index, const Ref<Image>& image)
{
    const auto& names = gacha.CharacterSpriteNames;
    // An index equal to the count is already out: with 3 names, 2 is the last that passes.
    if (index >= names.size()) {
        throw ArgumentException(Format("無効なIndex {0}, index: {1}, count: {2}", gacha.ID, index, names.size()));
    }
    ImageAsset::LoadAndSet(image, names[index], LoadingSizeRate::Large);
}

void LoadAndSetAwakeningIcon(const std::string& characterID, const Ref<Image>& image)
{
    // The first three characters of the id are replaced: "CHR012" gives "ITM4012_icon.png". An id
    // shorter than three makes substr throw.
    ImageAsset::LoadAndSet(image, "ITM4" + characterID.substr(3) + "_icon.png", LoadingSizeRate::Small);
}

std::vector<Stream<Unit>> GetPreLoaders(const Models::GachaDetail& gacha)
{
    std::vector<Stream<Unit>> loads;
    for (const auto& name : gacha.CharacterSpriteNames) loads.push_back(ImageAsset::Load(name).ToUnit());
    loads.push_back(ImageAsset::Load(gacha.DoorSpriteName).ToUnit());
    loads.push_back(ImageAsset::Load(gacha.TabSpriteName).ToUnit());
    return loads;
}

}

std::vector<Stream<Unit>> GachaSceneLoader::GetPreLoaders()
{
    std::vector<Stream<Unit>> all;
    for (const auto& gacha : gv::Instance().GachaDatas) {
        // GachaMaster is dereferenced unchecked, so each entry must have one.
        for (auto& load : GachaAssetLoader::GetPreLoaders(*gacha->GachaMaster)) all.push_back(std::move(load));
    }
    return all;
}

}
