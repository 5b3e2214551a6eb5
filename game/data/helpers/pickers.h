#pragma once

#include "framework/names.h"

// Random indices that don't feel repetitive.
namespace Orvane {

// Never the one before.
class NonOverlappingRandom {
public:
    int Next(int min, int max);  // the maximum lies outside; a range of one value gives that value again

private:
    int _prevIndex = -1;
};

// The one before with a probability of its own; the others share the rest.
class RefrainOverlappingRandom {
public:
    RefrainOverlappingRandom(int indexCount, float refrainRatio) : _indexCount(indexCount), _refrainRatio(refrainRatio)
    {
    }
    int Draw();

private:
    int _indexCount;
    float _refrainRatio;
    int _prevIndex = -1;
};

}
