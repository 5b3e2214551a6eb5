#include <algorithm>
#include <utility>

#include "engine/rx/time.h"
#include "framework/app/behaviour.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// What one sees of a boss for a while after a hero's skill: some mind the noise, if not each time.
class AfterSkill final : public BrindleBehaviour {
private:
    void OnUpdate() override
    {
        const bool wasLoud = std::exchange(_isLoud, IsLoud());
        if (!wasLoud || _isLoud || _skills++ % Every != 0) return;
        Scene->SetActive(true);
        _ending = Timer(ShownTime).Subscribe([this](std::int64_t) { Scene->SetActive(false); });
    }

    static bool IsLoud()
    {
        return std::ranges::any_of(RunCoordinator::Instance().Players(), [](const auto& party) {
            return party && party->CurrentCharacter().IsActivatingSkill().Value();
        });
    }

    Ref<Entity> Scene;
    float ShownTime = 1.6f;
    int Every = 1;  // of so many skills the first
    int _skills = 0;
    bool _isLoud = false;
    SerialSubscription _ending;
};

FIELDS(AfterSkill, Scene, ShownTime, Every)

}
