#include "engine/render/painter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/app/engine.h"
#include "engine/app/frame_figures.h"
#include "engine/core/numbers.h"
#include "engine/core/stop_watch.h"
#include "engine/render/canvas.h"
#include "engine/render/drafts.h"
#include "engine/render/drawings_ahead.h"
#include "engine/render/figure_sheet.h"
#include "engine/render/panel.h"
#include "engine/render/pictures.h"
#include "engine/render/strokes.h"
#include "engine/render/text_shape.h"
#include "engine/render/texture_cache.h"
#include "engine/rx/time.h"

namespace engine {

namespace {

constexpr std::size_t TextureMemory = std::size_t(32) << 20;   // twice as much saves one drawing in ten
constexpr std::size_t OriginalMemory = std::size_t(64) << 20;  // with a quarter less, twice as many are drawn anew
constexpr float LargestTexture = 4096;                         // what every phone takes

// Says all that a texture's look depends on.
class Key {
public:
    Key(char kind, std::string_view name, std::initializer_list<int> numbers)
    {
        _text += kind;
        _text.append(reinterpret_cast<const char*>(numbers.begin()), numbers.size() * sizeof(int));
        _text += name;
    }
    operator std::string_view() const { return _text; }

private:
    std::string _text;
};

Bitmap Greyed(Bitmap bitmap)
{
    for (std::uint32_t& pixel : bitmap.pixels) {
        const std::uint32_t alpha = pixel >> 24;
        const std::uint32_t grey = (((pixel >> 16) & 255) * 77 + ((pixel >> 8) & 255) * 150 + (pixel & 255) * 29) >> 8;
        const std::uint32_t pale = (grey + alpha * 2) / 3;
        pixel = alpha << 24 | pale << 16 | pale << 8 | pale;
    }
    return bitmap;
}

// How often a drawing can be halved that is shown at this scale.
int HalvingsFor(float scale)
{
    constexpr float slack = 0.15f;  // a little larger than drawn looks as good
    return Clamp(static_cast<int>(std::floor(-std::log2(std::max(scale, 0.01f)) + slack)), 0, 5);
}

template<class Change> Draft Changed(Draft draft, Change change)
{
    return {[draw = std::move(draft.Draw), change] { return change(draw()); }, draft.width, draft.height};
}

Bitmap GradientBitmap(int width, int height, Color top, Color bottom)
{
    Bitmap result(width, height);
    for (int y = 0; y < height; ++y) {
        std::fill_n(result.Row(y), width, Pixel(Lerp(top, bottom, (y + 0.5f) / height)));
    }
    return result;
}

// How long a frame makes the drawings that it lacks. Then it can stay away, until one of the next has them all.
class Haste {
public:
    void Begin(double patience)
    {
        const std::int64_t frame = Engine::IsRunning() ? Time().frame : 0;
        const bool isNext = std::exchange(_frame, frame) >= frame - 1;  // else it may be a single picture
        _wanted = patience, _patience = isNext && _missed < mostMissed ? patience : endless;
        _spent = 0, _isWhole = true;
    }
    bool End()
    {
        // What grows with each frame would never be done.
        if (!_isWhole) {
            ++_missed;
        } else if (_spent < _wanted) {
            _missed = 0;
        }
        _patience = endless;
        return _isWhole;
    }

    template<class Draw> Bitmap Make(Draw draw)
    {
        const WorkWatch watch;
        Bitmap drawing = draw();
        _spent += watch.Milliseconds();
        return drawing;
    }
    bool IsOver()
    {
        const bool isOver = _spent >= _patience;
        _isWhole &= !isOver;
        return isOver;
    }
    bool IsEndless() const { return _patience == endless; }
    bool IsLate() const { return _missed > 2; }  // the other cores have much else to do
    void UseUp() { _spent = std::max(_spent, _wanted); }
    void Miss() { _isWhole = false; }

private:
    static constexpr double endless = std::numeric_limits<double>::max();
    static constexpr int mostMissed = 20;

    std::int64_t _frame = -2;
    double _wanted = endless, _patience = endless, _spent = 0;  // in milliseconds
    int _missed = 0;                                            // in a row
    bool _isWhole = true;
};

}

struct Painter::State {
    Affine map;  // from units to pixels
    float alpha = 1;
    PixelRect clip;
    Color tint{1, 1, 1, 1};
    Color haze;
    int halvings = -1;  // of drawings, of which the whole one is kept then; below 0: not of this kind
};

struct Painter::Kept {
    Canvas& canvas;
    float scale;
    TextureCache textures;
    Recent<Bitmap> originals;  // that smaller ones are made of
    std::vector<State> states;
    enum class Preparing { No, Searching, Done } preparing = Preparing::No;
    bool isAwaited = false;  // what is prepared, from other cores
    const Canvas::Texture* last = nullptr;
    Strokes strokes, shown;    // and those of the last frame
    bool isGathering = false;  // a whole frame
    Haste haste;
    Drafts drafts;

