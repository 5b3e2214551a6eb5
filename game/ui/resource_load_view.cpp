/*
 * Covers the screen during a change and counts the loads that run meanwhile. SetLoadList must come
 * before Leave is subscribed, which takes the list, fades in and starts the loads together; Entry
 * fades out again. Whether RaycastBlock is active is also the state that IsLoading reports.
 */
#include "game/ui/resource_load_view.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/rx/combine.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"

namespace Orvane {

FIELDS(ResourceLoadView, CanvasGroup, ProgressBar, ProgressText, RaycastBlock, _fadeTime)

void ResourceLoadView::OnCreate()
{
    DontDestroy();
    CanvasGroup->SetAlpha(0);
    RaycastBlock->SetActive(false);
}

bool ResourceLoadView::IsLoading() const { return RaycastBlock->IsActiveSelf(); }

void ResourceLoadView::SetLoadList(std::vector<Stream<Unit>> loadingObservable)
{
    _preLoadObservable = std::move(loadingObservable);
}

// Sets the alpha at the call and not at subscription, which is why Leave and Entry wrap it in
// Defer.
Stream<Unit> ResourceLoadView::Fade(float start, float end)
{
    CanvasGroup->SetAlpha(start);
    const auto tween =
        Count<float>(this, start, end, _fadeTime, [group = CanvasGroup](float alpha) { group->SetAlpha(alpha); });
    // Real time keeps the fade going even if the game's time is slowed or stopped.
    tween->SetClock(Clock::Real);
    return WaitForCompleted(tween);
}

void ResourceLoadView::ResetProgress(std::size_t count)
{
    ProgressBar->SetRange(0, static_cast<float>(count));
    ProgressBar->SetValue(0);
    ProgressText->SetText(Format("0/{0}", count));
    // Without loads there is nothing to count, so the bar and its text stay hidden.
    ProgressBar->Self().Parent()->SetActive(count > 0);
    ProgressText->Self().SetActive(count > 0);
}

void ResourceLoadView::UpdateProgress()
{
    ProgressBar->SetValue(ProgressBar->Value() + 1);
    ProgressText->SetText(
        Format("{0}/{1}", static_cast<int>(ProgressBar->Value()), static_cast<int>(ProgressBar->Maximum())));
    if (ProgressBar->Value() < ProgressBar->Maximum()) return;
    // The full bar stays until the next frame, so that its last step, such as 3/3, isn't hidden in
    // the moment it is reached.
    NextFrame()
        .Subscribe([this](Unit) {
            ProgressBar->Self().Parent()->SetActive(false);
            ProgressText->Self().SetActive(false);
        })
        .AddTo(this);
}

Stream<Unit> ResourceLoadView::Leave()
{
    return Defer([this] {
        const auto loads = std::exchange(_preLoadObservable, {});  // one of them may pay rewards: never again
        ResetProgress(loads.size());
        std::vector<Stream<Unit>> all{Fade(0, 1)};
        RaycastBlock->SetActive(true);
        // The bar moves with each value, not with the end of a load, so each load should yield
        // exactly one.
        for (const auto& load : loads) all.push_back(load.Do([this](Unit) { UpdateProgress(); }));
        return WaitAll(std::move(all)).CatchAll([this](const std::exception_ptr& error) -> std::optional<Stream<Unit>> {
            LogError("load list", error);
            // Takes the place of the failed wait, so that Leave still ends normally with the
            // screen covered.
            return Fade(0, 1);
        });
    });
}

Stream<Unit> ResourceLoadView::Entry()
{
    return Defer([this] { return Fade(1, 0).Do([this](Unit) { RaycastBlock->SetActive(false); }); });
}

void ResourceLoadView::Clear()
{
    // Entry starts by setting the alpha to 1, so without this check an uncovered screen would
    // flash.
    if (IsLoading()) Entry().Subscribe().AddTo(this);
}

std::shared_ptr<ITransition> ResourceLoadView::AsTransition()
{
    // Holds no view of its own, but looks up the instance at each call.
    struct View : ITransition {
        Stream<Unit> Leave() override { return Instance().Leave(); }
        Stream<Unit> Entry() override { return Instance().Entry(); }
    };
    return std::make_shared<View>();
}

}
