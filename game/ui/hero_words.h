#pragma once

#include <string>

#include "framework/app/behaviour.h"

namespace engine {
class Label;
}

namespace Orvane {

// A hero's own words, in a bubble beside him: his voice alone would tell nobody what he says.
class HeroWords final : public BrindleBehaviour {
public:
    static constexpr double Read_Time = 3.5;  // seconds

    void Say(const std::string& characterID);  // as long as it is there; nothing, if he has no words
    void SayFor(const std::string& characterID, double seconds);

private:
    Ref<Label> Words;
    SerialSubscription _ends;
};

}
