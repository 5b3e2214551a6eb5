/*
 * Walks through menus with a simulated finger and records what each step has changed. Tap, Drag
 * and TryEverything touch something and then call Look, which lets Settle wait until the screens
 * in _now hold still and tells how they differ from _known, the lines last told of each screen.
 * TryEverything lets Choose pick the next button from _now and notes in _tried what is done.
 * Choose doesn't read the screens itself, so Look or Arrive has to come first.
 */
#include "tests/menus/walker.h"

#include <algorithm>
#include <ranges>

#include "engine/core/text.h"
#include "engine/input/input.h"
#include "engine/object/world.h"
#include "engine/rx/time.h"
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "engine/ui/input_field.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/touches.h"
#include "game/state/gv.h"

using namespace engine;

namespace {

using Lines = std::vector<std::string>;

// A line without a colon is all name, as find then gives npos.
std::string NameOf(const std::string& line) { return line.substr(0, line.find(": ")); }

// What has changed as it is now, what is gone with a -, what is new with a +.
void Compare(const Lines& before, const Lines& now, const std::function<void(const std::string&)>& tell)
{
    // The longest common lines from each place on.
    std::vector<std::vector<int>> common(before.size() + 1, std::vector<int>(now.size() + 1));
    // Filled from the end, since each place needs those behind it. The extra row and column stay 0
    // and stand for an exhausted side.
    for (auto i = before.size(); i-- > 0;) {
        for (auto j = now.size(); j-- > 0;) {
            common[i][j] =
                before[i] == now[j] ? common[i + 1][j + 1] + 1 : std::max(common[i + 1][j], common[i][j + 1]);
        }
    }
    Lines gone;
    const auto tellGone = [&] {
        for (const auto& line : gone) tell("- " + line);
        gone.clear();
    };
    for (std::size_t i = 0, j = 0; i < before.size() || j < now.size();) {
        if (i < before.size() && j < now.size() && before[i] == now[j]) {
            // Lines still held back are told before going on, so an old and a new line are paired
            // only if no common line lies between them.
            tellGone();
            ++i, ++j;
        } else if (j == now.size() || (i < before.size() && common[i + 1][j] >= common[i][j + 1])) {
            // On a tie the old line goes first, so that it is waiting in gone when its successor
            // comes. From A: 1, B to A: 2, B the line A: 1 is held back, then A: 2 finds it by
            // name and is told without a sign.
            gone.push_back(before[i++]);
        } else {
            const auto old = std::ranges::find(gone, NameOf(now[j]), NameOf);
            const bool isNew = old == gone.end();
            if (!isNew) {
                // What was gone before the matching line is told now, to keep the order; the
                // matching line itself is dropped, as its new form replaces it.
                std::ranges::for_each(gone.begin(), old, [&](const auto& line) { tell("- " + line); });
                gone.erase(gone.begin(), old + 1);
            }
            tell((isNew ? "+ " : "") + now[j++]);
        }
    }
    tellGone();
}

bool CanBeTapped(const Entity& thing)
{
    const auto selectable = thing.GetInParent<Selectable>();
    return !selectable || selectable->CanBeUsed();
}

bool IsInReach(const Entity& thing)
{
    const auto rectangle = thing.Get<Rectangle>();
    const auto area = thing.GetInParent<TouchArea>();
    if (!rectangle || !area) return false;
    const auto at = rectangle->ScreenArea().Center(), size = Display::Current().Pixels();
    // The centre must lie on the display and the touch there must reach the thing's own area.
    // Anything lying over it makes this false.
    return Rect{0, 0, size.x, size.y}.Contains(at) && Touches::Current().TargetAt(at) == area;
}

// A finger would scroll there.
bool IsOutOfSight(const Entity& thing)
{
    // A thing that is in view but covered is neither out of sight nor in reach, and Choose passes
    // over it.
    const auto at = thing.Get<Rectangle>()->ScreenArea().Center(), size = Display::Current().Pixels();
    if (!Rect{0, 0, size.x, size.y}.Contains(at)) return true;
    const auto list = thing.GetInParent<ScrollView>();
    return list && !list->Get<Rectangle>()->ScreenArea().Contains(at);
}

bool IsInReach(const SeenButton& button) { return IsInReach(*button.Self); }

bool HasButtonInReach(const SeenScreen& screen)
{
    // The entity may have gone since the screen was read, so its reference is tested first.
    const auto buttons = screen.Self ? ButtonsOf(*screen.Self) : std::vector<SeenButton>();
    return std::ranges::any_of(buttons, [](const auto& one) { return IsInReach(one); });
}

// Leads away from a screen.
bool IsExit(const std::string& name)
{
    const auto has = [&](const char* part) { return name.find(part) != name.npos; };
    // No has to be the whole name, or a NoticeButton would count as an exit.
    return has("Close") || has("Cancel") || name == "BackButton" || name == "HomeButton" || name == "No";
}

// Tells more when it is held.
bool IsIcon(const std::string& name) { return name.ends_with("Icon") || name.ends_with("CharacterNode"); }

// To what he was told or asked.
bool IsAnswer(const std::string& name) { return name == "OK" || name == "OKButton" || name == "Yes"; }

// Ends the walk, or begins a run.
bool IsTaboo(const std::string& name)
{
    static const std::set<std::string> taboo = {"DeleteAccountButton", "MatchmakingStart", "TapToStart"};
    return taboo.contains(name);
}

bool IsPanel(const Entity& button) { return button.Name().starts_with("CGB"); }

bool IsChosen(const SeenButton& button)
{
    if (IsPanel(*button.Self)) return false;  // it was looked at last
    return button.Look.starts_with("chosen ") || button.Look.find(" Selected") != std::string::npos;
}

// One of several of which one is chosen: it shows another page.
bool IsTab(const SeenButton& button, const std::vector<SeenButton>& all)
{
    static const std::set<std::string> names = {"EventButton", "QuestBannerCell"};
    // These show another page even when none of them is marked as chosen.
    if (names.contains(button.Self->Name())) return true;
    return std::ranges::any_of(all, [&](const auto& other) {
        const bool isOfThem =
            other.Self->Parent() == button.Self->Parent() || other.Self->Name() == button.Self->Name();
        return IsChosen(other) && isOfThem;
    });
}

// Where he tries how many of something he takes, and does so for each thing anew.
bool IsForAmounts(const std::string& dialog)
{
    return dialog == "ExchangeConfirmDialog" || dialog == "CharacterStrengthenDialog" || dialog == "TierSkipDialog";
}

// What it is, whatever it counts at the moment and however new it is.
std::string KindOf(const std::string& look)
{
    // A look of "Gift 3" "!" becomes "Gift ", so a button isn't tried again just because its
    // number has changed or its mark has gone.
    auto text = Replace(Replace(look, " \"!\"", ""), " \"NEW\"", "");
    std::erase_if(text, [](char one) { return one >= '0' && one <= '9'; });
    return text;
}

}

