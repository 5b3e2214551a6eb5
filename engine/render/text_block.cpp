/*
 * Turns a tagged text into lines of placed pieces and draws a finished line into a bitmap. The
 * TextBlock constructor leads: it reads runs, cuts them into units, and has Setter lay them out as
 * often as needed, first smaller until they fit, then with better line breaks, and at last cut
 * short. Place aligns the result, which Size and LinkAt read afterwards. Units point at runs
 * inside the TagReader, so that has to live as long as they are in use.
 */
#include "engine/render/text_block.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/core/text.h"
#include "engine/render/fonts.h"
#include "engine/render/text_shape.h"
#include "engine/render/theme.h"

// A text is shaped in three steps: tags give runs of one kind, runs give units that are never torn apart (a Japanese
// character, a Latin word, a blank), and units fill lines.
namespace engine {

namespace {

using Shape = TextBlock::Shape;

struct Run {
    std::string text;
    std::string link;
    Color color;
    float size;
    bool bold;
};

struct TextUnit {
    const Run* run;
    std::string text;
    float width = 0;              // in type of size 1
    bool mayStart = false;        // a line may begin here
    bool beginsPhrase = false;    // and reads well so
    bool beginsSentence = false;  // and reads best so
    bool isBlank = false;         // may hang over the line's end
    bool endsLine = false;
};

bool IsWide(char32_t c) { return c >= 0x2E80 && c < 0xFFA0; }
bool IsOneOf(char32_t c, std::u32string_view all) { return all.find(c) != all.npos; }

// Japanese lines neither begin with closing marks and small kana nor end with opening brackets.
bool MayBreak(char32_t before, char32_t after)
{
    // Tested first, so a line may break behind a blank even where a closing mark follows.
    if (before == ' ' || before == U'　') return true;
    if (IsOneOf(after,
                U" 　、。，．・：；！？!?,.:;)]}％%"
                U"」』】）〉》〕］｝ーぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ々…‥〜～\u3099\u309A"))
        return false;
    if (IsOneOf(before, U"「『【（〈《〔［｛([{￥$")) return false;
    // Two Latin letters stay together, while one wide character on either side is enough to allow
    // a break.
    return IsWide(before) || IsWide(after);
}

// Where a Japanese reader takes a breath: behind a mark, and where the endings of one word meet the next. That is a
// guess by the kinds of letters, and a good one mostly.
bool MayBreathe(char32_t before, char32_t after)
{
    const auto isHiragana = [](char32_t c) { return c >= 0x3040 && c < 0x30A0; };
    if (IsOneOf(before, U" 　、。！？!?")) return true;
    if (isHiragana(after)) return false;
    // は before 学 allows a breath, as the hiragana ends there; お before 茶 does not, since お and ご
    // are often prefixes of the next word.
    return IsOneOf(after, U"「『【（") || IsOneOf(before, U"」』】）") ||
           (isHiragana(before) && !IsOneOf(before, U"おご"));
}

constexpr float LargestType = 400;  // whatever a player calls himself, it fits into memory

// Reads "<size=36>" and its like. What is no known tag stays in the text.
class TagReader {
public:
    TagReader(std::string_view text, const Run& plain, bool withTags) : _now(plain)
    {
        // A stack of tag names, each with the style that was in force before it opened. A '<' that
        // begins no known tag is taken as a plain letter, and reading goes on right behind it.
        std::vector<std::pair<std::string, Run>> open;
        for (std::size_t at = 0; at < text.size();) {
            const std::size_t end = withTags && text[at] == '<' ? text.find('>', at) : text.npos;
            if (end == text.npos || !Apply(text.substr(at + 1, end - at - 1), open)) {
                _now.text += text[at++];
            } else {
                at = end + 1;
            }
        }
        Flush();
    }
    std::vector<Run> runs;

private:
    bool Apply(std::string_view tag, std::vector<std::pair<std::string, Run>>& open)
    {
        if (tag.starts_with('/')) {
            // Closes the innermost tag of that name and those opened after it: closing b while a
            // size is open inside it ends both.
            const auto found =
                std::find_if(open.rbegin(), open.rend(), [&](const auto& o) { return o.first == tag.substr(1); });
            if (found == open.rend()) return false;
            Flush();
            _now = found->second;
            open.erase(std::next(found).base(), open.end());
            return true;
        }
        const std::size_t equals = std::min(tag.find('='), tag.size());
        const std::string name(tag.substr(0, equals));
        std::string_view value = equals < tag.size() ? tag.substr(equals + 1) : "";
        if (value.size() > 1 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);

        // Changes go to a copy, so a tag that is refused leaves the current style untouched.
        Run next = _now;
        next.text.clear();
        if (name == "b" && value.empty()) {
            next.bold = true;
        } else if (name == "size") {
            float size = 0;
            const auto read = std::from_chars(value.data(), value.data() + value.size(), size);
            if (read.ec != std::errc{} || !(size > 0)) return false;
            // A percentage refers to the size around the tag, not to the plain one: 50% within
            // size 40 gives 20, and 50% again within that gives 10. Other text behind the number
            // is ignored.
            if (std::string_view(read.ptr, value.data() + value.size()) == "%") size *= _now.size / 100;
            next.size = std::min(size, LargestType);
        } else if (name == "color") {
            // What can't be read as a colour is looked up as a name in the theme.
            if (!Color::TryParse(value, next.color)) next.color = Theme::Instance().ColorOf(value);
        } else if (name == "link") {
            next.link = value;
        } else {
            return false;
        }
        // The text so far keeps its old style. This also empties _now.text, so the style put on
        // the stack brings no text back when the tag closes.
        Flush();
        Run before = _now;
        open.emplace_back(name, std::move(before));
        _now = std::move(next);
        return true;
    }

