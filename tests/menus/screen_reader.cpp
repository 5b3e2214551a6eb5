/*
 * Turns the open canvases into lines of text that tests can compare. ReadScreens sorts the
 * canvases and reads them through ReadScreen, ReadBelow and ReadThing, which call one another down
 * the tree: a screen within a screen gets an entry of its own, a button or one of many alike
 * becomes a single line by InOneLine, and other things are told first by themselves and then by
 * their children. ButtonsOf goes down the same tree but gathers what can be pressed. Both take
 * children from InOrder, which leaves out what is hidden, so nothing below a hidden thing is read.
 */
#include "tests/menus/screen_reader.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "engine/core/text.h"
#include "engine/object/world.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/list_view.h"
#include "engine/ui/paper_figure.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/scrollbar.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "engine/ui/ui_canvas.h"
#include "game/ui/dialog_base.h"

using namespace engine;

namespace {

// Clouds behind a menu, and bars that only tell how far one has scrolled.
bool IsBackground(const Entity& entity)
{
    const auto& name = entity.Name();
    return name == "Scenery" || name == "PaperRain" || name.ends_with("Scrollbar");
}

// A panel that shows nothing by itself but what it is called, and is always there.
bool IsDecoration(const Entity& entity)
{
    static const std::set<std::string> names = {
        "Rope",      "Veil",  "Shade",   "Paper",    "Line",      "Frame",          "Tail",         "Peg",
        "Sock",      "Shirt", "Awning",  "PagerDot", "Corners",   "LeftPeg",        "RightPeg",     "Picture",
        "Tap",       "Rim",   "Mascots", "Cloud",    "FarClouds", "UnderFarClouds", "MiddleClouds", "UnderMiddleClouds",
        "NearClouds"};
    return names.contains(entity.Name());
}

// Asks only about the entity itself; what hides its parents has already kept InOrder from coming
// here. The product of the scales catches a thing flattened in one direction, while a mirrored one
// with a negative scale still counts as seen.
bool CanBeSeen(const Entity& entity)
{
    const auto group = entity.Get<CanvasGroup>();
    const auto& scale = entity.place.scale;
    return entity.IsActive() && (!group || group->Alpha() > 0.05f) && std::abs(scale.x * scale.y) > 1e-3f;
}

// Decides what gets an entry of its own. The BackButton is looked for among direct children only,
// and one in a Window counts for the screen around that window.
bool IsScreen(const Entity& entity)
{
    const auto& name = entity.Name();
    if (entity.Get<Selectable>()) return false;  // it only bears its name
    if (name.starts_with("Menu_") || name.ends_with("Dialog") || entity.Get<Orvane::DialogBase>()) return true;
    const auto& parts = entity.Children();  // a page over a menu, from which a way leads back
    return name != "Window" &&
           std::ranges::any_of(parts, [](const auto* part) { return part->Name() == "BackButton"; });
}

// How a panel or a text looks matters where the game changes it.
std::string Tone(const std::string& style, bool isFirst = false)
{
    // A style outside this set gives an empty text, so purely decorative changes don't alter a
    // record. The space in front lets the caller append the result as it is; isFirst drops it
    // where nothing stands before.
    static const std::set<std::string> told = {"special",     "chosen",       "locked",       "node-ready",
                                               "ribbon-gold", "ribbon-quiet", "number-short", "number-up"};
    return told.contains(style) ? (isFirst ? "" : " ") + style : "";
}

// Without a dot rfind gives npos and the whole name is kept.
std::string WithoutEnding(const std::string& file) { return file.substr(0, file.rfind('.')); }

// A clock goes on, however quick the tester is: its hours are enough.
std::string WithoutMinutes(std::string text)
{
    const auto isDigit = [&](std::size_t at) { return at < text.size() && text[at] >= '0' && text[at] <= '9'; };
    for (auto colon = text.find(':'); colon != text.npos; colon = text.find(':', colon + 1)) {
        // In 12:34:56 the first colon is at 2, another at 5 and a digit at 6, so six characters
        // from the colon on are replaced and 12 h remains. A plain 12:34 has no second colon and
        // stays.
        const bool hasSeconds = colon + 3 < text.size() && text[colon + 3] == ':' && isDigit(colon + 4);
        if (hasSeconds) text.replace(colon, 6, " h");
    }
    const std::string hours = "時間", minutes = "分";
    // 3時間20分 becomes 3時間. If the word for hours is missing, from means nothing, which is why the
    // next line tests at first.
    const auto at = text.find(hours), from = at + hours.size();
    if (at == text.npos || !isDigit(from)) return text;
    return text.erase(from, text.find(minutes, from) + minutes.size() - from);
}

std::string Share(float share) { return std::to_string(std::lround(share * 100)) + "%"; }

// What the thing itself shows, without what stands on it.
std::string Appearance(const Entity& entity)
{
    // Decorations are silent unless they carry a label, as their pictures would only fill the
    // record.
    if (IsDecoration(entity) && !entity.Get<Label>()) return "";
    std::string all;
    const auto add = [&](const std::string& what) {
        if (!what.empty()) all += (all.empty() ? "" : " ") + what;
    };
    for (const auto& component : entity.Components()) {
        if (const auto* label = dynamic_cast<Label*>(component.get())) {
            if (label->Text().empty() || label->Alpha() < 0.05f) continue;
            add("\"" + WithoutMinutes(Replace(label->Text(), "\n", "/")) + "\"" + Tone(label->Style()));
        } else if (const auto* image = dynamic_cast<Image*>(component.get())) {
            if (image->Alpha() < 0.05f) continue;
            const auto& picture = image->Picture().address;
            // Keeps the file name without folder and ending, so a/b/coin.png gives coin. Without a
            // slash npos + 1 is 0, and the whole address is taken.
            auto what = WithoutEnding(picture.substr(picture.rfind('/') + 1)) + image->Icon();
            what += Tone(image->Style(), what.empty());
            if (image->Fill() < 1) what += " " + Share(image->Fill());
            if (image->Alpha() < 0.7f && !what.empty()) what += " pale";
            add(what);
        } else if (const auto* figure = dynamic_cast<PaperFigure*>(component.get())) {
            add(figure->Figure());
        } else if (const auto* toggle = dynamic_cast<Toggle*>(component.get())) {
            add(toggle->IsOn() ? "on" : "off");
        } else if (const auto* slider = dynamic_cast<Slider*>(component.get())) {
            add(Share(slider->NormalizedValue()));
        } else if (const auto* choice = dynamic_cast<Dropdown*>(component.get())) {
            add("of " + std::to_string(choice->Options().size()));
        }
        // These two stand outside the chain above because a component that was told there, such as
        // a toggle, can be selected as well.
        const auto* selectable = dynamic_cast<Selectable*>(component.get());
        if (selectable && selectable->IsSelected()) add("chosen");
        const auto* group = dynamic_cast<CanvasGroup*>(component.get());
        if (group && group->Alpha() < 0.7f) add("pale");
    }
    return all;
}

// A panel with nothing on it is a mark, which may tell by its colour.
std::string Mark(const Entity& panel, const std::string& name)
{
    const auto image = panel.Get<Image>();
    if (IsDecoration(panel) || !image || image->Alpha() < 0.05f) return "";
    // Opacity is taken out before the comparison, so a half transparent white panel still counts
    // as white and is told by its name alone.
    const auto colour = image->Color().WithAlpha(1);
    return name + (colour == Color::White ? "" : " " + colour.ToString().substr(0, 7));
}

// Those of a list stand where they are seen, all others where their template has put them.
std::vector<const Entity*> InOrder(const Entity& above)
{
    std::vector<const Entity*> all;
    for (const auto* child : above.Children()) {
        if (CanBeSeen(*child) && !child->IsDestroyed() && !IsBackground(*child)) all.push_back(child);
    }
    // Sorts from top to bottom, then from left to right. As y grows upwards it is negated. Steps
    // of 8 keep small shifts from swapping neighbours: heights of 98 and 99 both give 12 and count
    // as one row. Without a rectangle a thing counts as lying at the origin.
    const auto place = [](const Entity* one) {
        const auto rectangle = one->Get<Rectangle>();
        const auto at = rectangle ? rectangle->ScreenArea().Center() : Vector2();
        return std::pair(-std::lround(at.y / 8), std::lround(at.x / 8));
    };
    // Only neighbours of the same name are sorted among themselves. The search begins at one,
    // which matches its own name, so end lies behind it and the loop moves on.
    for (auto one = all.begin(); one != all.end();) {
        const auto end =
            std::find_if(one, all.end(), [&](const auto* other) { return other->Name() != (*one)->Name(); });
        std::stable_sort(one, end, [&](const auto* a, const auto* b) { return place(a) < place(b); });
        one = end;
    }
    return all;
}

bool IsOneOfMany(const Entity& entity)
{
    const auto* above = entity.Parent();
    if (!above) return false;
    // A single row in a list is read like many, so the form of its line doesn't depend on how full
    // the list is. Elsewhere hidden siblings are counted too, for the same reason.
    if (above->Get<ListView>()) return true;
    return std::ranges::count(above->Children(), entity.Name(), &Entity::Name) > 1;
}

// With that of what it belongs to.
std::string NameOf(const Entity& thing)
{
    static const std::set<std::string> sheets = {"Window",  "Content", "Contents", "Inside",  "Sheet",
                                                 "Header",  "Texts",   "Purses",   "Pages",   "Answer",
                                                 "Details", "Body",    "Row",      "Buttons", "Middle"};
    // Climbs past parts that only hold the layout, but not past the topmost entity. A Title in
    // Header in Window in Menu_Shop comes out as Title; in a Header within Footer it would be
    // Footer/Title.
    const auto* above = thing.Parent();
    while (above && above->Parent() && sheets.contains(above->Name())) above = above->Parent();
    const bool isPlain = !above || !above->Parent() || IsScreen(*above);
    return isPlain ? thing.Name() : above->Name() + "/" + thing.Name();
}

// All that a button, a row or a tile shows, in one line.
std::string InOneLine(const Entity& entity, bool isOff)
{
    std::string all = Appearance(entity);
    const auto selectable = entity.Get<Selectable>();
    const bool isNowOff = selectable && !selectable->CanBeUsed();
    bool isBare = all.empty() && !selectable;
    for (const auto* child : InOrder(entity)) {
        // The children learn that something above them is already off, so only the outermost gets
        // brackets: a disabled row with a disabled button reads (row button) and not (row
        // (button)).
        const auto what = InOneLine(*child, isOff || isNowOff);
        if (what.empty()) continue;
        all += (all.empty() ? "" : " ") + what;
        isBare = false;
    }
    // Still bare only if neither the entity nor anything below it has said something and it can't
    // be selected. A selectable without a look falls back to its name, so it does not vanish from
    // the record.
    if (isBare) all = Mark(entity, entity.Name());
    if (selectable && all.empty()) all = entity.Name();
    return isNowOff && !isOff ? "(" + all + ")" : all;
}

using Screens = std::vector<SeenScreen>;
using Lines = std::vector<std::string>;

void ReadBelow(const Entity& above, Lines& lines, Screens& screens);

void ReadScreen(const Entity& screen, Screens& screens)
{
    // An index and no reference, since screens found further down are added to the same vector and
    // may move its elements. The entry is made before reading on, so that a screen comes before
    // those within it.
    const auto place = screens.size();
    screens.push_back({const_cast<Entity*>(&screen), screen.Name(), {}});
    Lines lines;
    ReadBelow(screen, lines, screens);
    screens[place].Lines = std::move(lines);
}

void ReadThing(const Entity& thing, Lines& lines, Screens& screens)
{
    const auto look = Appearance(thing);
    const auto before = lines.size();
    if (!look.empty()) lines.push_back(NameOf(thing) + ": " + look);
    ReadBelow(thing, lines, screens);
    // A mark is wanted only if neither the thing nor anything below it has added a line. Children
    // that are hidden also rule it out, as the thing is then a holder and not a mark.
    const auto mark = lines.size() == before && thing.Children().empty() ? Mark(thing, NameOf(thing)) : "";
    if (!mark.empty()) lines.push_back(mark);
}

void ReadBelow(const Entity& above, Lines& lines, Screens& screens)
{
    for (const auto* child : InOrder(above)) {
        if (IsScreen(*child)) {
            ReadScreen(*child, screens);
        } else if (child->Get<Selectable>() || IsOneOfMany(*child)) {
            const auto all = InOneLine(*child, false);
            // InOneLine gives just the name for a button without a look; this avoids telling it
            // twice.
            if (!all.empty()) lines.push_back(all == child->Name() ? all : child->Name() + ": " + all);
        } else {
            ReadThing(*child, lines, screens);
        }
    }
}

void AddButtons(const Entity& above, std::vector<SeenButton>& all)
{
    for (const auto* child : InOrder(above)) {
        // Buttons of a screen within this one belong to that screen and are found when ButtonsOf
        // is asked for it.
        if (IsScreen(*child)) continue;
        const auto selectable = child->Get<Selectable>();
        const auto slider = child->Get<Slider>();
        const bool isShownOnly = child->Get<Scrollbar>() || (slider && !slider->CatchesTouches());
        if (selectable && selectable->CanBeUsed() && !isShownOnly) {
            all.push_back({const_cast<Entity*>(child), InOneLine(*child, false)});
        }
        // Goes on below buttons too, even those that are off, so a button within a row is listed
        // beside the row itself.
        AddButtons(*child, all);
    }
}

}

std::vector<SeenScreen> ReadScreens()
{
    Screens screens;
    auto canvases = World::Current().FindAll<UICanvas>(false);
    // A stable sort leaves canvases of equal order as they were found.
    std::ranges::stable_sort(canvases, {}, [](const auto& canvas) { return canvas->Order(); });
    for (const auto& canvas : canvases) {
        // A canvas within another is read along with that one. The search starts at the parent so
        // that the canvas doesn't find itself.
        const bool isPart = canvas->Self().Parent() && canvas->Self().Parent()->GetInParent<UICanvas>();
        if (!isPart && CanBeSeen(canvas->Self())) ReadScreen(canvas->Self(), screens);
    }
    // Done only at the end, because ReadScreen relies on indices into this vector. It also drops a
    // canvas that merely holds other screens.
    std::erase_if(screens, [](const auto& screen) { return screen.Lines.empty(); });
    return screens;
}

std::vector<SeenButton> ButtonsOf(const Entity& screen)
{
    std::vector<SeenButton> all;
    AddButtons(screen, all);
    return all;
}
