/*
 * Fills a character's icon from its data, with level and evolution passed in apart. A missing
 * character is replaced by a placeholder, so the same path serves both cases.
 */
#include "game/ui/character_face.h"

#include "game/data/models/character.h"
#include "game/ui/common_sprite.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

FIELDS(CharacterFace, Attribute, Character, Rarity, RarityFrame, RarityBG, LevelText, EvolveStar)

namespace {

// Another player may have one that this device doesn't know yet.
std::shared_ptr<const Models::Character> Stranger()
{
    // Rarity must be 1, as Show takes one off for the picture index and 0 would give -1.
    const auto character = std::make_shared<Models::Character>();
    character->Rarity = 1;
    return character;
}

}

void CharacterFace::Show(const std::shared_ptr<const Models::Character>& character, int level, int evolution)
{
    // Calls itself once at most, since the placeholder is never null. Level and evolution are
    // still shown.
    if (!character) return Show(Stranger(), level, evolution);
    const int rarity = character->Rarity - 1;
    Attribute->SetPicture(CommonSprite::GetAttributeIcon(character->Attributes));
    Rarity->SetPicture(CommonSprite::GetRarityIcon(rarity));
    RarityFrame->SetPicture(CommonSprite::GetRarityFrame(rarity));
    RarityBG->SetPicture(CommonSprite::GetRarityBG(rarity));
    CharacterAssetLoader::LoadAndSetIcon(character->ID, Character, CharacterAssetType::SquareIcon);
    ShowGrowth(level, evolution);
}

void CharacterFace::ShowGrowth(int level, int evolution)
{
    LevelText->SetText(level);
    // Evolution 2 lights the first two stars. Zero lights none, and a number beyond the row lights
    // them all.
    for (int i = 0; i < static_cast<int>(EvolveStar.size()); ++i) EvolveStar[i]->SetActive(i < evolution);
}

}
