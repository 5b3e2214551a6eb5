#include "game/enemies/enemy_manager.h"

#include "game/enemies/enemy_controller.h"

namespace Orvane {

FIELDS(EnemyManager)

}