    void Flush()
    {
        if (!_now.text.empty()) runs.push_back(_now);
        _now.text.clear();
    }

    Run _now;
};

std::vector<TextUnit> UnitsOf(const std::vector<Run>& runs)
{
    std::vector<TextUnit> units;
    // Kept across runs, so a change of colour inside a word starts a new unit but allows no line
    // break there.
    char32_t before = 0;
    for (const Run& run : runs) {
        bool isFirst = true;
        for (std::size_t at = 0; at < run.text.size();) {
            const std::size_t start = at;
            const char32_t c = NextCharacter(run.text, at);
            if (c == '\r') continue;
            const bool isBlank = c == ' ' || c == U'　' || c == '\t' || c == '\n';
            const bool mayStart = before && MayBreak(before, c);
            // The test of isFirst comes before units.back(), which needs a unit to exist.
            if (isFirst || mayStart || isBlank || units.back().isBlank) {
                const bool isSentence = mayStart && IsOneOf(before, U"。！？");
                units.push_back(
                    {&run, "", 0, mayStart, mayStart && MayBreathe(before, c), isSentence, isBlank, c == '\n'});
            }
            if (c != '\n') units.back().text += run.text.substr(start, at - start);
            isFirst = false;
            before = c;
        }
    }
    // Widths are for type of size 1 and scaled later, so the same units serve for another size. A
    // tab's width depends on where it stands, and Setter::Width finds it.
    for (TextUnit& unit : units) unit.width = unit.text == "\t" ? 0 : TextWidth(unit.text, unit.run->bold);
    return units;
}

// Words that are wider than a whole line are torn into characters.
std::vector<TextUnit> TornToFit(std::vector<TextUnit> units, float width, float share)
{
    std::vector<TextUnit> result;
    for (TextUnit& unit : units) {
        if (unit.width * unit.run->size * share <= width) {
            result.push_back(std::move(unit));
            continue;
        }
        for (std::size_t at = 0; at < unit.text.size();) {
            const std::size_t start = at;
            NextCharacter(unit.text, at);
            const std::string one = unit.text.substr(start, at - start);
            // Pieces behind the first may begin a line; the first may do so only where the word
            // could.
            result.push_back({unit.run, one, TextWidth(one, unit.run->bold), start > 0 || unit.mayStart});
        }
    }
    return result;
}

// A text on one line that is too long ends with "…".
std::vector<TextUnit> CutToFit(const std::vector<TextUnit>& units, float width, float share)
{
    std::vector<TextUnit> result;
    // There is a first unit, as a text is cut only when it is wider than its box. The "…" takes
    // the style of the first run.
    const Run& run = *units.front().run;
    const TextUnit end{&run, "…", TextWidth("…", run.bold)};
    // Starts with the "…", so its room is kept: in a width of 100 with 20 for it and letters of
    // 30, the sums 50 and 80 fit, 110 does not, and two letters remain.
    float used = end.width * run.size * share;
    // A width of 0 tears words into single characters.
    for (const TextUnit& unit : TornToFit(units, 0, share)) {
        used += unit.width * unit.run->size * share;
        if (used > width) break;
        result.push_back(unit);
    }
    result.push_back(end);
    return result;
}

// Where lines end if they can: anywhere, behind a phrase, or behind a sentence if there is one, else behind a phrase.
enum class Breaks { Anywhere, BetweenPhrases, BetweenSentences };

// Sets the units in lines. `share` is how much smaller the type is than asked for.
class Setter {
public:
    Setter(const std::vector<TextUnit>& all, const TextFormat& format, float plainSize, float share,
           Breaks breaks = Breaks::Anywhere)
        : _plainSize(plainSize), _share(share)
    {
        // The half unit forgives rounding when a text fills its box exactly. Without wrapping the
        // limit is out of reach, and lines end at line breaks alone.
        const float limit = format.wrap && format.box.x > 0 ? format.box.x + 0.5f : 1e9f;
        const std::vector<TextUnit> units = TornToFit(all, limit, share);
        // The line's first unit and the latest places to break. A place counts while it is greater
        // than first, so a new line needs no reset.
        std::size_t first = 0, mayEnd = 0, sentence = 0;
        float width = 0;
        for (std::size_t i = 0; i < units.size(); ++i) {
            const TextUnit& unit = units[i];
            if ((breaks == Breaks::Anywhere ? unit.mayStart : unit.beginsPhrase) && i > first) mayEnd = i;
            if (breaks == Breaks::BetweenSentences && unit.beginsSentence && i > first) sentence = i;
            const float wide = Width(unit, width);
            // A blank may pass the limit. Without a place to break since first, the line runs over
            // it too.
            if (!unit.isBlank && width + wide > limit && mayEnd > first) {
                if (sentence > first) mayEnd = sentence;
                Add(units, first, mayEnd);
                // Units between the break and the current one are measured again. With units 30
                // wide, a limit of 100 and a phrase beginning at unit 2, unit 3 would reach 120,
                // so units 0 and 1 make a line and the next starts at unit 2 with width 30. As
                // mayEnd is greater than first, each such step makes progress.
                first = i = mayEnd;  // what was begun goes to the next line
                width = Width(units[i], 0);
            } else {
                width += wide;
            }
            // The line break itself belongs to no line.
            if (units[i].endsLine) {
                Add(units, first, i);
                first = i + 1;
                width = 0;
            }
        }
        // Runs for an empty text too, and behind a final line break, so there is at least one
        // line.
        Add(units, first, units.size());
    }

