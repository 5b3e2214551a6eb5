#pragma once

// The platform's names are at home in the framework, and both in the game.
namespace engine {
}
namespace Brindle {
using namespace engine;
}
namespace Orvane {
using namespace engine;
using namespace Brindle;
}
