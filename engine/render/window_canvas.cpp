/*
 * Opens a window through SDL and offers it as a canvas in one of two ways. With an accelerated
 * renderer that can blend premultiplied colours, pictures are uploaded to textures, small ones
 * together on shared sheets, and drawn as textured triangles. Otherwise a canvas in memory does
 * all the drawing, and End copies its finished frame into one texture for the window. Both own the
 * window, and their textures belong to its renderer, so the window has to go last. A frame runs
 * from Begin through the drawing calls to End, which presents it.
 */
#include <SDL2/SDL.h>

#include <algorithm>
#include <map>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/exception.h"
#include "engine/core/log.h"
#include "engine/render/canvas.h"
#include "engine/render/sheets.h"

// A window, drawn by the graphics chip. Where there is none, the memory canvas draws the frame and the window shows it.
namespace engine {

namespace {

template<class T> using Owned = std::unique_ptr<T, void (*)(T*)>;

SDL_Color ToSdl(Color c)
{
    // Textures carry colours multiplied with their opacity, so tints must be too.
    const std::uint32_t pixel = Pixel(c);
    // Pixel packs opacity, red, green and blue from the highest byte down. White at half opacity
    // thus comes out as about 128 in all four.
    return {Uint8(pixel >> 16), Uint8(pixel >> 8), Uint8(pixel), Uint8(pixel >> 24)};
}

SDL_BlendMode Premultiplied()
{
    // The source is added as it is, since its colours already contain their opacity; what lies
    // below is weakened by the source's opacity. The usual blending would multiply a second time
    // and darken soft edges.
    return SDL_ComposeCustomBlendMode(SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                                      SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD);
}

// Owns the SDL window and its renderer, and knows the size of a frame in pixels. The constructor
// throws if there is no display or no renderer.
struct Window {
    Window(const std::string& title, int width, int height)
    {
        SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // or long drafts are cut short
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");   // what is drawn without a chip is shown without one
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw IOException(std::string("No display: ") + SDL_GetError());
        // Without a display the library draws where nobody sees it, unless someone asked for just that.
        const std::string_view display = SDL_GetCurrentVideoDriver();
        if ((display == "offscreen" || display == "dummy") && !SDL_getenv("SDL_VIDEODRIVER")) {
            // The destructor doesn't run for a constructor that throws, so the video system is
            // closed here by hand.
            SDL_QuitSubSystem(SDL_INIT_VIDEO);
            throw IOException("No display: neither DISPLAY nor WAYLAND_DISPLAY leads to one.");
        }
        const float fit = FitFor(width, height);
        window.reset(SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(width * fit),
                                      int(height * fit), SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_RESIZABLE));
        SetRenderer(SDL_RENDERER_PRESENTVSYNC);
        // The driver's name can be asked for once a renderer has been made, so an accelerated one
        // comes first and is replaced if it turns out to be emulated.
        if (IsEmulated()) SetRenderer(SDL_RENDERER_PRESENTVSYNC | SDL_RENDERER_SOFTWARE);
        // On dense displays a window has more pixels than its size in points says, so the frame
        // takes the renderer's measure.
        SDL_GetRendererOutputSize(renderer.get(), &this->width, &this->height);
        // Whatever size the player gives the window, the picture keeps its shape. Fingers are told in its pixels.
        SDL_RenderSetLogicalSize(renderer.get(), this->width, this->height);
    }
    ~Window()
    {
        // The renderer draws into the window, and both need the video system, so they go in this
        // order.
        renderer.reset();
        window.reset();
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    // The part of the wanted size for which there is room beside title bar and task bar.
    static float FitFor(int width, int height)
    {
        constexpr int titleBar = 40;
        SDL_Rect usable;
        // If the bounds aren't known, the wanted size is used as it is.
        if (SDL_GetDisplayUsableBounds(0, &usable) != 0) return 1;
        // One factor for both directions keeps the shape, and 1 stops it from growing. A wanted
        // 1000 by 2000 with 1600 by 1040 usable gives the least of 1, 1.6 and 0.5, so the window
        // is 500 by 1000.
        return std::min({1.0f, float(usable.w) / width, float(usable.h - titleBar) / height});
    }

    void SetRenderer(std::uint32_t kind)
    {
        // A window can have one renderer at a time, so the old one goes before the new one is
        // made. If the window itself couldn't be created, the renderer stays empty and the same
        // exception carries SDL's reason.
        renderer.reset();
        if (window) renderer.reset(SDL_CreateRenderer(window.get(), -1, kind));
        if (!renderer) throw IOException(std::string("No window: ") + SDL_GetError());
    }

    // Some drivers compute what a chip would draw, on all cores. The memory canvas needs a fraction of one for that.
    static bool IsEmulated()
    {
        constexpr unsigned rendererName = 0x1F01;
        const auto ask = reinterpret_cast<const char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
        // Without OpenGL there may be no function to ask or no answer; the name then stays empty
        // and matches nothing.
        const char* answer = ask ? ask(rendererName) : nullptr;
        const std::string_view name = answer ? answer : "";
        return name.starts_with("llvmpipe") || name.starts_with("softpipe") || name.find("SwiftShader") != name.npos;
    }

    double BeatsPerSecond() const
    {
        SDL_DisplayMode mode;
        const bool isKnown = SDL_GetWindowDisplayMode(window.get(), &mode) == 0 && mode.refresh_rate > 0;
        // SDL gives a rate of 0 where the display doesn't tell one; 60 stands in for that and for
        // a failed query.
        return isKnown ? mode.refresh_rate : 60;
    }
    bool IsHidden() const
    {
        return (SDL_GetWindowFlags(window.get()) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) != 0;
    }

    // Beside the picture, where the player has given the window another shape.
    bool HasBars() const
    {
        int across = 0, down = 0, pictureAcross = 0, pictureDown = 0;
        SDL_GetRendererOutputSize(renderer.get(), &across, &down);
        SDL_RenderGetLogicalSize(renderer.get(), &pictureAcross, &pictureDown);
        // Compares the two shapes by multiplying crosswise, which is exact in whole numbers. An
        // output of 1600 by 900 and a picture of 800 by 450 both give 720000, so there are no
        // bars.
        return across * pictureDown != down * pictureAcross;
    }

    // Besides answering, this sets the renderer's blend mode, which Fill and Triangles of the
    // chip's canvas rely on. A renderer that refuses the mode counts as having no chip.
    bool HasChip() const
    {
        SDL_RendererInfo info;
        return SDL_GetRendererInfo(renderer.get(), &info) == 0 && (info.flags & SDL_RENDERER_ACCELERATED) &&
               SDL_SetRenderDrawBlendMode(renderer.get(), Premultiplied()) == 0;
    }

    Owned<SDL_Window> window{nullptr, SDL_DestroyWindow};
    Owned<SDL_Renderer> renderer{nullptr, SDL_DestroyRenderer};
    int width = 0, height = 0;  // of a frame
    Vector2 scale{1, 1};        // pixels for each point in which fingers are told
};

// A sheet, or a large picture alone.
struct ChipPicture {
    // Empty if the texture couldn't be created; such a picture is skipped when drawn.
    Owned<SDL_Texture> texture{nullptr, SDL_DestroyTexture};
};

struct ChipTexture : Canvas::Texture {
    ~ChipTexture() override
    {
        // Gives its room on the sheet back. A large picture alone has no sheet, and its texture
        // goes with the last shared pointer.
        if (place.sheet) Sheets::Remove(place);
    }
    // Shared with the others on the same sheet, so that it lives as long as one of them needs it.
    std::shared_ptr<ChipPicture> picture;
    Sheets::Place place;      // on a shared one
    bool hasOutline = false;  // below it, all in white
};

// Draws with the renderer straight into the window until SetSize is called; from then on into a
// texture of that size, which End stretches over the window.
class ChipCanvas : public Canvas {
public:
    explicit ChipCanvas(std::unique_ptr<Window> window) : _window(std::move(window)) {}

