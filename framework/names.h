#pragma once

// The platform's names are at home in the framework, and both in the game. What the framework keeps in rooms of its own
// is found from everywhere without naming the room.
namespace engine {
}
namespace Brindle {
namespace Host {
namespace Rx {
}
using namespace Rx;
}
using namespace engine;
using namespace Host;
}
namespace Orvane {
using namespace engine;
using namespace Brindle;
}
