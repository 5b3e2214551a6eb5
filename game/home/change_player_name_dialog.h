#pragma once

#include "game/ui/name_dialog.h"

namespace Orvane {

// What the player is called from now on.
class ChangePlayerNameDialog : public NameDialog {
    Stream<Unit> Keep(const std::string& name) override;
};

}
