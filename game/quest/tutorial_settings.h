#pragma once

#include <string>

namespace Orvane::TutorialSettings {

const std::string& GetQuestID();  // the quest of a new player's first run, which is never offered again

}
