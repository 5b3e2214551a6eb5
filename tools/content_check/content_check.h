#pragma once

#include <string>
#include <vector>

// Finds what is wrong in the game's content before a player does.
namespace Orvane {

struct ContentFault {
    std::string File;
    std::string Row;  // its ID, or its place
    std::string Column;
    std::string Message;

    std::string Text() const;  // "tables/QSTCatalogue.asset.json, QST1001002, StageID: there is no STG1001009 in STG"
};

// Of a folder like content/. A table that isn't there is no fault, but what leads to it is.
std::vector<ContentFault> CheckContent(const std::string& folder);

}
