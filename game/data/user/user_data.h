#pragma once

#include <string>
#include <vector>

#include "engine/core/date_time.h"
#include "game/data/user/user_character.h"
#include "game/data/user/user_growth.h"
#include "game/data/user/user_items.h"
#include "game/data/user/user_mail.h"
#include "game/data/user/user_mission.h"
#include "game/data/user/user_party.h"
#include "game/data/user/user_pass.h"
#include "game/data/user/user_records.h"
#include "game/data/user/user_status.h"

namespace Orvane {

namespace Models {
ENUM(Platform, iOS = 1, Android = 2)  // as requests name it; title data numbers them the other way round
}

struct UserMetaData {
    Models::Platform Platform = {};
    std::string Nonce;  // goes with every later call
};

// Everything that the server keeps of a player.
struct UserData {
    UserMetaData MetaData;
    UserStatus Status;
    UserOrb Orb;
    UserTokenRecover TokenRecover;
    std::vector<OwnedCharacter> Characters;
    UserParty Parties;
    std::vector<UserMaterial> Materials;
    std::vector<UserTreasureHunter> TreHun;
    std::vector<UserBuyCount> BuyCounts;
    std::vector<UserPass> Passes;
    UserQuest Quest;
    UserScore Score;
    UserGacha Gacha;
    std::vector<UserMail> Mails;
    std::vector<UserMission> Missions;
    std::vector<UserGachaTicket> GachaTickets;
    std::vector<UserScoutTicket> ScoutTickets;
    UserLoginBonus LoginBonus;
    std::vector<UserCharacterGrowthBoard> GrowthBoards;
    UserBadge Badge;
    UserHomeStage HomeStage;
    DateTime CreationDate;
    DateTime LastLoginDate;

    // Who is logged in on this device. No service can ask that.
    const std::string& UserID() const;
    const std::string& Name() const;

    DateTime ParsedCreationDate() const;

    std::vector<UserMail> GetAvailableMails(DateTime now) const;      // in the server's order
    std::vector<std::string> GetNoticeableMails(DateTime now) const;  // the ids of the available ones not yet read

    const UserMaterial* GetMaterial(const std::string& itemID) const;
    void UpdateGrowthBoards();
};

}
