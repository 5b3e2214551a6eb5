/*
 * Draws through a Painter onto canvases in memory and reads the result back. Place, turn, clip and
 * opacity pile up in the painter until the scope returned by Keep ends. Outside of DrawFrame a
 * drawing reaches the canvas at once. DrawFrame collects what its callback draws, leaves out what
 * is fully covered, and may show the former frame again while new drawings are still being made.
 */
#include "engine/render/painter.h"

#include <gtest/gtest.h>

#include "engine/render/canvas.h"
#include "engine/render/pictures.h"
#include "engine/render/texture_cache.h"
#include "tests/support/log_lines.h"

using namespace engine;

namespace {

constexpr Color Red{1, 0, 0, 1}, Blue{0, 0, 1, 1};
constexpr std::uint32_t RedPixel = 0xffff0000, BluePixel = 0xff0000ff, Clear = 0xff000000;

// The canvas stands before the painter because members are made in this order and the painter is
// built from it.
struct Sheet {
    std::unique_ptr<Canvas> canvas = Canvas::InMemory(100, 100);
    Painter painter{*canvas, 1};
    Sheet() { canvas->Begin({0, 0, 0, 1}); }
    std::uint32_t At(int x, int y) const { return canvas->Read().Row(y)[x]; }
    std::size_t Painted() const
    {
        const Bitmap frame = canvas->Read();
        // Counts what differs from the black that Begin left.
        return frame.pixels.size() - std::ranges::count(frame.pixels, Clear);
    }
};

}

TEST(Painter, ClipsNestAndEndWithTheirScope)
{
    Sheet sheet;
    {
        const auto outer = sheet.painter.Keep();
        sheet.painter.Move({10, 10});
        sheet.painter.Clip({0, 0, 40, 40});
        {
            const auto inner = sheet.painter.Keep();
            // From 30 to 90 on the canvas; the outer clip ends at 50, which leaves 30 to 50, or 20
            // x 20 pixels.
            sheet.painter.Clip({20, 20, 60, 60});  // can't widen what is around it
            sheet.painter.Fill({0, 0, 100, 100}, Red);
            // On the canvas this is 10 to 30 and just touches the clip, which doesn't count as
            // seen.
            EXPECT_FALSE(sheet.painter.Sees({0, 0, 20, 20}));
        }
        EXPECT_TRUE(sheet.painter.Sees({0, 0, 20, 20}));
    }
    EXPECT_EQ(sheet.Painted(), 20 * 20);
    EXPECT_EQ(sheet.At(30, 30), RedPixel);
    EXPECT_EQ(sheet.At(49, 49), RedPixel);
    // The far corner turns blue because both the clip and the move have ended with their scope.
    sheet.painter.Fill({0, 0, 100, 100}, Blue);
    EXPECT_EQ(sheet.At(99, 0), BluePixel);
}

TEST(Painter, FadesAndTurnsWhatItDraws)
{
    Sheet sheet;
    {
        const auto scope = sheet.painter.Keep();
        sheet.painter.Fade(0.5f);
        sheet.painter.Fade(0.5f);
        sheet.painter.Fill({0, 0, 10, 10}, Red);
    }
    // Fades multiply: 0.5 * 0.5 * 255 = 63.75, rounded to 0x40, over opaque black.
    EXPECT_EQ(sheet.At(5, 5), 0xff400000);

    sheet.painter.Move({50, 50});
    sheet.painter.Turn(90);  // clockwise: what points to the right now points down
    // Turned, this covers x 45 to 55 and y 50 to 90 on the canvas. The line further down has y =
    // 20, which becomes x = 50 - 20 = 30.
    sheet.painter.Gradient({0, -5, 40, 10}, Red, Red);
    EXPECT_EQ(sheet.At(50, 80), RedPixel);
    EXPECT_EQ(sheet.At(80, 50), Clear);
    sheet.painter.Line({0, 20}, {40, 20}, 4, Blue);
    EXPECT_EQ(sheet.At(30, 70), BluePixel);
}

TEST(Painter, DrawsEachLookOfAStyleAnew)
{
    Sheet sheet;
    sheet.painter.Panel("button", {0, 0, 80, 40});
    const std::uint32_t normal = sheet.At(40, 30);
    sheet.painter.Panel("button", {0, 0, 80, 40}, Look::Pressed);
    EXPECT_NE(sheet.At(40, 30), normal);
    sheet.painter.Panel("button-danger", {0, 0, 80, 40});
    const std::uint32_t danger = sheet.At(40, 30);
    // Drawn over the other looks, the first has to come back exactly, so no look or style may be
    // shown in place of another.
    sheet.painter.Panel("button", {0, 0, 80, 40});
    EXPECT_EQ(sheet.At(40, 30), normal);
    EXPECT_NE(danger, normal);
}

TEST(Painter, CastsNoShadowOnWhatAFrameHolds)
{
    Sheet sheet;
    sheet.painter.Fill({0, 0, 100, 100}, {1, 1, 1, 1});
    sheet.painter.Panel("frame", {0, 0, 100, 100});
    const Bitmap drawn = sheet.canvas->Read();
    // Blue alone is enough: a shadow on white would darken it too.
    const auto isWhite = [](std::uint32_t pixel) { return (pixel & 0xff) > 250; };
    for (int y = 10; y < 90; ++y) EXPECT_TRUE(std::all_of(drawn.Row(y) + 10, drawn.Row(y) + 90, isWhite)) << y;
}

