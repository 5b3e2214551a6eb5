/*
 * Leads the player into home under a cover: Leave covers and loads, Entry adds the course scene
 * and then uncovers. From the title ResourceLoadView does both covering and loading; from
 * elsewhere a given style covers and the loads follow it. Both end in EnterUnder.
 */
#include "game/home/home_transitions.h"

#include "engine/core/log.h"
#include "engine/object/template.h"
#include "engine/rx/combine.h"
#include "game/home/course/home_course_editor.h"
#include "game/home/home_scene_loader.h"
#include "game/ui/fade_controller.h"
#include "game/ui/message_box.h"
#include "game/ui/resource_load_view.h"

namespace Orvane {

namespace {

// The home screen lets it begin when it shows.
Flow<Unit> LoadCourse()
{
    co_await NextFrame();
    // Additive sets the course beside the scenes already there instead of replacing them.
    LoadSceneFile(HomeCourseEditor::SceneName, LoadMode::Additive);
    co_await NextFrame();
}

// If there is none the player is at the title then, still under cover.
Flow<Unit> LoadCourseOrTitle()
{
    // The failure is carried out of the handler because C++ allows no co_await inside a catch
    // block, and the message box has to be awaited.
    std::exception_ptr failure;
    try {
        co_await LoadCourse();
        co_return;
    } catch (...) {
        failure = std::current_exception();
    }
    LogError("ホームシーン読み込みエラー", failure);
    co_await MessageBox::Confirm("エラー", "ホームの読み込みに失敗しました。\nタイトルに戻ります。");
    co_await SceneController::LoadSceneAsync("Title");
}

Flow<Unit> EnterUnder(std::shared_ptr<ITransition> style)
{
    co_await LoadCourseOrTitle();
    // Runs after a failed course too, since the title then lies under the same cover.
    co_await style->Entry();
}

}

bool IsHomeCourseThere() { return World::Current().FindScene(HomeCourseEditor::SceneName); }
Stream<Unit> ShowHomeCourse() { return Defer(&LoadCourse); }

TitleToHomeTransition::TitleToHomeTransition()
{
    // The list must be handed over before Leave starts the view.
    ResourceLoadView::Instance().SetLoadList(HomeSceneLoader::PreLoadHome());
}

Stream<Unit> TitleToHomeTransition::Leave() { return ResourceLoadView::Instance().Leave(); }
Stream<Unit> TitleToHomeTransition::Entry() { return EnterUnder(ResourceLoadView::AsTransition()); }

ToHomeTransitionController::ToHomeTransitionController(Function<void()> onCovered, std::shared_ptr<ITransition> style)
    : _onCovered(std::move(onCovered)), _style(std::move(style))
{
}

std::shared_ptr<ITransition> ToHomeTransitionController::BlackFade()
{
    return std::make_shared<FadeColorTransitionController>();
}

Stream<Unit> ToHomeTransitionController::Leave()
{
    // The callback is copied into the lambda, so this step doesn't need the controller to be
    // alive; an empty one is skipped. The Catch turns a failed load into a normal end, so that
    // Entry can still follow and lift the cover.
    return _style->Leave()
        .Then([onCovered = _onCovered](Unit) {
            if (onCovered) onCovered();
            return WaitAll(HomeSceneLoader::PreLoadHome());  // after the former things are gone, which it may share
        })
        .Catch([] { return ReturnUnit(); });
}

Stream<Unit> ToHomeTransitionController::Entry() { return EnterUnder(_style); }

}
