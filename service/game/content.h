#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/data/master_tables.h"
#include "game/data/server/events.h"
#include "game/data/server/information.h"
#include "service/names.h"

// What the services know of the game's content. Read once, it never changes.
namespace service {

struct Gift {
    std::string Subject;
    std::string Body;
    std::vector<AnyItem> Attachments;
};

struct Notice : Server::InformationTitleData {
    std::string Body;  // HTML
    Orvane::SceneType SceneType = {};
    std::string SceneParameter;
};

// For a place in a ranking of a trial tower.
struct RankingPrize {
    Server::RankingType Ranking = {};
    int LowestRank = 0;  // down to which it is given, from the better prize on
    std::vector<AnyItem> Attachments;
};

struct GameSettings {
    std::vector<std::string> StartCharacters;  // three, the avatar of new players first
    std::string PartyName;                     // "{0}" is its number
    int PartyCount = 0;                        // as many as the screens have tabs
    Gift StartGift;                            // for who has finished or skipped the tutorial
    bool HasResidents = false;                 // players of the services' own

    int ItemLimit = 0;   // how many of one kind a player can hold; what is more waits in the mail box
    int PurseLimit = 0;  // the same for coins and orbs
    int MailDays = 0;    // until a mail expires

    bool TakesLocalReceipts = false;        // of games on other machines; the game's own services always do
    std::vector<RankingPrize> TowerPrizes;  // the best first in each ranking; a picture in the game shows them

    // The operator's word. What he changes counts from the next request on.
    bool IsInMaintenance = false;
    std::string LowestAppVersion;
    std::vector<std::string> BannedPlayers;
    std::vector<std::string> Balancers;
};
std::string GameSettingsFile(const std::string& folder);
GameSettings ReadGameSettings(const std::string& folder);

// Somebody who is always there: he lends his first character, can be followed and stands in the rankings.
struct Resident {
    std::string ID;  // as an account has it
    std::string Name;
    int Level = 1;  // of all his characters
    int Score = 0;  // what he has made of each event
    std::vector<std::string> Characters;
};

struct Content {
    explicit Content(const std::string& folder);  // throws if a file is missing or damaged

    MasterTables Tables;
    GameSettings Settings;
    std::vector<Notice> Notices;  // the newest first
    std::vector<Resident> Residents;
    std::vector<std::string> BannedWords;
    std::map<std::string, std::string> TitleData;
    std::string TutorialQuestID;
    std::string LocalStoreKey;  // with which that store signs its receipts
};

}
