#pragma once

namespace Orvane {

class RunCoordinator;

// From now on tells the fight what it must know of the run: begins its Battlefield anew and keeps it true.
void KeepBattlefieldTrue(RunCoordinator& run);

}
