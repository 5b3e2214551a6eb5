#pragma once

#include "engine/ui/image.h"
#include "framework/app/behaviour.h"

namespace Orvane {

namespace Models {
struct SkillData;
}

// A boss, or what a character does to bosses.
class BossIcon : public BrindleBehaviour {
public:
    void Show(const std::string& bossID);
    void Show(const std::shared_ptr<const Models::SkillData>& skill);
    void SetActiveBossIndex(bool isActive) { RootBossIndex->SetActive(isActive); }

private:
    Ref<Image> IconImage;
    Ref<Entity> RootBossIndex;  // a mark beside it
};

}
