#pragma once

#include <initializer_list>
#include <vector>

#include "framework/app/behaviour.h"
#include "game/run/in_game_tutorial_type.h"

namespace engine {
class Animator;
class Rectangle;
}

namespace Orvane {

// Hands that make a gesture where it is asked for. Those beside the party go with it from lane to lane.
class TutorialHints : public BrindleBehaviour {
public:
    void Follow(const Ref<Entity>& party) { _party = party; }
    void Show(InGameTutorialType lesson);
    void Hide();

protected:
    void OnLateUpdate() override;

private:
    struct Gesture {
        const char* state;  // of the hands' animator
        Ref<Rectangle> at;
    };
    void Make(std::initializer_list<Gesture> gestures);
    void PointAtEnemies();

    std::vector<Ref<Animator>> Hands;
    Ref<Rectangle> JumpTapPoint, TopCharaTapPoint, BottomCharaTapPoint;
    Ref<Rectangle> PlayerFollower;  // the next three hang on it
    Ref<Rectangle> PlayerFollowerLeft, PlayerFollowerRight, PlayerFollowerLittleRight;
    Ref<Entity> EnemyArrowTemplate;

    Ref<Entity> _party;
    std::vector<Ref<Rectangle>> _places;  // of the hands that show
    std::vector<Ref<Entity>> _enemyArrows;
};

}
