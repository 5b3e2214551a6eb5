#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/data/user/user_data.h"
#include "game/data/user/user_follow.h"
#include "service/names.h"
#include "service/store/database.h"

namespace service {

// A run that has begun and of which nothing was heard yet.
struct RunTicket {
    std::string ID;  // of the request that began it
    std::string QuestID;
    bool IsPaid = false;
    DateTime Since;
    std::vector<std::string> Party;  // who runs, the leader first
    std::string LentCharacterID;
    std::optional<DateTime> Until{};  // when the next one began
};

// How the last run ended. A device that didn't get the answer, and then asks under a new id, finds it here.
struct FinishedRun {
    std::string ID;  // as the ticket's
    std::string Function;
    std::string Reply;
};

// What a gacha gave. Whoever asks for the same draw again gets the same characters and pays nothing.
struct FinishedDraw {
    std::string Function;
    std::string GachaID;
    std::string UniqueID;
    DateTime Time;
    std::vector<std::string> Draw;
    std::vector<std::string> Duplicate;
};

// What the server remembers of a player and shows to nobody.
struct PlayerNotes {
    DateTime LastCall;  // in game time
    std::optional<RunTicket> Run;
    std::vector<RunTicket> FormerRuns;  // may still be told of: a device keeps them while it finds nobody to tell
    bool HasStartGift = false;
    DateTime LastPrizes;                  // until then he has those of the towers' rankings
    std::vector<std::string> PaidTowers;  // events of which he had them before there was that date; nobody adds any
    DateTime PaidCoinFinds;               // of his heroes' strolls, up to then
    DateTime PaidItemFinds;
    std::vector<OwnedCharacter> LeftTheGame;  // whose master rows are gone; they come back with them
};

struct Player : UserData {
    std::string ID;
    PlayerNotes Notes;
    FinishedRun LastRun;
    std::vector<FinishedDraw> LastDraws;    // of one day
    std::vector<UserMission> PastMissions;  // they come back if the clock was wrong
    std::vector<UserRouletteBingo> RouletteBingos;

private:
    friend class PlayerStore;
    std::vector<std::string> _stored;  // what the file holds of each field
};

// Another player as a row of a list shows him. It is read as a UserFollowData, of whose characters it has the ids
// alone: lists may be long.
struct FollowRow {
    struct Face {
        std::string ID;
    };

    Orvane::UserFollow UserFollow;
    DateTime UpdateDate;
    std::string EntryQuestID;
    std::vector<std::shared_ptr<Face>> AssistCharacter;  // two
};

// The players in the file, each in parts, so that a call writes only what it has changed.
class PlayerStore {
public:
    explicit PlayerStore(Database& database);

    std::optional<Player> Load(const std::string& id);
    void Add(Player& player);
    void Save(Player& player);

    // The session that a nonce belongs to. Only its digest is kept.
    std::string FindByNonce(std::string_view nonce);
    void SetNonce(const std::string& id, std::string_view nonce);

    // What others see: the two favourites, the quest that he is in and when he was last there.
    std::optional<UserFollowData> Show(const std::string& id);

    bool Follow(const std::string& player, const std::string& followed, DateTime now);  // false if he did already
    void Unfollow(const std::string& player, const std::string& followed);
    bool IsFollowing(const std::string& player, const std::string& followed);
    std::size_t CountFollowedBy(const std::string& player);
    std::size_t CountFollowersOf(const std::string& player);
    std::vector<UserFollowData> FollowedBy(const std::string& player);  // the oldest first, as below
    std::vector<FollowRow> ListFollowedBy(const std::string& player);
    std::vector<FollowRow> ListFollowersOf(const std::string& player);

    // Some of those whom he doesn't follow, beginning behind any id and going round.
    std::vector<UserFollowData> Strangers(const std::string& player, std::string_view behind, int count);

private:
    std::size_t Count(std::string_view sql, const std::string& player);
    std::vector<FollowRow> List(const char* which, const std::string& player);

    Database& _database;
};

}