bool Walker::Tap(const std::string& name)
{
    // Several things may bear the name; the first that is usable and in reach is taken. If there
    // is none, the record says so and the caller may go on.
    const auto things = World::Current().FindAllByName(name);
    const auto thing =
        std::ranges::find_if(things, [](const auto& one) { return CanBeTapped(*one) && IsInReach(*one); });
    if (thing == things.end()) {
        _record.Says("> tap " + name + ": can't");
        return false;
    }
    Touch(*thing);
    Look("tap " + name);
    return true;
}

void Walker::Drag(const std::string& name, const std::string& to)
{
    const auto middleOf = [](const std::string& thing) {
        return World::Current().FindByName(thing)->Get<Rectangle>()->ScreenArea().Center();
    };
    // Both places are taken before the finger goes down, so whatever moves during the drag doesn't
    // shift the goal.
    const auto from = middleOf(name), end = middleOf(to);
    Input::Current().Press(1, from);
    _hand.Wait(1);
    Input::Current().Move(1, end);
    _hand.Wait(0.1);
    Input::Current().Release(1, end);
    Look("drag " + name + " to " + to);
}

void Walker::Touch(const Ref<Entity>& thing, double seconds)
{
    // Choose also offers buttons that one would have to scroll to. Those are clicked directly;
    // anything else out of reach is left alone.
    if (!IsInReach(*thing)) {
        if (const auto button = thing->Get<Button>()) button->Click();
        return;
    }
    const auto at = thing->Get<Rectangle>()->ScreenArea().Center();
    Input::Current().Press(1, at);
    _hand.Wait(seconds);
    Input::Current().Release(1, at);
    _hand.Wait(1.0 / 60);
    // The touch may have destroyed the thing, so it is asked again whether it is there.
    const auto field = thing ? thing->Get<InputField>() : Ref<InputField>();
    if (!field || !field->IsEditing()) return;
    const bool isForID = thing->Name().find("ID") != std::string::npos;
    Input::Current().Type(isForID ? "B54ERF5DHQD3" : "かぜのこ");  // who lives there, or how one may be called
    _hand.Press("return");
}

