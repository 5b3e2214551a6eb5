#include "game/run/patience.h"

#include "engine/core/log.h"
#include "engine/rx/time.h"
#include "game/session/session_manager.h"

namespace Orvane::Patience {

Subscription LeaveHostLater()
{
    return Timer(WithHost, Clock::Real).Subscribe([](std::int64_t) {
        const auto sessions = SessionManager::TryInstance();
        const auto session = sessions ? sessions->CurrentSession().Value() : nullptr;
        if (!session || session->IsHost().Value()) return;
        LogWarning("the host is there, and doesn't say how the run goes on");
        sessions->LeaveLostHost();
    });
}

}
