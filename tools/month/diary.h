#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace tools {

struct Day {
    int runs = 0;
    int won = 0;
    int quests = 0;   // that he has won so far
    int story = 0;    // those of them that belong to the story
    int player = 0;   // his own level
    float level = 0;  // of his party, on average
    int power = 0;    // of his party
};

// What came in and went out of one thing in all the time, how much of it came without a run, and what his heroes'
// boards still ask for at its end.
struct Flow {
    std::int64_t in = 0, still = 0, used = 0, left = 0, wanted = 0;
};

// What a quest of the story asked of him. A day on which it was the next one from the start, and still is at its end,
// was spent in vain: it was closed to who had his own level, his party was too weak for it, or he lost.
struct Hurdle {
    int runs = 0;
    int won = 0;  // the day on which it was won; 0 for not yet
    int closed = 0, weak = 0, lost = 0;
    int Vain() const { return closed + weak + lost; }
};

// What somebody writes down of his days with the game.
struct Diary {
    std::vector<Day> days;
    std::map<std::string, Flow> goods;    // by their names
    std::map<std::string, Hurdle> story;  // by the quests' ids
};

}
