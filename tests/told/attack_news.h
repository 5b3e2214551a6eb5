#pragma once

#include "tests/told/run_diary.h"

// Where the ground turns red, and what strikes there. What came and went together is told in one line when it is over:
// the lanes for each stretch of ground, counted from the pace maker.
class AttackNews {
public:
    explicit AttackNews(RunDiary& diary) : _diary(diary) {}

    void Look();

private:
    struct Patch {
        std::string name, lanes;
        float since = 0;
        float near = 0, far = 0;  // at first
        float end = 0;            // where its near end is now
        int seen = 0;
    };
    void LookAtMarks(float base);
    void LookAtWeapons(float base);
    void See(std::int32_t id, Patch patch);
    void TellWhatIsOver();

    RunDiary& _diary;
    std::map<std::int32_t, Patch> _patches;
};
