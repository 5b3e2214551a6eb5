/*
 * Checks how a TextBlock breaks, measures, shrinks and marks up text, read from the lines and
 * pieces it shapes. The sizes make for easy sums: at size 20 a Japanese character is 20 wide, so a
 * box of 60 holds three.
 */
#include <gtest/gtest.h>

#include "engine/render/text_shape.h"

using namespace engine;

namespace {

std::vector<std::string> Lines(const TextBlock& block)
{
    std::vector<std::string> lines;
    for (const auto& line : block.Shaped()->lines) {
        lines.emplace_back();
        for (const auto& piece : line.pieces) lines.back() += piece.text;
    }
    return lines;
}

// The height of 0 sets no limit here, and with a width of 0 nothing is wrapped.
TextBlock Wrapped(std::string_view text, float width) { return TextBlock(text, {.size = 20, .box = {width, 0}}); }

}

TEST(TextBlock, BreaksJapaneseAnywhereButAtMarksAndLatinBetweenWords)
{
    using Result = std::vector<std::string>;
    EXPECT_EQ(Lines(Wrapped("雲の上を走る", 60)), (Result{"雲の上", "を走る"}));
    // 雲の上 would fit, but the full stop would then begin the next line, so 上 goes down with it.
    EXPECT_EQ(Lines(Wrapped("雲の上。走る", 60)), (Result{"雲の", "上。", "走る"}));  // no mark begins a line
    EXPECT_EQ(Lines(Wrapped("雲へ「上へ」", 60)), (Result{"雲へ", "「上", "へ」"}));  // no bracket ends one
    // Eight characters fit in 170, up to the closing bracket, yet the earlier break before the
    // opening one wins. In the next case seven fit in 140, and the break after the full stop wins.
    EXPECT_EQ(Lines(Wrapped("雲の上に「お茶」がある", 170)), (Result{"雲の上に", "「お茶」がある"}));
    EXPECT_EQ(Lines(Wrapped("晴れた。雲の上を走る", 140)), (Result{"晴れた。", "雲の上を走る"}));
    EXPECT_EQ(Lines(Wrapped("run over clouds", 90)), (Result{"run over ", "clouds"}));
    EXPECT_EQ(Lines(Wrapped("a\n\nb", 60)), (Result{"a", "", "b"}));
    EXPECT_EQ(Lines(Wrapped("雲の上 \n走る", 60)), (Result{"雲の上 ", "走る"}));  // the blank hangs over the end
    EXPECT_EQ(Lines(Wrapped("WWWWWWWW", 60)).front().size(), 3);                  // a word wider than the line is torn
    EXPECT_EQ(Lines(TextBlock("雲の上を走る", {.size = 20, .box = {60, 0}, .wrap = false})).size(), 1);
}

TEST(TextBlock, MeasuresWhatItCovers)
{
    const TextBlock one = Wrapped("雲の上", 0), two = Wrapped("雲の上を走る", 60);
    EXPECT_NEAR(one.Size().x, 60, 0.5);
    EXPECT_FLOAT_EQ(two.Size().y, 2 * one.Size().y);
    EXPECT_FLOAT_EQ(Wrapped("", 0).Size().y, one.Size().y);  // an empty field keeps its height

    // One character is 20 wide: (100 - 20) / 2 = 40, and its lower edge rests on 100.
    const TextBlock middle("雲", {.size = 20, .box = {100, 100}, .across = Align::Middle, .down = Align::End});
    EXPECT_NEAR(middle.Shaped()->lines[0].area.x, 40, 0.5);
    EXPECT_FLOAT_EQ(middle.Shaped()->lines[0].area.YMax(), 100);
}

TEST(TextBlock, ShrinksIntoItsBoxButNotBelowTheSmallestSize)
{
    // Six characters at size 40 need 240. A width of 180 leaves 180 / 6 = 30 for each; a width of
    // 20 would need about 3, so the smallest size, 22, holds.
    const auto size = [](float width, float smallest) {
        const TextBlock block("雲の上を走る", {.size = 40, .box = {width, 60}, .wrap = false, .smallest = smallest});
        return block.Shaped()->lines[0].pieces[0].size;
    };
    EXPECT_FLOAT_EQ(size(300, 10), 40);
    EXPECT_FLOAT_EQ(size(180, 10), 30);
    EXPECT_FLOAT_EQ(size(20, 22), 22);
    const TextBlock name("雲の上を走る", {.size = 20, .box = {90, 60}, .wrap = false, .smallest = 20});
    // Four characters of 20 fit in 90, and the sign for the rest takes the last place.
    EXPECT_EQ(Lines(name), std::vector<std::string>{"雲の上…"});
}

TEST(TextBlock, ReadsTagsAndFindsLinks)
{
    const TextBlock block("見る<link=\"https://a.b/?c=d\"><color=#ff0000>ここ</color></link> a<b 1<2 </size>",
                          {.size = 20});
    const auto& pieces = block.Shaped()->lines[0].pieces;
    EXPECT_EQ(Lines(block)[0], "見るここ a<b 1<2 </size>");  // what is no tag stays
    EXPECT_EQ(pieces[1].color, (Color{1, 0, 0, 1}));
    EXPECT_NE(pieces[2].color, pieces[1].color);
    // 見る covers 0 to 40 and ここ 40 to 80, so x = 50 is in the link, 20 lies before it, and y = 100
    // is below the line.
    EXPECT_EQ(block.LinkAt({50, 10}), "https://a.b/?c=d");
    EXPECT_EQ(block.LinkAt({20, 10}), "");
    EXPECT_EQ(block.LinkAt({50, 100}), "");
    EXPECT_EQ(Lines(TextBlock("<b>x</b>", {.tags = false}))[0], "<b>x</b>");
    EXPECT_LT(TextBlock("<size=inf>雲</size>", {}).Size().x, 1000);  // as somebody may call himself
}
