/*
 * Draws a white square through the painter with light, haze, scale and turn, and reads the colours
 * back. Pictures are found by name, so the constructor of the sheet registers the square before a
 * test asks for it. Two tests make drawings before they are shown, either with Prepare, which does
 * one for each call, or by queueing them in DrawingsAhead. The last test packs places into shared
 * sheets and needs no painter.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/app/engine.h"
#include "engine/render/canvas.h"
#include "engine/render/drawings_ahead.h"
#include "engine/render/painter.h"
#include "engine/render/pictures.h"
#include "engine/render/sheets.h"

// What a painter does only for things in the world: light, air, and few sizes for many distances.
using namespace engine;

namespace {

constexpr std::uint32_t White = 0xffffffff;

struct WorldSheet {
    std::unique_ptr<Canvas> canvas = Canvas::InMemory(64, 64);
    Painter painter{*canvas, 1};
    WorldSheet()
    {
        canvas->Begin({0, 0, 0, 1});
        Bitmap square(32, 32);
        std::ranges::fill(square.pixels, White);
        AddPicture("test/square", std::move(square));
    }
    Color At(int x, int y) const
    {
        const std::uint32_t p = canvas->Read().Row(y)[x];
        return Color::FromBytes(p >> 16 & 255, p >> 8 & 255, p & 255);
    }
};

// 0.02 is about 5 of 255, which leaves room for rounding; opacity isn't compared.
void ExpectNear(const Color& color, const Color& wanted)
{
    EXPECT_NEAR(color.r, wanted.r, 0.02f);
    EXPECT_NEAR(color.g, wanted.g, 0.02f);
    EXPECT_NEAR(color.b, wanted.b, 0.02f);
}

}

TEST(WorldDrawing, LightTintsAndAirVeilsWithoutShowingWhatIsBehind)
{
    for (const float size : {1.0f, 0.7f, 0.21f}) {  // copied, sampled, and made smaller before
        WorldSheet sheet;
        const auto scope = sheet.painter.Keep();
        sheet.painter.Scale({size, size});
        sheet.painter.Shrink(size);
        sheet.painter.Tint({1, 0.5f, 0, 1});
        sheet.painter.Haze({0, 0, 1, 1}, 0.5f);
        sheet.painter.Picture("test/square", {0, 0, 32, 32});
        // White times the tint is (1, 0.5, 0); half of that and half of the blue haze make (0.5,
        // 0.25, 0.5).
        ExpectNear(sheet.At(3, 3), {0.5f, 0.25f, 0.5f});
        // Just past the right edge, at x = 34, 24 and 8 for the three sizes. The haze must not
        // reach it.
        ExpectNear(sheet.At(static_cast<int>(32 * size) + 2, 3), {0, 0, 0});
    }
}

TEST(WorldDrawing, TurnedPicturesStayWithinTheCanvas)
{
    WorldSheet sheet;
    for (int i = 0; i < 400; ++i) {
        const auto scope = sheet.painter.Keep();
        const auto n = static_cast<float>(i);
        // Spreads the pictures from far left of the canvas, about -2067, to far right, 2520, so
        // that many lie partly or wholly outside. About a third are also turned over by the height
        // of -2.5.
        sheet.painter.Move({n * 7 - 60 * static_cast<float>(i % 40), static_cast<float>(i % 13) * 9 - 20});
        sheet.painter.Turn(n * 11);
        sheet.painter.Scale({0.05f + 0.02f * n, i % 3 ? 0.6f : -2.5f});
        sheet.painter.Shrink(0.05f + 0.01f * n);
        sheet.painter.Picture("test/square", {-16, -16, 32, 32});
    }
    EXPECT_EQ(sheet.canvas->Read().pixels.size(), 64 * 64);
}

TEST(WorldDrawing, PreparesOneDrawingAtATimeAndShowsNone)
{
    WorldSheet sheet;
    AddPicture("test/other", Bitmap(8, 8));
    const auto both = [&] {
        sheet.painter.Picture("test/square", {0, 0, 32, 32});
        sheet.painter.Picture("test/other", {900, 0, 8, 8});  // out of sight
        sheet.painter.Fill({0, 0, 32, 32}, Color::White);
        const Vertex corners[] = {{{0, 0}, Color::White}, {{32, 0}, Color::White}, {{0, 32}, Color::White}};
        sheet.painter.Triangles(corners);
    };
    // The first two calls make one picture each, the one out of sight included, and the third
    // finds nothing left to do. Fill and Triangles need no preparing and must not paint either.
    EXPECT_TRUE(sheet.painter.Prepare(both));
    EXPECT_TRUE(sheet.painter.Prepare(both));
    EXPECT_FALSE(sheet.painter.Prepare(both));
    ExpectNear(sheet.At(3, 3), {0, 0, 0});
}

TEST(WorldDrawing, OtherCoresDrawAheadWhatAFrameThenShowsAtOnce)
{
    const Engine engine;
    WorldSheet sheet;
    // So short a patience leaves no time to make anything within the frame, so the square has to
    // be ready before.
    const auto frame = [&](const Function<void()>& show) { return sheet.painter.DrawFrame(show, 1e-9); };
    frame([] {});  // the first may be a single picture, which waits for all
    auto& ahead = DrawingsAhead::Current();
    ahead.Picture("test/square");
    while (!ahead.IsEmpty()) ahead.MakeSome(sheet.painter, 1);
    EXPECT_TRUE(frame([&] { sheet.painter.Picture("test/square", {0, 0, 32, 32}); }));
    ExpectNear(sheet.At(3, 3), {1, 1, 1});
}

TEST(Sheets, GiveEachPictureItsOwnPlaceAndAreUsedAgain)
{
    Sheets sheets;
    std::vector<Sheets::Place> places;
    // Widths and heights are multiples of 32, up to 160 x 96, so cells of that size show any
    // overlap. The key is the sheet, then column and row.
    std::set<std::pair<int, std::pair<int, int>>> taken;  // in cells of 32
    for (int i = 0; i < 300; ++i) {
        const int width = 32 * (1 + i % 5), height = 32 * (1 + i % 3);
        const auto place = sheets.Put(width, height);
        ASSERT_LE(place.x + width, Sheets::Size);
        ASSERT_LE(place.y + height, Sheets::Size);
        for (int x = 0; x < width; x += 32) {
            for (int y = 0; y < height; y += 32) {
                // insert gives false for a cell that an earlier place has taken.
                EXPECT_TRUE(taken.insert({place.sheet->number, {(place.x + x) / 32, (place.y + y) / 32}}).second);
            }
        }
        places.push_back(place);
    }
    // The 300 places take 1800 cells in all; the last must still go to one of the sheets 0 to 3.
    EXPECT_LE(places.back().sheet->number, 3);
    for (const auto& place : places) Sheets::Remove(place);
    // With all places given back, the first sheet is filled again instead of a new one.
    EXPECT_EQ(sheets.Put(32, 32).sheet->number, 0);
}