    int Width() const override { return _window->width; }
    int Height() const override { return _window->height; }
    Vector2 WindowScale() const override { return _window->scale; }
    double BeatsPerSecond() const override { return _window->BeatsPerSecond(); }
    bool IsHidden() const override { return _window->IsHidden(); }

    void SetSize(int width, int height) override
    {
        _window->width = width, _window->height = height;
        // Drawing into it requires access as a target. Width and Height follow the new size at
        // once.
        _frame.reset(SDL_CreateTexture(Renderer(), SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_TARGET, width, height));
        SDL_SetTextureScaleMode(_frame.get(), SDL_ScaleModeLinear);
    }

    void Begin(Color background) override
    {
        const SDL_Color color = ToSdl(background);
        // The target is chosen first, as the clip and the clearing apply to the current one.
        // Without a frame of its own this is null, which means the window.
        SDL_SetRenderTarget(Renderer(), _frame.get());
        // A clip left from the last frame would cut into this one.
        SDL_RenderSetClipRect(Renderer(), nullptr);
        SDL_SetRenderDrawColor(Renderer(), color.r, color.g, color.b, 255);
        SDL_RenderClear(Renderer());
    }
    void End() override
    {
        if (_frame) {
            SDL_SetRenderTarget(Renderer(), nullptr);
            // Black fills the bars beside the picture, which the copy doesn't reach.
            SDL_SetRenderDrawColor(Renderer(), 0, 0, 0, 255);
            SDL_RenderClear(Renderer());
            SDL_RenderCopy(Renderer(), _frame.get(), nullptr, nullptr);
        }
        SDL_RenderPresent(Renderer());
    }

