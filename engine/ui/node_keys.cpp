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

const std::set<std::string, std::less<>> keys = {
    "align",    "alpha",   "at",      "button",  "canvas", "color",  "column", "dock", "dropdown",
    "fill",     "fit",     "gauge",   "grid",    "grow",   "height", "hug",    "icon", "input",
    "margin",   "mask",    "padding", "picture", "pivot",  "row",    "scroll", "size", "slider",
    "smallest", "spacing", "style",   "text",    "toggle", "touch",  "width",  "wrap"};

bool Is(const Json& node, std::string_view key) { return node.Find(key) != nullptr; }
float NumberOf(const Json& value) { return static_cast<float>(value.AsNumber()); }

bool HasScreenKeys(const Json& node)
{
    for (const auto& [key, value] : node.Members()) {
        if (keys.contains(key)) return true;
    }
    return std::ranges::any_of(node["children"].Items(), HasScreenKeys);
}

// One number for all sides, two for the sides and for above and below, four from the left and on clockwise.
struct Sides {
    float left = 0, top = 0, right = 0, bottom = 0;

    explicit Sides(const Json& value)
    {
        const auto& row = value.Items();
        const auto at = [&](std::size_t i) { return NumberOf(row[i % row.size()]); };
        if (row.size() == 2 || row.size() == 4) {
            left = at(0), top = at(1), right = at(2), bottom = at(3);
        } else {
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
            if ((at == 0 || text[at - 1] == '-') && (end == text.size() || text[end] == '-')) return true;
        }
        return false;
    }
};

// ---- Where it is ----

struct Edge {
    float lowerAnchor, upperAnchor, position, sizeOffset;
};

// One axis: `low` is its left or lower end. Without a size it stretches.
Edge Place(std::optional<float> size, bool atLow, bool atHigh, float low, float high, float pivot)
{
    if (!size) return {0, 1, low - pivot * (low + high), -(low + high)};
    if (atLow) return {0, 0, low + pivot * *size, *size};
    if (atHigh) return {1, 1, -high - (1 - pivot) * *size, *size};
    return {0.5f, 0.5f, (low - high) / 2 + (pivot - 0.5f) * *size, *size};
}

std::optional<float> LengthOf(const Json* value) { return value ? std::optional(NumberOf(*value)) : std::nullopt; }

Vector2 PairOf(const Json& value)
{
    const auto& row = value.Items();
    return row.size() == 2 ? Vector2{NumberOf(row[0]), NumberOf(row[1])} : Vector2{NumberOf(value), NumberOf(value)};
}

void ReadPlace(Entity& entity, const Json& node, bool isNew)
{
    auto& rectangle = *entity.Get<Rectangle>();
    auto width = LengthOf(node.Find("width")), height = LengthOf(node.Find("height"));
    if (isNew || Is(node, "dock") || Is(node, "margin")) {
        const Words dock{node["dock"].AsString()}, hug{node["hug"].AsString()};
        const Sides margin(node["margin"]);
        bool hugsWidth = hug.Have("width") || hug.Have("both"), hugsHeight = hug.Have("height") || hug.Have("both");
        bool isAtLeft = dock.Have("left"), isAtTop = dock.Have("top");
        if (const auto view = entity.Parent() ? entity.Parent()->Get<ScrollView>() : nullptr; view && !view->Content) {
            view->Content = &rectangle;
            if (view->IsHorizontal()) hugsWidth = isAtLeft = true;
            if (view->IsVertical()) hugsHeight = isAtTop = true;
        }
        // What is as large as its content grows away from where it is docked.
        Vector2 pivot{0.5f, 0.5f};
        if (hugsWidth) pivot.x = isAtLeft ? 0 : dock.Have("right") ? 1 : 0.5f;
        if (hugsHeight) pivot.y = dock.Have("bottom") ? 0 : isAtTop ? 1 : 0.5f;
        if (Is(node, "pivot")) pivot = PairOf(node["pivot"]);
        if (hugsWidth || hugsHeight)
            entity.GetOrAdd<ContentFitter>()->SetAxes(hugsWidth && !width, hugsHeight && !height);
        if (hugsWidth && !width) width = 0;
        if (hugsHeight && !height) height = 0;

        const Edge x = Place(width, isAtLeft, dock.Have("right"), margin.left, margin.right, pivot.x);
        const Edge y = Place(height, dock.Have("bottom"), isAtTop, margin.bottom, margin.top, pivot.y);
        rectangle.SetPivot(pivot);
        rectangle.SetAnchors({x.lowerAnchor, y.lowerAnchor}, {x.upperAnchor, y.upperAnchor});
        rectangle.SetSizeOffset({x.sizeOffset, y.sizeOffset});
        rectangle.SetAnchoredPosition({x.position, y.position});
    } else {
        if (width) rectangle.SetWidth(*width);
        if (height) rectangle.SetHeight(*height);
    }
    if (Is(node, "at")) rectangle.SetAnchoredPosition(rectangle.AnchoredPosition() + PairOf(node["at"]));
}

// ---- How it looks ----

