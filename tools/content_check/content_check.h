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

// How hard each block of the course is: its points cost a child a fortieth of them in hits and falls.
struct BlockPoints {
    std::string Block;
    float Points = 0;
};

// Of a folder like content/. A table that isn't there is no fault, but what leads to it is.
std::vector<ContentFault> CheckContent(const std::string& folder);
std::vector<BlockPoints> JudgeContent(const std::string& folder);

}