    const Bitmap& Read() override
    {
        // Copies the whole frame back from the chip, which is slow. The result holds until the
        // next call. When drawing goes straight into the window, this belongs before End, since
        // the contents are undefined once presented.
        _read = Bitmap(Width(), Height());
        SDL_SetRenderTarget(Renderer(), _frame.get());
        SDL_RenderReadPixels(Renderer(), nullptr, SDL_PIXELFORMAT_ARGB8888, _read.pixels.data(), _read.width * 4);
        return _read;
    }

    std::unique_ptr<Texture> Upload(Bitmap bitmap, bool mayBeFar) override
    {
        // A clear rim keeps neighbours out of the smooth edges.
        const int width = bitmap.width + 2, height = bitmap.height + 2, all = mayBeFar ? 2 * height : height;
        auto result = std::make_unique<ChipTexture>();
        result->width = bitmap.width;
        result->height = bitmap.height;
        result->hasOutline = mayBeFar;
        if (Sheets::Fits(width, all)) {
            result->place = _sheets.Put(width, all);
            auto& sheet = _pictures[result->place.sheet->number];
            // The first picture put on a sheet creates the sheet's texture; later ones with the
            // same number find it here.
            if (!sheet) sheet = MakePicture(Sheets::Size, Sheets::Size);
            result->picture = sheet;
        } else {
            result->picture = MakePicture(width, all);
        }
        Bitmap framed(width, all);
        // The namespace is named because the class has a Lay of its own, which would hide this
        // one.
        engine::Lay(bitmap, framed, 1, 1);
        if (mayBeFar) {
            // Copies the opacity into all four bytes: 0x80 becomes 0x80808080, white multiplied
            // with its opacity, which a tint can turn into any colour. The bitmap is this method's
            // own and its picture has been laid already, so it may be overwritten.
            for (std::uint32_t& pixel : bitmap.pixels) pixel = (pixel >> 24) * 0x01010101u;
            engine::Lay(bitmap, framed, 1, height + 1);
        }
        const SDL_Rect at{result->place.x, result->place.y, width, all};
        SDL_UpdateTexture(result->picture->texture.get(), &at, framed.pixels.data(), width * 4);
        return result;
    }

