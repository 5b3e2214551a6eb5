#include "framework/clock/global_chrono.h"

#include "engine/app/engine.h"
#include "framework/clock/ntp_date_time.h"

namespace Brindle {

Brindle::Chrono& GlobalChrono::Chrono() { return Own<Brindle::Chrono>(); }

void GlobalChrono::Start()
{
    constexpr float interval = 3600;  // seconds
    if (!NTPDateTime::DefaultServer().empty()) Chrono().Follow(std::make_shared<NTPDateTime>(), interval);
}

}
