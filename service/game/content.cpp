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
FIELDS(GameSettings, StartCharacters, PartyName, PartyCount, StartGift, IsTutorialSkipped, ItemLimit, PurseLimit,
       MailDays, LowestAppVersion, BannedPlayers)

namespace {

template<class T> T ReadSettings(const std::string& folder, const std::string& name)
{
    const auto path = folder + "/settings/Services/" + name + ".json";
    return FromJson<T>(ReadFile(path), path);
}

}

Content::Content(const std::string& folder)
    : Settings(ReadSettings<GameSettings>(folder, "GameServer")),
      Notices(ReadSettings<std::vector<Notice>>(folder, "Information")),
      BannedWords(ReadSettings<std::vector<std::string>>(folder, "BannedWords"))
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
