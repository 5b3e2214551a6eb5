#include "game/run/ground_painter.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/core/numbers.h"
#include "game/run/surface.h"

namespace Orvane {

namespace {

constexpr float TileLength = Surface::TileLength;

class GroundPainter {
public:
    GroundPainter(const Surface& surface, float from, float to)
        : _surface(surface), _ink(surface.ink), _stretch(surface.stretch), _paint(surface.paint), _from(from), _to(to)
    {
        // Beside a single lane one must see that there is nothing.
        constexpr float allLanes = 4 * LaneWidth - 0.1f, beside = 0.2f;
        if (_stretch.right - _stretch.left < allLanes) _shoulder = beside;
    }

    void Paint()
    {
        const bool isBlock = _stretch.liesAbove;
        if (isBlock) Walls();
        if (_paint.Pattern == GroundPattern::Planks) return Planks();
        if (!isBlock) {
            for (const int side : {-1, 1}) Overhang(side);
        }
        const int first = static_cast<int>(std::floor(_from / TileLength));
        for (int tile = static_cast<int>(std::ceil(_to / TileLength)) - 1; tile >= first; --tile) {
            const float start = static_cast<float>(tile) * TileLength;
            const float near = std::max(_from, start), far = std::min(_to, start + TileLength);
            if (far <= near) continue;
            if (!isBlock) {
                for (const int side : {-1, 1}) Shoulder(side, near, far);
            }
            Lanes(tile, near, far);
            PaintPattern(_surface, tile, near, far);
        }
        if (isBlock) return Brim();
        Joints();
        if (_from == _stretch.from && !_stretch.follows) Front();
    }

private:
    Color Lit(Color color, float s) const { return _surface.Lit(color, s); }

    // Right below the eye waves would stretch to hooks.
    float Calm(float s) const { return Clamp01((_surface.Ahead(s) + 4.5f) / 4); }

    // Where the shoulder ends.
    float Edge(int side, float s) const
    {
        const float phase = s + static_cast<float>(side) * 37;
        const float wave = 0.09f * std::sin(1.9f * phase) + 0.07f * std::sin(0.83f * phase + 1);
        return (side < 0 ? _stretch.left : _stretch.right) +
               static_cast<float>(side) * _shoulder * (1 + 1.6f * wave * Calm(s));
    }

    // From the near end to the far one, in steps that are finer where one sees more.
    template<class F> void Along(float fine, float coarse, F&& call) const
    {
        for (float s = _from;;) {
            call(s);
            if (s >= _to) return;
            const float ahead = _surface.Ahead(s);
            s = std::min(_to, s + (ahead < 9 ? fine : ahead < 25 ? std::lerp(fine, coarse, 0.25f) : coarse));
        }
    }

    // ---- The way ----

    void Shoulder(int side, float near, float far)
    {
        const float inner = side < 0 ? _stretch.left : _stretch.right, middle = (near + far) / 2;
        const int steps = _surface.Ahead(middle) < 25 ? 4 : 2;
        const Color color = Lit(_paint.Shoulder, middle);
        for (int i = 0; i < steps; ++i) {
            const float a = Lerp(near, far, static_cast<float>(i) / static_cast<float>(steps));
            const float b = Lerp(near, far, static_cast<float>(i + 1) / static_cast<float>(steps));
            _ink.Area({_surface.At(Edge(side, a), a).at, _surface.At(Edge(side, b), b).at, _surface.At(inner, b).at,
                       _surface.At(inner, a).at},
                      color);
        }
    }

    void Lanes(int tile, float near, float far)
    {
        const int count = static_cast<int>(_paint.Tiles.size());
        int lane = 0;
        for (float x = _stretch.left; x < _stretch.right - 0.1f; x += LaneWidth, ++lane) {
            // With more than two colours no neighbours may share one.
            const int pick = count > 2 ? 2 * lane + 3 * tile : lane + tile;
            const Color& color = _paint.Tiles[static_cast<std::size_t>((pick % count + count) % count)];
            _surface.Field(x, x + LaneWidth, near, far, Lit(OnSlope(color), (near + far) / 2));
        }
    }

    // What faces the sun behind the party is lighter, what turns away from it darker: so a hill is seen as one.
    Color OnSlope(Color color) const
    {
        if (_stretch.rise == 0) return color;
        return _stretch.rise > 0 ? Lerp(color, Color::White, 0.2f) : Lerp(color, _paint.Ink, 0.1f);
    }

