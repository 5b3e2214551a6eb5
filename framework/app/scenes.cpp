#include "framework/app/scenes.h"

#include "engine/object/template.h"
#include "engine/rx/run_to_end.h"
#include "framework/rx/observable.h"

namespace Brindle::Host {

namespace SceneController {

Stream<ActiveSceneChangedResult> OnActiveSceneChanged() { return World::Current().activeSceneChanged; }
Stream<SceneLoadedResult> OnSceneLoaded() { return World::Current().sceneLoaded; }

Stream<Unit> LoadSceneAsync(const std::string& sceneName)
{
    return Observable::OnMainThread<Unit>([sceneName](const Ptr<Receiver<Unit>>& observer) {
        LoadSceneFile(sceneName);
        observer->Next({});
        observer->End();
    });
}

Stream<Unit> UnloadSceneAsync(const std::string& sceneName)
{
    return Observable::OnMainThread<Unit>([sceneName](const Ptr<Receiver<Unit>>& observer) {
        auto* scene = World::Current().FindScene(sceneName);
        if (!scene) throw ArgumentException("no scene \"" + sceneName + "\" is loaded");
        World::Current().UnloadScene(*scene);
        observer->Next({});
        observer->End();
    });
}

}

namespace SceneTransitionController {

namespace {

struct State {
    bool changing = false;
};

// If there is no such scene the old one shows again, and then the error goes on.
Stream<Unit> LoadUnder(const std::shared_ptr<ITransition>& cover, const std::string& sceneName)
{
    return SceneController::LoadSceneAsync(sceneName).CatchAll(
        [cover](const std::exception_ptr& error) -> std::optional<Stream<Unit>> {
            return cover->Entry().Then([error](Unit) { return Throw<Unit>(error); });
        });
}

}

bool IsInTransition() { return Own<State>().changing; }

Stream<Unit> Transition(const std::string& sceneName)
{
    return Transition(sceneName, std::make_shared<NormalTransition>());
}

Stream<Unit> Transition(const std::string& sceneName, std::shared_ptr<ITransition> transition)
{
    auto& changing = Own<State>().changing;
    if (changing) return Throw<Unit>(InvalidOperationException("a change of scene is under way"));
    changing = true;
    // Released with the last who holds the stream or its run, also when nobody ever subscribes.
    const std::shared_ptr<void> pending(nullptr, [](void*) {
        if (Engine::IsRunning()) Own<State>().changing = false;
    });
    return Defer([sceneName, transition, pending] {
        // Who asked for the change often ends with the old scene, and nobody else would uncover the screen.
        return RunToEnd(transition->Leave()
                            .Then([=](Unit) { return LoadUnder(transition, sceneName); })
                            .Then([transition](Unit) { return transition->Entry(); })
                            .Do([pending](Unit) { Own<State>().changing = false; })
                            .Finally([pending] {
                                if (Engine::IsRunning()) Own<State>().changing = false;
                            }));
    });
}

}

}