    std::vector<Shape::Line> lines;
    Vector2 size;

private:
    float Width(const TextUnit& unit, float x) const
    {
        if (unit.text != "\t") return unit.width * unit.run->size * _share;
        const float stop = 4 * unit.run->size * _share;
        // Reaches to the next multiple of four type sizes: at size 20 the stops are 80 apart, so x
        // = 50 gives 30, and x = 80 gives a full 80. The 0.01 keeps an x just short of a stop from
        // yielding a sliver.
        return stop * (std::floor(x / stop + 0.01f) + 1) - x;
    }

    void Add(const std::vector<TextUnit>& units, std::size_t first, std::size_t end)
    {
        Shape::Line line;
        float x = 0, visible = 0, largest = 0;
        for (std::size_t i = first; i < end; ++i) {
            const TextUnit& unit = units[i];
            const Run& run = *unit.run;
            const float wide = Width(unit, x);
            // The test i == first comes before units[i - 1], which may belong to the line above or
            // not exist.
            if (line.pieces.empty() || i == first || units[i - 1].run != unit.run || unit.text == "\t") {
                line.pieces.push_back({"", run.link, run.color, run.size * _share, run.bold, x, 0});
            }
            x += wide;
            Shape::Piece& piece = line.pieces.back();
            if (unit.text == "\t") {
                // The tab's piece moves behind the gap, and following text of the same run is
                // added to it there.
                piece.x = x;
            } else {
                piece.text += unit.text;
                piece.width = x - piece.x;
            }
            largest = std::max(largest, piece.size);
            // Blanks at the end don't widen the line, so they don't shift centred or right-aligned
            // text.
            if (!unit.isBlank) visible = x;
        }
        // A line without pieces still needs a height.
        if (largest == 0) largest = _plainSize * _share;
        // The middle of the letters, Latin capitals and Japanese alike, lies 0.38 above the baseline.
        const float height = largest * Theme::Instance().LineHeight();
        // For size 20 and a LineHeight of 1.5 the height is 30 and the baseline lies at 15 + 7.6 =
        // 22.6.
        line.baseline = height / 2 + 0.38f * largest;
        line.area = {0, size.y, visible, height};
        size = {std::max(size.x, visible), size.y + height};
        lines.push_back(std::move(line));
    }