// What he has tried counts for the page on which it stands.
std::optional<Walker::Choice> Walker::Choose(const std::string& start, const std::set<std::string>& others) const
{
    // Goes from the top down. On a screen with something in reach, an untried button comes first,
    // then a tab, then an exit, and last an answer to a dialog; if there is none of these, the
    // screen below is looked at.
    for (const auto& screen : std::views::reverse(_now)) {
        if (!HasButtonInReach(screen)) continue;
        const auto buttons = ButtonsOf(*screen.Self);
        // In a menu that was neither the start nor asked for, nothing is tried and only a way out
        // is sought.
        const bool isElsewhere = !screen.IsDialog() && screen.Name != start && !others.contains(screen.Name);
        const bool isAboutSomebody = screen.Name == "CharacterUIDetailWindow";
        // The first line tells one character from another, so the buttons are tried for each.
        // There is one, because ReadScreens drops screens without lines. In a menu the chosen tabs
        // are added too, so the same button counts anew on another page.
        std::string page = screen.Name + (isAboutSomebody ? screen.Lines.front() : "");
        for (const auto& button : buttons) {
            if (!screen.IsDialog() && IsChosen(button)) page += " " + KindOf(button.Look);
        }
        int newExits = 0;
        const auto choice = [&](const SeenButton& button) {
            const auto name = IsPanel(*button.Self) ? "panel" : button.Self->Name();  // of which there are very many
            const bool isTab = IsTab(button, buttons);
            // On a plain Menu_Shop a BuyButton showing "Buy 3" gets the key Menu_Shop BuyButton
            // "Buy ". A tab's key leaves out the page, or it would seem untried from every other
            // tab. Chosen tabs and input fields also leave out their look, which changes with use.
            return Choice{
                .thing = button.Self,
                .screen = screen.Name,
                .key = (isTab ? screen.Name : page) + " " + name + " " +
                       KindOf((isTab && IsChosen(button)) || button.Self->Get<InputField>() ? "" : button.Look),
                .look = name + (button.Look == name ? "" : " " + button.Look),
                .isTab = isTab,
                .newExits = newExits};
        };
        // Counted in a loop of its own, so that the choices made in the next loop carry the full
        // number.
        for (const auto& button : buttons) {
            const auto& name = button.Self->Name();
            const bool isWayBack = screen.IsDialog() && IsExit(name) && name != "HomeButton" && IsInReach(button);
            newExits += isWayBack && !_tried.contains(choice(button).key);
        }
        std::optional<Choice> exit, answer, tab;
        std::ptrdiff_t tabs = 0;
        for (const auto& button : buttons) {
            const auto& name = button.Self->Name();
            if (IsTaboo(name) || !(IsInReach(button) || IsOutOfSight(*button.Self))) continue;
            const auto one = choice(button);
            if (IsExit(name)) {
                if (!IsInReach(button)) continue;
                const bool isNew = name != "HomeButton" && !_tried.contains(one.key);
                // The first exit stays until an untried one can replace a tried one. HomeButton
                // doesn't count as new, so it is taken only when no other exit came before it and
                // no untried one follows.
                if (!exit || (isNew && _tried.contains(exit->key))) exit = one;
                continue;
            }
            if (IsInReach(button) && (!answer || IsAnswer(name))) answer = one;  // it is enough to have read
            // _tried holds looks beside keys: a button that led to another menu is noted by its
            // look and so counts as tried on all pages.
            const bool isTried = _tried.contains(one.key) || _triedHere.contains(one.key) || _tried.contains(one.look);
            if (isElsewhere || isTried) continue;
            if (!one.isTab) return one;
            // When this page has been tried; those of the smaller division, of which there are more, come first.
            const auto inARow = std::ranges::count(buttons, name, [](const auto& other) { return other.Self->Name(); });
            // The chosen tab is left out because its page is already open. Among equally frequent
            // names the strict comparison keeps the first.
            if (!IsChosen(button) && inARow > tabs) tab = one, tabs = inARow;
        }
        if (tab) return tab;
        // Nothing is left to try at the start, so the walk ends here instead of taking an exit.
        if (screen.Name == start) return {};
        if (exit) return exit;
        if (answer && screen.IsDialog()) return answer;
    }
    return {};
}

