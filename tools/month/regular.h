#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "tools/month/diary.h"

namespace tools {

// Somebody who comes back every day. He needs no money and makes the best of what he gets: he takes what waits for him,
// draws, exchanges, raises the three best of his heroes, and runs what comes next in the story, or else what is new.
// Who loses tries again, the same evening and the next. The services are the real ones, and so are his runs: what he
// can do tomorrow is what he has earned today.
struct Habits {
    std::string skill = "average";  // of his hands, as a RunnerSkill names it
    std::vector<int> hours{20};     // of the day at which he plays
    int runs = 3;                   // each time
    std::uint64_t seed = 1;
};

Diary Live(const Habits& habits, int days);

}
