#include <algorithm>
#include <utility>

#include "engine/rx/time.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/interlude.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// Somebody sleeps on him, but lightly. A hero's skill is loud, and so is who gets struck: then he must hush it before
// he does anything else. That is the party's moment: his shields stand meanwhile. From far away nothing wakes it, nor
// before he has shown what he does.
class LightSleeper final : public BrindleBehaviour {
private:
    void OnStart() override
    {
        RunCoordinator::Instance()
            .Events.DamageEvent.Filter([](const InGameEvents::DamageEventParam& hit) { return hit.Damage > 0; })
            .Subscribe([this](const InGameEvents::DamageEventParam&) { Wake(StruckMotion); })
            .AddTo(this);
    }
    void OnUpdate() override
    {
        if (std::exchange(_isLoud, IsLoud()) && !_isLoud) Wake(SkillMotion);
    }

    static bool IsLoud()
    {
        return std::ranges::any_of(RunCoordinator::Instance().Players(), [](const auto& party) {
            return party && party->CurrentCharacter().IsActivatingSkill().Value();
        });
    }

    void Wake(const std::string& motion)
    {
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        const bool isNear = boss && boss->CurrentState().Value() == BehaviourState::Infight;
        if (!isNear || !boss->HasBegun() || Time().game < _sleepsUntil) return;
        _sleepsUntil = Time().game + SleepTime;
        const bool sings = _times % 2 == 1 && !LullabyMotion.empty();
        _hushing = PlayInterlude(boss, 0, sings ? LullabyMotion : motion, [=, this] {
                       ++_times;
                       _open = Timer(sings ? LullabyTime : 0).Subscribe([boss](std::int64_t) { boss->DropGuard(); });
                   }).Subscribe([](Unit) {});
    }

    std::string SkillMotion, StruckMotion;
    std::string LullabyMotion;  // every second time instead, if there is one
    float LullabyTime = 0;      // of it, until his last shield may break
    float SleepTime = 9;        // seconds in which nothing wakes it again
    double _sleepsUntil = 0;
    int _times = 0;
    bool _isLoud = false;
    SerialSubscription _hushing, _open;
};

FIELDS(LightSleeper, SkillMotion, StruckMotion, LullabyMotion, LullabyTime, SleepTime)

}
