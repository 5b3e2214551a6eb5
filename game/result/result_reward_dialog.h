/*
 * Declares the icon of one reward and the dialog that clones it. The dialog calls Initialize on a
 * clone and then Show, whose sequence it takes into its own.
 */
#pragma once

#include "engine/animation/tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "game/data/item.h"
#include "game/ui/common_item_icon.h"

namespace Orvane {

class RewardCharacterNode;

// A reward that rises into its place.
class ResultRewardItemIcon : public UIBase {
public:
    void Initialize(const Item& reward, bool isFirstReward);
    Ptr<Sequence> Show(float delay);

private:
    // The type is qualified because the field bears the same name, which would otherwise change
    // its meaning within the class.
    Ref<Orvane::CommonItemIcon> CommonItemIcon;
    Ref<RewardCharacterNode> CharacterItemIcon;
    Ref<Entity> FirstRewardLabel;
    Ref<engine::CanvasGroup> CanvasGroup;
};

// What a run has brought, one thing after another.
class ResultRewardDialog : public UIBase {
public:
    using Items = std::vector<AnyItem>;
    Ptr<Sequence> Show(const std::string& title, const Items& firstTimeRewards, const Items& rewards);

private:
    Ref<Label> Title;
    Ref<Entity> Nothing;
    Ref<Entity> RewardParent;
    Ref<Entity> RewardTemplate;
};

}
