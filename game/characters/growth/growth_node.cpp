/*
 * Draws one panel of the growth board and reports clicks on it. SetData keeps the panel's id, lets
 * ShowPicture choose icon and words from the rewards, and then sets frame, paleness, mark and lock
 * by the state of the detail. OnClick gives that id, so SetData has to come before a click means
 * anything. ShowEffect changes no state itself; the new look comes from the callback that it is
 * handed.
 */
#include "game/characters/growth/growth_node.h"

#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/models/skill.h"
#include "game/state/gv.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

FIELDS(GrowthNode, Panel, Words, GetIcon, LockObject)

namespace {

using Models::GrowthBoardRewardType;

// Empty words are allowed here: ShowPicture then writes the panel's label instead.
struct Face {
    const char* icon;
    std::string words;
};

Face FaceOf(const Models::GrowthBoardReward& reward)
{
    // Reward values for times are ten-thousandths of a second: 15000 becomes 1.5, so the text for
    // a change of player ends in "-1.5秒".
    const auto seconds = [&](const char* what) {
        return Format("{0}-{1}秒", what, FormatNumber(static_cast<float>(reward.Value) / 10000, "0.#"));
    };
    switch (reward.Type) {
        case GrowthBoardRewardType::HpUp:
            return {"heart", Format("HP+{0}", reward.Value)};
        case GrowthBoardRewardType::AttackUp:
            return {"sword", Format("攻撃+{0}", reward.Value)};
        case GrowthBoardRewardType::DefenseUp:
            return {"shield", Format("防御+{0}", reward.Value)};
        case GrowthBoardRewardType::PlayerCTDown:
            return {"clock", seconds("交代")};
        case GrowthBoardRewardType::ActionSkillCTDown:
            return {"clock", seconds("スキル")};
        case GrowthBoardRewardType::Evolution:
            return {"crown", "限界突破"};
        case GrowthBoardRewardType::Voice:
            return {"sound", "ボイス"};
        case GrowthBoardRewardType::ActionSkillUp:
            return {"star", "スキル+"};
        case GrowthBoardRewardType::Passive1Up:
            return {"star", "特技1+"};
        case GrowthBoardRewardType::Passive2Up:
            return {"star", "特技2+"};
        case GrowthBoardRewardType::Passive3Up:
            return {"star", "特技3+"};
        case GrowthBoardRewardType::BossSkillUp:
            return {"star", "ボス+"};
        case GrowthBoardRewardType::None:
            break;
    }
    return {"gift", ""};
}

// That it makes stronger; none for other rewards.
Models::SkillDataPtr SkillOf(const UserCharacter& owned, GrowthBoardRewardType type)
{
    switch (type) {
        case GrowthBoardRewardType::ActionSkillUp:
            return owned.SkillAction();
        case GrowthBoardRewardType::Passive1Up:
            return owned.GetPassiveSkill(0);
        case GrowthBoardRewardType::Passive2Up:
            return owned.GetPassiveSkill(1);
        case GrowthBoardRewardType::Passive3Up:
            return owned.GetPassiveSkill(2);
        case GrowthBoardRewardType::BossSkillUp:
            return owned.SpecialSkill();
        default:
            return nullptr;
    }
}

}

Stream<std::string> GrowthNode::OnClick() const
{
    // The id is read at the click, not when the stream is made, so a node that gets other data
    // later still reports the right one.
    return Get<Button>()->OnClick().Map([this](Unit) { return _id; });
}

void GrowthNode::SetData(const GrowthDetail& detail, bool isView)
{
    _id = detail.ID();
    ShowPicture(detail);
    const bool isReleased = detail.IsReleased();
    const bool canBeHad = detail.Condition.CanRelease;
    // The order decides: the dialog's view beats everything, and a released panel never looks
    // ready even if its condition still says that it can be released.
    Get<Image>()->SetStyle(isView ? "row" : isReleased ? "special" : canBeHad ? "node-ready" : "locked");
    const bool isPale = !isView && !isReleased && !detail.Condition.IsReachedLine();
    Panel->SetAlpha(isPale ? 0.45f : 1);
    GetIcon->SetActive(!isView && isReleased && detail.Master->PanelType != Models::PanelType::Start);
    LockObject->SetActive(!isView && detail.Condition.IsLocked());
}

void GrowthNode::ShowPicture(const GrowthDetail& detail)
{
    const auto rewards = detail.Master->GetRewards();
    // The last reward gives the panel its face; a panel without rewards gets a star and its label.
    const auto face = rewards.empty() ? Face{"star", detail.Label()} : FaceOf(rewards.back());
    Words->SetText(face.words.empty() ? detail.Label() : face.words);
    Panel->SetPicture("");
    Panel->SetIcon(face.icon);
    // The skill's own icon can only be looked up on a character that the player owns. For others
    // the general icon set above stays.
    if (rewards.empty() || !gv::Instance().HasUserCharacter(detail.Master->CharacterID)) return;
    const auto skill = SkillOf(*gv::Instance().GetUserCharacter(detail.Master->CharacterID), rewards.back().Type);
    if (!skill || skill->IconName.empty()) return;
    // The star gives way to the picture of the skill that is strengthened.
    Panel->SetIcon("");
    SkillAssetLoader::LoadAndSetIcon(skill, Panel);
}

void GrowthNode::ShowEffect(Function<void()> changeLook, float delay)
{
    const auto motion = Sequence::Make(this);
    motion->AppendInterval(delay)->Append(ScaleTo(Self(), {1.25f, 1.25f, 1}, 0.15f));
    // The look changes when the panel is at its largest. With a delay of 0.2 that is at 0.35
    // seconds, and the hop ends at 0.65.
    motion->AppendCallback(std::move(changeLook));
    const auto back = ScaleTo(Self(), {1, 1, 1}, 0.3f);
    back->SetEase(Ease::OutBack);
    motion->Append(back);
}

}
