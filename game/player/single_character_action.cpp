#include "game/player/single_character_action.h"

namespace Orvane {

FIELDS(SingleCharacterActionSignalReceiver)
FIELDS(SingleCharacterActionSignalReceiver::CharacterActionParam, Priority, ActionName)
FIELDS(SingleCharacterActionSignal, ActionParam)

namespace {

[[maybe_unused]] const bool isKnown = AddKind<Marker, SingleCharacterActionSignal>("SingleCharacterActionSignal");

}

void SingleCharacterActionSignalReceiver::OnNotify(const Marker& marker)
{
    if (const auto* signal = dynamic_cast<const SingleCharacterActionSignal*>(&marker))
        _signal.OnNext(signal->ActionParam);
}

}
