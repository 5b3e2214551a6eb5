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
    void Say(const std::string& characterID);  // until it is taken down; nothing, if he has no words
    void SayBriefly(const std::string& characterID);

private:
    Ref<Label> Words;
    SerialSubscription _ends;
};

}
