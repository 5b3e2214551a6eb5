/*
 * Tells whether a session manager exists and currently holds a session.
 */
#include "game/coop/online.h"

#include "game/coop/session_manager.h"

namespace Orvane::EtcHelper {

bool IsOnline()
{
    const auto manager = SessionManager::TryInstance();
    return manager && manager->CurrentSession().Value();
}

}