bool Walker::TryEverything(const std::set<std::string>& others)
{
    const auto start = Menu();
    for (int step = 0; step < 600; ++step) {
        auto choice = Choose(start, others);
        // If nothing at all is in reach, something may still be moving, so he looks up to five
        // times more before giving up.
        for (int wait = 0; !choice && wait < 5 && std::ranges::none_of(_now, HasButtonInReach); ++wait) {
            Look("wait");
            choice = Choose(start, others);
        }
        // False tells that he has ended somewhere else. The caller may lead him back and call
        // again; _tried is kept, so he goes on where he stopped.
        if (!choice) return IsAt(start);
        const auto menu = Menu();
        const auto before = _now;
        // Asked before the touch, after which the thing may no longer exist.
        const bool isExit = IsExit(choice->thing->Name());
        Touch(choice->thing);
        Look("tap " + choice->look);
        // A short tap on an icon that changed nothing is followed by a long one.
        if (before == _now && choice->thing && IsIcon(choice->thing->Name())) {
            Touch(choice->thing, 1.2);
            Look("hold it");
        }
        const bool isStillThere = IsAt(choice->screen);
        // Once the dialog is left, its amounts may be tried again for the next thing.
        if (!isStillThere) _triedHere.clear();
        // Keeps the key of what first opened the screen, so that it can be made untried again
        // below.
        if (!isStillThere && !_now.empty()) _openers.try_emplace(_now.back().Name, choice->key);
        // If an exit was taken while two were untried, 2 > 1 and he has to return for the other;
        // with one untried, 1 > 1 fails. If something else closed the screen, a single untried
        // exit is reason enough.
        const bool isClosed = std::ranges::count(_now, choice->screen, &SeenScreen::Name) == 0;
        // He comes again to take the next way out.
        const bool comesAgain = isClosed && choice->newExits > (isExit ? 1 : 0);
        const bool isWayOut = Menu() != menu;  // and leads there from every page
        const bool mayRepeat = isStillThere && IsForAmounts(choice->screen);
        (mayRepeat ? _triedHere : _tried).insert(isWayOut ? choice->look : choice->key);
        // Forgetting the opener makes Choose pick it again. The count allows this twice for a
        // screen, so two screens can't send him back and forth endlessly.
        if (comesAgain && ++_returns[choice->screen] < 3) _tried.erase(_openers[choice->screen]);
    }
    return true;
}

