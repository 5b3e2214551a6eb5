#pragma once

#include "engine/object/world.h"
#include "framework/names.h"

namespace Brindle::Host {

// Scenes as streams. They change on the main thread's next pass, never from inside the caller.
namespace SceneController {

using ActiveSceneChangedResult = World::ActiveChange;
using SceneLoadedResult = World::Loaded;

Stream<ActiveSceneChangedResult> OnActiveSceneChanged();
Stream<SceneLoadedResult> OnSceneLoaded();
Stream<Unit> LoadSceneAsync(const std::string& sceneName);  // in place of all others
Stream<Unit> UnloadSceneAsync(const std::string& sceneName);

}

// What plays before and after a change of scene.
class ITransition {
public:
    virtual ~ITransition() = default;
    virtual Stream<Unit> Leave() = 0;
    virtual Stream<Unit> Entry() = 0;
};

class NormalTransition : public ITransition {
public:
    Stream<Unit> Leave() override { return ReturnUnit(); }
    Stream<Unit> Entry() override { return ReturnUnit(); }
};

// One change at a time: a second call while one is pending fails at once. A change is pending from the call on, until
// its stream has ended, or nobody holds it any more.
namespace SceneTransitionController {

bool IsInTransition();
Stream<Unit> Transition(const std::string& sceneName);
Stream<Unit> Transition(const std::string& sceneName, std::shared_ptr<ITransition> transition);

}

}