    static FrameFigures* Figures() { return Engine::IsRunning() ? &Own<FrameFigures>() : nullptr; }
    static DrawingsAhead* Ahead() { return Engine::IsRunning() ? &DrawingsAhead::Current() : nullptr; }
    static void Count(std::span<const Vertex> corners)
    {
        if (auto* figures = Figures()) figures->Triangles += static_cast<int>(corners.size() / 3);
    }

    State& Now() { return states.back(); }
    bool IsPreparing() const { return preparing != Preparing::No; }  // nothing may show
    int Pixels(float units) const { return int(std::lround(std::clamp(units * scale, 0.0f, LargestTexture))); }

    PixelRect Around(const Rect& rect)
    {
        const auto [least, most] = Now().map.ReachOf(rect);
        const auto whole = [](float v) { return int(std::lround(std::clamp(v, -1e6f, 1e6f))); };
        return {whole(least.x), whole(least.y), whole(most.x), whole(most.y)};
    }

    bool Shows(const Rect& rect)
    {
        if (preparing != Preparing::No) return preparing == Preparing::Searching;
        return Now().alpha > 0 && !Around(rect).Within(Now().clip).IsEmpty();
    }

    const Bitmap& AddOriginal(std::string_view key, Bitmap drawing)
    {
        const std::size_t bytes = drawing.pixels.size() * 4;
        return originals.Add(key, std::move(drawing), bytes);
    }

    // What other cores have drawn. Who can't wait for the next frame waits for them here.
    void TakeDrafts(bool canWait)
    {
        for (auto& [key, drawing] : canWait ? drafts.TakeDrawn() : drafts.WaitForAll()) {
            AddOriginal(key, std::move(drawing));
        }
    }

    // Nothing if the frame has to do without it.
    template<class Draw> std::optional<Bitmap> Make(const Key& key, Draw draw)
    {
        if constexpr (!std::is_same_v<decltype(draw()), Draft>) {
            if (haste.IsOver()) return std::nullopt;
            return haste.Make(draw);
        } else if (haste.IsEndless()) {
            haste.UseUp();
            return draw().Draw();
        } else {
            constexpr int small = 150 * 150;  // pixels; who scrolls meets many that must not hold up the frame
            if (haste.IsLate() && !haste.IsOver()) {
                if (const auto draft = drafts.TakeBack(key)) return haste.Make(draft->Draw);
            }
            if (!drafts.Has(key)) {
                Draft draft = draw();
                if (draft.width * draft.height <= small && !haste.IsOver()) return haste.Make(draft.Draw);
                drafts.Add(key, std::move(draft));
            }
            haste.Miss();
            return std::nullopt;
        }
    }

    template<class Draw> void Prepare(const Key& key, Draw draw)
    {
        if constexpr (std::is_same_v<decltype(draw()), Draft>) {
            if (auto* ahead = Ahead(); ahead && ahead->IsPatient()) {
                if (!drafts.Has(key)) drafts.Add(key, draw());
                ahead->Await();
                isAwaited = true;
                return;
            }
            AddOriginal(key, draw().Draw());
        } else {
            AddOriginal(key, draw());
        }
        preparing = Preparing::Done;
    }

    void Show()
    {
        if (isGathering) return;
        strokes.DrawTo(canvas);
        strokes.Clear();
    }

    template<class Draw> TextureCache::Known Shrunk(const Key& key, Draw draw)
    {
        const std::string own = static_cast<char>('0' + Now().halvings) + std::string(std::string_view(key));
        if (auto known = textures.Find(own)) return known;
        const Bitmap* original = originals.Find(key);
        if (!original) {
            auto made = Make(key, draw);
            if (!made) return nullptr;
            original = &AddOriginal(key, std::move(*made));
        }
        Bitmap drawing = *original;
        for (int i = 0; i < Now().halvings; ++i) drawing = Halved(drawing);
        return textures.Add(own, std::move(drawing), true);
    }

