#pragma once

namespace Orvane {

// What a run leaves for the screens behind it.
struct QuestResultParams {
    bool IsClear = false;
};

}