// What lies below all others.
std::string Walker::Menu() const
{
    // If there are only dialogs, the lowest screen stands in for the menu; with no screens at all
    // the name is empty.
    const auto menu = std::ranges::find_if(_now, [](const auto& screen) { return !screen.IsDialog(); });
    return menu != _now.end() ? menu->Name : _now.empty() ? "" : _now.front().Name;
}

// Nothing lies over it.
bool Walker::IsAt(const std::string& menu) const
{
    const auto top = std::ranges::find_if(_now.rbegin(), _now.rend(), HasButtonInReach);
    return top != _now.rend() && top->Name == menu;
}

// Until nothing changes any more and he can go on.
void Walker::Settle()
{
    _hand.Wait(0.4);
    _now = Read();
    // Two readings 0.3 seconds apart must be equal, with something in reach and no RaycastBlock.
    // After six seconds he goes on with the last reading, since some screens don't come to rest.
    for (const double end = Time().real + 6; Time().real < end;) {
        _hand.Wait(0.3);
        const auto before = std::exchange(_now, Read());
        const bool isBusy = World::Current().FindByName("RaycastBlock") || std::ranges::none_of(_now, HasButtonInReach);
        if (before == _now && !isBusy) return;
    }
}

// Ids that are drawn by lot say nothing.
std::vector<SeenScreen> Walker::Read() const
{
    auto screens = ReadScreens();
    const auto& state = Orvane::gv::Instance();
    for (auto& screen : screens) {
        for (auto& line : screen.Lines) {
            line = Replace(line, state.CurrentUser.UserID(), "ID");
            if (!state.TeamCode().empty()) line = Replace(line, state.TeamCode(), "CODE");
            // The slash, the name and the colon are 17 characters, so the line ends with the colon
            // and the password is left out.
            if (const auto at = line.find("/AccountPassword: "); at != line.npos) line.resize(at + 17);
            const bool runs = line.find("/TokenRecoverCount: ") != line.npos || line.find("Clock: pause ") != line.npos;
            // Running numbers become zeros of the same length, so 12 turns into 00 and only a
            // change in the number of digits shows.
            if (runs) std::ranges::replace_if(line, [](char one) { return one >= '0' && one <= '9'; }, '0');
        }
    }
    return screens;
}

void Walker::Arrive()
{
    // Takes what is there as known without recording it, so the next Look tells only what differs
    // from it.
    Settle();
    for (const auto& screen : _now) {
        _open.insert(screen.Name);
        _known[screen.Name] = screen.Lines;
    }
}

void Walker::Look(const std::string& step)
{
    Settle();
    _record.Says("> " + step);
    std::set<std::string> open;
    for (const auto& screen : _now) open.insert(screen.Name);
    for (const auto& name : _open) {
        if (!open.contains(name)) _record.Says(name + " closes");
    }
    // What lies below something that he can tap is told when that has gone.
    auto first = std::ranges::find_if(_now.rbegin(), _now.rend(), HasButtonInReach).base();
    // base() points one behind the screen that was found, so one step back includes it. If nothing
    // is in reach, it is the beginning and all screens are told.
    if (first != _now.begin()) --first;
    for (const auto& screen : std::ranges::subrange(first, _now.end())) Tell(screen, !_open.contains(screen.Name));
    // Screens not told yet are also noted as open. When they are told later, they don't count as
    // newly opened unless nothing is known of them.
    _open = std::move(open);
}

void Walker::Tell(const SeenScreen& screen, bool isNew)
{
    // What is known outlasts the closing of a screen, so one that opens again is told only by its
    // differences, or as before if there are none.
    const auto known = _known.find(screen.Name);
    if (known == _known.end()) {
        _record.Says(screen.Name + " opens");
        for (const auto& line : screen.Lines) _record.Says("  " + line);
    } else if (known->second != screen.Lines) {
        _record.Says(screen.Name + (isNew ? " opens, now" : ""));
        Compare(known->second, screen.Lines, [this](const std::string& line) { _record.Says("  " + line); });
    } else if (isNew) {
        _record.Says(screen.Name + " opens as before");
    }
    _known[screen.Name] = screen.Lines;
}