    // The texture of the key, drawn if it isn't there, with its origin at `at`.
    template<class Draw> void Copy(const Key& key, Vector2 at, Color tint, Draw draw)
    {
        if (preparing != Preparing::No) {
            if (preparing == Preparing::Searching && !originals.Has(key) && !textures.Find(key)) {
                Prepare(key, draw);
            }
            return;
        }
        const bool isShrunk = Now().halvings >= 0;
        auto texture = isShrunk ? Shrunk(key, draw) : textures.Find(key);
        if (!texture) {
            auto made = isShrunk ? std::nullopt : originals.Take(key);
            if (!made && !isShrunk) made = Make(key, draw);
            if (!made) return;
            texture = textures.Add(key, std::move(*made));
        }
        const float size = isShrunk ? static_cast<float>(1 << Now().halvings) / scale : 1 / scale;
        Affine map = Now().map.Moved(at).Scaled({size, size});
        if (map.OnlyMoves()) {
            // On whole pixels it stays as crisp as it was drawn. Halves go the same way on both sides of 0, or there
            // would be gaps in what repeats.
            map = Affine().Moved({std::floor(map.origin.x + 0.5f), std::floor(map.origin.y + 0.5f)});
        }
        tint = tint * Now().tint;
        tint.a *= Now().alpha;
        if (auto* figures = Figures()) {
            ++figures->Copies;
            figures->TextureChanges += last != texture.get();
        }
        last = texture.get();
        map = map.Moved(-texture->origin);
        strokes.Copy(Now().clip, std::move(texture), map, {tint, Now().haze});
        Show();
    }

    void Triangles(std::span<const Vertex> corners, const Affine& map, float alpha)
    {
        strokes.Triangles(Now().clip, corners, map, alpha);
        Show();
        Count(corners);
    }

