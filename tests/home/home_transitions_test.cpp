/*
 * Waits for the title, then goes to Home through ToHomeTransitionController, once with a course
 * that can't be loaded and once with the content as it is. Both tests end by checking that no iris
 * is left over the screen.
 */
#include "game/home/home_transitions.h"

#include "game/home/course/home_course_editor.h"
#include "game/ui/fade_controller.h"
#include "tests/title/way_in.h"

using namespace Orvane;

TEST_F(WayIn, ComesFromARunToTheTitleIfTheHomeCourseFails)
{
    Start(ContentWith("scenes/HomeCourseEditor.json", std::nullopt));
    stage->hand.WaitFor("TapToStart", 20);
    stage->Pass(1s);
    SceneTransitionController::Transition(
        "Home", std::make_shared<ToHomeTransitionController>(Function<void()>(),
                                                             std::make_shared<FadeAnimationTransitionController>()))
        .Subscribe()
        .AddTo(*stage);
    Read("ホームの読み込みに失敗しました");
    stage->hand.Tap("TapToStart", 20);
    EXPECT_FALSE(FadeController::Instance().IsActiveIris());
}

TEST_F(WayIn, ComesHomeFromARunBehindAnyStyle)
{
    Start();
    stage->hand.WaitFor("TapToStart", 20);
    stage->Pass(1s);
    auto& fades = FadeController::Instance();
    bool wasCovered = false;
    const auto comeHome = [&] {
        // The iris is noted when the controller calls back, since it is open again once the
        // transition is over and nothing would then show that it had covered the change.
        return SceneTransitionController::Transition(
            "Home",
            std::make_shared<ToHomeTransitionController>([&] { wasCovered = fades.IsActiveIris(); },
                                                         std::make_shared<FadeAnimationTransitionController>()));
    };
    stage->Run(comeHome());
    EXPECT_TRUE(wasCovered);
    EXPECT_FALSE(fades.IsActiveIris());
    EXPECT_TRUE(stage->World().Find<HomeCourseEditor>());
}
