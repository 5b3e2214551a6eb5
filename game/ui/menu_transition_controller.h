#pragma once

#include <vector>

#include "framework/app/scenes.h"
#include "framework/app/unique_component.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

// Shows one menu of the home scene at a time, and remembers the way that led there. The menu "Quest" is the template
// whose root is named "Menu_Quest" and carries an ILoadableMenu.
//
//     MenuTransitionController::Instance().Open("Quest");
//
// Nothing changes before the new menu has loaded. If it fails, the player stays where he was, sees the screen again,
// and the stream tells the error. Of two changes at once the later one wins. What stood open over the former menu goes
// with it: a friend's team may call the player away from any question.
class MenuTransitionController : public UniqueComponent<MenuTransitionController> {
public:
    using Style = std::shared_ptr<ITransition>;  // what covers the screen meanwhile, if anything

    Stream<Unit> Transition(const std::string& name, Style style = {});  // "Home" forgets the way
    Stream<Unit> Transition(const std::string& name, Style style, const TransitionData& data);
    Stream<Unit> Transition(const std::string& name, const TransitionData& data) { return Transition(name, {}, data); }
    Stream<Unit> Open(const std::string& name);  // behind the load view if the menu has something to load
    Stream<Unit> BackTransition(Style style = {});
    Stream<Unit> BackTransitionTo(const std::string& name, Style style = {});  // else to the oldest menu of the way

    // For buttons that lead away from home: not while the player's team waits for him there.
    static Stream<bool> MayLeaveHome();

protected:
    void OnCreate() override;

private:
    struct Place {
        Ref<Entity> menu;
        std::vector<Ref<Entity>> way;  // the menus that were left, oldest first
        bool isReturn = false;         // a menu that shows already stays as it is, else it begins anew

        void GoBack();
    };
    Place Forward(const std::string& name) const;
    Stream<Unit> Go(Style style, Function<Place()> find, std::optional<TransitionData> data = {});
    Flow<Unit> Covered(Style style, Stream<Unit> change);

    Place _current;
    int _changes = 0;
};

}
