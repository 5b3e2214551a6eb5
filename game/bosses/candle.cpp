#include <algorithm>
#include <utility>
#include <vector>

#include "engine/scenery/world_figure.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/interlude.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/sound/sfx_param.h"

namespace Orvane {

// What a boss carries burns down with his life, and the evening gets darker with it. The skill of a hero of water puts
// it out. As soon as he has ended what he does, he sees it, and has nothing else in mind until it burns again: not even
// his shields.
class Candle final : public BrindleBehaviour {
private:
    void OnUpdate() override
    {
        BurnDown();
        const bool rainedBefore = std::exchange(_rains, Rains());
        if (_rains && !rainedBefore && !_isOut) _seeing = GoOut().Subscribe([](Unit) {});
    }

    // Its joint sinks into what holds it, a step for each of the dusks.
    void BurnDown()
    {
        const auto boss = GetInParent<EnemyController>();
        const auto steps = static_cast<int>(Dusks.size());
        if (!boss || boss->GetMaxHP() <= 0) return;
        const int burnt = steps - (boss->HP() * steps + boss->GetMaxHP() - 1) / boss->GetMaxHP();
        if (std::exchange(_burnt, burnt) == burnt) return;
        Get<WorldFigure>()->Slip = {.joint = Joint,
                                    .y = Length * static_cast<float>(burnt) / static_cast<float>(steps)};
        for (int i = 0; i < steps; ++i) Dusks[static_cast<std::size_t>(i)]->SetActive(i < burnt);
    }

    static bool Rains()
    {
        return std::ranges::any_of(RunCoordinator::Instance().Players(), [](const auto& party) {
            return party && party->CurrentCharacter().IsActivatingSkill().Value() &&
                   party->CurrentCharaAttribute().Value() == Models::Attributes::Water;
        });
    }

    Flow<Unit> GoOut()
    {
        _isOut = true;
        const Scoped end(Subscription::Of([this] { _isOut = false; }));
        const auto& motion = Motions[static_cast<std::size_t>(_times) % Motions.size()];
        co_await PlayInterlude(GetInParent<CustomizableBehaviour>(), FallTime, motion, [this] {
            ++_times;
            if (const auto boss = GetInParent<BossCustomizableBehaviour>()) boss->DropGuard();
            PlaySFX(OutSFXParam, life);
        });
    }

    std::vector<std::string> Motions{""};  // in turn
    SFXParam OutSFXParam;
    float FallTime = 0.5f;  // from a skill's beginning until its rain is there
    std::string Joint;
    float Length = 0;  // that burns down
    std::vector<Ref<Entity>> Dusks;
    int _burnt = 0, _times = 0;
    bool _rains = false, _isOut = false;
    SerialSubscription _seeing;
};

FIELDS(Candle, Motions, OutSFXParam, FallTime, Joint, Length, Dusks)

}
