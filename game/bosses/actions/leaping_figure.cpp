/*
 * Places a figure between two stands, by a share of the way that the caller counts from 0 to 1.
 * Begin comes first, as it keeps the figure, its home and its shadow; the moves then work out a
 * stand and pass it to Take, which alone applies it.
 */
#include "game/bosses/actions/leaping_figure.h"

#include "engine/core/numbers.h"
#include "engine/scenery/impulse.h"
#include "engine/scenery/world_figure.h"
#include "game/enemies/ranges/enemy_attack_range.h"

namespace Orvane {

FIELDS(LeapingFigure, Landing, Companions, Height, Breadth)

void LeapingFigure::Begin(const Ref<engine::WorldFigure>& figure)
{
    _figure = figure;
    _home = figure->Place().WorldPosition();
    _shadow = figure->Shadow;
}

LeapingFigure::Stand LeapingFigure::StandOn(const CourseArea& ground) const
{
    // Relative to home. Ground 6 wide with a Breadth of 3 stretches him to 2.
    return {ground.center - _home, ground.width / Breadth};
}

LeapingFigure::Stand LeapingFigure::Now() const { return {_figure->Place().position, _figure->Stretch.x}; }

// So high up he casts no shadow of his own: what lies on the ground tells where he lands.
void LeapingFigure::Fly(const Stand& from, const Stand& to, float share) const
{
    // Nothing at both ends and the full Height halfway; at a quarter it is 0.75 of it.
    const Vector3 above = Vector3::Up * (4 * Height * share * (1 - share));
    Take({Lerp(from.at, to.at, share) + above, Lerp(from.size, to.size, share)});
    // After Take, which would set the shadow again. On landing Take's shadow stays.
    if (share < 1) _figure->Shadow = 0;
}

void LeapingFigure::Roll(const Stand& from, const Stand& to, float share) const
{
    Take({Lerp(from.at, to.at, share), Lerp(from.size, to.size, share)});
}

void LeapingFigure::Drop(const Stand& from, const Stand& to, float share) const
{
    // Squared, so he falls faster and faster: half the time covers a quarter of the way.
    Take({Lerp(from.at, to.at, share * share), from.size});
}

void LeapingFigure::Land() const
{
    Landing->place.SetWorldPosition(_figure->Place().WorldPosition());
    Landing->SetActive(false);
    Landing->SetActive(true);
    if (const auto weight = Landing->Get<ImpulseSource>()) weight->Fire({0, -0.35f, 0});
}

void LeapingFigure::GoHome() const
{
    if (_figure) Take({});
    if (Landing) Landing->SetActive(false);
}

// The party is always seen before him.
void LeapingFigure::Take(const Stand& stand) const
{
    constexpr float field = 4;  // units on which it moves back and forth
    _figure->Place().position = stand.at;
    _figure->Stretch = {stand.size, stand.size};
    // Reckoned from the shadow kept in Begin, so repeated calls don't shrink it further.
    _figure->Shadow = _shadow * stand.size;
    _figure->SortingOrder = stand.size < 1 ? -field : 0;
    if (Companions) Companions->place.position.y = stand.at.y;
}

}
