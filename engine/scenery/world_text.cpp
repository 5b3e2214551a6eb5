#include "engine/scenery/world_text.h"

#include "engine/scenery/scenery.h"

namespace engine {

FIELDS(WorldText, Text, Style, Size, Color, SortingOrder)

void WorldText::DrawAbove(Scenery& scenery)
{
    scenery.Letters(Text, Style, ShownAt(),
                    {.size = Size, .alpha = Color.a, .tint = Color.WithAlpha(1), .glows = true});
}

}
