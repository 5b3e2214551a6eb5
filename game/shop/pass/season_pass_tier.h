#pragma once

#include <array>

#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/shop/season_pass_data.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class RewardCharacterNode;
class RewardItemNode;

// One reward of a pass, pegged to the line of its track: pale before its tier is reached and after it was taken, with a
// padlock while the player lacks the track.
class SeasonPassTierNode : public UIBase {
public:
    void Initialize(const Models::SeasonPassReward& detail, Function<void()> tap);
    void UpdateStatus(bool isUnlocked, bool isAchieved, bool isObtained, bool isBoosted);

    bool IsPickup() const { return _isPickup; }  // the table praises it, and the player hasn't taken it
    const Models::SeasonPassReward& Detail() const { return _detail; }

private:
    Ref<Image> FrameImage;
    Ref<Entity> LockMark, GetIcon, Ready, Pickup, BoostImage;
    std::vector<Ref<CanvasGroup>> Pictures;
    Ref<RewardItemNode> ItemRewardParent;
    Ref<Entity> CharacterRewardParent, CharacterTemplate;

    Models::SeasonPassReward _detail;
    bool _isPickup = false;
};

// A tier with its rewards, one below the other.
class SeasonPassTier : public UIBase {
public:
    struct GetRewardParameter {
        int Tier = 0;
        int Track = 0;
    };

    void Initialize(const Models::SeasonPassDetail& detail, int number, Function<void(GetRewardParameter)> tap);
    void UpdateStatus(const UserPass& user);
    const SeasonPassTierNode* GetPickupedNode() const;  // the first that is one

private:
    Ref<Image> Plate;
    Ref<Label> TierNumber;
    std::vector<Ref<SeasonPassTierNode>> Rewards;  // an event pass has only two tracks
    int _targetTier = 0;
};

}
