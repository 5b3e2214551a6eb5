/*
 * Objects join the back key's list whenever they are enabled, and their own stream tells when they
 * leave it.
 */
#include "game/ui/back_button.h"

#include "engine/rx/combine.h"
#include "engine/ui/button.h"

namespace Orvane {

namespace Models {

FIELDS(BackBlocker, Pin)

void BackBlocker::OnEnable() { BackKeyManager::Instance().Add(this); }

// An object may go without being switched off first, so either event counts.
Stream<Unit> BackBlocker::InactiveAsObservable() { return Merge(Self().Deactivated(), Self().Destroyed()).First(); }

}

FIELDS(BackButton, BASE(Models::BackBlocker))

Stream<Unit> BackButton::TryBackAsObservable()
{
    if (const auto button = Get<Button>()) button->Click();
    return ReturnUnit();
}

}
