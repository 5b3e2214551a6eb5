#pragma once

#include <deque>

#include "framework/app/behaviour.h"
#include "game/ingame/skill_cut_in.h"

namespace Orvane {

// The column of banners that tell which skills have fired. They come one at a time; each pushes the older ones a row
// down, and out of the column at its end.
class SkillCutInManager : public BrindleBehaviour {
public:
    void Show(const InGameEvents::SkillCutIn& skill) { _waiting.push_back(skill); }

protected:
    void OnUpdate() override;

private:
    void Push(const InGameEvents::SkillCutIn& skill);
    Ref<Entity> TemplateFor(SkillType type) const;

    std::vector<Ref<Rectangle>> CutInPositions;  // the first is where a new one comes in
    Ref<Entity> Parent;
    Ref<Entity> PassiveCutInTemplate, SpecialCutInTemplate, EventCutInTemplate;
    float CutInShowTime = 0.6f;  // seconds from one to the next

    std::deque<InGameEvents::SkillCutIn> _waiting;
    std::deque<Ref<SkillCutIn>> _cutIns;  // the newest first
    float _nextCutInTime = 0;
};

}
