/*
 * Holds the shared pictures as one settings object and hands them out through static getters.
 * Those that pick from a list pass an index or an enum value to At, which checks the range, so
 * callers need no check of their own. The order of the pictures in a list is therefore bound to
 * the numbers of the enum that picks from it.
 */
#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "game/data/master_types.h"
#include "game/data/rarity.h"

namespace Orvane {

// The fixed underlying type makes this declaration enough to turn a rank into an index.
enum class PassRank : std::int32_t;

// The pictures that many screens show the same way.
struct CommonSprite {
    static constexpr const char* Path = "Configurations/CommonSprite";
    static constexpr int CharacterEffectBG_SSRCount = 5;  // where the SSR half begins

    std::vector<Sprite> AttributeIcons;
    std::vector<Sprite> AttributeBGs;
    std::vector<Sprite> WeaponIcons;
    // Begins with the rarity numbered 1, while RarityIcon below is read by an index that counts
    // from 0.
    std::vector<Sprite> RarityIcons;
    Sprite OrbIcon;
    Sprite GoldIcon;
    std::vector<Sprite> AwakeningRankSprites;
    std::vector<Sprite> RarityIcon;
    std::vector<Sprite> RarityBG;
    std::vector<Sprite> RarityFrame;
    std::vector<Sprite> CharacterNameBG;
    std::vector<Sprite> CharacterEffectBG;  // of the five attributes for SR, then for SSR
    std::vector<Sprite> PassPointIcons;
    Sprite Error;
    // Begins with difficulty 1.
    std::vector<Sprite> QuestDifficulty;
    std::vector<Sprite> EventRank;
    Sprite LimitPointIcon;
    Sprite GoldRankPass;
    Sprite BlackRankPass;
    Sprite BlackAndGoldRankPass;
    std::vector<Sprite> SeasonPassRewardFrame;
    Sprite TokenRecoverItem;

    static const CommonSprite& Instance();

    // What lies outside a list is the error icon.
    static Sprite GetAttributeIcon(Models::Attributes attribute) { return At(Instance().AttributeIcons, attribute); }
    static Sprite GetAttributeBG(Models::Attributes attribute) { return At(Instance().AttributeBGs, attribute); }
    // Rarity 1 is place 0. A rarity of 0 becomes -1, which At answers with the error icon.
    static Sprite GetRaritySprite(Rarity rarity) { return At(Instance().RarityIcons, static_cast<int>(rarity) - 1); }
    static Sprite GetorbIcon() { return Instance().OrbIcon; }
    static Sprite GetGoldIcon() { return Instance().GoldIcon; }
    static Sprite GetAwakeningRankSprites(int burstCount) { return At(Instance().AwakeningRankSprites, burstCount); }
    static Sprite GetRarityIcon(int index) { return At(Instance().RarityIcon, index); }  // 0 is R
    static Sprite GetRarityBG(int index) { return At(Instance().RarityBG, index); }
    static Sprite GetRarityFrame(int index) { return At(Instance().RarityFrame, index); }
    static Sprite GetCharacterNameBG(Models::Attributes attribute) { return At(Instance().CharacterNameBG, attribute); }
    static Sprite GetCharacterEffectBG(Rarity rarity, Models::Attributes attribute);  // none for R
    static Sprite GetPassPointIcon(Models::SeasonPassType passType) { return At(Instance().PassPointIcons, passType); }
    static Sprite GetErrorIcon() { return Instance().Error; }
    static Sprite GetQuestDifficulty(int difficulty) { return At(Instance().QuestDifficulty, difficulty - 1); }
    static Sprite LimitPointIconSprite() { return Instance().LimitPointIcon; }
    static Sprite GetEventRank(int rank) { return At(Instance().EventRank, rank); }
    static Sprite GoldRankPassSprite() { return Instance().GoldRankPass; }
    static Sprite BlackRankPassSprite() { return Instance().BlackRankPass; }
    static Sprite BlackAndGoldRankPassSprite() { return Instance().BlackAndGoldRankPass; }
    static Sprite TokenRecoverItemSprite() { return Instance().TokenRecoverItem; }
    static Sprite GetSeasonPassRewardFrame(PassRank rank) { return At(Instance().SeasonPassRewardFrame, rank); }

private:
    template<class I> static Sprite At(const std::vector<Sprite>& sprites, I index)
    {
        // A negative index turns into a huge unsigned number, so one comparison covers both ends:
        // with 3 sprites, 2 gives the last one, while 3 and -1 give the error icon. Only the range
        // counts: a place whose picture was never set is returned empty.
        const auto place = static_cast<std::size_t>(index);
        return place < sprites.size() ? sprites[place] : GetErrorIcon();
    }
};

}
