#pragma once

#include <optional>
#include <ranges>
#include <vector>

#include "game/enemies/attacks/line_attack_object.h"

namespace Orvane {

class PounceShadow;

// Where a boss's leaps come down, and what one sees of it before. One who looks first makes up his mind then, by where
// the party is, and keeps to it. Until that moment what he strikes lies nowhere.
class PounceAim {
public:
    using LendsItsFields = void;

    void Clear() { _leaps.clear(); }
    void Add(const EnemyAttackRange& range, LineAttackObject& strike);
    std::size_t Count() const { return _leaps.size(); }
    const EnemyAttackRange& At(std::size_t leap) const { return _leaps[leap].range; }
    auto Ranges() const { return _leaps | std::views::transform(&Leap::range); }
    void Forget(std::size_t first);  // that one and all after it hurt nobody

    float LooksBefore() const { return LookTime; }  // he lands, in seconds. 0: he leaps where he meant to
    std::optional<CourseArea> Choose(std::size_t leap, const LaneMovement& from);
    void Show(const CourseArea& ground, float seconds, float redTime) const;
    void ShowFreeWay(const CourseArea& struck) const;
    void Hide() const;  // he has landed, or won't

private:
    struct Leap {
        EnemyAttackRange range;
        Ref<LineAttackObject> strike;
    };
    void AimAtParty(Leap& leap, const LaneMovement& from) const;

    Ref<PounceShadow> Shadow;
    Ref<Entity> FreeWay;  // the lane to go to
    float LookTime = 0;
    std::vector<Leap> _leaps;
};

}
