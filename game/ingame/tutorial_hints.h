#pragma once

#include <optional>
#include <string>
#include <vector>

#include "framework/app/behaviour.h"
#include "game/run/in_game_events.h"
#include "game/run/in_game_tutorial_type.h"

namespace engine {
class Animator;
class Rectangle;
}

namespace Orvane {

class PlayerController;
class RingWords;

// Hands that make a gesture where it is asked for. Those beside the party go with it from lane to lane.
class TutorialHints : public BrindleBehaviour {
public:
    static constexpr float TimeOfAFriend = 1.5f;  // seconds, for which a hand shows him: one after the other

    void Follow(PlayerController& party);
    void Show(InGameTutorialType lesson);
    void Hide();
    // Step by step, while no lesson shows anything else.
    void LeadToShields(bool leads);
    void LeadOffRed(bool leads) { _leadsOffRed = leads; }
    void PointAtFriends(bool points) { _pointsAtFriends = points; }  // before a boss, until he has tried it
    void RestFor(double seconds);

protected:
    void OnLateUpdate() override;

private:
    using Direction = InGameEvents::InputDirection;
    struct Gesture {
        std::string state;  // of the hands' animator
        Ref<Rectangle> at;
        bool operator==(const Gesture&) const = default;
    };
    std::vector<Gesture> Wanted();
    bool IsTimeToLeap() const;
    bool ShowsFriends() const;
    Gesture AtFriend();
    std::vector<Gesture> NextInFight();
    std::vector<Gesture> Towards(std::optional<Direction> way);
    void Make(const std::vector<Gesture>& gestures);
    void PointAtEnemies();
    void PointAtShield();

    std::vector<Ref<Animator>> Hands;
    Ref<Rectangle> JumpTapPoint, TopCharaTapPoint, BottomCharaTapPoint;
    Ref<Rectangle> PlayerFollower;  // the next three hang on it
    Ref<Rectangle> PlayerFollowerLeft, PlayerFollowerRight, PlayerFollowerLittleRight;
    Ref<Entity> EnemyArrowTemplate, ShieldArrowTemplate;

    Ref<PlayerController> _party;
    Ref<RingWords> _ringWords;
    InGameTutorialType _lesson{};
    bool _isShown = false;
    double _shownSince = 0;  // on the game's clock
    int _leader = 0;         // who led then
    bool _pointsAtFriends = true;
    double _restsUntil = 0;  // on the game's clock
    bool _leadsToShields = false, _leadsOffRed = false;
    std::vector<Gesture> _gestures;  // that the hands make
    std::vector<Ref<Entity>> _enemyArrows;
    Ref<Entity> _shieldArrow;
};

}
