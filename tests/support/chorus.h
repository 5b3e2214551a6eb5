#pragma once

#include <string>
#include <vector>

#include "tests/support/record.h"

// What several tell at the same moment. Who tells the same is named together, and what they tell shares a line:
// "anna+ben: LV 1 > 2; G 50 > 60".
class Chorus {
public:
    void Add(const std::string& who, const std::string& what);
    void Tell(Record& record, const std::string& before = "  ");  // and begins anew

private:
    struct Part {
        std::string Who, What;
    };
    std::vector<Part> _parts;
};
