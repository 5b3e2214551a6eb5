#pragma once

#include "tests/told/run_diary.h"

// What a player reads and sees on the screen. When it has gone a line tells how long it was there, together with what
// came and went with it. What only flashed is counted.
class ScreenNews {
public:
    explicit ScreenNews(RunDiary& diary) : _diary(diary) {}

    void Look();
    void End();
    std::string Numbers() const;  // that stand there now

private:
    struct Sight {
        std::string what;
        float since = 0;
        bool isThere = true;
    };
    void See(std::int32_t who, const std::string& what);
    void Leave(const Sight& sight);
    void TellWhatHasGone();

    RunDiary& _diary;
    std::map<std::int32_t, Sight> _sights;
    std::map<float, std::vector<std::string>> _gone;  // by when it came
    std::map<std::string, float> _told;               // groups, and when they were told
    std::map<std::string, int> _flashes;
};
