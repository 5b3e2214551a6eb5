#include "game/run/sky.h"

namespace Orvane {

using Piece = Sky::Piece;
using Passing = Sky::Passing;
using Flying = Sky::Flying;

FIELDS(Piece, Picture, At, Width, Opacity, Sway, Seconds, Passes, InFront)
FIELDS(Passing, Picture, Share, Size, Height, Bob)
FIELDS(Flying, Picture, Color, Count, Size, Speed, Whirl, Twinkles)
FIELDS(Sky, Top, Horizon, Below, Clouds, Light, Rays, HasBelfry, Pieces, Beside, Air)

}
