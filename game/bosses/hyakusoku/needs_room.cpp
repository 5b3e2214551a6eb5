#include "framework/app/behaviour.h"
#include "game/bosses/boss_customizable_behaviour.h"

namespace Orvane {

// On what one has to read above the lanes, as on the needles of ヒャクソク: as long as it is there, his shields hang
// below it.
class NeedsRoom final : public BrindleBehaviour {
private:
    void OnEnable() override
    {
        if (const auto boss = GetInParent<BossCustomizableBehaviour>()) _room = boss->Shields().HangLow();
    }
    void OnDisable() override { _room = {}; }

    Scoped _room;
};

FIELDS(NeedsRoom)

}
