#pragma once

#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// On the way to the title: the maker's logo, then a notice, while the player is logged in to the account service. Taps
// shorten it once that is done.
class Caution : public ExclusiveButtonBlockUI {
private:
    void OnStart() override;

    Flow<Unit> Run();
    Flow<Unit> Show();
    Flow<Unit> LogIn();
    Flow<Unit> ToTitle(bool fades);
    Stream<bool> UntilTap(const Stream<Unit>& step);

    Ref<Entity> BlackMask;
    Ref<Entity> LogoObject;
    Ref<Entity> LogoBackground;
    Ref<Button> TapToSkip;

    Subject<Unit> _tapped;
};

}
