#include "engine/ui/paper_figure.h"

#include "engine/render/figure.h"
#include "engine/render/painter.h"
#include "engine/rx/time.h"

namespace engine {

FIELDS(PaperFigure, BASE(Graphic), _figure, _motion)

void PaperFigure::Play(std::string motion)
{
    _motion = std::move(motion);
    _seconds = 0;
}

bool PaperFigure::HasPlayedOnce() const { return _seconds >= FigurePose::Length(_figure, _motion); }

void PaperFigure::OnUpdate() { _seconds += Time().delta; }

void PaperFigure::Draw(Painter& painter, const Rect& area)
{
    if (_figure.empty()) return;  // nobody yet
    const auto scope = painter.Keep();
    painter.Fade(Alpha());
    painter.Figure(FigurePose(_figure, _motion, _seconds), {area.Center().x, area.YMax()}, area.height);
}

}
