#include "framework/clock/global_chrono.h"

#include "engine/app/content.h"
#include "framework/clock/ntp_date_time.h"

namespace Brindle {

struct ClockSettings {
    std::string TimeServer;
};
FIELDS(ClockSettings, TimeServer)

Brindle::Chrono& GlobalChrono::Chrono() { return Own<Brindle::Chrono>(); }

void GlobalChrono::Start()
{
    constexpr float interval = 3600;  // seconds
    const auto& server = Settings<ClockSettings>("Configurations/ClockSettings").TimeServer;
    if (!server.empty()) Chrono().Follow(std::make_shared<NTPDateTime>(server), interval);
}

}