    void Clip(const PixelRect& clip) override
    {
        const SDL_Rect rect{clip.left, clip.top, clip.right - clip.left, clip.bottom - clip.top};
        SDL_RenderSetClipRect(Renderer(), &rect);
    }

    void Copy(const Texture& texture, const Affine& map, const Coat& coat) override
    {
        // Holds for textures from this canvas's own Upload; one of another canvas must not be
        // passed in.
        const auto& known = static_cast<const ChipTexture&>(texture);
        Color tint = coat.tint;
        if (coat.haze.a > 0 && known.hasOutline) {
            // First its outline in the colour of the air, then itself: nothing behind it shows through.
            Lay(known, known.height + 2, map, coat.haze.WithAlpha(tint.a));
            // With a haze of 0.25 and a full tint, the outline is laid fully opaque in the colour
            // of the air and the picture over it at 0.75, so the result is three quarters picture
            // and one quarter air.
            tint.a *= 1 - coat.haze.a;
        }
        Lay(known, 0, map, tint);
    }

    void Fill(const PixelRect& area, Color color) override
    {
        const SDL_Color c = ToSdl(color);
        const SDL_Rect rect{area.left, area.top, area.right - area.left, area.bottom - area.top};
        // The colour is already multiplied with its opacity, to suit the blend mode set in
        // HasChip.
        SDL_SetRenderDrawColor(Renderer(), c.r, c.g, c.b, c.a);
        SDL_RenderFillRect(Renderer(), &rect);
    }

    void Triangles(std::span<const Vertex> corners) override
    {
        // Kept between calls, so that its memory is used again.
        _corners.clear();
        for (const Vertex& corner : corners) _corners.push_back({{corner.at.x, corner.at.y}, ToSdl(corner.color), {}});
        // Without a list of indices, each three corners in a row make a triangle; without a
        // texture, the renderer's own blend mode applies.
        SDL_RenderGeometry(Renderer(), nullptr, _corners.data(), int(_corners.size()), nullptr, 0);
    }

private:
    SDL_Renderer* Renderer() const { return _window->renderer.get(); }

    std::shared_ptr<ChipPicture> MakePicture(int width, int height)
    {
        auto made = std::make_shared<ChipPicture>();
        made->texture.reset(
            SDL_CreateTexture(Renderer(), SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, width, height));
        if (!made->texture) {
            LogOnce(LogLevel::Error, std::string("The graphics chip takes no more pictures: ") + SDL_GetError());
            // Returned empty instead of thrown: the game runs on, and Lay leaves out what has no
            // texture.
            return made;
        }
        SDL_SetTextureBlendMode(made->texture.get(), Premultiplied());
        SDL_SetTextureScaleMode(made->texture.get(), SDL_ScaleModeLinear);
        return made;
    }

    // With its clear rim; `down` leads to its outline.
    void Lay(const ChipTexture& texture, int down, const Affine& map, Color tint)
    {
        SDL_Texture* picture = texture.picture->texture.get();
        if (!picture) return;
        int width = 0, height = 0;
        // Places on the texture are told from 0 to 1, so the size of the whole sheet is needed,
        // not that of this picture.
        SDL_QueryTexture(picture, nullptr, nullptr, &width, &height);
        const SDL_Color color = ToSdl(tint);
        const auto corner = [&](int x, int y) {
            // Corners count from the rim, which lies one pixel outside. Corner 0 thus lands at -1,
            // and the picture's own first pixel at 0 of the map.
            const Vector2 at = map({x - 1.0f, y - 1.0f});
            return SDL_Vertex{
                {at.x, at.y}, color, {float(texture.place.x + x) / width, float(texture.place.y + down + y) / height}};
        };
        const int right = texture.width + 2, bottom = texture.height + 2;
        const SDL_Vertex corners[] = {corner(0, 0), corner(right, 0), corner(right, bottom), corner(0, bottom)};
        // Two triangles that share the diagonal from the first corner to the third.
        static constexpr int order[] = {0, 1, 2, 0, 2, 3};
        SDL_RenderGeometry(Renderer(), picture, corners, 4, order, 6);
    }

