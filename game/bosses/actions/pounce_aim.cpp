/*
 * Keeps a list of leaps, each a range paired with the strike object that belongs to it, and
 * settles where they land. Add fills the list, Choose turns one entry into an area of ground, and
 * Show and ShowFreeWay draw from such an area. With a LookTime above 0, Choose first rewrites the
 * stored range by the party's lane and moves the strike there. Hide and Forget take the signs away
 * again.
 */
#include "game/bosses/actions/pounce_aim.h"

#include <cmath>
#include <limits>

#include "game/bosses/pounce_shadow.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(PounceAim, Shadow, FreeWay, LookTime)

namespace {

constexpr std::int16_t Half = 2;  // lanes of the road

void MoveTo(engine::Transform& place, float x)
{
    const Vector3 at = place.WorldPosition();
    place.SetWorldPosition({x, at.y, at.z});
}

}

void PounceAim::Add(const EnemyAttackRange& range, LineAttackObject& strike)
{
    constexpr float nowhere = 100;
    _leaps.emplace_back(range, &strike);
    // Only x changes, so AimAtParty has just x to put right later.
    if (LookTime > 0) MoveTo(strike.Place(), nowhere);
}

void PounceAim::Forget(std::size_t first)
{
    for (; first < _leaps.size(); ++first) {
        if (_leaps[first].strike) _leaps[first].strike->ResetAttack();
    }
    Hide();
}

// The left half stands for the one where the party is, the right half for the other.
void PounceAim::AimAtParty(Leap& leap, const LaneMovement& from) const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    const bool isLeft = !party || party->CurrentLaneIndex() < Half;
    // Read from the very offset that the next line overwrites, so a leap can be aimed only once
    // per Add. With the party on lane 3, a leap meant for lane 0 goes to lane 2; aimed again, it
    // would count as the other one and go to 0.
    const bool meansParty = leap.range.LaneOffset == LaneOffsetTo(0, from);
    if (const auto offset = LaneOffsetTo(isLeft == meansParty ? 0 : Half, from)) leap.range.LaneOffset = *offset;
    const auto ground = AreaOf(leap.range, from);
    if (ground && leap.strike) MoveTo(leap.strike->Place(), ground->center.x);
}

std::optional<CourseArea> PounceAim::Choose(std::size_t leap, const LaneMovement& from)
{
    if (LookTime > 0) AimAtParty(_leaps[leap], from);
    return AreaOf(_leaps[leap].range, from);
}

void PounceAim::Show(const CourseArea& ground, float seconds, float redTime) const
{
    Shadow->Grow(ground.center, ground.width, seconds, redTime);
}

// The nearest that he won't strike.
void PounceAim::ShowFreeWay(const CourseArea& struck) const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!FreeWay || !party) return;
    const float own = party->Place().WorldPosition().x;
    Vector3 at = struck.center;
    float least = std::numeric_limits<float>::max();
    for (int lane = 0; lane < 2 * Half; ++lane) {
        const float x = (static_cast<float>(lane) + 0.5f - Half) * LaneWidth;
        // Lane centres lie at -1.5, -0.5, 0.5 and 1.5 lane widths. If two lanes around -1 are
        // struck, the first two drop out, and a party at -0.5 is shown 0.5. On a tie the lane
        // further left stays.
        if (std::abs(x - struck.center.x) < struck.width / 2 || std::abs(x - own) >= least) continue;
        least = std::abs(x - own);
        at.x = x;
    }
    FreeWay->place.SetWorldPosition(at);
    FreeWay->SetActive(true);
}

void PounceAim::Hide() const
{
    if (Shadow) Shadow->Self().SetActive(false);
    if (FreeWay) FreeWay->SetActive(false);
}

}