TEST(Painter, ShowsASignForAMissingPictureAndLogsItOnce)
{
    const LogLines log;
    Sheet sheet;
    sheet.painter.Picture("no/such.png", {10, 10, 40, 40});
    sheet.painter.Picture("no/such.png", {50, 50, 20, 20}, Fit::Inside);
    EXPECT_EQ(log.lines.size(), 1);
    EXPECT_NE(sheet.At(30, 30), Clear);
}

TEST(TextureCache, DropsWhatWasNotUsedForLongest)
{
    const auto canvas = Canvas::InMemory(1, 1);
    // Room for three pictures of 10 x 10 x 4 = 400 bytes.
    TextureCache cache(*canvas, 3 * 400);
    for (const char* key : {"a", "b", "c"}) cache.Add(key, Bitmap(10, 10));
    // Finding counts as use, so b is now the oldest and makes room for d.
    EXPECT_TRUE(cache.Find("a"));
    cache.Add("d", Bitmap(10, 10));
    EXPECT_TRUE(cache.Find("a"));
    EXPECT_FALSE(cache.Find("b"));
    EXPECT_EQ(cache.Bytes(), 3 * 400);
    // These 40,000 bytes are over the limit by themselves; the newest picture stays all the same,
    // and a has to go.
    cache.Add("larger than all", Bitmap(100, 100));
    EXPECT_TRUE(cache.Find("larger than all"));
    EXPECT_FALSE(cache.Find("a"));
}

namespace {

// Keeps the colours of fills instead of drawing them. Its size of 100 x 100 decides what counts as
// a full cover.
struct Watched : Canvas {
    std::vector<Color> fills;
    Bitmap frame{1, 1};

    int Width() const override { return 100; }
    int Height() const override { return 100; }
    void Begin(Color) override {}
    const Bitmap& Read() override { return frame; }
    std::unique_ptr<Texture> Upload(Bitmap, bool) override { return std::make_unique<Texture>(); }
    void Clip(const PixelRect&) override {}
    void Copy(const Texture&, const Affine&, const Coat&) override {}
    void Fill(const PixelRect&, Color color) override { fills.push_back(color); }
    void Triangles(std::span<const Vertex>) override {}
};

}

TEST(Painter, LeavesOutWhatAnOpaqueCoverHides)
{
    // With one row left free, or a cover that is a little clear, the red below still shows, so
    // both fills have to reach the canvas.
    const struct {
        Rect area;
        float alpha;
        bool hides;
    } cases[] = {{{0, 0, 100, 100}, 1, true}, {{0, 0, 100, 99}, 1, false}, {{0, 0, 100, 100}, 0.9f, false}};
    for (const auto& one : cases) {
        Watched canvas;
        Painter painter(canvas, 1);
        painter.DrawFrame([&] {
            painter.Fill({10, 10, 20, 20}, Red);
            const auto scope = painter.Keep();
            painter.Fade(one.alpha);
            painter.Fill(one.area, Blue);
            // Nothing may be drawn until the callback is over, as a later cover could still hide
            // it.
            EXPECT_TRUE(canvas.fills.empty());
        });
        EXPECT_EQ(canvas.fills.size(), one.hides ? 1u : 2u) << one.area.height << " " << one.alpha;
        painter.Fill({10, 10, 20, 20}, Red);  // outside of a frame it is seen at once
        EXPECT_EQ(canvas.fills.back(), Red);
    }
}

TEST(Painter, ShowsTheFrameBeforeUntilTheNextHasItsDrawings)
{
    Sheet sheet;
    constexpr double one = 1e-9;  // drawing in a frame
    const auto draw = [&](Color background, float size) {
        // This wipes the canvas, so the red after a refused frame was put there anew by DrawFrame
        // and isn't left over.
        sheet.canvas->Begin({0, 0, 0, 1});
        const auto frame = [&] {
            sheet.painter.Fill({0, 0, 100, 100}, background);
            sheet.painter.Gradient({0, 0, size, 1}, Red, Red);
            sheet.painter.Gradient({0, 0, size, 2}, Red, Red);
        };
        return sheet.painter.DrawFrame(frame, one);
    };
    EXPECT_TRUE(draw(Red, 5));  // it may be a single picture
    EXPECT_FALSE(draw(Blue, 6));
    EXPECT_EQ(sheet.At(50, 50), RedPixel);
    EXPECT_TRUE(draw(Blue, 6));
    EXPECT_EQ(sheet.At(50, 50), BluePixel);

    // Other cores draw what is large, and single pictures wait for them.
    AddPicture("test/large", Bitmap(300, 300));
    // A patience of 100 isn't enough for the large picture, and the former frame stays; the
    // greatest double marks a single picture, which is waited for.
    const auto withPicture = [&](Color background, double patience) {
        return sheet.painter.DrawFrame(
            [&] {
                sheet.painter.Fill({0, 0, 100, 100}, background);
                sheet.painter.Picture("test/large", {0, 0, 200, 200});
            },
            patience);
    };
    EXPECT_FALSE(withPicture(Red, 100));
    EXPECT_EQ(sheet.At(50, 50), BluePixel);
    EXPECT_TRUE(withPicture(Red, std::numeric_limits<double>::max()));
    EXPECT_EQ(sheet.At(50, 50), RedPixel);

    // What is never done, because it needs others in each frame, doesn't stay away for long.
    int missed = 0;
    // Each of the 83 sizes is new, so each frame lacks drawings; at least 53 of them have to be
    // shown nevertheless.
    for (int size = 7; size < 90; ++size) missed += !draw(Red, static_cast<float>(size));
    EXPECT_LE(missed, 30);
}
