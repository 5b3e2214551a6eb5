/*
 * Lays ice over those shields that have a line attack in their lane, and keeps them at rest as
 * long. The motion track switches this on and off, and Follow compares shields and attacks anew
 * each frame meanwhile. Shields and Ice are paired by index; whatever has no partner is left
 * alone.
 */
#include <algorithm>
#include <cmath>

#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/attacks/line_attack_object.h"
#include "game/motions/skeleton_animation_controller.h"
#include "game/run/lane.h"

namespace Orvane {

// While キタムキ plays one of the motions, his shields freeze shut wherever his ice will come: nobody strikes on there.
class FrozenShut final : public BrindleBehaviour {
private:
    void OnStart() override
    {
        GetInParent<SkeletonAnimationController>()
            ->CurrentTrack()
            .Subscribe([this](const MotionTrack::Entry& entry) {
                _freezes = entry && std::ranges::find(Motions, entry->name) != Motions.end();
                // One last pass, with no attacks to find, thaws everything; OnUpdate no longer
                // would, and the shields would stay at rest.
                if (!_freezes) Follow();
            })
            .AddTo(this);
    }

    void OnUpdate() override
    {
        if (_freezes) Follow();
    }

    void Follow()
    {
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        if (!boss) return;
        std::vector<Ref<LineAttackObject>> attacks;
        if (_freezes) attacks = World::Current().FindAll<LineAttackObject>(false);
        const auto& shields = boss->Shields().All();
        _rest.resize(Ice.size());
        for (std::size_t i = 0; i < shields.size() && i < Ice.size(); ++i) {
            const Vector3 at = shields[i]->Place().WorldPosition();
            const bool isShut = shields[i]->IsShown() && !shields[i]->IsBroken() &&
                                std::ranges::any_of(attacks, [&at](const auto& attack) {
                                    // Only the sideways distance counts, however far along the
                                    // road it is: with lanes 2 wide, an attack 0.9 beside the
                                    // shield shuts it, one in the next lane doesn't.
                                    return std::abs(attack->Place().WorldPosition().x - at.x) < LaneWidth / 2;
                                });
            // The ice itself tells what held until now, so this comes before SetActive. Rest is
            // taken once, on the change, and an empty Scoped gives it up.
            if (Ice[i]->IsActiveSelf() != isShut) _rest[i] = isShut ? shields[i]->Rest() : Scoped();
            Ice[i]->place.SetWorldPosition(at);
            Ice[i]->SetActive(isShut);
        }
    }

    std::vector<std::string> Motions;
    std::vector<Ref<Entity>> Ice;  // over each shield
    std::vector<Scoped> _rest;
    bool _freezes = false;
};

FIELDS(FrozenShut, Motions, Ice)

}