    // Declared first and so destroyed last: the textures below must go while the renderer still
    // exists.
    std::unique_ptr<Window> _window;
    Sheets _sheets;
    std::map<int, std::shared_ptr<ChipPicture>> _pictures;   // of the sheets, by their numbers
    Owned<SDL_Texture> _frame{nullptr, SDL_DestroyTexture};  // none: the window's own
    Bitmap _read;
    std::vector<SDL_Vertex> _corners;
};

// Passes the drawing on to a canvas in memory and uses the renderer just to show the result.
// Reading a frame is cheap here, as it never leaves memory.
class CopiedCanvas : public Canvas {
public:
    explicit CopiedCanvas(std::unique_ptr<Window> window) : _window(std::move(window)) { MakeFrame(); }

    void SetSize(int width, int height) override
    {
        _window->width = width, _window->height = height;
        MakeFrame();
    }
    int Width() const override { return _memory->Width(); }
    int Height() const override { return _memory->Height(); }
    Vector2 WindowScale() const override { return _window->scale; }
    double BeatsPerSecond() const override { return _window->BeatsPerSecond(); }
    bool IsHidden() const override { return _window->IsHidden(); }
    void Begin(Color background) override { _memory->Begin(background); }
    bool Keep() override { return _memory->Keep(); }
    const Bitmap& Read() override { return _memory->Read(); }
    std::unique_ptr<Texture> Upload(Bitmap bitmap, bool mayBeFar) override
    {
        return _memory->Upload(std::move(bitmap), mayBeFar);
    }
    void Clip(const PixelRect& clip) override { _memory->Clip(clip); }
    void Copy(const Texture& texture, const Affine& map, const Coat& coat) override
    {
        _memory->Copy(texture, map, coat);
    }
    void Fill(const PixelRect& area, Color color) override { _memory->Fill(area, color); }
    void Triangles(std::span<const Vertex> corners) override { _memory->Triangles(corners); }

    void End() override
    {
        const Bitmap& frame = _memory->Read();
        SDL_UpdateTexture(_shown.get(), nullptr, frame.pixels.data(), frame.width * 4);
        // Without bars the copy covers everything, so clearing would be wasted work.
        if (_window->HasBars()) SDL_RenderClear(_window->renderer.get());
        SDL_RenderCopy(_window->renderer.get(), _shown.get(), nullptr, nullptr);
        SDL_RenderPresent(_window->renderer.get());
    }

private:
    void MakeFrame()
    {
        _memory = InMemory(_window->width, _window->height);
        // Four bytes for each pixel, laid out like the frame's but with the opacity ignored, so
        // rows can be handed over as they are and the copy covers what was there.
        _shown.reset(SDL_CreateTexture(_window->renderer.get(), SDL_PIXELFORMAT_RGB888, SDL_TEXTUREACCESS_STREAMING,
                                       _window->width, _window->height));
        SDL_SetTextureScaleMode(_shown.get(), SDL_ScaleModeLinear);
    }

    // As above, it outlives the texture that its renderer made.
    std::unique_ptr<Window> _window;
    std::unique_ptr<Canvas> _memory;
    Owned<SDL_Texture> _shown{nullptr, SDL_DestroyTexture};
};

}

std::unique_ptr<Canvas> Canvas::InWindow(const std::string& title, int width, int height)
{
    // Throws if no window can be opened. HasChip must be asked before a ChipCanvas is made, as it
    // also sets the blend mode.
    auto window = std::make_unique<Window>(title, width, height);
    if (window->HasChip()) return std::make_unique<ChipCanvas>(std::move(window));
    return std::make_unique<CopiedCanvas>(std::move(window));
}

}
