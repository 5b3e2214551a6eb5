#include "engine/scenery/scenery.h"

#include <cmath>
#include <map>

#include "engine/app/engine.h"
#include "engine/core/numbers.h"
#include "engine/render/pictures.h"
#include "engine/render/text_shape.h"
#include "engine/scenery/scenic.h"

namespace engine {

namespace {

constexpr float Sunk = 0.5f;  // below the ground: it falls, and throws no shadow there
constexpr float Near = 1;     // no ground before the party hides anything nearer

// What runs side by side keeps its order unless one is clearly farther; else it would flicker.
constexpr float ClearlyFarther = 0.15f;

void SortFromFar(std::vector<ScenicList::One>& all)
{
    for (auto& one : all) one.far = one.who->ShownAt().z - one.who->SortingOrder;
    for (std::size_t i = 1; i < all.size(); ++i) {
        for (auto j = i; j > 0 && all[j].far > all[j - 1].far + ClearlyFarther; --j) std::swap(all[j], all[j - 1]);
    }
}

// Shaped once for each letter of a style.
struct Letter {
    TextBlock text;
    float width = 0;
};
struct LetterCase {
    std::map<std::string, Letter, std::less<>> all;

    const Letter& Find(std::string_view style, std::string_view letter)
    {
        const std::string key = std::string(letter) + std::string(style);
        const auto known = all.find(key);
        if (known != all.end()) return known->second;
        Letter made{TextBlock(letter, {.style = std::string(style), .wrap = false, .tags = false})};
        if (made.text.Shaped() && !made.text.Shaped()->lines.empty()) {
            for (const auto& piece : made.text.Shaped()->lines[0].pieces) made.width += piece.width;
        }
        return all[key] = std::move(made);
    }
};

// Points around a place on the ground, in order.
template<class F> void ForCorners(int corners, float across, float ahead, F&& call)
{
    for (int i = 0; i < corners; ++i) {
        const float angle = 360 * DegreesToRadians * static_cast<float>(i) / static_cast<float>(corners);
        call(i, Vector3{across * std::cos(angle), 0, ahead * std::sin(angle)});
    }
}

}

std::optional<float> Scenery::GroundBelow(const Vector3& at) const
{
    const auto ground = _relief ? _relief->HeightAt(at.x, at.z) : 0;
    return ground && at.y >= *ground - Sunk ? ground : std::nullopt;
}

std::optional<View::Spot> Scenery::SpotOnGround(float x, float z) const
{
    const auto ground = _relief ? _relief->HeightAt(x, z) : 0;
    return ground ? std::optional(_view({x, *ground, z})) : std::nullopt;
}

void Scenery::HideBehindGround(const Vector3& at, const View::Spot& spot)
{
    const bool hasSunk = at.y < -Sunk;
    if (!_relief || (at.z < Near && !hasSunk)) return;
    const float line = _relief->HiddenBelow(at.x, at.z);
    constexpr float everywhere = 4000, barely = 1.5f;
    if (hasSunk || line < spot.at.y - barely) {
        _painter.Clip({-everywhere, -everywhere, 2 * everywhere, everywhere + line});
    }
}

void Scenery::Enter(const Vector3& at, const Stance& stance)
{
    const auto spot = _view(at);
    HideBehindGround(at, spot);
    _painter.Move(spot.at);
    if (stance.turn != 0) _painter.Turn(stance.turn);
    if (!stance.glows) {
        if (!stance.ownLight) _painter.Tint(_light.color);
        _painter.Haze(_light.fog, _light.FogAt(spot.far));
    }
    _painter.Tint(stance.tint);
    if (stance.alpha < 1) _painter.Fade(stance.alpha);
    const float scale = spot.scale / PerUnit * stance.size;
    _painter.Scale({scale * stance.stretch.x * (stance.flip ? -1 : 1), scale * stance.stretch.y});
    _painter.Shrink(stance.soft ? std::min(scale, 0.5f) : scale);
}

void Scenery::Picture(const std::string& address, const Vector3& at, const Stance& stance)
{
    const auto scope = _painter.Keep();
    Enter(at, stance);
    const Vector2 size = PictureSize(address);
    _painter.Picture(address, {-size.x * stance.pivot.x, -size.y * stance.pivot.y, size.x, size.y});
}

void Scenery::Figure(const FigurePose& pose, const Vector3& at, float height, const Stance& stance)
{
    const auto scope = _painter.Keep();
    Enter(at, stance);
    _painter.Figure(pose, {}, height * PerUnit);
}

void Scenery::Letters(std::string_view text, std::string_view style, const Vector3& at, const Stance& stance)
{
    auto& letters = Own<LetterCase>();
    std::vector<const Letter*> line;
    float width = 0;
    for (std::size_t i = 0; i < text.size();) {
        std::size_t end = i + 1;
        while (end < text.size() && (text[end] & 0xc0) == 0x80) ++end;  // of one in UTF-8
        line.push_back(&letters.Find(style, text.substr(i, end - i)));
        width += line.back()->width;
        i = end;
    }
    const auto scope = _painter.Keep();
    Enter(at, stance);
    Vector2 pen{-width / 2, 0};
    for (const auto* letter : line) {
        _painter.Text(letter->text, {pen.x, -letter->text.Size().y});
        pen.x += letter->width;
    }
}

void Scenery::Shadow(const Vector3& below, float radius)
{
    const auto ground = GroundBelow(below);
    if (!ground) return;
    const Vector3 at{below.x, *ground, below.z};
    const auto spot = _view(at);
    constexpr float barely = 4;
    if (_relief && at.z > Near && _relief->HiddenBelow(at.x, at.z) < spot.at.y - barely) return;
    radius /= 1 + 0.3f * (below.y - *ground);  // of what is high up it is small
    constexpr int corners = 14;
    Vector2 round[corners];
    ForCorners(corners, radius, 0.6f * radius, [&](int i, const Vector3& way) { round[i] = _view(at + way).at; });
    _marks.Area(round, {0.07f, 0.2f, 0.22f, 0.2f * (1 - _light.FogAt(spot.far))});
}

void Scenery::Ring(const Vector3& below, float radius, float width, Color color)
{
    const auto ground = GroundBelow(below);
    if (!ground) return;
    constexpr int corners = 28;
    Ink::Point round[corners];
    ForCorners(corners, radius, radius, [&](int i, const Vector3& way) {
        const auto spot = _view(Vector3{below.x, *ground, below.z} + way);
        round[i] = {spot.at, width * spot.scale, color};
    });
    _marks.Line(round, true);
}

void Scenery::DrawAll(float from, float to)
{
    auto& all = Own<ScenicList>().all;
    SortFromFar(all);
    const auto forEach = [&](void (Scenic::*draw)(Scenery&)) {
        for (const auto& one : all) {
            const float z = one.far + one.who->SortingOrder;
            if (z > from && z < to) (one.who.Get()->*draw)(*this);
        }
    };
    forEach(&Scenic::DrawMark);
    _marks.DrawTo(_painter);
    forEach(&Scenic::Draw);
    forEach(&Scenic::DrawAbove);
}

}
