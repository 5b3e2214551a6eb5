/*
 * Reads the short keys of a template node and turns them into components on its entity. ReadNode,
 * registered at the very end, decides whether the node belongs on the screen, gives it a
 * rectangle, and passes it on to the readers for image, widgets, label, groups and finally place.
 * The place is kept in words, as sizes, docking and margins per axis; Place turns these into
 * anchors and AxisOf turns anchors back, so that a node which changes a used template can replace
 * one margin and keep the rest.
 */
#include <algorithm>
#include <optional>
#include <set>

#include "engine/object/template.h"
#include "engine/render/theme.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/list_view.h"
#include "engine/ui/mask.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "engine/ui/ui_canvas.h"

// The short form in which templates say what is on the screen. content/README.md explains each key.
//
// A node may also change one of a template that it uses, so only what stands there is set.

namespace engine {

namespace {

// A key read below has to stand here too: the list decides whether a node without a rectangle
// above it belongs on the screen, and it is what gets registered at the end.
const std::set<std::string, std::less<>> keys = {
    "align",   "alpha",   "at",      "button", "canvas", "color", "column", "dock",  "dropdown", "fill",
    "fit",     "gauge",   "grid",    "grow",   "height", "hug",   "icon",   "input", "list",     "margin",
    "mask",    "padding", "picture", "pivot",  "round",  "row",   "scroll", "size",  "slider",   "smallest",
    "spacing", "style",   "text",    "toggle", "touch",  "width", "wrap"};

bool Is(const Json& node, std::string_view key) { return node.Find(key) != nullptr; }
float NumberOf(const Json& value) { return static_cast<float>(value.AsNumber()); }

bool HasScreenKeys(const Json& node)
{
    for (const auto& [key, value] : node.Members()) {
        if (keys.contains(key)) return true;
    }
    // A key further down counts as well, so a plain node around a text gets a rectangle too.
    return std::ranges::any_of(node["children"].Items(), HasScreenKeys);
}

// One number for all sides, two for the sides and for above and below, four from the left and on clockwise.
struct Sides {
    float left = 0, top = 0, right = 0, bottom = 0;

    explicit Sides(const Json& value)
    {
        const auto& row = value.Items();
        // The index wraps, so two numbers serve for four: [24, 10] gives left 24, top 10, right
        // 24, bottom 10.
        const auto at = [&](std::size_t i) { return NumberOf(row[i % row.size()]); };
        if (row.size() == 2 || row.size() == 4) {
            left = at(0), top = at(1), right = at(2), bottom = at(3);
        } else {
            // A row of any other length is read like a single number.
            left = top = right = bottom = NumberOf(value);
        }
    }
};

struct Words {
    std::string_view text;

