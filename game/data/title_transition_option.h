#pragma once

#include "engine/core/fields.h"
#include "framework/names.h"

namespace Orvane {

ENUM(TitleRoll, Title = 0, TutorialComplete = 1, BatchDownload = 2)

// Why the title screen is entered.
struct TitleTransitionOption {
    Orvane::TitleRoll TitleRoll = {};
};

}
