#pragma once

#include <cstdint>
#include <limits>
#include <memory>
#include <span>
#include <string_view>

#include "engine/core/color.h"
#include "engine/core/fields.h"
#include "engine/core/function.h"
#include "engine/core/geometry.h"

namespace engine {

class Canvas;
class TextBlock;
class FigurePose;

// How a styled thing looks at the moment. A style that has no look of its own for one of them shows the normal one.
ENUM(Look, Normal, Pressed, Disabled, Selected)

// How a picture lies in its rectangle: stretched to it, whole inside it, or covering it and cut off.
ENUM(Fit, Stretch, Inside, Cover)

struct Vertex {
    Vector2 at;
    Color color;
};

// Draws one frame of a screen. Lengths are units of the design (a phone is 750 wide), x to the right and y down.
// Whatever costs time to draw (panels, gradients, icons, texts, pictures) is drawn once, kept as a texture and copied
// from there, so that all of this may be called again each frame.
class Painter {
public:
    Painter(Canvas&, float pixelsPerUnit);
    ~Painter();

    // What is set after Keep() holds until the scope ends, and adds to what was set before:
    //     const auto scope = painter.Keep();
    //     painter.Move({20, 40});
    //     painter.Fade(0.5f);
    class [[nodiscard]] Scope {
    public:
        explicit Scope(Painter& painter);
        ~Scope();
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;

    private:
        Painter& _painter;
    };
    Scope Keep() { return Scope(*this); }
    void Move(Vector2 by);
    void Turn(float degrees);       // clockwise, around the present origin
    void Scale(Vector2 by);         // from the present origin
    void Fade(float alpha);         // 0 hides all
    void Tint(Color);               // as of coloured light
    void Haze(Color, float share);  // the air before what is far; nothing behind it shows through
    void Clip(const Rect& to);      // a turned rectangle cuts at the upright one around it
    bool Sees(const Rect&) const;   // false: nothing drawn there would show

    // How much smaller than their own size drawings show from here on. Few sizes of each are kept, and the smaller ones
    // are made of the largest: what comes nearer is not drawn anew in every frame.
    void Shrink(float scale);

    // Draws what can be seen when all calls are done. What a full cover hides costs nothing.
    //
    // Of frame after frame, each makes new drawings for this many milliseconds. While one still lacks some, the frame
    // before it stays, and the game runs on below. False then.
    bool DrawFrame(const Function<void()>& calls, double patience = std::numeric_limits<double>::max());

    // Goes through the calls without showing anything, and makes one of the drawings that they need. False if none was
    // missing.
    bool Prepare(const Function<void()>& calls);

    // What the theme describes.
    void Panel(std::string_view style, const Rect&, Look = Look::Normal, Color tint = {1, 1, 1, 1});
    void Icon(std::string_view name, const Rect&, Look = Look::Normal, Color tint = {1, 1, 1, 1});

    // A picture of content/pictures. `part` is what is shown of it, from 0 to 1 in both directions; beyond that it
    // repeats. `round` is the radius of its corners.
    void Picture(std::string_view address, const Rect&, Fit = Fit::Stretch, Color tint = {1, 1, 1, 1},
                 const Rect& part = {0, 0, 1, 1}, float round = 0);

    void Text(const TextBlock&, Vector2 at);  // its upper left corner
    void Figure(const FigurePose&, Vector2 feet, float height);

    void Fill(const Rect&, Color);
    void Gradient(const Rect&, Color top, Color bottom);
    void Line(Vector2 from, Vector2 to, float width, Color);
    void Triangles(std::span<const Vertex>);  // three corners each; for what moves too much to be kept

private:
    struct Kept;
    struct State;

    std::unique_ptr<Kept> _kept;
};

}
