#pragma once

#include <vector>

namespace engine {

struct Type;

struct CurveKey {
    float time = 0;
    float value = 0;
    float inTangent = 0;  // slopes; an infinite one holds the value until the next key
    float outTangent = 0;
};

// A smooth line through keys that are sorted by time. Before the first and after the last key it holds their values.
struct Curve {
    std::vector<CurveKey> keys;

    float Evaluate(float time) const;  // 0 without keys
    float Length() const { return keys.empty() ? 0 : keys.back().time; }

    static void Describe(Type& type);  // records keep it as the list of its keys
};

}
