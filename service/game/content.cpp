/*
 * Loads the content from one folder: settings as JSON below "settings", tables below "tables". The
 * constructor reads everything in one go and then puts the notices in order. The game settings can
 * also be located and read alone, without loading the rest again.
 */
#include "service/game/content.h"

#include <algorithm>
#include <filesystem>

#include "engine/core/files.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "game/data/tables/table.h"

namespace service {

FIELDS(Gift, Subject, Body, Attachments)
FIELDS(Notice, ID, Title, ImageURL, InformationType, StartDate, Body, SceneType, SceneParameter)
FIELDS(RankingPrize, Ranking, LowestRank, Attachments)
FIELDS(GameSettings, StartCharacters, PartyName, PartyCount, StartGift, HasResidents, ItemLimit, PurseLimit, MailDays,
       TakesLocalReceipts, TowerPrizes, IsInMaintenance, LowestAppVersion, BannedPlayers, Balancers)
FIELDS(Resident, ID, Name, Level, Score, Characters)

namespace {

constexpr const char* gameServer = "Services/GameServer";

// The name may contain subfolders: "data" and "Services/Residents" give
// "data/settings/Services/Residents.json".
std::string FileOf(const std::string& folder, const std::string& name)
{
    return folder + "/settings/" + name + ".json";
}

template<class T> T ReadSettings(const std::string& folder, const std::string& name)
{
    const auto path = FileOf(folder, name);
    return FromJson<T>(ReadFile(path), path);
}

// Only a wrapper for reading: the constructor takes the one field out and drops the rest.
struct Tutorial {
    std::string QuestID;
};
FIELDS(Tutorial, QuestID)

struct LocalStore {
    std::string Key;
};
FIELDS(LocalStore, Key)

}

std::string GameSettingsFile(const std::string& folder) { return FileOf(folder, gameServer); }
GameSettings ReadGameSettings(const std::string& folder) { return ReadSettings<GameSettings>(folder, gameServer); }

// Members are initialised in the order in which the struct declares them, whatever the order here.
// No initialiser may therefore rely on a member declared after its own.
Content::Content(const std::string& folder)
    : Settings(ReadGameSettings(folder)),
      Notices(ReadSettings<std::vector<Notice>>(folder, "Services/Information")),
      Residents(ReadSettings<std::vector<Resident>>(folder, "Services/Residents")),
      BannedWords(ReadSettings<std::vector<std::string>>(folder, "Services/BannedWords")),
      TutorialQuestID(ReadSettings<Tutorial>(folder, "Configurations/TutorialSettings").QuestID),
      LocalStoreKey(ReadSettings<LocalStore>(folder, "Configurations/LocalStore").Key)
{
    for (const auto& table : Models::AllTables()) {
        Tables.Read(table.Name, ReadFile(folder + "/tables/" + std::string(table.Name) + ".asset.json"));
    }
    // Stable, so notices with the same start date keep the order they have in their file.
    std::ranges::stable_sort(Notices, std::ranges::greater{}, &Notice::StartDate);
    for (const auto& path : ListFiles(folder + "/settings/TitleData")) {
        // The key is the file's name without folder and extension: "TitleData/News.json" is kept
        // as "News". Of two files that differ only in extension, the one listed later wins.
        TitleData[std::filesystem::path(path).stem()] = Trim(ReadFile(path));
    }
}

}
