/*
 * Rebuilds the mission and season pass lists that the menus show and answers questions about
 * badges, tiers and medals. The two Overwrite functions pair the player's records with master
 * rows, put the pairs into gv's shared lists and store the plain records in CurrentUser.
 * ShouldShowBadge and the medal count read that same state, so they tell what was true at the last
 * overwrite. The tier functions work on the pass they are given and leave the arithmetic to Rules.
 */
#include "game/state/progress.h"

#include <algorithm>

#include "engine/core/log.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_loader.h"
#include "game/data/mission_data.h"
#include "game/data/models/event.h"
#include "game/data/models/mission.h"
#include "game/data/models/season_pass.h"
#include "game/home/mission_unread.h"
#include "game/rules/pass_tiers.h"
#include "game/shop/gacha_helper.h"
#include "game/shop/season_pass_data.h"
#include "game/shop/shop_helper.h"
#include "game/state/gv.h"

namespace Orvane::EtcHelper {

void OverwriteNewMission(const std::vector<UserMission>& missions)
{
    auto& state = gv::Instance();
    const auto master = MasterLoader::GetMaster<Models::MissionCatalogue>("MISCatalogue");

    state.Missions.clear();
    std::vector<std::string> all;
    for (const auto& mission : missions) {
        // Taken before anything is filtered, so the unread check at the end also gets locked
        // missions and those without a row.
        all.push_back(mission.ID);
        if (!IsShowMission(mission)) continue;
        const auto row = master ? master->Missions.Find(mission.ID) : nullptr;
        // Without the catalogue, row is null for each mission, so the shown list ends up empty and
        // each unlocked mission is logged.
        if (row) {
            state.Missions.push_back(std::make_shared<MissionData>(mission, row));
        } else {
            LogWarning("The mission " + mission.ID + " is left out: it has no master row.");
        }
    }
    // Highest priority first, and equal ones stay in the order they came in: priorities 1, 3, 3
    // give the second, the third, then the first.
    std::ranges::stable_sort(state.Missions, std::greater(), [](const auto& m) { return m->MissionMaster->Priority; });

    std::vector<std::string> shown;
    for (const auto& mission : state.Missions) shown.push_back(mission->UserMission.ID);
    // The badge data follows the visible list only, while CurrentUser below keeps all records,
    // locked ones too.
    state.BadgeStateSaveData.UpdateData(BadgeType::Mission, shown);
    state.CurrentUser.Missions = missions;
    MissionSaveUnreadCategory::CheckNewMission(all);
}

void OverwriteNewSeasonPass(const std::vector<UserPass>& passes)
{
    auto& state = gv::Instance();
    const auto now = OrvaneDateTime::Now();

    state.SeasonPasses.clear();
    if (const auto master = MasterLoader::GetMaster<Models::SeasonPassCatalogue>("SEPCatalogue")) {
        for (const auto& row : master->SeasonPasses) {
            // Both ends belong to the period: a pass is still kept at exactly its StartDate or
            // EndDate.
            if (now < row->StartDate || row->EndDate < now) continue;
            const auto found = std::ranges::find(passes, row->ID, &UserPass::ID);
            // A running pass that the player has no record of is still shown, with this empty
            // record that has nothing received in its three positions.
            const UserPass unknown{.ID = row->ID, .ReceivedTierPosition = {0, 0, 0}};
            state.SeasonPasses.push_back(
                std::make_shared<SeasonPassData>(found == passes.end() ? unknown : *found, row));
        }
    }
    // The records are kept even for passes that are not running or when there is no catalogue.
    state.CurrentUser.Passes = passes;
}

bool CanGrowth(const UserCharacter& userCharacter, const UserData& userData)
{
    return userData.Badge.CanReleasePanel(userCharacter.ID) || userData.Badge.CanGrowth(userCharacter.ID);
}

bool ShouldShowBadge(BadgeType badgeType)
{
    const auto& state = gv::Instance();
    switch (badgeType) {
        case BadgeType::SeasonPass: {
            // Only the pass of the Normal type can light this badge; without one the answer is
            // false.
            const auto pass = state.GetSeasonPassByType(Models::SeasonPassType::Normal);
            return pass && Rules::HasRewardToTake(pass->UserSeasonPass);
        }
        case BadgeType::Mission:
            // Either an unread category or a cleared mission within its time is enough. The time
            // is read once, so all missions are judged at the same moment.
            return MissionSaveUnreadCategory::HasNewCategoty() ||
                   std::ranges::any_of(state.Missions, [now = OrvaneDateTime::Now()](const auto& mission) {
                       return mission->UserMission.MissionStatus() == MissionState::Cleared &&
                              mission->IsAvailableTime(now);
                   });
        case BadgeType::Mail:
            return !state.CurrentUser.GetNoticeableMails(OrvaneDateTime::Now()).empty();
        case BadgeType::Character:
            return state.CurrentUser.Badge.IsActiveHomeCharaBadge();
        case BadgeType::Gacha:
            return GachaHelper::GotNewGacha() || GachaHelper::ExistsDrawFreeGacha();
        case BadgeType::Shop:
            return ShopHelper::ShouldShowBadgeForHome();
        case BadgeType::Notification:
            return false;
    }
    return false;
}

bool IsSeasonPassNotRepeatable(const SeasonPassData& pass) { return pass.SeasonPassMaster->Tiers.RepeatPoint == 0; }

int GetCurrentTierTotalNeededPoint(const SeasonPassData& pass, int tier)
{
    return Rules::PointsToTier(pass.SeasonPassMaster->Tiers, tier);
}

int GetCurrentTierNeededPoint(const SeasonPassData& pass)
{
    return Rules::PointsOfCurrentTier(pass.SeasonPassMaster->Tiers, pass.UserSeasonPass);
}

int GetCurrentTierOwnedPoint(const SeasonPassData& pass)
{
    return Rules::PointsInCurrentTier(pass.SeasonPassMaster->Tiers, pass.UserSeasonPass);
}

int GetCurrentTreasureMedalCount()
{
    const auto& state = gv::Instance();
    const auto& event = state.CurrentEvent;
    // This check comes first because the medal's item ID is taken from the event's treasure hunter
    // part. A player without an entry for that item has 0 medals.
    if (!event || event->EventType != Models::GameEventType::TreasureHunter) return 0;
    const auto& items = state.CurrentUser.TreHun;
    const auto found = std::ranges::find(items, event->TreasureHunterEvent.TreasureMedalItemID, &UserCount::ID);
    return found == items.end() ? 0 : found->Count;
}

}