    // Four corners in order, given in pixels, with edges that fade out over one pixel.
    void Quad(const std::array<Vector2, 4>& corners, Color color)
    {
        color.a *= Now().alpha;
        const Color clear = color.WithAlpha(0);
        std::array<Vector2, 4> inner, outer;
        for (int i = 0; i < 4; ++i) {
            const Vector2 before = (corners[i] - corners[(i + 3) % 4]).Normalized();
            const Vector2 after = (corners[(i + 1) % 4] - corners[i]).Normalized();
            const Vector2 outwards = (before - after) * 0.5f;
            inner[i] = corners[i] - outwards;
            outer[i] = corners[i] + outwards;
        }
        std::vector<Vertex> all = {{inner[0], color}, {inner[1], color}, {inner[2], color},
                                   {inner[0], color}, {inner[2], color}, {inner[3], color}};
        for (int i = 0; i < 4; ++i) {
            const int next = (i + 1) % 4;
            all.insert(all.end(), {{inner[i], color},
                                   {inner[next], color},
                                   {outer[next], clear},
                                   {inner[i], color},
                                   {outer[next], clear},
                                   {outer[i], clear}});
        }
        Triangles(all, {}, 1);
    }
};

Painter::Painter(Canvas& canvas, float pixelsPerUnit)
    : _kept(new Kept{.canvas = canvas,
                     .scale = pixelsPerUnit,
                     .textures = TextureCache(canvas, TextureMemory),
                     .originals = Recent<Bitmap>(OriginalMemory)})
{
    for (Strokes* strokes : {&_kept->strokes, &_kept->shown}) {
        strokes->Width = canvas.Width(), strokes->Height = canvas.Height();
    }
    _kept->states.push_back(
        {.map = {{pixelsPerUnit, 0}, {0, pixelsPerUnit}, {}}, .clip = {0, 0, canvas.Width(), canvas.Height()}});
}

Painter::~Painter() = default;

Painter::Scope::Scope(Painter& painter) : _painter(painter) { painter._kept->states.push_back(painter._kept->Now()); }
Painter::Scope::~Scope() { _painter._kept->states.pop_back(); }

void Painter::Move(Vector2 by) { _kept->Now().map = _kept->Now().map.Moved(by); }
void Painter::Scale(Vector2 by) { _kept->Now().map = _kept->Now().map.Scaled(by); }
void Painter::Fade(float alpha) { _kept->Now().alpha *= std::clamp(alpha, 0.0f, 1.0f); }
void Painter::Tint(Color color) { _kept->Now().tint = _kept->Now().tint * color; }
void Painter::Haze(Color color, float share) { _kept->Now().haze = color.WithAlpha(share); }
void Painter::Clip(const Rect& to) { _kept->Now().clip = _kept->Around(to).Within(_kept->Now().clip); }
bool Painter::Sees(const Rect& rect) const { return _kept->Shows(rect); }

void Painter::Shrink(float scale) { _kept->Now().halvings = HalvingsFor(scale); }

bool Painter::DrawFrame(const Function<void()>& calls, double patience)
{
    _kept->haste.Begin(patience);
    _kept->TakeDrafts(!_kept->haste.IsEndless());
    _kept->isGathering = true;
    calls();
    _kept->isGathering = false;
    const bool isWhole = _kept->haste.End();
    if (isWhole) std::swap(_kept->strokes, _kept->shown);
    _kept->strokes.Clear();
    if (isWhole || !_kept->canvas.Keep()) _kept->shown.DrawTo(_kept->canvas);
    return isWhole;
}

bool Painter::Prepare(const Function<void()>& calls)
{
    const auto* ahead = Kept::Ahead();
    _kept->TakeDrafts(ahead && ahead->IsPatient());
    _kept->preparing = Kept::Preparing::Searching;
    _kept->isAwaited = false;
    const auto scope = Keep();
    _kept->Now().halvings = 0;
    calls();
    const bool isOneMade = std::exchange(_kept->preparing, Kept::Preparing::No) == Kept::Preparing::Done;
    return isOneMade || _kept->isAwaited;
}

void Painter::Turn(float degrees)
{
    const float angle = degrees * DegreesToRadians, cosine = std::cos(angle), sine = std::sin(angle);
    Affine& map = _kept->Now().map;
    map = {map.right * cosine + map.down * sine, map.down * cosine - map.right * sine, map.origin};
}

void Painter::Panel(std::string_view name, const Rect& rect, Look look, Color tint)
{
    const Theme& theme = Theme::Instance();
    const Style* style = &theme.StyleOf(name);
    if (look == Look::Pressed || look == Look::Selected) {
        const std::string own = std::string(name) + (look == Look::Pressed ? ":pressed" : ":selected");
        if (theme.HasStyle(own)) style = &theme.StyleOf(own);
    }
    const int width = _kept->Pixels(rect.width), height = _kept->Pixels(rect.height);
    if (style->fill.empty() || width <= 0 || height <= 0) return;
    if (style->IsPlain() && look == Look::Normal) {
        return Fill(rect, theme.ColorOf(style->fill) * tint * _kept->Now().tint);
    }
    const float reach = style->shadow * 3;
    if (!_kept->Shows({rect.x - reach, rect.y - reach, rect.width + 2 * reach, rect.height + 2 * reach})) return;
    _kept->Copy(Key('p', name, {width, height, int(look)}), rect.Position(), tint,
                [&] { return DrawPanel(*style, look, width, height, _kept->scale); });
    if (!style->scenery.empty()) {
        const Vector2 size = PictureSize(style->scenery);
        const float high = rect.width * size.y / size.x;
        Picture(style->scenery, {rect.x, rect.YMax() - high, rect.width, high});
    }
}

void Painter::Icon(std::string_view name, const Rect& rect, Look look, Color tint)
{
    const int width = _kept->Pixels(rect.width), height = _kept->Pixels(rect.height);
    if (width <= 0 || height <= 0 || !_kept->Shows(rect)) return;
    const bool isOff = look == Look::Disabled;
    _kept->Copy(Key('i', name, {width, height, isOff}), rect.Position(), tint, [&] {
        Draft icon = DraftIcon(name, width, height);
        return isOff ? Changed(std::move(icon), &Greyed) : icon;
    });
}

void Painter::Picture(std::string_view address, const Rect& rect, Fit fit, Color tint, const Rect& part, float round)
{
    if (rect.width <= 0 || rect.height <= 0 || part.width <= 0 || part.height <= 0 || !_kept->Shows(rect)) return;
    Vector2 whole{rect.width / part.width, rect.height / part.height};
    if (fit != Fit::Stretch) {
        const Vector2 size = PictureSize(address);
        const float across = whole.x / size.x, down = whole.y / size.y;
        whole = size * (fit == Fit::Inside ? std::min(across, down) : std::max(across, down));
    }
    const bool isWhole = part == Rect{0, 0, 1, 1};
    const int radius = isWhole ? _kept->Pixels(round) : 0;
    const auto draw = [&](int width, int height, const Rect& seen) {
        Draft drawing = DraftPicture(address, width, height, seen);
        if (radius <= 0) return drawing;
        return Changed(std::move(drawing), [radius](Bitmap whole) {
            RoundCorners(whole, static_cast<float>(radius));
            return whole;
        });
    };
    if (isWhole && fit == Fit::Cover) {  // what is cut off need not be drawn
        const int width = std::max(1, _kept->Pixels(rect.width)), height = std::max(1, _kept->Pixels(rect.height));
        const Vector2 seen{rect.width / whole.x, rect.height / whole.y};
        _kept->Copy(Key('c', address, {width, height, radius}), rect.Position(), tint,
                    [&] { return draw(width, height, {(1 - seen.x) / 2, (1 - seen.y) / 2, seen.x, seen.y}); });
        return;
    }
    const int width = std::max(1, _kept->Pixels(whole.x)), height = std::max(1, _kept->Pixels(whole.y));
    const Vector2 shown{whole.x * part.width, whole.y * part.height};
    const Vector2 corner = rect.Position() + (rect.Size() - shown) * 0.5f;

    const auto scope = Keep();
    if (!isWhole) Clip(rect);
    for (int y = int(std::floor(part.y)); y < part.YMax(); ++y) {
        for (int x = int(std::floor(part.x)); x < part.XMax(); ++x) {
            _kept->Copy(Key('g', address, {width, height, radius}), corner + whole * Vector2{x - part.x, y - part.y},
                        tint, [&] { return draw(width, height, {0, 0, 1, 1}); });
        }
    }
}

void Painter::Text(const TextBlock& text, Vector2 at)
{
    if (!text.Shaped()) return;
    for (const TextBlock::Shape::Line& line : text.Shaped()->lines) {
        const Rect area{at.x + line.area.x, at.y + line.area.y, line.area.width, line.area.height};
        if (line.pieces.empty() || !_kept->Shows(area)) continue;
        const float outline = text.Shaped()->outline;
        _kept->Copy(Key('t', line.key, {}), area.Position(), {1, 1, 1, 1},
                    [&] { return DrawLine(line, outline, _kept->scale); });
    }
}

void Painter::Figure(const FigurePose& pose, Vector2 feet, float height)
{
    const FigureSheet& sheet = pose.Sheet();
    const FigureRig& rig = sheet.shape;
    const float size = height / rig.height, reach = rig.reach * size;
    if (!_kept->Shows({feet.x - reach, feet.y - height - reach, 2 * reach, height + 2 * reach})) return;
    const auto scope = Keep();
    // Cards show large figures from far. Who shrinks his drawings keeps the whole one, too.
    const bool keepsWhole = _kept->Now().halvings >= 0;
    const int halvings = keepsWhole ? 0 : HalvingsFor(_kept->Now().map.right.Length() / _kept->scale);
    const float part = 1.0f / static_cast<float>(1 << halvings);
    const int pixels = std::max(1, _kept->Pixels(2 * reach * part));  // of each part's drawing
    Move(feet);
    Scale({size, size});
    const Affine root = _kept->Now().map;
    const std::vector<Affine> places = PlaceJoints(sheet, pose.Motion(), pose.Seconds(), pose.Slip());
    for (std::size_t i = 0; i < places.size(); ++i) {
        if (rig.joints[i].parts.empty()) continue;
        _kept->Now().map = root(places[i]).Scaled({1 / (size * part), 1 / (size * part)});
        _kept->Copy(Key('j', sheet.name, {int(i), pixels}), {}, {1, 1, 1, 1},
                    [&] { return DraftPart(sheet, rig.joints[i], pixels); });
    }
}

void Painter::Fill(const Rect& rect, Color color)
{
    const Affine& map = _kept->Now().map;
    if (_kept->IsPreparing() || color.a <= 0 || !_kept->Shows(rect)) return;
    if (map.IsUpright()) {
        color.a *= _kept->Now().alpha;
        _kept->strokes.Fill(_kept->Now().clip, _kept->Around(rect), color);
        _kept->Show();
    } else {
        _kept->Quad({map({rect.x, rect.y}), map({rect.XMax(), rect.y}), map({rect.XMax(), rect.YMax()}),
                     map({rect.x, rect.YMax()})},
                    color);
    }
}

void Painter::Gradient(const Rect& rect, Color top, Color bottom)
{
    const int width = _kept->Pixels(rect.width), height = _kept->Pixels(rect.height);
    if (width <= 0 || height <= 0 || !_kept->Shows(rect)) return;
    _kept->Copy(Key('f', "", {width, height, int(Pixel(top)), int(Pixel(bottom))}), rect.Position(), {1, 1, 1, 1},
                [&] { return GradientBitmap(width, height, top, bottom); });
}

void Painter::Line(Vector2 from, Vector2 to, float width, Color color)
{
    if (_kept->IsPreparing()) return;
    width = std::max(width, 1 / _kept->scale);
    const Vector2 along = (to - from).Normalized(), side = Vector2{-along.y, along.x} * (width / 2);
    const Affine& map = _kept->Now().map;
    _kept->Quad({map(from + side), map(from - side), map(to - side), map(to + side)}, color);
}

void Painter::Triangles(std::span<const Vertex> corners)
{
    if (_kept->IsPreparing()) return;
    _kept->Triangles(corners, _kept->Now().map, _kept->Now().alpha);
}

}
