#pragma once

#include "framework/records/record_object.h"
#include "game/data/tables/rows.h"

namespace Orvane::Models {

// IGT: what the first run tells the player. The numbers go up by one from row to row.
struct InGameTutorialData {
    int No = 0;
    std::string Description;
    int DisplayFrameCount = 0;
    bool Pause = false;  // until the player closes the message
    std::string Praise;  // for whoever has done it
};
struct InGameTutorial : Host::RecordObject {
    Rows<InGameTutorialData, &InGameTutorialData::No> InGameTutorials;
};

}
