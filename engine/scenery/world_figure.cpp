#include "engine/scenery/world_figure.h"

#include "engine/render/drawings_ahead.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"

namespace engine {

FIELDS(WorldFigure, Figure, Height, Shadow, FacesMiddle, TimeScale, OwnLight, IsVisible, Color, SortingOrder)
EVENTS(WorldFigure, Play)

void WorldFigure::Play(const std::string& motion) { _motions.Set(motion, FigurePose::Loops(Figure, motion)); }

void WorldFigure::SetSkin(const std::string& skin) { Figure = WithSkin(Figure, skin); }

void WorldFigure::OnUpdate() { _motions.Advance(Figure, Time().delta * TimeScale); }

void WorldFigure::DrawMark(Scenery& scenery)
{
    if (IsVisible && Shadow > 0) scenery.Shadow(ShownAt(), Shadow);
}

void WorldFigure::Draw(Scenery& scenery)
{
    if (!IsVisible || Figure.empty()) return;
    const auto material = MaterialOverrides.find("paper");
    const auto color = material == MaterialOverrides.end() ? Color : Color * material->second;
    const Vector3 at = ShownAt();
    scenery.Figure(FigurePose(Figure, _motions.Name(), _motions.Seconds(), Slip), at, Height,
                   {.flip = FacesMiddle && at.x > 0,
                    .turn = Turn,
                    .stretch = Stretch,
                    .alpha = color.a,
                    .tint = color.WithAlpha(1),
                    .ownLight = OwnLight});
}

void WorldFigure::MakeDrawings() const { DrawingsAhead::Current().Figure(Figure, Height * Scenery::PerUnit); }

}
