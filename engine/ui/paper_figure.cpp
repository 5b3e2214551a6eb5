/*
 * Draws a figure standing on the lower edge of its area, in the pose that its motion track has
 * reached; each update moves that track on by the frame's time multiplied by TimeScale.
 */
#include "engine/ui/paper_figure.h"

#include "engine/render/figure.h"
#include "engine/render/painter.h"
#include "engine/rx/time.h"

namespace engine {

FIELDS(PaperFigure, BASE(Graphic), _figure, _motion)

void PaperFigure::Play(const std::string& motion) { _motions.Set(motion, FigurePose::Loops(_figure, motion)); }

void PaperFigure::OnStart()
{
    // A motion played before the start goes on.
    if (!_motion.empty() && !_motions.Current()) Play(_motion);
}

void PaperFigure::OnUpdate() { _motions.Advance(_figure, Time().delta * TimeScale); }

void PaperFigure::Draw(Painter& painter, const Rect& area)
{
    if (_figure.empty()) return;  // nobody yet
    const auto scope = painter.Keep();
    painter.Fade(Alpha());
    painter.Figure(FigurePose(_figure, _motions.Name(), _motions.Seconds()), {area.Center().x, area.YMax()},
                   area.height);
}

}
