/*
 * Holds the messages that edit a party and make characters grow. The growth replies build on each
 * other: EvolveResponse has what they share, StrengthenResponse adds missions and the badge, and
 * ReleasePanelResponse adds mails and orbs to that. Burst uses the types of Evolve as they are.
 */
#pragma once

#include "game/data/server/user_parts.h"

// Parties and the growth of characters.
namespace Orvane::Server {

struct EditRequest {
    UserParty NewSettings;
};
struct EditResponse : FromServer {
    Parts<UserMission> Missions;
};

struct ConsumeItem {
    std::string ItemID;
    int Count = 0;
};

struct EvolveRequest {
    std::string CharacterID;
};
struct EvolveResponse : FromServer {
    Part<UserStatus> Status;
    Parts<OwnedCharacter> Characters;
    Parts<UserMaterial> Materials;
};

using BurstRequest = EvolveRequest;
using BurstResponse = EvolveResponse;

struct StrengthenRequest {
    std::string CharacterID;
    std::vector<ConsumeItem> ConsumeItems;
};
struct StrengthenResponse : EvolveResponse {
    Parts<UserMission> Missions;
    Part<UserBadge> Badge;
};

ENUM(StrengthenSkillType, Action = 0, Passive1 = 1, Passive2 = 2, Passive3 = 3, Special = 4)

struct StrengthenForSkillRequest {
    std::string CharacterID;
    // Left unset it is 0, which is Action; there is no value for no choice.
    Server::StrengthenSkillType StrengthenSkillType = {};
};
// Derives from EvolveResponse and not from StrengthenResponse, as it has no Badge.
struct StrengthenForSkillResponse : EvolveResponse {
    Parts<UserMission> Missions;
};

struct ReleasePanelRequest {
    std::string CharacterID;
    std::vector<std::string> ReleasePanelIDs;
};
struct ReleasePanelResponse : StrengthenResponse {
    Parts<UserMail> Mails;
    Part<UserOrb> Orb;
};

}
