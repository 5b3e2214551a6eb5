#pragma once

#include <string>

namespace Orvane::Models {

// What can be asked for by type and key. A model never changes once it is made.
struct MasterObject {
    std::string MasterName;  // the key: the row's id, or the name of the table that the model stands for
    std::string ID;          // the row's id; empty where the model stands for a whole table
};

}
