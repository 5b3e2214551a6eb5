#pragma once

#include <optional>
#include <ranges>
#include <vector>

#include "game/enemies/attacks/line_attack_object.h"

namespace Orvane {

class PounceShadow;

// Where a boss's leaps come down, and what one sees of it before. One who follows begins each leap over the half of the
// road where the party is. With the last one of a row he turns after it once in the air, before the ground is red: that
// stays where it is. So one lures him away and steps back.
class PounceAim {
public:
    using LendsItsFields = void;

    void Clear() { _leaps.clear(); }
    void Add(const EnemyAttackRange& range, LineAttackObject& strike) { _leaps.emplace_back(range, &strike); }
    std::size_t Count() const { return _leaps.size(); }
    const EnemyAttackRange& At(std::size_t leap) const { return _leaps[leap].range; }
    auto Ranges() const { return _leaps | std::views::transform(&Leap::range); }
    void Forget(std::size_t first);  // that one and all after it hurt nobody

    bool Follows() const { return FollowTime > 0; }
    float TurnsBefore() const { return FollowTime; }  // he lands, in seconds
    std::optional<CourseArea> Choose(std::size_t leap, const LaneMovement& from);
    void Show(const CourseArea& ground, float seconds, float redTime) const;
    void ShowFreeWay(const CourseArea& struck) const;            // a promise: only once he has made up his mind
    bool TurnAgain(std::size_t leap, const LaneMovement& from);  // false: it is where he leaps
    void Turn(float share);
    float Aside() const { return _aside; }  // so far he has turned in the air
    void Hide();                            // he has landed, or won't

private:
    struct Leap {
        EnemyAttackRange range;
        Ref<LineAttackObject> strike;
    };
    void AimAtParty(Leap& leap, const LaneMovement& from) const;

    Ref<PounceShadow> Shadow;
    Ref<Entity> FreeWay;   // the lane to go to
    float FollowTime = 0;  // before he lands he comes after the party. 0: he leaps where he meant to
    std::vector<Leap> _leaps;
    float _from = 0, _way = 0, _aside = 0;
};

}
