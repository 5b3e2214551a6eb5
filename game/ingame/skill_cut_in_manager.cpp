#include "game/ingame/skill_cut_in_manager.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/rx/time.h"
#include "engine/ui/rectangle.h"
#include "framework/assets/template_factory.h"
#include "framework/core/logging.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

// While all rush at him, the rush has its own signs there.
bool IsBeforeBoss()
{
    const auto& run = RunCoordinator::Instance();
    return run.IsBossBattle.Value() && !run.IsControlForbiddenBy(RunHolder::Rush);
}

}

FIELDS(SkillCutInManager, CutInPositions, BossPosition, Parent, PassiveCutInTemplate, SpecialCutInTemplate,
       EventCutInTemplate, BossCutInTemplate, CutInShowTime, BossCutInShowTime)

void SkillCutInManager::OnUpdate()
{
    _nextCutInTime = std::max(_nextCutInTime - Time().delta, 0.0f);
    if (_waiting.empty() || _nextCutInTime > 0) return;
    _nextCutInTime = IsBeforeBoss() ? BossCutInShowTime : CutInShowTime;
    const auto skill = std::move(_waiting.front());
    _waiting.pop_front();
    Push(skill);
}

Ref<Entity> SkillCutInManager::TemplateFor(SkillType type) const
{
    switch (type) {
        case SkillType::EventItem:
            return EventCutInTemplate;
        case SkillType::Effective:
            return SpecialCutInTemplate;
        case SkillType::Action:
        case SkillType::Passive:
            return PassiveCutInTemplate;
        default:
            return {};
    }
}

void SkillCutInManager::Push(const InGameEvents::SkillCutIn& skill)
{
    const bool isBeforeBoss = IsBeforeBoss();
    const auto original = isBeforeBoss ? BossCutInTemplate : TemplateFor(skill.Type);
    if (!original) {
        Logging::LogError("指定範囲外:{0}", engine::Name(skill.Type));
        return;
    }
    const auto cutIn = TemplateFactory::Clone(*original, {.parent = Parent.Get()}).Get<SkillCutIn>();
    cutIn->Initialize(skill, isBeforeBoss ? *BossPosition : *CutInPositions.front());
    if (isBeforeBoss) return Cover(*cutIn);
    _cutIns.push_front(cutIn);
    if (_cutIns.size() > CutInPositions.size()) _cutIns.pop_back();  // it stays where it is until it goes
    for (std::size_t row = 0; row < _cutIns.size(); ++row) {
        if (_cutIns[row]) _cutIns[row]->SetTarget(*CutInPositions[row]);
    }
}

void SkillCutInManager::Cover(SkillCutIn& cutIn)
{
    constexpr float slidesIn = 0.25f;
    for (const auto& older : _cutIns) {
        if (older) older->Self().Destroy(slidesIn);
    }
    _cutIns = {&cutIn};
}

void SkillCutInManager::Clear()
{
    for (const auto& shown : _cutIns) {
        if (shown) shown->Destroy();
    }
    _cutIns.clear();
}

}
