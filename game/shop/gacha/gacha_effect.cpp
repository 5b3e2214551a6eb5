/*
 * Turns the ids of a finished draw into its staging: what each result shows at first, which door
 * appears and which dash leads to it. CalculateEffect first decides for each result whether it is
 * shown below its real rarity, then picks the weights for door and dash from both the real draw
 * and what shows. The weights and chances come from GachaEffectData. Chance is used throughout, so
 * the same draw may be staged differently each time.
 */
#include "game/shop/gacha/gacha_effect.h"

#include <algorithm>
#include <functional>

#include "engine/app/content.h"
#include "engine/core/exception.h"
#include "framework/core/random.h"

namespace Orvane {

FIELDS(DashWeight, Gacha_Dash_Koke, Gacha_Dash_R, Gacha_Dash_SR, Gacha_Dash_SSR, Gacha_Dash_Rocket, Gacha_Dash_Syoukaku)
FIELDS(StagingWeights, BronzeDoor, SilverDoor, GoldDoor, OnlyRDashWeight, OnlyRAndSRDashWeight, AllDashWeight)
FIELDS(GachaEffectData, SSRPromoteChance, SRPromoteChance, SSRareToSRareWeight, SSRareToRareWeight, NormalResultWeights,
       SSRareResultWeights, PickUpResultWeights, ResultCellWaitTime)

namespace {

// The comparison is strict, so a chance of 0 never succeeds. Chances count in parts of Max_Rate:
// 2500 stands for a quarter.
bool IsInChance(int chance) { return Random::Next(0, GachaEffectData::Max_Rate) < chance; }

// Returns the value by copy, because callers pass a temporary list that is gone once the call is
// over. When Draw yields nothing, the caller's message goes into the exception.
template<class T> T Choose(const std::vector<std::pair<T, int>>& weighted, const char* failure)
{
    const auto* chosen = RandomUtils::Draw(weighted, [](const auto& each) { return each.second; });
    if (!chosen) throw ArgumentException(failure);
    return chosen->first;
}

DashStatus ChooseDash(const DashWeight& weight, bool canPromote)
{
    return Choose<DashStatus>({{DashStatus::Koke, weight.Gacha_Dash_Koke},
                               {DashStatus::R, weight.Gacha_Dash_R},
                               {DashStatus::SR, weight.Gacha_Dash_SR},
                               {DashStatus::SSR, weight.Gacha_Dash_SSR},
                               {DashStatus::Rocket, weight.Gacha_Dash_Rocket},
                               {DashStatus::Syokaku, canPromote ? weight.Gacha_Dash_Syoukaku : 0}},
                              "範囲外のダッシュ演出");
}

// With canBeGold false the gold door stays in the list at weight 0, so only the weights of bronze
// and silver count.
DoorStatus ChooseDoor(const StagingWeights& weights, bool canBeGold)
{
    return Choose<DoorStatus>({{DoorStatus::Bronze, weights.BronzeDoor},
                               {DoorStatus::Silver, weights.SilverDoor},
                               {DoorStatus::Gold, canBeGold ? weights.GoldDoor : 0}},
                              "範囲外のドア演出");
}

Rarity HideSSRareRarity(const GachaEffectData& data)
{
    return Choose<Rarity>({{Rarity::SR, data.SSRareToSRareWeight}, {Rarity::R, data.SSRareToRareWeight}},
                          "範囲外です。");
}

// An R is never hidden, as nothing lies below it. An SR can only pass for an R, while a hidden SSR
// shows as SR or R by weight. IsHide is true just when the two rarities differ.
GachaResultHide Hide(Rarity real, const GachaEffectData& data)
{
    if (real == Rarity::SR && IsInChance(data.SRPromoteChance)) return {true, real, Rarity::R};
    if (real == Rarity::SSR && IsInChance(data.SSRPromoteChance)) return {true, real, HideSSRareRarity(data)};
    return {false, real, real};
}

bool IsPickUp(const std::string& characterID, const Models::GachaDetail& gacha)
{
    return std::ranges::any_of(gacha.RaritySSRGachaTable, [&](const Models::GachaCharacter& character) {
        return character.IsPickUp && character.CharacterID == characterID;
    });
}

}

Rarity GetCurrentIDRarity(const std::string& characterID)
{
    // An id of three characters or fewer yields '0', which the next check rejects, so short and
    // malformed ids end in the same exception.
    const char digit = characterID.size() > 3 ? characterID[3] : '0';
    if (digit < '1' || digit > '3') throw ArgumentException("範囲外です。");
    return static_cast<Rarity>(digit - '0');
}

GachaEffect CalculateEffect(const std::vector<std::string>& drawn, const Models::GachaDetail& gacha)
{
    const auto& data = GachaEffectData::Instance();
    GachaEffect effect;
    int special = 0;
    for (const auto& id : drawn) {
        const auto rarity = GetCurrentIDRarity(id);
        effect.Results.push_back(Hide(rarity, data));
        // A pick-up SSR counts 2 and any other SSR 1. One pick-up or two ordinary SSRs thus both
        // pass 1 and get PickUpResultWeights, and a lone ordinary SSR gets SSRareResultWeights.
        if (rarity == Rarity::SSR) special += IsPickUp(id, gacha) ? 2 : 1;
    }

    Rarity best = Rarity::R;  // of what shows
    for (const auto& result : effect.Results) best = std::max(best, result.HidedRarity);
    const bool canPromote = std::ranges::any_of(effect.Results, [](const GachaResultHide& result) {
        return result.IsHide && result.RealRarity == Rarity::SSR;
    });
    const auto& weights = special > 1    ? data.PickUpResultWeights
                          : special == 1 ? data.SSRareResultWeights
                                         : data.NormalResultWeights;
    // An SSR is in the draw, but the best on show is an SR. A gold door would give it away, so
    // gold is ruled out and the dash comes from the weights for R and SR.
    const bool hidesSSR = special > 0 && best == Rarity::SR;
    effect.Door = ChooseDoor(weights, !hidesSSR);
    effect.Dash = ChooseDash(best == Rarity::R ? weights.OnlyRDashWeight
                             : hidesSSR        ? weights.OnlyRAndSRDashWeight
                                               : weights.AllDashWeight,
                             canPromote);
    // Without any SSR, a Koke dash leads to the bronze door whatever was chosen above. The same
    // holds when only R shows, even if an SSR hides among them.
    const bool justStumbles = special == 0 && effect.Dash == DashStatus::Koke;
    if (best == Rarity::R || justStumbles) effect.Door = DoorStatus::Bronze;
    return effect;
}

const GachaEffectData& GachaEffectData::Instance()
{
    return Settings<GachaEffectData>("Configurations/GachaEffectData");
}

}
