#pragma once

#include <map>
#include <string>
#include <vector>

#include "tests/support/record.h"

// What is told of a run: a line for each piece of news, with the seconds since the run could be seen.
class RunDiary {
public:
    explicit RunDiary(const std::string& name) : _record(name) {}

    void TurnPage() { ++_frame; }  // before each frame
    int Frame() const { return _frame; }
    float Now() const { return static_cast<float>(_frame) / 60; }

    void Tell(const std::string& what);

private:
    Record _record;
    int _frame = -1;
};

// True when something is no longer what was known of it, which is then forgotten.
template<class T> bool IsNews(T& known, const T& now)
{
    if (known == now) return false;
    known = now;
    return true;
}

std::string Listed(const std::vector<std::string>& words);
std::string Listed(const std::map<std::string, int>& counts);
