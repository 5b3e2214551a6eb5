/*
 * Keeps in the preferences the mission IDs last told and a flag for each category with new ones.
 * CheckNewMission compares a fresh list with the stored one, raises flags and then stores the
 * fresh list; a flag stays until SetCategoryFlagDown deletes it. The presence of the key is the
 * flag, and the value written is not read.
 */
#include "game/home/mission_unread.h"

#include <algorithm>

#include "engine/app/preferences.h"
#include "engine/core/exception.h"
#include "game/data/master_loader.h"
#include "game/data/models/mission.h"

namespace Orvane::MissionSaveUnreadCategory {

namespace {

constexpr const char* SavedMissionID = "SavedMissionID";

struct MissionIDJson {
    std::vector<std::string> MissionIDs;
};
FIELDS(MissionIDJson, MissionIDs)

// The categories from the first on; the missions of events have none.
constexpr const char* Keys[] = {"DailyMission", "WeeklyMission",   "AchievementMission",
                                "EventMission", "CampaignMission", "LimitedCampaign"};

const char* KeyOf(Models::MissionType type)
{
    // Values count from 1: 1 gives the first key and 6 the last, while 0 or 7 gives null, which
    // the callers take as a category without a flag.
    const int place = static_cast<int>(type) - 1;
    return place >= 0 && place < static_cast<int>(std::size(Keys)) ? Keys[place] : nullptr;
}

std::vector<std::string> SeenMissions()
{
    try {
        const auto text = PlainPreferences().GetString(SavedMissionID);
        if (!text.empty()) return FromJson<MissionIDJson>(text, SavedMissionID).MissionIDs;
    } catch (const FormatException&) {
        // All count as new then.
    }
    return {};
}

}

void CheckNewMission(const std::vector<std::string>& newMissionList)
{
    // Read before the new list is saved below, or each mission would look seen.
    const auto seen = SeenMissions();
    const auto catalogue = MasterLoader::GetMaster<Models::MissionCatalogue>("MISCatalogue");
    for (const auto& id : newMissionList) {
        if (!catalogue || std::ranges::count(seen, id) > 0) continue;
        if (const auto mission = catalogue->Missions.Find(id)) SetCategotyFlag(mission->MissionType);
    }
    // The list is replaced, not merged, so a mission that drops out and returns later counts as
    // new again.
    PlainPreferences().Set(SavedMissionID, Json(ToJson(MissionIDJson{newMissionList})));
}

bool IsCategoryNew(Models::MissionType type)
{
    const char* key = KeyOf(type);
    return key && PlainPreferences().Has(key);
}

bool HasNewCategoty()
{
    return std::ranges::any_of(Keys, [](const char* key) { return PlainPreferences().Has(key); });
}

void SetCategotyFlag(Models::MissionType type)
{
    if (const char* key = KeyOf(type)) PlainPreferences().Set(key, 1);
}

void SetCategoryFlagDown(Models::MissionType type)
{
    if (const char* key = KeyOf(type)) PlainPreferences().Delete(key);
}

}
