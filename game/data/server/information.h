#pragma once

#include "game/data/information_type.h"
#include "game/data/scene_type.h"
#include "game/data/server/envelope.h"

// The notices that are shown in the game.
namespace Orvane::Server {

struct InformationTitleData {
    std::string ID;
    std::string Title;
    std::string ImageURL;
    Orvane::InformationType InformationType = {};
    DateTime StartDate;
};

struct GetInformationListRequest {
    std::string InformationID;  // the last one known; empty for the first page
};
struct GetInformationListResponse : FromServer {
    std::vector<InformationTitleData> InformationTitles;
};

struct GetInformationDetailRequest {
    std::string InformationID;
};
struct GetInformationDetailResponse : FromServer {
    std::string Title;
    std::string Body;
    Orvane::InformationType InformationType = {};
    DateTime StartDate;
    Orvane::SceneType SceneType = {};
    std::string SceneParameter;
};

}
