/*
 * Reads the shared pictures from the settings at Path and picks a character's effect background by
 * rarity and attribute.
 */
#include "game/ui/common_sprite.h"

#include "engine/app/content.h"

namespace Orvane {

FIELDS(CommonSprite, AttributeIcons, AttributeBGs, WeaponIcons, RarityIcons, OrbIcon, GoldIcon, AwakeningRankSprites,
       RarityIcon, RarityBG, RarityFrame, CharacterNameBG, CharacterEffectBG, PassPointIcons, Error, QuestDifficulty,
       EventRank, LimitPointIcon, GoldRankPass, BlackRankPass, BlackAndGoldRankPass, SeasonPassRewardFrame,
       TokenRecoverItem)

const CommonSprite& CommonSprite::Instance() { return Settings<CommonSprite>(Path); }

Sprite CommonSprite::GetCharacterEffectBG(Rarity rarity, Models::Attributes attribute)
{
    if (rarity != Rarity::SR && rarity != Rarity::SSR) return {};
    // Both rarities share one list: attribute 2 is place 2 for SR, and 5 + 2 = 7 for SSR.
    const int half = rarity == Rarity::SSR ? CharacterEffectBG_SSRCount : 0;
    return At(Instance().CharacterEffectBG, half + static_cast<int>(attribute));
}

}
