#pragma once

#include <set>

#include "game/data/master_types.h"
#include "game/enemies/ai/behaviour_state.h"
#include "tests/told/run_diary.h"
#include "tests/told/state_news.h"

namespace Orvane {
class BossCustomizableBehaviour;
class EnemyController;
}

// Who comes, what he suffers, and how he goes.
class EnemyNews {
public:
    explicit EnemyNews(RunDiary& diary) : _diary(diary) {}

    void Look();

private:
    struct Enemy {
        std::string name;
        int life = 0;
        bool isFirst = false;  // of its kind: its life is told, and that of the others would only say it again
        float at = 0;
        bool isThrownBack = false;
        float thrownFrom = 0;
        bool isThere = true;

        Orvane::BehaviourState state = Orvane::BehaviourState::None;
        Orvane::Models::Attributes attribute = Orvane::Models::Attributes::Nothing;
        int anger = 0;
        std::string shields;
    };
    void Look(const Orvane::EnemyController& enemy, Enemy& known);
    void Look(const Orvane::BossCustomizableBehaviour& boss, Enemy& known);

    RunDiary& _diary;
    std::map<std::int32_t, Enemy> _enemies;
    std::set<std::string> _met;
    StateNews _states{_diary};
};
