#include "game/ui/message_box.h"

#include "engine/rx/time.h"
#include "framework/core/logging.h"

namespace Orvane {

Stream<Unit> MessageBox::Error(const std::string& message, const std::string& title)
{
    return Defer([message, title] {
        Logging::LogError("{0}: {1}", title, message);
        return NextFrame();
    });
}

}
