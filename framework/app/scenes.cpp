/*
 * Loads, unloads and changes scenes through streams that do their work once subscribed to. A load
 * makes the scene piece by piece over several frames and then begins it. A Transition puts this
 * between the Leave and the Entry of its cover. State refers weakly to the latest Change, by which
 * a second transition is refused while one is pending.
 */
#include "framework/app/scenes.h"

#include "engine/object/template.h"
#include "engine/rx/run_to_end.h"

namespace Brindle::Host {

namespace SceneController {

Stream<ActiveSceneChangedResult> OnActiveSceneChanged() { return World::Current().activeSceneChanged; }
Stream<SceneLoadedResult> OnSceneLoaded() { return World::Current().sceneLoaded; }

namespace {

// The name is taken by value because the coroutine goes on after the caller's string may be gone.
Flow<Unit> Load(std::string sceneName)
{
    co_await NextFrame();
    SceneAhead scene(sceneName);
    while (scene.MakeSome()) co_await NextFrame();
    scene.Begin();
}

}

Stream<Unit> LoadSceneAsync(const std::string& sceneName)
{
    return Defer([sceneName] { return Load(sceneName); });
}

Stream<Unit> UnloadSceneAsync(const std::string& sceneName)
{
    return NextFrame().Do([sceneName](Unit) {
        // Looked up a frame after the subscription, so a scene that has gone by then ends in the
        // error as well.
        auto* scene = World::Current().FindScene(sceneName);
        if (!scene) throw ArgumentException("no scene \"" + sceneName + "\" is loaded");
        World::Current().UnloadScene(*scene);
    });
}

}

namespace SceneTransitionController {

namespace {

// Lives as long as anybody holds its stream or its run.
struct Change {
    // Set as the value passes, before the subscriber gets it, so that the next change can start
    // right there; Finally also covers a run that fails or is dropped.
    bool isOver = false;
};

struct State {
    std::weak_ptr<const Change> latest;
};

// If there is no such scene the old one shows again, and then the error goes on.
Stream<Unit> LoadUnder(const std::shared_ptr<ITransition>& cover, const std::string& sceneName)
{
    return SceneController::LoadSceneAsync(sceneName).CatchAll(
        [cover](const std::exception_ptr& error) -> std::optional<Stream<Unit>> {
            // Uncovers the screen first and only then passes on the original error.
            return cover->Entry().Then([error](Unit) { return Throw<Unit>(error); });
        });
}

}

bool IsInTransition()
{
    const auto latest = Own<State>().latest.lock();
    return latest && !latest->isOver;
}

Stream<Unit> Transition(const std::string& sceneName)
{
    return Transition(sceneName, std::make_shared<NormalTransition>());
}

Stream<Unit> Transition(const std::string& sceneName, std::shared_ptr<ITransition> transition)
{
    if (IsInTransition()) return Throw<Unit>(InvalidOperationException("a change of scene is under way"));
    const auto change = std::make_shared<Change>();
    // Registered at the call, not at the subscription: a stream that is held but not yet started
    // already blocks others. If it is thrown away unused, the Change dies with it and the way is
    // free again.
    Own<State>().latest = change;
    return Defer([sceneName, transition, change] {
        // Who asked for the change often ends with the old scene, and nobody else would uncover the screen.
        return RunToEnd(transition->Leave()
                            .Then([=](Unit) { return LoadUnder(transition, sceneName); })
                            .Then([transition](Unit) { return transition->Entry(); })
                            .Do([change](Unit) { change->isOver = true; })
                            .Finally([change] { change->isOver = true; }));
    });
}

}

}
