#pragma once

#include <deque>

#include "framework/app/behaviour.h"
#include "game/ingame/skill_cut_in.h"

namespace Orvane {

// The column of banners that tell which skills have fired. They come one at a time; each pushes the older ones a row
// down, and out of the column at its end. Before a boss there is only one place for them, over the first member's name,
// and each covers the one before: beside the road he shows what comes next.
class SkillCutInManager : public BrindleBehaviour {
public:
    void Show(const InGameEvents::SkillCutIn& skill) { _waiting.push_back(skill); }
    void Clear();  // what is shown

protected:
    void OnUpdate() override;

private:
    void Push(const InGameEvents::SkillCutIn& skill);
    void Cover(SkillCutIn& cutIn);
    Ref<Entity> TemplateFor(SkillType type) const;

    std::vector<Ref<Rectangle>> CutInPositions;  // the first is where a new one comes in
    Ref<Rectangle> BossPosition;
    Ref<Entity> Parent;
    Ref<Entity> PassiveCutInTemplate, SpecialCutInTemplate, EventCutInTemplate, BossCutInTemplate;
    float CutInShowTime = 0.6f;      // seconds from one to the next
    float BossCutInShowTime = 1.1f;  // likewise, before a boss

    std::deque<InGameEvents::SkillCutIn> _waiting;
    std::deque<Ref<SkillCutIn>> _cutIns;  // the newest first
    float _nextCutInTime = 0;
};

}
