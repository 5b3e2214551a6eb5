#include "game/enemies/enemy_manager.h"

namespace Orvane {

FIELDS(EnemyManager)

}
