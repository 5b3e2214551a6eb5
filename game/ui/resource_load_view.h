#pragma once

#include <vector>

#include "engine/animation/tween.h"
#include "framework/app/scenes.h"
#include "framework/app/unique_component.h"

namespace engine {
class CanvasGroup;
class Label;
class Slider;
}

namespace Orvane {

// The load screen, and at the same time a style of change: it fades in over what is there, runs the loads that the next
// screen needs while a bar counts them, and fades out again. A load that fails doesn't hold up the change; hand it
// loads that catch their own errors, or the others are no longer waited for.
class ResourceLoadView : public UniqueComponent<ResourceLoadView> {
public:
    static constexpr const char* Template = "Templates/UI/ResourceLoadView";

    bool IsLoading() const;
    void SetLoadList(std::vector<Stream<Unit>> loadingObservable);  // for the next change alone
    Stream<Unit> Leave();
    Stream<Unit> Entry();
    void Clear();  // uncovers the screen, if it is covered

    static std::shared_ptr<ITransition> AsTransition();

protected:
    void OnCreate() override;

private:
    Stream<Unit> Fade(float start, float end);
    void ResetProgress(std::size_t count);
    void UpdateProgress();

    Ref<engine::CanvasGroup> CanvasGroup;
    Ref<Slider> ProgressBar;
    Ref<Label> ProgressText;
    Ref<Entity> RaycastBlock;
    float _fadeTime = 0.3f;
    std::vector<Stream<Unit>> _preLoadObservable;
};

}