    // Soft lines where colours meet smooth the edges of the areas, and tell the lanes apart.
    void Joints()
    {
        const auto draw = [&](auto x, float width, Color color, float fine, float coarse) {
            _line.clear();
            Along(fine, coarse, [&](float s) {
                auto point = _surface.PointAt(x(s), s, 0, width, Lit(color, s));
                point.width = std::max(1.0f, point.width);
                _line.push_back(point);
            });
            _ink.Line(_line);
        };
        const Color seam = Lerp(_paint.Tiles.front(), _paint.Tiles.back(), 0.5f);
        const float dark = Darkness();
        for (float x = _stretch.left; x < _stretch.right + 0.1f; x += LaneWidth) {
            const bool isOuter = x == _stretch.left || x > _stretch.right - 0.1f;
            draw([x](float) { return x; }, 0.02f, isOuter ? Lerp(_paint.Shoulder, seam, 0.5f) : seam, 2, 5);
            if (dark > 0) GlowAlong(x, 0.3f * dark);
        }
        for (const int side : {-1, 1}) {
            draw([&](float s) { return Edge(side, s); }, 0.02f, Lerp(_paint.Shoulder, _paint.Rim, 0.5f), 0.75f, 1.5f);
        }
        if (_to != _stretch.to || _stretch.goesOn) return;
        const Color rim = Lit(_paint.Rim, _to);
        _ink.Line({{_surface.At(Edge(-1, _to), _to).at, 2, rim}, {_surface.At(Edge(1, _to), _to).at, 2, rim}});
    }

    // From 0 by day to 1 where no lamp is lit.
    float Darkness() const
    {
        constexpr float dusk = 0.45f;
        const Color light = Lit(Color::White, _from);
        return Clamp01(1 - std::max({light.r, light.g, light.b}) / dusk);
    }

    // In the dark one still has to see where one's lane ends.
    void GlowAlong(float x, float alpha)
    {
        constexpr Color pale = Color::FromBytes(0xB8, 0xD4, 0xF4);
        _line.clear();
        Along(2, 5, [&](float s) { _line.push_back(_surface.PointAt(x, s, 0, 0.05f, pale.WithAlpha(alpha))); });
        _ink.Line(_line);
    }

    // What hangs over at the side, in lobes, with its outline.
    void Overhang(int side)
    {
        const auto way = static_cast<float>(side);
        _line.clear();
        Vector2 inner, outer;
        Along(0.2f, 1.2f, [&](float s) {
            const float lobe = 0.5f - 0.5f * std::cos((s + way * 0.4f) * 4.2f) * Calm(s), edge = Edge(side, s);
            const Vector2 in = _surface.At(edge - way * 0.3f, s).at;  // below the way, which covers the joint
            const auto out = _surface.PointAt(edge + way * (0.1f + 0.13f * lobe), s, -0.14f - 0.12f * lobe, 0.062f,
                                              Lit(_paint.Ink, s));
            if (s > _from) _ink.Area({inner, in, out.at, outer}, Lit(_paint.Rim, s));
            _line.push_back(out);
            inner = in, outer = out.at;
        });
        _ink.Line(_line);
    }

    // ---- What one sees from before it ----

    // An island hangs below its way. Behind a narrow gap it is flat: else its soil would hide the sky, and the gap
    // would look like a step.
    void Front()
    {
        const float s = _stretch.from, left = Edge(-1, s) - 0.1f, right = Edge(1, s) + 0.1f;
        const float middle = (left + right) / 2, half = 0.97f * (right - left) / 2, scale = _surface.At(0, s).scale;
        const auto at = [&](float x, float down) { return _surface.At(x, s, -down).at; };
        const Color ink = Lit(_paint.Ink, s);

        constexpr int steps = 14;
        constexpr float full = 2.6f, step = 0.5f;
        const float deepest = _stretch.gap < step ? full : std::clamp(0.25f * _stretch.gap - 0.6f, 0.3f, full);
        const auto soil = [&](int i) {
            const float t = 2 * static_cast<float>(i) / steps - 1;
            const float depth = 0.4f + deepest * (std::pow(1 - std::abs(t * t * t), 0.7f) + 0.1f * std::sin(9 * t));
            return std::pair(middle + t * half, depth);
        };
        _line.clear();
        for (int i = 0; i <= steps; ++i) {
            const auto [x, depth] = soil(i);
            _line.push_back({at(x, depth), 0.07f * scale, ink});
            if (i == 0) continue;
            const auto before = _line[_line.size() - 2].at;
            _ink.Area({at(soil(i - 1).first, 0), at(x, 0), _line.back().at, before},
                      Lit(i % 3 == 2 ? _paint.FrontDark : _paint.Front, s));
        }
        _ink.Line(_line);

        // The turf hangs down in scallops.
        constexpr int scallops = 9, corners = 8;
        _line.clear();
        for (int i = 0; i < scallops; ++i) {
            const float a = Lerp(left, right, static_cast<float>(i) / scallops);
            const float b = Lerp(left, right, static_cast<float>(i + 1) / scallops);
            const float deep = std::min(0.42f, deepest) + 0.1f * std::sin(2.4f * static_cast<float>(i));
            std::vector<Vector2> lobe{at(a, -0.01f)};
            for (int k = 0; k <= corners; ++k) {
                const float angle = 180 * DegreesToRadians * static_cast<float>(k) / corners;
                lobe.push_back(at((a + b - std::cos(angle) * (b - a)) / 2, 0.12f + deep * std::sin(angle)));
                _line.push_back({lobe.back(), 0.065f * scale, ink});
            }
            lobe.push_back(at(b, -0.01f));
            _ink.Area(lobe, Lit(_paint.Rim, s));
        }
        _ink.Line(_line);
        const Color lip = Lit(_paint.Shoulder, s);
        _ink.Line({{at(left, 0), 0.05f * scale, lip}, {at(right, 0), 0.05f * scale, lip}});
    }

