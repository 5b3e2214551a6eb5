/*
 * Lays out a run's rewards as cloned icons and returns one sequence that brings them in,
 * staggered. The dialog clears its old icons, clones the template for each item, first-time
 * rewards before the others, and joins the motion of each icon to its own sequence.
 */
#include "game/result/result_reward_dialog.h"

#include "engine/ui/rectangle.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "game/data/item_id.h"
#include "game/ui/reward_nodes.h"

namespace Orvane {

FIELDS(ResultRewardItemIcon, CommonItemIcon, CharacterItemIcon, FirstRewardLabel, CanvasGroup)
FIELDS(ResultRewardDialog, Title, Nothing, RewardParent, RewardTemplate)

void ResultRewardItemIcon::Initialize(const Item& reward, bool isFirstReward)
{
    const auto type = ItemExtensionis::GetItemType(reward.Type());
    const bool isCharacter = type == ItemType::Character;
    // The two views exclude each other, and only the one that is switched on gets initialized.
    CommonItemIcon->SetActive(!isCharacter);
    CharacterItemIcon->SetActive(isCharacter);
    if (isCharacter) {
        CharacterItemIcon->Initialize(IDOf(reward), false);
    } else {
        CommonItemIcon->Initialize(IDOf(reward), type, reward.Value, true, true);
    }
    FirstRewardLabel->SetActive(isFirstReward);
}

Ptr<Sequence> ResultRewardItemIcon::Show(float delay)
{
    constexpr float seconds = 0.16f;
    constexpr float from = -30;
    auto& inside = CanvasGroup->Self();
    // Done at once and not by the tween, so that the icon stays unseen while its delay runs.
    CanvasGroup->SetAlpha(0);
    const auto fade = Count<float>(this, 0, 1, seconds, [this](float alpha) { CanvasGroup->SetAlpha(alpha); });
    const auto rise = Count<float>(this, from, 0, seconds, [&inside](float y) {
        if (const auto rectangle = inside.Get<Rectangle>()) rectangle->SetShift({0, y});
    });
    fade->SetEase(Ease::InOutSine);
    rise->SetEase(Ease::InOutSine);
    const auto sequence = Sequence::Make(this);
    // The rise is joined to the fade, so an icon needs its delay plus 0.16 seconds, not 0.32.
    sequence->AppendInterval(delay)->Append(fade)->Join(rise);
    return sequence;
}

Ptr<Sequence> ResultRewardDialog::Show(const std::string& title, const Items& firstTimeRewards, const Items& rewards)
{
    constexpr float firstAt = 0.5f;
    constexpr float pause = 0.08f;
    // Without this, icons of an earlier call would stay beside the new ones.
    DestroyChildren(*RewardParent);
    Title->SetText(title);
    Nothing->SetActive(firstTimeRewards.empty() && rewards.empty());
    const auto sequence = Sequence::Make(this);
    int place = 0;
    // Walks pointers, not copies, since the address tells below which list an item is from.
    for (const auto* items : {&firstTimeRewards, &rewards}) {
        for (const auto& item : *items) {
            const auto icon =
                TemplateFactory::Clone<ResultRewardItemIcon>(*RewardTemplate, {.parent = RewardParent.Get()});
            icon->Initialize(*item, items == &firstTimeRewards);
            // The delays alone do the staggering: 0.5, 0.58, 0.66 seconds and so on. The place
            // runs on from the first list to the second.
            sequence->Join(icon->Show(firstAt + pause * static_cast<float>(place++)));
        }
    }
    return sequence;
}

}