    bool Have(std::string_view word) const
    {
        for (auto at = text.find(word); at != text.npos; at = text.find(word, at + 1)) {
            const auto end = at + word.size();
            // Only whole words between hyphens count: "top-left" has "left", "topleft" has not.
            // After a hit inside a longer word the search goes on.
            if ((at == 0 || text[at - 1] == '-') && (end == text.size() || text[end] == '-')) return true;
        }
        return false;
    }
};

// ---- Where it is ----

Vector2 PairOf(const Json& value)
{
    const auto& row = value.Items();
    // A single number stands for both axes.
    return row.size() == 2 ? Vector2{NumberOf(row[0]), NumberOf(row[1])} : Vector2{NumberOf(value), NumberOf(value)};
}

// One axis in the words of a template: `low` is its left or lower end. Without a size it stretches.
struct Axis {
    std::optional<float> size;
    bool isAtLow = false, isAtHigh = false;
    float low = 0, high = 0;  // the margins
};

// The same axis as the rectangle keeps it: anchors as shares of the parent, the pivot's distance
// from them, and what is added to the space between them.
struct Edge {
    float lowerAnchor, upperAnchor, position, sizeOffset;
};

// Finds the anchors and offsets for one axis. The pivot matters because the position is that of
// the pivot, not of an edge.
Edge Place(const Axis& axis, float pivot)
{
    const auto& [size, isAtLow, isAtHigh, low, high] = axis;
    // Margins of 10 and 30 with the pivot in the middle give a position of 10 - 20 = -10 and an
    // offset of -40.
    if (!size) return {0, 1, low - pivot * (low + high), -(low + high)};
    // Docked low with a margin of 20, a size of 100 and a middle pivot, the position is 70. If
    // both ends are named, the low one wins.
    if (isAtLow) return {0, 0, low + pivot * *size, *size};
    if (isAtHigh) return {1, 1, -high - (1 - pivot) * *size, *size};
    // Undocked, it is centred between the margins: 40 at the low end alone moves it by 20.
    return {0.5f, 0.5f, (low - high) / 2 + (pivot - 0.5f) * *size, *size};
}

// The way back: how the used template has placed it.
Axis AxisOf(const Edge& edge, float pivot)
{
    const auto& [lower, upper, position, offset] = edge;
    // From the lower anchor to the lower edge, whatever the pivot is.
    const float low = position - pivot * offset;
    // The example from Place backwards: position -10 and offset -40 give low 10 and high 40 - 10 =
    // 30.
    if (lower != upper) return {.low = low, .high = -offset - low};
    if (lower == 0) return {.size = offset, .isAtLow = true, .low = low};
    if (lower == 1) return {.size = offset, .isAtHigh = true, .high = -position - (1 - pivot) * offset};
    // The two margins cannot be told apart any more, so their difference goes into the low one: a
    // shift of 20 comes back as 40 and 0, which Place turns into 20 again.
    return {.size = offset, .low = 2 * (low + offset / 2)};
}

struct Placing {
    Axis x, y;
    Vector2 pivot{0.5f, 0.5f};
    bool hugsWidth = false, hugsHeight = false;
};

// Hugging is not visible in the anchors, so it is taken from the fitter.
Placing PlacingOf(const Rectangle& rectangle)
{
    const auto lower = rectangle.LowerAnchor(), upper = rectangle.UpperAnchor(), pivot = rectangle.Pivot();
    const auto position = rectangle.AnchoredPosition(), offset = rectangle.SizeOffset();
    const auto* fitter = rectangle.On().fitter;
    return {.x = AxisOf({lower.x, upper.x, position.x, offset.x}, pivot.x),
            .y = AxisOf({lower.y, upper.y, position.y, offset.y}, pivot.y),
            .pivot = pivot,
            .hugsWidth = fitter && fitter->IsHorizontal(),
            .hugsHeight = fitter && fitter->IsVertical()};
}

void ReadDock(Placing& placing, const Json& node)
{
    // Sets both ends of both axes: a dock that names only "top" undocks the sides of a used
    // template.
    const Words dock{node["dock"].AsString()};
    placing.x.isAtLow = dock.Have("left"), placing.x.isAtHigh = dock.Have("right");
    placing.y.isAtLow = dock.Have("bottom"), placing.y.isAtHigh = dock.Have("top");
}

void ReadSize(Axis& axis, bool& hugs, const Json* length)
{
    if (!length) return;
    // null takes the size away, so that the axis stretches between its margins again.
    axis.size = length->IsNull() ? std::nullopt : std::optional(NumberOf(*length));
    // A length that is written down, null included, ends the hugging on this axis.
    hugs = false;
}

// The first child of a scroll view is its content: as long as what it holds, and seen from its beginning.
void ReadContentOf(ScrollView& view, Rectangle& content, Placing& placing)
{
    view.Content = &content;
    // The flags say where the content is pinned: at the left if it scrolls sideways, at the top if
    // it scrolls up and down.
    if (view.IsHorizontal()) placing.hugsWidth = placing.x.isAtLow = true;
    if (view.IsVertical()) placing.hugsHeight = placing.y.isAtHigh = true;
}

void ReadPlace(Entity& entity, const Json& node, bool isNew)
{
    static constexpr std::string_view own[] = {"width", "height", "dock", "margin", "hug", "pivot"};
    auto& rectangle = *entity.Get<Rectangle>();
    // A used template keeps its place untouched unless one of these keys is there.
    if (isNew || std::ranges::any_of(own, [&](auto key) { return Is(node, key); })) {
        // A new node starts out filling its parent, with no margins.
        auto placing = isNew ? Placing() : PlacingOf(rectangle);
        auto& [x, y, pivot, hugsWidth, hugsHeight] = placing;
        if (Is(node, "dock")) ReadDock(placing, node);
        if (Is(node, "margin")) {
            const Sides margin(node["margin"]);
            // The low end of y is the bottom, since y grows upward.
            x.low = margin.left, x.high = margin.right, y.low = margin.bottom, y.high = margin.top;
        }
        if (Is(node, "hug")) {
            const Words hug{node["hug"].AsString()};
            hugsWidth = hug.Have("width") || hug.Have("both"), hugsHeight = hug.Have("height") || hug.Have("both");
        }
        const auto view = isNew && entity.Parent() ? entity.Parent()->Get<ScrollView>() : nullptr;
        // Only while the view has no content yet, so later children are placed like others.
        if (view && !view->Content) ReadContentOf(*view, rectangle, placing);
        // Read after hugging and scrolling, so that a written size overrules both.
        ReadSize(x, hugsWidth, node.Find("width"));
        ReadSize(y, hugsHeight, node.Find("height"));
        // What is as large as its content grows away from where it is docked.
        if (hugsWidth) pivot.x = x.isAtLow ? 0 : x.isAtHigh ? 1 : 0.5f;
        if (hugsHeight) pivot.y = y.isAtLow ? 0 : y.isAtHigh ? 1 : 0.5f;
        // Read after the pivots that follow from hugging, so a written one wins.
        if (Is(node, "pivot")) pivot = PairOf(node["pivot"]);
        // A fitter that is already there is told as well, even if neither axis hugs now; otherwise
        // it would go on resizing.
        if (hugsWidth || hugsHeight || rectangle.On().fitter)
            entity.GetOrAdd<ContentFitter>()->SetAxes(hugsWidth, hugsHeight);
        // Without a size Place would make the axis stretch. The 0 only stands in until the fitter
        // sets the real length.
        if (hugsWidth && !x.size) x.size = 0;
        if (hugsHeight && !y.size) y.size = 0;

        const Edge across = Place(x, pivot.x), up = Place(y, pivot.y);
        rectangle.SetPivot(pivot);
        rectangle.SetAnchors({across.lowerAnchor, up.lowerAnchor}, {across.upperAnchor, up.upperAnchor});
        rectangle.SetSizeOffset({across.sizeOffset, up.sizeOffset});
        rectangle.SetAnchoredPosition({across.position, up.position});
    }
    // Added to the position found so far: [10, -5] moves it 10 to the right and 5 down, and it
    // works on a used template without any other key.
    if (Is(node, "at")) rectangle.SetAnchoredPosition(rectangle.AnchoredPosition() + PairOf(node["at"]));
}

// ---- How it looks ----

bool HasPanel(const std::string& style) { return !Theme::Instance().StyleOf(style).fill.empty(); }

// Gives nothing if no word fits, so that the caller can choose what is usual.
std::optional<Align> AcrossOf(Words words)
{
    if (words.Have("left")) return Align::Start;
    if (words.Have("center")) return Align::Middle;
    if (words.Have("right")) return Align::End;
    return std::nullopt;
}
std::optional<Align> DownOf(Words words)
{
    if (words.Have("top")) return Align::Start;
    if (words.Have("middle")) return Align::Middle;
    if (words.Have("bottom")) return Align::End;
    return std::nullopt;
}

void ReadImage(Entity& entity, const Json& node, const std::string& style)
{
    // On a node with a text the colour belongs to the letters, otherwise to a plain area.
    const bool isText = Is(node, "text") || entity.Get<Label>();
    const bool isPlainColor = Is(node, "color") && !isText;
    // A style without a panel is one for texts, so it alone makes no image.
    if (!Is(node, "icon") && !Is(node, "picture") && !isPlainColor && (style.empty() || !HasPanel(style))) return;
    const auto image = entity.GetOrAdd<Image>();
    if (!style.empty() && HasPanel(style)) image->SetStyle(style);
    if (Is(node, "icon")) image->SetIcon(node["icon"].AsString());
    if (Is(node, "picture")) image->SetPicture(node["picture"].AsString());
    if (Is(node, "fill")) image->SetFill(NumberOf(node["fill"]));
    if (isPlainColor) image->SetColor(Theme::Instance().ColorOf(node["color"].AsString()));
    if (Is(node, "round")) image->SetRound(NumberOf(node["round"]));
    const Words fit{node["fit"].AsString()};
    if (fit.Have("inside")) image->SetFit(Fit::Inside);
    if (fit.Have("cover")) image->SetFit(Fit::Cover);
}

void ReadLabel(Entity& entity, const Json& node, const std::string& text, const std::string& style)
{
    // Asked before the label is added, as it decides about the alignment further down.
    const bool isNew = !entity.Get<Label>();
    // A style without a panel is enough for a label, even with no words in it yet.
    const bool isText = !text.empty() || Is(node, "text") || (!style.empty() && !HasPanel(style));
    if (isNew && !isText) return;
    const auto label = entity.GetOrAdd<Label>();
    if (!style.empty()) label->SetStyle(style);
    // An empty "text" that is written down clears the one from the template.
    if (!text.empty() || Is(node, "text")) label->SetText(text);
    if (Is(node, "color")) label->SetColor(Theme::Instance().ColorOf(node["color"].AsString()));
    if (Is(node, "size")) label->SetFontSize(NumberOf(node["size"]));
    if (Is(node, "smallest")) label->SetSmallestSize(NumberOf(node["smallest"]));
    if (Is(node, "wrap")) label->SetWrap(node["wrap"].AsBool(true));
    const Words align{node["align"].AsString()};
    // A text on a panel of its own stands in the middle of it.
    const auto usual = isNew && !style.empty() && HasPanel(style) ? Align::Middle : label->Alignment();
    // Each direction is decided on its own: "top" alone leaves the alignment across as it was.
    label->SetAlignment(AcrossOf(align).value_or(usual), DownOf(align).value_or(label->AlignmentDown()));
}

// ---- What it does ----

void ReadWidgets(Entity& entity, const Json& node, TemplateReader& reader)
{
    if (const auto* options = node.Find("slider")) reader.Add<Slider>(entity, *options);
    // A gauge is a slider without a handle, and the key's value is how full it is.
    if (const auto* share = node.Find("gauge")) {
        reader.Add<Slider>(entity, Json::Object{{"hasHandle", false}, {"value", *share}});
    }
    if (const auto* isOn = node.Find("toggle")) {
        reader.Add<Toggle>(entity, Json::Object{{"isOn", isOn->AsBool()}, {"style", Json("toggle")}});
    }
    if (const auto* hint = node.Find("input")) reader.Add<InputField>(entity, Json::Object{{"placeholder", *hint}});
    if (const auto* options = node.Find("dropdown")) {
        reader.Add<Dropdown>(entity, Json::Object{{"options", *options}});
    }
    if (const auto* directions = node.Find("scroll")) {
        const Words words{directions->AsString()};
        const bool both = words.Have("both");
        entity.GetOrAdd<ScrollView>()->SetDirections(both || words.Have("horizontal"), both || words.Have("vertical"));
    }
}

// Handles the four group types alike, except for what the key itself holds: the cell size of a
// grid, the row template of a list, or the spacing of a row or column.
template<class T> void ReadGroup(Entity& entity, const Json& node, std::string_view key)
{
    if (!Is(node, key)) return;
    const auto group = entity.GetOrAdd<T>();
    if (Is(node, "spacing")) group->SetSpacing(NumberOf(node["spacing"]));
    if constexpr (std::is_same_v<T, GridLayout>) {
        group->SetCellSize(PairOf(node[key]));
    } else if constexpr (std::is_same_v<T, ListView>) {
        group->SetRow(FindTemplate(node[key].AsString()));
    } else {
        // Set after "spacing", so the number at "row" or "column" wins if both are written.
        group->SetSpacing(NumberOf(node[key]));
    }
    const Sides padding(node["padding"]);
    group->SetPadding(padding.left, padding.top, padding.right, padding.bottom);
    const Words align{node["align"].AsString()};
    // The alignment of a group counts from the lower left, hence the turned share for down: "top"
    // gives 1, "bottom" 0. Without words the children lie at the upper left.
    const auto share = [](Align value) { return value == Align::Start ? 0 : value == Align::Middle ? 0.5f : 1; };
    group->SetAlignment(
        {share(AcrossOf(align).value_or(Align::Start)), 1 - share(DownOf(align).value_or(Align::Start))});
}

void ReadNode(Entity& entity, const Json& node, TemplateReader& reader)
{
    // Asked before the rectangle is added; ReadPlace needs it to tell a new node from a changed
    // one.
    const bool isNew = !entity.Get<Rectangle>();
    const bool isOnScreen = entity.Parent() && entity.Parent()->Get<Rectangle>();
    // Below a rectangle every node gets one, even without any key; elsewhere a node that has
    // nothing to do with the screen is left alone.
    if (isNew && !isOnScreen && !HasScreenKeys(node)) return;
    entity.GetOrAdd<Rectangle>();

    std::string style = node["style"].AsString(), text = node["text"].AsString();
    const auto* button = node.Find("button");
    // The key's value is the caption, unless "text" gives one.
    if (button && text.empty()) text = button->AsString();
    // A node that already has an image keeps its look instead of getting the usual button style.
    if (button && style.empty() && !entity.Get<Image>()) style = "button";
    if (const auto* order = node.Find("canvas"))
        entity.GetOrAdd<UICanvas>()->SetOrder(static_cast<int>(order->AsInt()));
    // ReadImage takes a label as a sign that the colour is meant for the text, so it has to run
    // before ReadLabel adds one.
    ReadImage(entity, node, style);
    ReadWidgets(entity, node, reader);
    if (button) entity.GetOrAdd<Button>();
    ReadLabel(entity, node, text, style);
    ReadGroup<HorizontalLayout>(entity, node, "row");
    ReadGroup<VerticalLayout>(entity, node, "column");
    ReadGroup<GridLayout>(entity, node, "grid");
    ReadGroup<ListView>(entity, node, "list");
    if (Is(node, "grow")) entity.GetOrAdd<LayoutItem>()->SetGrow(NumberOf(node["grow"]));
    if (node["mask"].AsBool()) entity.GetOrAdd<Mask>();
    if (Is(node, "alpha")) entity.GetOrAdd<CanvasGroup>()->SetAlpha(NumberOf(node["alpha"]));
    if (const auto* touch = node.Find("touch")) {
        // After image, widgets and label, so that the graphics they added to this rectangle are
        // included.
        for (auto* graphic : entity.Get<Rectangle>()->On().graphics) graphic->SetCatchesTouches(touch->AsBool(true));
    }
    ReadPlace(entity, node, isNew);
}

// Registers the reader while the program starts, for every node and for each key by name. The set
// of keys stands above in the same file and is therefore built before this runs.
[[maybe_unused]] const bool known = ReadEveryNode(ReadNode) && [] {
    for (const auto& key : keys) AddNodeKeys({key}, ReadNode);
    return true;
}();

}

}
