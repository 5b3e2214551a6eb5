#include "game/run/backdrop.h"

#include <algorithm>
#include <cmath>

#include "engine/app/content.h"
#include "engine/app/engine.h"
#include "engine/core/numbers.h"
#include "engine/render/canvas.h"
#include "engine/render/drawings_ahead.h"
#include "engine/render/pictures.h"
#include "engine/render/screen.h"
#include "engine/rx/time.h"
#include "engine/ui/display.h"

namespace Orvane {

namespace {

// The same for the same numbers, between 0 and 1.
float Chance(int number, int kind)
{
    std::uint32_t h = static_cast<std::uint32_t>(number) * 2654435761u ^ static_cast<std::uint32_t>(kind) * 40503u;
    h ^= h >> 15, h *= 2246822519u, h ^= h >> 13, h *= 3266489917u, h ^= h >> 16;
    return static_cast<float>(h & 0xffffff) / 0xffffff;
}

float Seconds() { return static_cast<float>(std::fmod(Time().game, 1000.0)); }

float Swing(float seconds, float phase)
{
    return std::sin(360 * DegreesToRadians * Seconds() / std::max(seconds, 0.1f) + phase);
}

// ---- The sky ----

constexpr float Horizon = 326;

void DrawPiece(Painter& painter, const Sky::Piece& piece, Vector2 shift)
{
    const auto scope = painter.Keep();
    painter.Fade(piece.Opacity);
    const Vector2 size = PictureSize(piece.Picture) * (piece.Width / PictureSize(piece.Picture).x);
    const Vector2 corner = piece.At + shift - size * 0.5f;
    painter.Picture(piece.Picture, {corner.x, corner.y, size.x, size.y});
}

// Of a light behind the belfry.
void DrawRays(Painter& painter, float strength)
{
    constexpr int count = 12;
    constexpr Vector2 sun{375, 324};
    constexpr float reach = 1600, half = 3.2f;  // degrees
    Ink ink;
    const auto corner = [&](float degrees) {
        return sun + Vector2{std::sin(degrees * DegreesToRadians), -std::cos(degrees * DegreesToRadians)} * reach;
    };
    for (int i = 0; i < count; ++i) {
        const float middle = 360 * static_cast<float>(i) / count;
        ink.Area({sun, corner(middle - half), corner(middle + half)}, Color::White.WithAlpha(0.16f * strength));
    }
    ink.DrawTo(painter);
}

bool IsStill(const Sky::Piece& piece) { return piece.Sway == Vector2() && !piece.InFront; }

std::string KeyOf(const std::string& name, Vector2 size)
{
    return "sky/" + name + "/" + std::to_string(static_cast<int>(size.x)) + "x" +
           std::to_string(static_cast<int>(size.y));
}

// Each is as large as the screen, so only the latest stay: home's, that of the run, its boss's, and those of his moods.
struct KnownSkies {
    static constexpr std::size_t Most = 5;
    std::vector<std::string> keys;

    void Use(const std::string& key)
    {
        if (!keys.empty() && keys.back() == key) return;
        std::erase(keys, key);
        keys.push_back(key);
        if (keys.size() <= Most) return;
        ForgetPicture(keys.front());
        keys.erase(keys.begin());
    }
};

// Puts a sky together from its pictures, one at each step.
class SkyComposer {
public:
    SkyComposer(std::string name, Vector2 size)
        : _name(std::move(name)),
          _size(size),
          _scale(Display::Current().PixelsPerUnit()),
          _canvas(Canvas::InMemory(static_cast<int>(size.x * _scale), static_cast<int>(size.y * _scale))),
          _painter(*_canvas, _scale)
    {
        const auto& sky = Settings<Sky>("Skies/" + _name);
        const float more = size.y - Screen::Design.y;  // sky on higher screens
        const float width = std::max(1000.0f, size.x + 60), left = (Screen::Design.x - width) / 2;
        _steps.push_back([this, &sky, more] {
            _canvas->Begin(Color::White);
            _painter.Gradient({0, 0, _size.x, more + Horizon}, sky.Top, sky.Horizon);
        });
        _steps.push_back([this, &sky, more] {
            _painter.Gradient({0, more + Horizon, _size.x, Screen::Design.y - Horizon}, sky.Horizon, sky.Below);
            _painter.Move({(_size.x - Screen::Design.x) / 2, more});
        });
        _steps.push_back([this, &sky] { DrawRays(_painter, sky.Rays); });
        for (const auto& piece : sky.Pieces) {
            if (IsStill(piece)) _steps.push_back([this, &piece] { DrawPiece(_painter, piece, {}); });
        }
        Add("run/cloud.svg", {40, 190, 240, 120}, 0.8f, sky.Clouds);
        Add("run/cloud.svg", {560, 150, 195, 98}, 0.75f, sky.Clouds);
        if (sky.HasBelfry) Add("title/island.svg", {273, 100, 224, 231}, 1, sky.Light, sky.Horizon.WithAlpha(0.14f));
        Add("title/clouds_far.svg", {left, Horizon - 84, width, 200}, 0.9f, sky.Clouds);
        Add("title/clouds_middle.svg", {left + 30, Horizon - 40, width, 220}, 0.85f, sky.Clouds);
    }

