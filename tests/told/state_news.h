#pragma once

#include "tests/told/run_diary.h"

namespace Orvane {
class IStatusesManager;
class State;
}

// The states of parties and enemies: whom each of them helps or harms, how much and how long.
class StateNews {
public:
    explicit StateNews(RunDiary& diary) : _diary(diary) {}

    void Look(const Orvane::IStatusesManager& group, const std::string& who);

private:
    struct Known {
        std::string text;
        float value = 0;
        std::weak_ptr<Orvane::State> state;
    };

    RunDiary& _diary;
    std::map<const Orvane::State*, Known> _states;
    engine::Life _life;
};
