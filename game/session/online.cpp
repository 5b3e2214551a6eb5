/*
 * Tells whether a session manager exists and currently holds a session.
 */
#include "game/session/online.h"

#include "game/session/session_manager.h"

namespace Orvane::EtcHelper {

bool IsOnline()
{
    const auto manager = SessionManager::TryInstance();
    return manager && manager->CurrentSession().Value();
}

}
