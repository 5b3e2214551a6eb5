/*
 * Moves between menus by loading the next one while it is hidden and swapping it in afterwards.
 * The public methods differ in how they compute a Place, the menu to show with the way behind it;
 * Go loads that menu and then commits the Place to _current. With a style, Covered wraps the same
 * change between hiding and showing the screen. _changes numbers the changes, so that one
 * overtaken by a newer change has no effect.
 */
#include "game/ui/menu_transition_controller.h"

#include "engine/rx/run_to_end.h"
#include "framework/core/exceptions.h"
#include "game/state/gv.h"
#include "game/ui/message_box.h"
#include "game/ui/resource_load_view.h"

namespace Orvane {

FIELDS(MenuTransitionController)

namespace {

constexpr const char* home = "Home";

// Searches the root entities of the loaded scenes, so a menu further down in a tree is not found.
// A name without a menu throws.
Ref<Entity> Menu(const std::string& name)
{
    for (const auto& scene : World::Current().Scenes()) {
        for (auto* root : scene->Roots()) {
            if (root->Name() == "Menu_" + name && !root->IsDestroyed()) return root;
        }
    }
    throw KeyNotFoundException("there is no menu \"" + name + "\"");
}

// Those that lie in no menu. Only a message waits until it has been read.
void CloseDialogs()
{
    for (const auto& dialog : World::Current().FindAll<DialogBase>(false)) {
        if (dialog->Self().Parent() || dialog->Get<MessageBox>()) continue;
        dialog->Close(DialogBase::Cause::Close).Subscribe().AddTo(*dialog);
    }
}

// The error with which the stream ends, or none.
Stream<std::exception_ptr> FailureOf(const Stream<Unit>& stream)
{
    // Turns the outcome into exactly one value: an empty pointer after success, even if the stream
    // ended without a value, or the error itself. The caller can then go on to uncover the screen
    // before it throws.
    return stream.Last().To(std::exception_ptr()).DefaultIfEmpty({}).CatchAll([](const std::exception_ptr& error) {
        return std::optional(Return(error));
    });
}

// Shows the screen again at its end, whatever became of the change and of those who waited for it: a scene may go while
// the cover lies over it.
class Cover {
public:
    explicit Cover(std::shared_ptr<ITransition> style) : _style(std::move(style)) {}
    Cover(const Cover&) = delete;
    ~Cover()
    {
        if (_style && Engine::IsRunning()) (void)Lift();
    }
    // Empties _style, so the destructor doesn't uncover a second time. For the same reason it may
    // be called once at most.
    Stream<Unit> Lift() { return RunToEnd(std::exchange(_style, {})->Entry()); }

private:
    std::shared_ptr<ITransition> _style;
};

}

void MenuTransitionController::Place::GoBack()
{
    if (way.empty()) throw InvalidOperationException("no menu lies behind this one");
    menu = way.back();
    way.pop_back();
}

void MenuTransitionController::OnCreate() { _current.menu = Menu(home); }

Stream<Unit> MenuTransitionController::Transition(const std::string& name, Style style)
{
    return Go(std::move(style), [this, name] { return Forward(name); });
}

Stream<Unit> MenuTransitionController::Transition(const std::string& name, Style style, const TransitionData& data)
{
    return Go(std::move(style), [this, name] { return Forward(name); }, data);
}

Stream<Unit> MenuTransitionController::Open(const std::string& name)
{
    return Defer([this, name] {
        return Menu(name)->Get<ILoadableMenu>()->GetPreLoaders().FlatMap(
            [this, name](const ILoadableMenu::LoadList& loads) {
                if (loads.empty()) return Transition(name);
                // The transition takes no list itself, so the load view must have it before the
                // change starts.
                ResourceLoadView::Instance().SetLoadList(loads);
                return Transition(name, ResourceLoadView::AsTransition());
            });
    });
}

Stream<bool> MenuTransitionController::MayLeaveHome()
{
    return gv::Instance().IsHomeButtonRestricted().Map([](bool isRestricted) { return !isRestricted; });
}

Stream<Unit> MenuTransitionController::BackTransition(Style style)
{
    return Go(std::move(style), [this] {
        // Works on a copy. _current stays as it was until the menu has loaded, so a failure loses
        // nothing of the way.
        auto place = _current;
        place.isReturn = true;
        place.GoBack();
        return place;
    });
}

Stream<Unit> MenuTransitionController::BackTransitionTo(const std::string& name, Style style)
{
    if (name == home) return Transition(home, std::move(style));
    return Go(std::move(style), [this, name] {
        const auto wanted = Menu(name);
        auto place = _current;
        place.isReturn = true;
        // With the way Home, A, B and A wanted, B is dropped first, then A is taken and the way
        // left is Home. If the wanted menu isn't on the way, the loop ends at the oldest one. An
        // empty way leaves the present menu.
        while (!place.way.empty()) {
            place.GoBack();
            if (place.menu == wanted) break;
        }
        return place;
    });
}

// From A, reached through Home, a step to B gives the way Home, A. A step to Home starts with an
// empty way.
MenuTransitionController::Place MenuTransitionController::Forward(const std::string& name) const
{
    Place place{.menu = Menu(name)};
    if (name == home) return place;
    place.way = _current.way;
    place.way.push_back(_current.menu);
    return place;
}

Stream<Unit> MenuTransitionController::Go(Style style, Function<Place()> find, std::optional<TransitionData> data)
{
    const auto change = Defer([this, find, data] {
        // Computed at subscription, from the menu that shows then. It comes before the count, so
        // an unknown name or an empty way throws without overtaking a change that is still
        // loading.
        const auto place = find();
        const auto menu = place.menu->Get<ILoadableMenu>();
        const int number = ++_changes;
        return (data ? menu->Load(*data) : menu->Load()).Do([this, place, former = _current.menu, number](Unit) {
            // If change 1 is still loading when change 2 starts, the counter stands at 2 and
            // change 1 does nothing when it arrives, though its stream still yields.
            if (number != _changes) return;
            // A step forward to the menu that shows already switches it off and on again, so it
            // begins anew. A return to it leaves it on, and in both cases the dialogs stay open.
            if (former != place.menu || !place.isReturn) former->SetActive(false);
            if (former != place.menu) CloseDialogs();
            place.menu->SetActive(true);
            _current = place;
        });
    });
    if (!style) return change;
    return Defer([this, style, change] { return Covered(style, change); });
}

Flow<Unit> MenuTransitionController::Covered(Style style, Stream<Unit> change)
{
    // Made before the first wait: if this coroutine is dropped or fails halfway, the destructor of
    // the cover still brings the screen back.
    Cover cover(style);
    co_await style->Leave();
    const auto failure = co_await FailureOf(change);
    co_await cover.Lift();
    if (failure) std::rethrow_exception(failure);
}

}
