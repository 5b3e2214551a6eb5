#include "game/ui/help_menu.h"

namespace Orvane {

FIELDS(HelpMenu)

}
