#include "game/ui/icon_loaders.h"

#include "engine/core/text.h"
#include "game/data/models/item_catalogue.h"
#include "game/data/models/skill.h"
#include "game/server/orvane_assets_downloader.h"

namespace Orvane {

void ItemAssetLoader::LoadAndSetIcon(const Models::MaterialItemPtr& itemData, const Ref<Image>& image,
                                     Function<void()> finishAction)
{
    if (itemData) LoadAndSetSprite(itemData->AssetName, image, std::move(finishAction));
}

void ItemAssetLoader::LoadAndSetSprite(const std::string& assetName, const Ref<Image>& image,
                                       Function<void()> finishAction)
{
    ImageAsset::LoadAndSet(image, assetName, ItemAssetSetting, std::move(finishAction));
}

void SkillAssetLoader::LoadAndSetIcon(const Models::SkillDataPtr& skillData, const Ref<Image>& image)
{
    if (skillData) LoadAndSetIcon(skillData->IconName, image);
}

void SkillAssetLoader::LoadAndSetIcon(const std::string& iconName, const Ref<Image>& image)
{
    ImageAsset::LoadAndSet(image, iconName, SkillAssetSetting);
}

CharacterIconSettings::CharacterIconSettings(const std::string& characterId, CharacterAssetType type)
    : SpriteName(ConvertToSpriteName(type, characterId)), LoadingSizeRate(GetLoadingSize(type))
{
}

std::string CharacterIconSettings::ConvertToSpriteName(CharacterAssetType assetType, const std::string& characterId)
{
    switch (assetType) {
        case CharacterAssetType::SquareIcon:
            return characterId + "_select_square.png";
        case CharacterAssetType::SmallSquareIcon:
            return characterId + "_select_square_s.png";
        case CharacterAssetType::CutIn:
            return characterId + "_InGame_CutIn.png";
    }
    throw ArgumentException(Format("{0}の変換処理が実装されていません", static_cast<int>(assetType)));
}

LoadingSizeRate CharacterIconSettings::GetLoadingSize(CharacterAssetType type)
{
    return type == CharacterAssetType::SmallSquareIcon ? LoadingSizeRate::VerySmall : LoadingSizeRate::Middle;
}

void CharacterAssetLoader::LoadAndSetIcon(const std::string& characterId, const Ref<Image>& image,
                                          CharacterAssetType type)
{
    const CharacterIconSettings setting(characterId, type);
    ImageAsset::LoadAndSet(image, setting.SpriteName, setting.LoadingSizeRate);
}

Stream<Asset<Entity>> CharacterAssetLoader::LoadUITemplate(const std::string& characterId)
{
    return OrvaneAssetsDownloader::LoadAssetAsObservable<Entity>(characterId + "_UI.template");
}

}
