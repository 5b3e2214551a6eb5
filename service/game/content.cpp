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
       TakesLocalReceipts, TowerPrizes, LowestAppVersion, BannedPlayers, Balancers)
FIELDS(Resident, ID, Name, Level, Score, Characters)

namespace {

template<class T> T ReadSettings(const std::string& folder, const std::string& name)
{
    const auto path = folder + "/settings/" + name + ".json";
    return FromJson<T>(ReadFile(path), path);
}

struct Tutorial {
    std::string QuestID;
};
FIELDS(Tutorial, QuestID)

struct LocalStore {
    std::string Key;
};
FIELDS(LocalStore, Key)

}

Content::Content(const std::string& folder)
    : Settings(ReadSettings<GameSettings>(folder, "Services/GameServer")),
      Notices(ReadSettings<std::vector<Notice>>(folder, "Services/Information")),
      Residents(ReadSettings<std::vector<Resident>>(folder, "Services/Residents")),
      BannedWords(ReadSettings<std::vector<std::string>>(folder, "Services/BannedWords")),
      TutorialQuestID(ReadSettings<Tutorial>(folder, "Configurations/TutorialSettings").QuestID),
      LocalStoreKey(ReadSettings<LocalStore>(folder, "Configurations/LocalStore").Key)
{
    for (const auto& table : Models::AllTables()) {
        Tables.Read(table.Name, ReadFile(folder + "/tables/" + std::string(table.Name) + ".asset.json"));
    }
    std::ranges::stable_sort(Notices, std::ranges::greater{}, &Notice::StartDate);
    for (const auto& path : ListFiles(folder + "/settings/TitleData")) {
        TitleData[std::filesystem::path(path).stem()] = Trim(ReadFile(path));
    }
}

}
