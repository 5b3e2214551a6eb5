#include "game/ingame/skill_cut_in.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/render/theme.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "game/data/skill_effect_types.h"
#include "game/player/member_color.h"
#include "game/run/run_coordinator.h"
#include "game/ui/attribute_color.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

FIELDS(SkillCutIn, Animator, Ground, Edge, Name, Value, SkillIcon, CharacterIcon, GrowsWithName, Duration)

void SkillCutIn::Initialize(const InGameEvents::SkillCutIn& skill, const Rectangle& row)
{
    Name->SetText(skill.Name);
    Ground->SetColor(Theme::Instance().ColorOf("ink"));
    const auto& run = RunCoordinator::Instance();
    if (const auto mine = run.MyPlayer(); mine && run.Players().size() > 1) {
        Edge->Self().SetActive(true);
        Edge->SetColor(MemberColorOf(*mine));
    }
    const auto value = skill.Type == SkillType::EventItem ? ConvertItemSkillEffectValue(skill) : "";
    Value ? Value->SetText(value) : Name->SetText(skill.Name + value);
    if (SkillIcon) SkillAssetLoader::LoadAndSetIcon(skill.IconName, SkillIcon);
    if (CharacterIcon && !skill.CharacterID.empty()) {
        CharacterIcon->SetPicture("run/" + skill.CharacterID + "_face.svg");
    }
    constexpr float icons = 108;
    const float rim = Value ? 90 : 20;
    const auto frame = Self().Get<Rectangle>();
    const float needed = GrowsWithName ? icons + Name->TextSize().x + rim : 0;
    frame->SetWidth(std::max(row.Width(), needed));
    frame->SetAnchoredPosition(row.AnchoredPosition());
}

Rect SkillCutIn::OnScreen() const { return Ground->Get<Rectangle>()->ScreenArea(); }

std::string SkillCutIn::ConvertItemSkillEffectValue(const InGameEvents::SkillCutIn& skill)
{
    using enum SkillEffectFactory::EffectType;
    switch (skill.EffectType) {
        case State_GoodStatus_BossDamageUp:
        case State_GoodStatus_RushBuff:
            // A hair more, since a third of a percent less would show one percent less.
            return Format("{0}%", static_cast<int>(skill.EffectValue * 100 + 1e-3f));
        case State_GoodStatus_EventShieldBreak:
            return Format("{0}回", static_cast<int>(skill.EffectValue));
        case State_GoodStatus_EventGuardSpecial:
            return Format("残{0}回", static_cast<int>(skill.EffectValue) - 1);
        default:
            return "";
    }
}

void SkillCutIn::OnStart()
{
    BrindleBehaviour::OnStart();
    PlayToEnd(Animator, "SlideIn").Subscribe([this](Unit) { Destroy(); }).AddTo(this);
}

void SkillCutIn::SetTarget(const Rectangle& row)
{
    if (_move) _move->Kill();
    const auto frame = Self().Get<Rectangle>();
    _move = TweenValue<Vector2>(
        this, [frame] { return frame->AnchoredPosition(); }, row.AnchoredPosition(), Duration,
        [frame](const Vector2& at) { frame->SetAnchoredPosition(at); });
}

}
