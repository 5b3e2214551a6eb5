#pragma once

#include <optional>
#include <string>

#include "engine/render/figure.h"
#include "engine/render/ink.h"
#include "engine/scenery/light.h"
#include "engine/scenery/view.h"

namespace engine {

// The ground below what stands, as far as drawing needs it.
class Relief {
public:
    virtual ~Relief() = default;
    virtual std::optional<float> HeightAt(float x, float z) const = 0;  // none over a gap
    virtual float HiddenBelow(float x, float z) const = 0;  // a height on the screen: there, nearer ground covers it
};

// How something stands, besides its place.
struct Stance {
    float size = 1;
    bool flip = false;
    float turn = 0;  // degrees, clockwise, around its foot
    Vector2 stretch{1, 1};
    float alpha = 1;
    Vector2 pivot{0.5f, 1};  // of a picture: the point that stands at its place
    Color tint{1, 1, 1, 1};
    bool glows = false;     // neither light nor air touch it
    bool ownLight = false;  // only the air does
    bool soft = false;      // drawn from a small picture: right for clouds, which have no outline
};

// Draws what stands in the world, on paper that faces the eye. There is no depth buffer: who calls goes from far to
// near.
class Scenery {
public:
    static constexpr float PerUnit = 100;  // units of a drawing for one of the world

    Scenery(Painter& painter, const View& view, const Light& light, const Relief* relief = nullptr)
        : _painter(painter), _view(view), _light(light), _relief(relief)
    {
    }

    Painter& Paper() const { return _painter; }
    const View& Eye() const { return _view; }
    const engine::Light& Light() const { return _light; }
    std::optional<float> GroundBelow(const Vector3& at) const;       // none over a gap, and for what has sunk
    std::optional<View::Spot> SpotOnGround(float x, float z) const;  // where one sees it; none over a gap

    // Moves the painter to something that stands there: whatever is drawn then, from the foot and with y down, is drawn
    // in the world. Keep the painter's state before.
    void Enter(const Vector3& at, const Stance& stance);
    void Picture(const std::string& address, const Vector3& at, const Stance& stance = {});
    void Figure(const FigurePose& pose, const Vector3& at, float height, const Stance& stance = {});
    // One line, in the middle above its place; for numbers that change: each of their letters is kept.
    void Letters(std::string_view text, std::string_view style, const Vector3& at, const Stance& stance = {});

    // Marks on the ground below a place. They are drawn together, before all that stands.
    void Shadow(const Vector3& below, float radius);
    void Ring(const Vector3& below, float radius, float width, Color color);
    Ink& Marks() { return _marks; }  // for others, in units of the design

    void DrawAll(float from, float to);  // all that is scenic between two depths

private:
    void HideBehindGround(const Vector3& at, const View::Spot& spot);

    Painter& _painter;
    const View& _view;
    const engine::Light& _light;
    const Relief* _relief;
    Ink _marks;
};

}
