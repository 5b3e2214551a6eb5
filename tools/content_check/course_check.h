#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/object/entity.h"
#include "framework/names.h"

// How hard a block of the course is, and what is unfair about it. The points come from watching three skills of hands
// play hundreds of blocks: D points cost a child D / 40 hits or falls, somebody average D / 110.
namespace Orvane {

class ContentTables;

struct BlockJudgement {
    float points = 0;
    std::vector<std::string> unfair;
    bool hasDoor = false;
    std::set<std::string> enemies;  // that can stand there and leave something behind
};
BlockJudgement JudgeBlock(const Entity& block, const ContentTables& tables);

}
