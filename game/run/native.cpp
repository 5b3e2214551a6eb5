#include "game/run/native.h"

namespace Orvane {

FIELDS(Native, Home)

}
