/*
 * Writes the name into the selected party in gv, then tells listeners, who can already read it
 * there.
 */
#include "game/characters/menu/party_name_dialog.h"

#include "game/state/gv.h"

namespace Orvane {

FIELDS(PartyNameDialog, BASE(NameDialog))

Stream<Unit> PartyNameDialog::Keep(const std::string& name)
{
    auto& state = gv::Instance();
    state.Parties.at(static_cast<std::size_t>(state.SelectPartyIndex)).Name = name;
    _backEvent.OnNext();
    return ReturnUnit();
}

}
