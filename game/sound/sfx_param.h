#pragma once

#include <string>

#include "engine/rx/subscription.h"
#include "framework/names.h"

namespace Orvane {

// The sound of an action: what plays, and how long after the action begins.
struct SFXParam {
    std::string SFXFileName;  // blank: none
    float DelayTime = 0;
};

void PlaySFX(const SFXParam& param, Life& actor);  // nothing plays if the actor ends before

}
