#include "game/ui/home_transitions.h"

#include "engine/core/log.h"
#include "engine/object/template.h"
#include "engine/rx/combine.h"
#include "game/home/home_course_editor.h"
#include "game/home/home_scene_loader.h"
#include "game/ui/fade_controller.h"
#include "game/ui/message_box.h"
#include "game/ui/resource_load_view.h"

namespace Orvane {

namespace {

constexpr const char* courseScene = "HomeCourseEditor";

Flow<Ref<HomeCourseEditor>> ShowCourse()
{
    co_await NextFrame();
    const auto course = LoadSceneFile(courseScene, LoadMode::Additive).Find<HomeCourseEditor>();
    co_await course->Show();
    co_await NextFrame();
    co_return course;
}

// None if it failed; the player is at the title then, still under cover.
Flow<Ref<HomeCourseEditor>> ShowCourseOrTitle()
{
    std::exception_ptr failure;
    try {
        co_return co_await ShowCourse();
    } catch (...) {
        failure = std::current_exception();
    }
    LogError("ホームシーン読み込みエラー", failure);
    co_await MessageBox::Confirm("エラー", "ホームの読み込みに失敗しました。\nタイトルに戻ります。");
    co_await SceneController::LoadSceneAsync("Title");
    co_return Ref<HomeCourseEditor>();
}

Flow<Unit> EnterUnder(std::shared_ptr<ITransition> style, bool runsCourse)
{
    const auto course = co_await ShowCourseOrTitle();
    co_await style->Entry();
    if (course) course->SetEnable(runsCourse);
}

}

bool IsHomeCourseThere() { return World::Current().FindScene(courseScene); }
Stream<Unit> ShowHomeCourse()
{
    return Defer(&ShowCourse).ToUnit();
}

TitleToHomeTransition::TitleToHomeTransition()
{
    ResourceLoadView::Instance().SetLoadList(HomeSceneLoader::PreLoadHome());
}

Stream<Unit> TitleToHomeTransition::Leave() { return ResourceLoadView::Instance().Leave(); }
Stream<Unit> TitleToHomeTransition::Entry() { return EnterUnder(ResourceLoadView::AsTransition(), true); }

ToHomeTransitionController::ToHomeTransitionController(Function<void()> onCovered, std::shared_ptr<ITransition> style,
                                                       bool runsCourse)
    : _onCovered(std::move(onCovered)), _style(std::move(style)), _runsCourse(runsCourse)
{
}

std::shared_ptr<ITransition> ToHomeTransitionController::BlackFade()
{
    return std::make_shared<FadeColorTransitionController>();
}

Stream<Unit> ToHomeTransitionController::Leave()
{
    return _style->Leave()
        .Then([onCovered = _onCovered](Unit) {
            if (onCovered) onCovered();
            return WaitAll(HomeSceneLoader::PreLoadHome());  // after the former things are gone, which it may share
        })
        .Catch([] { return ReturnUnit(); });
}

Stream<Unit> ToHomeTransitionController::Entry() { return EnterUnder(_style, _runsCourse); }

}