    bool Step()  // true: it is done
    {
        _steps[_next++]();
        if (_next < _steps.size()) return false;
        AddPicture(KeyOf(_name, _size), _canvas->Read());
        Own<KnownSkies>().Use(KeyOf(_name, _size));
        DrawingsAhead::Current().Picture(KeyOf(_name, _size));
        return true;
    }

private:
    void Add(const char* address, const Rect& at, float opacity, Color tint, Color haze = {})
    {
        _steps.push_back([this, address, at, opacity, tint, haze] {
            const auto scope = _painter.Keep();
            _painter.Fade(opacity);
            _painter.Tint(tint);
            _painter.Haze(haze, haze.a);
            _painter.Picture(address, at);
        });
    }

    const std::string _name;
    const Vector2 _size;
    const float _scale;  // pixels for each unit
    const std::unique_ptr<Canvas> _canvas;
    Painter _painter;
    std::vector<Function<void()>> _steps;
    std::size_t _next = 0;
};

}

bool PrepareSky(const std::string& name, Vector2 size)
{
    const auto key = KeyOf(name, size);
    if (HasPicture(key)) {
        Own<KnownSkies>().Use(key);
        return true;
    }
    auto& ahead = DrawingsAhead::Current();
    for (const char* cloud : {"run/cloud_below.svg", "run/bank.svg"}) ahead.Picture(cloud);
    const auto& sky = Settings<Sky>("Skies/" + name);
    for (const auto& passing : sky.Beside) ahead.Picture(passing.Picture);
    for (const auto& flying : sky.Air) ahead.Picture(flying.Picture);
    ahead.Add(key, [name, size, composer = std::shared_ptr<SkyComposer>()](Painter&) mutable {
        if (!composer) composer = std::make_shared<SkyComposer>(name, size);
        return composer->Step();
    });
    return false;
}

void DrawSky(Painter& painter, const Rect& area, const std::string& name)
{
    painter.Picture(KeyOf(name, area.Size()), area);

    const auto& sky = Settings<Sky>("Skies/" + name);
    const auto scope = painter.Keep();
    painter.Move({area.x + (area.width - Screen::Design.x) / 2, area.YMax() - Screen::Design.y});
    float phase = 0;
    for (const auto& piece : sky.Pieces) {
        if (IsStill(piece) || piece.InFront) continue;
        phase += 1.7f;
        if (piece.Passes) {
            const float share = std::fmod(Seconds() / std::max(piece.Seconds, 0.1f), 1.0f);
            const auto fading = painter.Keep();
            painter.Fade(Clamp01(6 * std::min(share, 1 - share)));
            DrawPiece(painter, piece, piece.Sway * (2 * share - 1));
            continue;
        }
        DrawPiece(painter, piece,
                  piece.Sway * Vector2{Swing(piece.Seconds, phase), Swing(piece.Seconds * 0.7f, phase)});
    }
}

void DrawFrame(Painter& painter, const Rect& area, const Sky& sky)
{
    const auto scope = painter.Keep();
    painter.Move({area.x + (area.width - Screen::Design.x) / 2, area.y});
    for (const auto& piece : sky.Pieces) {
        if (piece.InFront)
            DrawPiece(painter, piece, piece.Sway * Vector2{Swing(piece.Seconds, 0), Swing(piece.Seconds, 1)});
    }
}

// ---- Beside the course ----

void DrawAside(Scenery& scenery, const Sky& sky, float travelled)
{
    constexpr float cell = 5, ahead = 92, behind = -5.5f;
    const auto clouds = scenery.Light().clouds;
    for (int i = static_cast<int>(std::floor((travelled + ahead) / cell));; --i) {
        const float z = (static_cast<float>(i) + 0.6f * Chance(i, 5)) * cell - travelled;
        if (z < behind) return;
        const float side = i % 2 ? 1 : -1;
        // Of a house before which it lies only a chimney would be left.
        const float sunk = (i + 2) % 3 == 0 ? 2.5f : 0;
        scenery.Picture(
            "run/cloud_below.svg", {side * (6.5f + 9 * Chance(i, 6)), -6.5f - sunk - 5 * Chance(i, 7), z},
            {.size = 2 + 1.2f * Chance(i, 8), .flip = i % 4 < 2, .tint = clouds, .glows = true, .soft = true});
        if (i % 3 == 0) {
            float drawn = Chance(i, 4);
            for (const auto& passing : sky.Beside) {
                if ((drawn -= passing.Share) >= 0) continue;
                const float bob = passing.Bob * std::sin(Seconds() + static_cast<float>(i));
                const Vector3 at{side * (8.4f + 7 * Chance(i, 2)), passing.Height + bob - 3.5f - 4 * Chance(i, 3), z};
                scenery.Picture(passing.Picture, at, {.size = passing.Size, .flip = side > 0});
                break;
            }
        }
    }
}

void DrawFarEnd(Scenery& scenery, float z)
{
    for (int i = 0; i < 4; ++i) {
        const auto n = static_cast<float>(i);
        const float back = i % 2 ? 1 : 0;
        scenery.Picture("run/bank.svg", {-24 + 17 * n + 1.2f * Swing(21, 2 * n), -0.5f * back, z - back},
                        {.size = 2, .flip = i % 2 == 0, .tint = scenery.Light().clouds, .glows = true, .soft = true});
    }
}

// ---- In the air ----

namespace {

// Where the number stands after some time of steady movement through a room that it never leaves.
float Within(float from, float size, float at) { return from + at - size * std::floor(at / size); }

constexpr float Streaking = 12;  // units a second

void DrawFlying(Scenery& scenery, Ink& ink, const Sky::Flying& kind, float travelled)
{
    constexpr Vector3 from{-7, 0.3f, -5}, room{14, 8, 32};
    for (int i = 0; i < kind.Count; ++i) {
        const auto n = static_cast<float>(i);
        const Vector3 start{room.x * Chance(i, 31), room.y * Chance(i, 32), room.z * Chance(i, 33)};
        const Vector3 gone = start + kind.Speed * Seconds() - Vector3::Forward * travelled;
        Vector3 at{Within(from.x, room.x, gone.x), Within(from.y, room.y, gone.y), Within(from.z, room.z, gone.z)};
        at.x += kind.Whirl * std::sin(1.3f * Seconds() + n), at.y += 0.5f * kind.Whirl * std::cos(1.7f * Seconds() + n);
        const float edge = std::min({at.z - from.z, from.z + room.z - at.z, at.y - from.y + 0.5f, 2.0f}) / 2;
        const float alpha = Clamp01(edge) * (kind.Twinkles ? 0.5f + 0.5f * std::sin(3 * Seconds() + 2 * n) : 1);
        if (alpha <= 0.02f) continue;
        if (!kind.Picture.empty()) {
            scenery.Picture(kind.Picture, at,
                            {.size = kind.Size, .turn = 70 * (Seconds() + n), .alpha = alpha, .pivot = {0.5f, 0.5f}});
            continue;
        }
        const auto spot = scenery.Eye()(at);
        const float half = kind.Size * spot.scale / 2;
        const Color color = kind.Color.WithAlpha(kind.Color.a * alpha);
        if (kind.Speed.Length() > Streaking) {  // rain
            const auto before = scenery.Eye()(at - kind.Speed * 0.03f);
            ink.Line({{before.at, half, color.WithAlpha(0)}, {spot.at, half, color}});
            continue;
        }
        const Color pale = color.WithAlpha(color.a * 0.25f);
        const auto diamond = [&](float r, Color tone) {
            ink.Area(
                {spot.at + Vector2{0, -r}, spot.at + Vector2{r, 0}, spot.at + Vector2{0, r}, spot.at + Vector2{-r, 0}},
                tone);
        };
        if (kind.Twinkles) diamond(2.4f * half, pale);
        diamond(half, color);
    }
}

void DrawWind(const Scenery& scenery, Ink& ink, float strength)
{
    constexpr float speed = 34, way = 40, length = 2.6f;
    for (int i = 0; i < 14; ++i) {
        const float gone = std::fmod(Chance(i, 41) * way + Seconds() * speed, way);
        const Vector3 at{(i % 2 ? 1.0f : -1.0f) * (3.6f + 2.4f * Chance(i, 42)), 1 + 5.5f * Chance(i, 43),
                         way - 8 - gone};
        const auto near = scenery.Eye()(at), far = scenery.Eye()(at + Vector3::Forward * length);
        if (near.far < 2) continue;
        const Color white = Color::White.WithAlpha(0.55f * strength * std::min(1.0f, gone / 8));
        ink.Line({{near.at, 0.045f * near.scale, white}, {far.at, 0.01f * far.scale, white.WithAlpha(0)}});
    }
}

}

void DrawAir(Scenery& scenery, const Sky& sky, float travelled, float wind)
{
    Ink ink;
    for (const auto& kind : sky.Air) DrawFlying(scenery, ink, kind, travelled);
    if (wind > 0.05f) DrawWind(scenery, ink, wind);
    ink.DrawTo(scenery.Paper());
}

}
