#include "game/home/home_scene_loader.h"

namespace Orvane {

// The home screen has no pictures of its own yet.
std::vector<Stream<Unit>> HomeSceneLoader::PreLoadHome() { return {}; }

}