    // What stands on other ground shows that it is a wall.
    void Walls()
    {
        const auto wall = [&](Vector2 from, Vector2 to, Color color) {
            constexpr float width = 0.06f;
            const Color ink = Lit(_paint.Ink, from.y);
            const Ink::Point corners[] = {_surface.PointAt(from.x, from.y, 0, width, ink),
                                          _surface.PointAt(to.x, to.y, 0, width, ink),
                                          _surface.PointAt(to.x, to.y, -WallAt(to.y), width, ink),
                                          _surface.PointAt(from.x, from.y, -WallAt(from.y), width, ink)};
            _ink.Area({corners[0].at, corners[1].at, corners[2].at, corners[3].at}, Lit(color, from.y));
            _ink.Line(corners, true);
        };
        const bool isWood = _paint.Pattern == GroundPattern::Planks;
        const Color face = isWood ? _paint.Rim : _paint.Front, shade = Lerp(face, _paint.Ink, 0.2f);
        if (isWood) _surface.Field(_stretch.left, _stretch.right, _from, _to, Lit(shade, _from));  // between planks
        wall({_stretch.left, _from}, {_stretch.left, _to}, shade);
        wall({_stretch.right, _from}, {_stretch.right, _to}, shade);
        if (_from > _stretch.from || _stretch.nearWall < 0.1f) return;
        for (float x = _stretch.left; x < _stretch.right - 0.1f; x += LaneWidth / 2) {
            wall({x, _from}, {x + LaneWidth / 2, _from}, face);
        }
    }

    float WallAt(float s) const
    {
        return Lerp(_stretch.nearWall, _stretch.farWall, (s - _stretch.from) / (_stretch.to - _stretch.from));
    }

    // The outline of its upper side.
    void Brim()
    {
        const auto corner = [&](float x, float s) { return _surface.PointAt(x, s, 0, 0.06f, Lit(_paint.Ink, s)); };
        _ink.Line({corner(_stretch.left, _from), corner(_stretch.left, _to), corner(_stretch.right, _to),
                   corner(_stretch.right, _from)},
                  true);
    }

    // ---- Bridges ----

    // They hang through a little, and no plank is as long as its neighbour.
    void Planks()
    {
        constexpr float length = 0.56f, gap = 0.07f, thickness = 0.16f, width = 0.055f;
        const int count = std::max(1, static_cast<int>(std::round((_stretch.to - _stretch.from) / length)));
        const float step = (_stretch.to - _stretch.from) / static_cast<float>(count);
        for (int i = count - 1; i >= 0; --i) {
            const auto n = static_cast<float>(i);
            const float near = _stretch.from + n * step, far = near + step * (1 - gap);
            if (far < _from || near > _to) continue;
            const float left = _stretch.left + 0.1f * std::sin(5.1f * n),
                        right = _stretch.right + 0.1f * std::sin(3.7f * n);
            const float sag = -0.12f * std::sin(180 * DegreesToRadians * (n + 0.5f) / static_cast<float>(count));
            const Color ink = Lit(_paint.Ink, near);
            const auto at = [&](float x, float s, float down) {
                return _surface.PointAt(x, s, sag - down, width, ink);
            };
            const auto a = at(left, near, 0), b = at(left, far, 0), c = at(right, far, 0), d = at(right, near, 0);
            const auto below = at(left, near, thickness), beside = at(right, near, thickness);
            _ink.Area({a.at, d.at, beside.at, below.at}, Lit(_paint.Rim, near));
            _ink.Area({a.at, b.at, c.at, d.at},
                      Lit(_paint.Tiles[static_cast<std::size_t>(i) % _paint.Tiles.size()], near));
            _ink.Line({a, b, c, d}, true);
            _ink.Line({a, below, beside, d});
        }
    }

    const Surface& _surface;
    Ink& _ink;
    const Stretch& _stretch;
    const GroundPaint& _paint;
    const float _from, _to;  // what of it shows
    float _shoulder = _paint.ShoulderWidth;
    std::vector<Ink::Point> _line;
};

}

void PaintGround(Ink& ink, const View& view, const Light& light, const Stretch& stretch, float travelled, float from,
                 float to)
{
    from = std::max(stretch.from, travelled + from), to = std::min(stretch.to, travelled + to);
    if (from >= to || stretch.paint->Tiles.empty()) return;
    GroundPainter(Surface(ink, view, light, stretch, travelled), from, to).Paint();
}

}
