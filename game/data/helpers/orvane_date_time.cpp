#include "game/data/helpers/orvane_date_time.h"

#include "framework/clock/backend_chrono.h"
#include "game/rules/game_time.h"
#include "game/server/backend_api.h"

namespace Orvane::OrvaneDateTime {

void Start()
{
    BackendChrono::Start({&BackendAPI::OnLogin,
                          [] { return BackendAPI::GetTime().Map([](const auto& result) { return result.Time; }); }});
}

DateTime Now() { return Rules::ToFakeJST(BackendChrono::UtcNow()); }

}
