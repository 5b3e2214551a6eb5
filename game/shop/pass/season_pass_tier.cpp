/*
 * Draws one tier of a pass as a group of rewards, one per track, and marks each as locked, ready
 * or taken. Initialize sets what doesn't depend on progress and wires the taps; UpdateStatus then
 * applies the player's progress. That order matters, because UpdateStatus reads the tier number
 * and the reward details that Initialize has stored.
 */
#include "game/shop/pass/season_pass_tier.h"

#include "framework/assets/template_factory.h"
#include "game/rules/pass_tiers.h"
#include "game/ui/common_sprite.h"
#include "game/ui/reward_nodes.h"

namespace Orvane {

FIELDS(SeasonPassTierNode, FrameImage, LockMark, GetIcon, Ready, Pickup, BoostImage, Pictures, ItemRewardParent,
       CharacterRewardParent, CharacterTemplate)
FIELDS(SeasonPassTier, Plate, TierNumber, Rewards)

void SeasonPassTierNode::Initialize(const Models::SeasonPassReward& detail, Function<void()> tap)
{
    _detail = detail;
    SetActive(detail.RewardItemType != ItemType::NoneItem);
    FrameImage->SetPicture(CommonSprite::GetSeasonPassRewardFrame(detail.PassRank));
    const bool isCharacter = detail.RewardItemType == ItemType::Character;
    ItemRewardParent->SetActive(!isCharacter);
    const auto onTap = [this, tap](const Stream<std::string>& taps) {
        taps.Subscribe([tap](const std::string&) { tap(); }).AddTo(this);
    };
    if (isCharacter) {  // few are, and a face is made of many parts
        // Each call clones another face under the parent, so a character node expects to be
        // initialized once.
        const auto face =
            TemplateFactory::Clone<RewardCharacterNode>(*CharacterTemplate, {.parent = CharacterRewardParent.Get()});
        face->Initialize(detail.ItemID, false);
        onTap(face->OnTap());
    } else {
        ItemRewardParent->Initialize(detail.ItemID, detail.RewardItemType, detail.ItemCount, false);
        onTap(ItemRewardParent->OnTap());
    }
}

void SeasonPassTierNode::UpdateStatus(bool isUnlocked, bool isAchieved, bool isObtained, bool isBoosted)
{
    // A taken reward stops being a pickup, so GetPickupedNode passes over it. Until the first
    // UpdateStatus the flag is false for every node.
    _isPickup = _detail.IsPickup && !isObtained;
    for (const auto& picture : Pictures) picture->SetAlpha(isObtained ? 0.5f : 1);  // how much it was stays readable
    LockMark->SetActive(!isUnlocked);
    GetIcon->SetActive(isObtained);
    Ready->SetActive(isUnlocked && isAchieved && !isObtained);
    Pickup->SetActive(_isPickup);
    BoostImage->SetActive(isBoosted && _detail.Boostable);
}

void SeasonPassTier::Initialize(const Models::SeasonPassDetail& detail, int number,
                                Function<void(GetRewardParameter)> tap)
{
    _targetTier = number;
    TierNumber->SetText(number);
    for (std::size_t track = 0; track < Rewards.size(); ++track) {
        const GetRewardParameter parameter{number, static_cast<int>(track)};
        // Needs at least as many entries in detail.Rewards as there are nodes. The parameter is
        // copied into the handler, so each tap tells its own tier and track.
        Rewards[track]->Initialize(detail.Rewards[track], [tap, parameter] { tap(parameter); });
    }
}

void SeasonPassTier::UpdateStatus(const UserPass& user)
{
    const bool isAchieved = _targetTier <= user.CurrentTierPosition;
    Plate->SetStyle(_targetTier == user.CurrentTierPosition ? "chosen" : "chip");
    const auto rank = static_cast<std::size_t>(Rules::HighestRank(user.Rank));
    for (std::size_t track = 0; track < Rewards.size(); ++track) {
        // One number per track stands for all tiers up to it: with 3, tiers 1 to 3 are taken, and
        // tier 4 is ready once the position is 4 and the track is unlocked. A track without an
        // entry counts as untouched.
        const bool isObtained =
            track < user.ReceivedTierPosition.size() && user.ReceivedTierPosition[track] >= _targetTier;
        // This works only while the values of PassRank follow the order of the tracks: rank 1
        // unlocks tracks 0 and 1, but not 2.
        Rewards[track]->UpdateStatus(rank >= track, isAchieved, isObtained, user.Boostable);
    }
}

// Null if no reward is a pickup.
const SeasonPassTierNode* SeasonPassTier::GetPickupedNode() const
{
    for (const auto& reward : Rewards) {
        if (reward->IsPickup()) return reward.Get();
    }
    return nullptr;
}

}
