#include "engine/render/panel.h"

#include <algorithm>
#include <cmath>

// Each pixel is found from its distance to the panel's rim, which makes smooth edges and soft shadows alike. Panels are
// the same left and right, and between their corners all columns are equal: only the columns of one side are computed.
namespace engine {

namespace {

float Smooth(float from, float to, float x)
{
    const float t = std::clamp((x - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

// A colour under construction, multiplied with its opacity.
struct Sum {
    float r = 0, g = 0, b = 0, a = 0;

    void Add(Color c, float cover)
    {
        const float alpha = c.a * std::clamp(cover, 0.0f, 1.0f);
        r = c.r * alpha + r * (1 - alpha);
        g = c.g * alpha + g * (1 - alpha);
        b = c.b * alpha + b * (1 - alpha);
        a = alpha + a * (1 - alpha);
    }
    std::uint32_t ToPixel() const
    {
        const auto part = [](float v) { return std::uint32_t(v * 255 + 0.5f); };
        return part(a) << 24 | part(r) << 16 | part(g) << 8 | part(b);
    }
};

class PanelShape {
public:
    PanelShape(const Style& style, Look look, int width, int height, float scale)
        : _width(float(width)),
          _height(float(height)),
          _isRibbon(style.shape == "ribbon"),
          _radius(std::min({style.radius * scale, width / 2.0f, height / 2.0f})),
          _edge(style.edge * scale),
          _shadow(style.shadow * scale),
          _sunk(style.sunk * scale),
          _border(style.borderWidth * scale),
          _shine(style.shine)
    {
        const Theme& theme = Theme::Instance();
        _ink = theme.ColorOf("ink");
        _upper = theme.ColorOf(style.fill);
        _lower = style.below.empty() ? _upper : theme.ColorOf(style.below);
        if (_border > 0) _borderColor = theme.ColorOf(style.border);
        if (look == Look::Pressed) {
            _faceTop = _edge;
            _shadow /= 2;
        } else {
            _faceBottom = _edge;
        }
        if (look == Look::Disabled) {
            const Color pale = theme.ColorOf("mist");
            _upper = Lerp(_upper, pale, 0.7f);
            _lower = Lerp(_lower, pale, 0.7f);
            _shine /= 2;
        }
        _rim = Lerp(_lower, _ink, 0.38f);
    }

    // From here to the middle all columns are equal.
    int EqualFrom() const
    {
        return int(std::ceil((_isRibbon ? _height / 3 : _radius) + 2 * _shadow + 2 * _sunk + _border + 2));
    }

    std::uint32_t At(float x, float y) const
    {
        Sum sum;
        const float face = Distance(x, y, _faceTop, _faceBottom);
        // A clear panel is a frame: one sees through it, and its shadow doesn't show at the inner edge.
        const float ring = _upper.a > 0 ? 1 : 0.5f + face + _border;
        if (_shadow > 0 && ring >= 1) {
            const float far = Distance(x, y - _shadow, _faceTop, 0);
            sum.Add(_ink, 0.2f * (1 - Smooth(-1.5f * _shadow, 1.5f * _shadow, far)));
        }
        if (_edge > 0 && _faceBottom > 0) sum.Add(_rim, 0.5f - Distance(x, y, 0, 0));
        if (_border > 0) sum.Add(_borderColor, std::min(0.5f - face, ring));
        sum.Add(Face(x, y), 0.5f - (face + _border));
        return sum.ToPixel();
    }

private:
    Color Face(float x, float y) const
    {
        const float height = _height - _faceTop - _faceBottom, down = std::clamp((y - _faceTop) / height, 0.0f, 1.0f);
        Color color = Lerp(_upper, _lower, down);
        if (_shine > 0) {
            const float half = 1 - Smooth(height / 2 - 0.75f, height / 2 + 0.75f, y - _faceTop);
            color = Lerp(color, {1, 1, 1, color.a}, _shine * half * (1 - 0.5f * down));
        }
        if (_sunk > 0) {
            color = Lerp(color, {_ink.r, _ink.g, _ink.b, color.a},
                         0.16f * Smooth(-1.5f * _sunk, 0.5f * _sunk, Distance(x, y - _sunk / 2, 0, 0)));
        }
        return color;
    }

    // From the rim, negative inside.
    float Distance(float x, float y, float top, float bottom) const
    {
        const float halfWidth = _width / 2, halfHeight = (_height - top - bottom) / 2;
        const float fromMiddleY = std::abs(y - top - halfHeight);
        if (_isRibbon) {
            const float notch = _height / 3 * (1 - std::min(1.0f, fromMiddleY / halfHeight));
            return std::max(fromMiddleY - halfHeight, (notch - std::min(x, _width - x)) * 0.83f);
        }
        const float radius = std::min(_radius, halfHeight);
        const float outX = std::abs(x - halfWidth) - halfWidth + radius, outY = fromMiddleY - halfHeight + radius;
        return std::hypot(std::max(outX, 0.0f), std::max(outY, 0.0f)) + std::min(std::max(outX, outY), 0.0f) - radius;
    }

    float _width, _height;
    bool _isRibbon;
    float _radius, _edge, _shadow, _sunk, _border, _shine;
    float _faceTop = 0, _faceBottom = 0;
    Color _ink, _upper, _lower, _rim, _borderColor;
};

}

Bitmap DrawPanel(const Style& style, Look look, int width, int height, float scale)
{
    const int margin = style.shadow > 0 ? int(std::ceil(style.shadow * scale * 2.5f)) + 1 : 0;
    Bitmap result(width + 2 * margin, height + 2 * margin);
    result.origin = {float(margin), float(margin)};
    const PanelShape shape(style, look, width, height, scale);
    const int computed = std::min((result.width + 1) / 2, margin + shape.EqualFrom());
    for (int y = 0; y < result.height; ++y) {
        std::uint32_t* row = result.Row(y);
        for (int x = 0; x < computed; ++x) row[x] = shape.At(x - margin + 0.5f, y - margin + 0.5f);
        std::fill(row + computed, row + std::max(computed, result.width - computed), row[computed - 1]);
        for (int x = 0; x < computed; ++x) row[result.width - 1 - x] = row[x];
    }
    return result;
}

}