bool HasPanel(const std::string& style) { return !Theme::Instance().StyleOf(style).fill.empty(); }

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
    const bool isText = Is(node, "text") || entity.Get<Label>();
    const bool isPlainColor = Is(node, "color") && !isText;
    if (!Is(node, "icon") && !Is(node, "picture") && !isPlainColor && (style.empty() || !HasPanel(style))) return;
    const auto image = entity.GetOrAdd<Image>();
    if (!style.empty() && HasPanel(style)) image->SetStyle(style);
    if (Is(node, "icon")) image->SetIcon(node["icon"].AsString());
    if (Is(node, "picture")) image->SetPicture(node["picture"].AsString());
    if (Is(node, "fill")) image->SetFill(NumberOf(node["fill"]));
    if (isPlainColor) image->SetColor(Theme::Instance().ColorOf(node["color"].AsString()));
    const Words fit{node["fit"].AsString()};
    if (fit.Have("inside")) image->SetFit(Fit::Inside);
    if (fit.Have("cover")) image->SetFit(Fit::Cover);
}

void ReadLabel(Entity& entity, const Json& node, const std::string& text, const std::string& style)
{
    const bool isNew = !entity.Get<Label>();
    const bool isText = !text.empty() || Is(node, "text") || (!style.empty() && !HasPanel(style));
    if (isNew && !isText) return;
    const auto label = entity.GetOrAdd<Label>();
    if (!style.empty()) label->SetStyle(style);
    if (!text.empty() || Is(node, "text")) label->SetText(text);
    if (Is(node, "color")) label->SetColor(Theme::Instance().ColorOf(node["color"].AsString()));
    if (Is(node, "size")) label->SetFontSize(NumberOf(node["size"]));
    if (Is(node, "smallest")) label->SetSmallestSize(NumberOf(node["smallest"]));
    if (Is(node, "wrap")) label->SetWrap(node["wrap"].AsBool(true));
    const Words align{node["align"].AsString()};
    // A text on a panel of its own stands in the middle of it.
    const auto usual = isNew && !style.empty() && HasPanel(style) ? Align::Middle : label->Alignment();
    label->SetAlignment(AcrossOf(align).value_or(usual), DownOf(align).value_or(label->AlignmentDown()));
}

// ---- What it does ----

void ReadWidgets(Entity& entity, const Json& node, TemplateReader& reader)
{
    if (const auto* options = node.Find("slider")) reader.Add<Slider>(entity, *options);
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

template<class T> void ReadGroup(Entity& entity, const Json& node, std::string_view key)
{
    if (!Is(node, key)) return;
    const auto group = entity.GetOrAdd<T>();
    if constexpr (std::is_same_v<T, GridLayout>) {
        group->SetCellSize(PairOf(node[key]));
        if (Is(node, "spacing")) group->SetSpacing(NumberOf(node["spacing"]));
    } else {
        group->SetSpacing(NumberOf(node[key]));
    }
    const Sides padding(node["padding"]);
    group->SetPadding(padding.left, padding.top, padding.right, padding.bottom);
    const Words align{node["align"].AsString()};
    const auto share = [](Align value) { return value == Align::Start ? 0 : value == Align::Middle ? 0.5f : 1; };
    group->SetAlignment(
        {share(AcrossOf(align).value_or(Align::Start)), 1 - share(DownOf(align).value_or(Align::Start))});
}

void ReadNode(Entity& entity, const Json& node, TemplateReader& reader)
{
    const bool isNew = !entity.Get<Rectangle>();
    const bool isOnScreen = entity.Parent() && entity.Parent()->Get<Rectangle>();
    if (isNew && !isOnScreen && !HasScreenKeys(node)) return;
    entity.GetOrAdd<Rectangle>();

    std::string style = node["style"].AsString(), text = node["text"].AsString();
    const auto* button = node.Find("button");
    if (button && text.empty()) text = button->AsString();
    if (button && style.empty() && !entity.Get<Image>()) style = "button";
    if (const auto* order = node.Find("canvas"))
        entity.GetOrAdd<UICanvas>()->SetOrder(static_cast<int>(order->AsInt()));
    ReadImage(entity, node, style);
    ReadWidgets(entity, node, reader);
    if (button) entity.GetOrAdd<Button>();
    ReadLabel(entity, node, text, style);
    ReadGroup<HorizontalLayout>(entity, node, "row");
    ReadGroup<VerticalLayout>(entity, node, "column");
    ReadGroup<GridLayout>(entity, node, "grid");
    if (Is(node, "grow")) entity.GetOrAdd<LayoutItem>()->SetGrow(NumberOf(node["grow"]));
    if (node["mask"].AsBool()) entity.GetOrAdd<Mask>();
    if (Is(node, "alpha")) entity.GetOrAdd<CanvasGroup>()->SetAlpha(NumberOf(node["alpha"]));
    if (const auto* touch = node.Find("touch")) {
        for (auto* graphic : entity.Get<Rectangle>()->On().graphics) graphic->SetCatchesTouches(touch->AsBool(true));
    }
    ReadPlace(entity, node, isNew);
}

[[maybe_unused]] const bool known = ReadEveryNode(ReadNode) && [] {
    for (const auto& key : keys) AddNodeKeys({key}, ReadNode);
    return true;
}();

}

}
