#pragma once

#include "engine/app/assets.h"
#include "game/ui/image_asset.h"

// Where the pictures of items, skills and characters lie, and how they get into an image.
namespace Orvane {

namespace Models {
struct MaterialItemData;
struct SkillData;
}

// How large the spinner is while a picture is on its way. Events, gachas and quests choose their own.
inline constexpr LoadingSizeRate ItemAssetSetting = LoadingSizeRate::Small;
inline constexpr LoadingSizeRate SkillAssetSetting = LoadingSizeRate::Small;
inline constexpr LoadingSizeRate ShopAssetSetting = LoadingSizeRate::Middle;
inline constexpr LoadingSizeRate SeasonPassAssetSetting = LoadingSizeRate::Large;
inline constexpr LoadingSizeRate LoginBonusAssetSetting = LoadingSizeRate::Large;
inline constexpr LoadingSizeRate LoginAnnounceAssetSetting = LoadingSizeRate::Large;

namespace ItemAssetLoader {

// No item, like one without a picture, leaves the image as it is.
void LoadAndSetIcon(const std::shared_ptr<const Models::MaterialItemData>& itemData, const Ref<Image>& image,
                    Function<void()> finishAction = {});
void LoadAndSetSprite(const std::string& assetName, const Ref<Image>& image, Function<void()> finishAction = {});
inline Stream<Sprite> LoadIcon(const std::string& assetName) { return ImageAsset::Load(assetName); }

}

namespace SkillAssetLoader {

void LoadAndSetIcon(const std::shared_ptr<const Models::SkillData>& skillData, const Ref<Image>& image);
void LoadAndSetIcon(const std::string& iconName, const Ref<Image>& image);
inline Stream<Sprite> LoadIcon(const std::string& iconName) { return ImageAsset::Load(iconName); }

}

ENUM(CharacterAssetType, SquareIcon = 0, SmallSquareIcon = 1, CutIn = 2)

struct CharacterIconSettings {
    CharacterIconSettings(const std::string& characterId, CharacterAssetType type);

    std::string SpriteName;
    Orvane::LoadingSizeRate LoadingSizeRate;

    static std::string ConvertToSpriteName(CharacterAssetType assetType, const std::string& characterId);
    static Orvane::LoadingSizeRate GetLoadingSize(CharacterAssetType type);
};

// By the character's master id.
namespace CharacterAssetLoader {

void LoadAndSetIcon(const std::string& characterId, const Ref<Image>& image, CharacterAssetType type);
inline Stream<Sprite> LoadSprite(const CharacterIconSettings& setting) { return ImageAsset::Load(setting.SpriteName); }
Stream<Asset<Entity>> LoadUITemplate(const std::string& characterId);  // the figure that moves in menus

}

}