    float _plainSize, _share;
};

void Place(Shape& shape, const TextFormat& format)
{
    const auto offset = [](Align align, float space) {
        return align == Align::Start ? 0 : align == Align::Middle ? space / 2 : space;
    };
    const float width = format.box.x > 0 ? format.box.x : shape.size.x;
    // A text taller than its box has negative space: 120 in a box of 100, set in the middle,
    // begins at -10.
    const float down = format.box.y > 0 ? offset(format.down, format.box.y - shape.size.y) : 0;
    for (Shape::Line& line : shape.lines) {
        line.area.x = offset(format.across, width - line.area.width);
        line.area.y += down;
        // The key gathers the outline and each piece's place, size, weight, colour and text. The
        // line's position and links are left out, so the same line elsewhere gets the same key.
        line.key = std::to_string(shape.outline);
        for (const Shape::Piece& piece : line.pieces) {
            const float numbers[] = {piece.x,       piece.size,    piece.bold ? 1.0f : 0.0f,
                                     piece.color.r, piece.color.g, piece.color.b,
                                     piece.color.a};
            line.key.append(reinterpret_cast<const char*>(numbers), sizeof numbers);
            line.key += piece.text;
            line.key += '\0';
        }
    }
}

}

TextBlock::TextBlock(std::string_view text, const TextFormat& format)
{
    const Theme& theme = Theme::Instance();
    const Style& style = theme.StyleOf(format.style);
    const Run plain{"", "", format.color.value_or(theme.ColorOf(style.text)), format.size.value_or(style.size),
                    style.bold};
    const TagReader tags(text, plain, format.tags);
    const std::vector<TextUnit> units = UnitsOf(tags.runs);

    const auto fits = [&](const Setter& set) {
        return (format.box.x <= 0 || set.size.x <= format.box.x + 0.5f) &&
               (format.box.y <= 0 || set.size.y <= format.box.y + 0.5f);
    };
    Setter set(units, format, plain.size, 1);
    float share = 1;
    if (format.smallest > 0) {
        // Whole sizes only, so that neighbours of nearly the same length look alike and letters stay crisp.
        const float smallest = std::min(format.smallest, plain.size);
        // From 30.5 the sizes tried are 30, 29 and so on down to the smallest, each laid out anew
        // since lines then break elsewhere. The loop may end with a text that still doesn't fit.
        for (float size = plain.size; !fits(set) && size > smallest;) {
            size = std::max(smallest, std::ceil(size) - 1);
            share = size / plain.size;
            set = Setter(units, format, plain.size, share);
        }
    }
    for (const Breaks breaks : {Breaks::BetweenPhrases, Breaks::BetweenSentences}) {
        if (set.lines.size() == 1) break;
        // The new layout is taken if it is short enough and no wider than the wider of the current
        // one and the box. If the phrase layout was taken, the sentence layout has to compete with
        // that.
        Setter better(units, format, plain.size, share, breaks);
        // A torn word is worse than one line more, if there is room for it.
        const bool hasRoom = breaks == Breaks::BetweenPhrases && format.box.y > 0 && better.size.y <= format.box.y;
        const bool isAsShort = better.lines.size() <= set.lines.size() + (hasRoom ? 1 : 0);
        if (isAsShort && better.size.x <= std::max(set.size.x, format.box.x)) set = std::move(better);
    }
    // Only a single line that may shrink but not wrap is cut; other texts run over their box.
    const bool isTooLong = format.box.x > 0 && set.size.x > format.box.x + 0.5f;
    if (format.smallest > 0 && !format.wrap && set.lines.size() == 1 && isTooLong) {
        set = Setter(CutToFit(units, format.box.x, share), format, plain.size, share);
    }
    auto shape = std::make_shared<Shape>();
    shape->lines = std::move(set.lines);
    shape->size = set.size;
    shape->outline = style.outline;
    Place(*shape, format);
    _shape = std::move(shape);
}

Vector2 TextBlock::Size() const { return _shape ? _shape->size : Vector2{}; }

std::string_view TextBlock::LinkAt(Vector2 point) const
{
    if (!_shape) return {};
    for (const Shape::Line& line : _shape->lines) {
        for (const Shape::Piece& piece : line.pieces) {
            const Rect area{line.area.x + piece.x, line.area.y, piece.width, line.area.height};
            // A link over several pieces is tested piece by piece, in the full height of the line.
            // The view returned points into the shape and is good while that lives.
            if (!piece.link.empty() && area.Contains(point)) return piece.link;
        }
    }
    return {};
}

Bitmap DrawLine(const Shape::Line& line, float outline, float scale)
{
    // The margin holds the outline and strokes that reach beyond the line's area. A height of 31
    // at scale 2 with outline 1.5 gives rim 3 and margin 3 + 13 = 16.
    const int rim = int(std::lround(outline * scale)), margin = rim + int(std::ceil(line.area.height * scale * 0.2f));
    Bitmap result(int(std::ceil(line.area.width * scale)) + 2 * margin,
                  int(std::ceil(line.area.height * scale)) + 2 * margin);
    result.origin = {float(margin), float(margin)};
    const int baseline = margin + int(std::lround(line.baseline * scale));
    // Outlines of the whole line come first, or the outline of one piece would cover letters of
    // the piece before it.
    for (const bool isOutline : {true, false}) {
        if (isOutline && rim == 0) continue;
        const Color ink = Theme::Instance().ColorOf("ink");
        for (const Shape::Piece& piece : line.pieces) {
            if (piece.text.empty()) continue;
            DrawText(piece.text, piece.bold, piece.size * scale, isOutline ? rim : 0, isOutline ? ink : piece.color,
                     result, margin + int(std::lround(piece.x * scale)), baseline);
        }
    }
    return result;
}

}
