#include "game/ingame/tutorial_hints.h"

#include <utility>

#include "engine/animation/animator.h"
#include "engine/scenery/camera_rig.h"
#include "engine/ui/rectangle.h"
#include "framework/assets/template_factory.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/motions/motion_controller_base.h"

namespace Orvane {

FIELDS(TutorialHints, Hands, JumpTapPoint, TopCharaTapPoint, BottomCharaTapPoint, PlayerFollower, PlayerFollowerLeft,
       PlayerFollowerRight, PlayerFollowerLittleRight, EnemyArrowTemplate)

namespace {

void Put(Rectangle& one, Vector2 screenPoint) { one.SetAnchoredPosition(one.Above()->ToLocal(screenPoint)); }

}

void TutorialHints::Show(InGameTutorialType lesson)
{
    Hide();
    switch (lesson) {
        using enum InGameTutorialType;
        case Attack:
            PointAtEnemies();
            [[fallthrough]];
        case LaneChange:
            return Make({{"IntervalLeft", PlayerFollowerLeft}, {"IntervalRight", PlayerFollowerRight}});
        case Jump:
            return Make({{"Tap", JumpTapPoint}});
        case Jump2:
            return Make({{"DoubleTap", JumpTapPoint}});
        case BossDash:
            return Make({{"Up", PlayerFollowerLittleRight}});
        case BossBrake:
            return Make({{"Down", PlayerFollowerLittleRight}});
        case BossShield:
            return Make({{"Tap", TopCharaTapPoint}, {"Tap", BottomCharaTapPoint}});
        default:
            return;
    }
}

void TutorialHints::Make(std::initializer_list<Gesture> gestures)
{
    for (const auto& [state, at] : gestures) {
        const auto& hand = Hands.at(_places.size());
        _places.push_back(at);
        hand->Self().SetActive(true);
        hand->Play(state);
    }
}

void TutorialHints::PointAtEnemies()
{
    for (const auto& enemy : EnemyManager::Instance().EnemyList()) {
        const auto figure = enemy->MotionController();
        if (!figure) continue;
        _enemyArrows.push_back(&TemplateFactory::Clone(*EnemyArrowTemplate, {.parent = &figure->Self()}));
    }
}

void TutorialHints::Hide()
{
    _places.clear();
    for (const auto& hand : Hands) hand->Self().SetActive(false);
    for (const auto& arrow : std::exchange(_enemyArrows, {})) {
        if (arrow) arrow->Destroy();
    }
}

void TutorialHints::OnLateUpdate()
{
    const auto eye = CameraBrain::Main();
    if (_places.empty() || !_party || !eye) return;
    const Vector3 party = eye->ToScreen(_party->place.WorldPosition());
    if (party.z > 0) Put(*PlayerFollower, {party.x, party.y});
    for (std::size_t i = 0; i < _places.size(); ++i) {
        Put(*Hands[i]->Get<Rectangle>(), _places[i]->ToScreen({}));
    }
}

}
