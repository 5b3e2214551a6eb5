#pragma once

#include <string>

#include "tools/journey/hand.h"

// What somebody does without thinking about it.
namespace tools {

bool CloseMessage(Hand& hand);  // the next that he is told; false if there is none

// Page after page, for as many as there are.
void TapUntil(Hand& hand, const std::string& name, const std::string& until, double seconds);

// A run is played as a person of average skill does it. Another seed errs elsewhere. Now and then it is drawn.
struct RunToPlay {
    std::string until;
    double seconds = 600;
    std::uint64_t seed = 1;
    bool isDrawn = true;
};
void PlayRun(Hand& hand, const RunToPlay& run);

double MegabytesInUse();

}
