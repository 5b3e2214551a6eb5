#pragma once

#include "game/ui/name_dialog.h"

namespace Orvane {

// Gives the current party another name.
class PartyNameDialog : public NameDialog {
public:
    Stream<Unit> BackEvent() const { return _backEvent; }  // it has another name

private:
    Stream<Unit> Keep(const std::string& name) override;

    Subject<Unit> _backEvent;
};

}
