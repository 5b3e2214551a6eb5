/*
 * Loads the tables group by group under the loading overlay, then reads the player's login data
 * against them. Load runs its parts strictly in turn: ReadPlayer imports the tables and lets
 * FindEvents fill CurrentEvents, which IsRunning then consults to decide whether further event
 * tables are needed. Login bonuses and the selected quest come last. The results go into the
 * shared gv state, so callers get nothing back but the end of the flow.
 */
#include "game/title/game_data_load.h"

#include <algorithm>

#include "engine/app/preferences.h"
#include "engine/core/log.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/master_loader.h"
#include "game/data/models/event.h"
#include "game/data/models/home.h"
#include "game/data/models/quest.h"
#include "game/quest/quest_helper.h"
#include "game/shop/gacha_helper.h"
#include "game/state/gv.h"
#include "game/state/progress.h"
#include "game/ui/orvane_loading.h"

namespace Orvane::GameData {

namespace {

struct Step {
    const char* text;
    std::vector<std::string> tables;
};

// Built on the first call and shared from then on. The order of the entries is the order of
// loading.
const std::vector<Step>& Steps()
{
    static const std::vector<Step> steps = {
        {"キャラクターデータ読み込み中", {"CHR", "SKL", "GIG", "GRW", "ITM", "CHV"}},
        {"敵データ読み込み中", {"EMY", "ESK", "ESP", "BEN"}},
        {"ステージデータ読み込み中", {"STG", "SCT", "BLK", "SCR"}},
        {"クエストデータ読み込み中", {"QST", "QRW", "QRD", "QCT", "QMI", "THM", "MLB"}},
        {"育成ボードデータ読み込み中", {"CGB", "CGM", "CGR"}},
        {"ホームデータ読み込み中", {"HBN", "LAN", "LGB", "LBR"}},
        {"Shopデータ読み込み中", {"SHP", "SPT", "SPC", "SPD"}},
        {"イベントデータ読み込み中", {"EVN", "BBE", "BBC", "CHE", "THE"}},
        {"ミッションデータ読み込み中", {"MIS", "MSC", "MRD"}},
        {"ランナーパスデータ読み込み中", {"SEP", "SED"}},
        {"ガチャデータ読み込み中", {"GAH", "GAT"}},
        {"データ読み込み中", {"TIP", "GPG"}},
    };
    return steps;
}

// Takes the step by value, so the coroutine holds its own table names while it waits.
Flow<Unit> LoadStep(Step step)
{
    OrvaneLoading::SetContentString(step.text);
    co_await MasterHelper::LoadTables(step.tables);
}

void UpdateCharacterBadges()
{
    auto& state = gv::Instance();
    std::vector<std::string> growing;
    for (const auto& character : state.GetUserCharacters()) {
        if (EtcHelper::CanGrowth(*character, state.CurrentUser)) growing.push_back(character->ID);
    }
    // The full list is handed over even when it is empty, so the badge data also hears that no
    // character can grow.
    state.BadgeStateSaveData.UpdateData(BadgeType::Character, growing);
}

// What the login told of the player gets the meaning that the tables give it.
Flow<Unit> ReadPlayer()
{
    auto& state = gv::Instance();
    MasterLoader::ImportMaster();
    // An object of its own instead of a reference into CurrentUser, which the call below might
    // change while the flow waits.
    const auto characters = state.CurrentUser.Characters;
    co_await state.StoreUserCharacter(characters);
    UpdateCharacterBadges();
    QuestHelper::SaveQuest(*MasterLoader::GetMaster<Models::QuestCatalogue>("QSTCatalogue"));
    const auto passes = state.CurrentUser.Passes;
    EtcHelper::OverwriteNewSeasonPass(passes);
    const auto missions = state.CurrentUser.Missions;
    EtcHelper::OverwriteNewMission(missions);
    FindEvents(*MasterLoader::GetMaster<Models::EventCatalogue>("EVNCatalogue"), OrvaneDateTime::Now());
    co_await GachaHelper::RefreshGacha();
}

bool IsRunning(Models::GameEventType type)
{
    return std::ranges::any_of(gv::Instance().CurrentEvents,
                               [type](const auto& event) { return event->EventType == type; });
}

void FindLoginBonuses()
{
    auto& state = gv::Instance();
    state.LoginBonus.UserLoginBonus.clear();  // those of an earlier day that nobody has looked at
    const auto step = state.CurrentUser.Status.TutorialStep;
    // The list has been cleared by now, so a player who is still in the tutorial ends up with no
    // bonuses to show.
    if (step == TutorialStep::Login || step == TutorialStep::Run) return;
    const auto master = MasterLoader::GetMaster<Models::LoginBonus>("LGBCatalogue");
    for (const auto& [id, day] : state.CurrentUser.LoginBonus.Indexes) {
        // An id that the table doesn't know is passed over without an error.
        const auto bonus = master->LoginBonuses.Find(id);
        if (bonus && state.LoginBonus.CanShowLoginBonus(*bonus, day))
            state.LoginBonus.UserLoginBonus.push_back({bonus, day});
    }
}

// The one that was played last, as long as it is open.
Stream<Unit> SelectQuest()
{
    const auto last = PlainPreferences().GetString(gv::Saved_Quest);
    const auto quest = gv::Instance().GetQuestByID(last, OrvaneDateTime::Now());
    if (!quest) return QuestHelper::SelectNewQuest();
    QuestHelper::SelectQuest(quest);
    return ReturnUnit();
}

}

// Starts from nothing on each call, so a second call doesn't pile up events. Take now as day 10:
// an event from 12 to 20 only sets NextEventTime to 12. One from 5 to 8 that is achievable until
// 11 becomes CurrentEvent, but isn't listed in CurrentEvents. One from 9 to 15 is listed.
void FindEvents(const Models::EventCatalogue& all, DateTime now)
{
    auto& state = gv::Instance();
    state.CurrentEvent = nullptr;
    state.CurrentEvents.clear();
    state.NextEventTime = DateTime::MinValue;
    for (const auto& event : all.Events) {
        if (event->StartDate > event->EndDate || event->StartDate > event->AchievableEndDate) {
            LogWarning("The event " + event->ID + " would end before it begins.");
        } else if (event->StartDate > now) {
            // MinValue stands for "none found yet". Without that check no start date would be
            // earlier than it, and NextEventTime would never be set.
            const bool isFirst = state.NextEventTime == DateTime::MinValue || event->StartDate < state.NextEventTime;
            if (isFirst) state.NextEventTime = event->StartDate;
        } else {
            if (now <= event->EndDate) state.CurrentEvents.push_back(event);
            // The first match in catalogue order stays, and later ones don't replace it. The end
            // dates themselves still count as open.
            if (now <= event->AchievableEndDate && !state.CurrentEvent) state.CurrentEvent = event;
        }
    }
    // One that can still be played comes before those that are only shown.
    if (!state.CurrentEvent && !state.CurrentEvents.empty()) state.CurrentEvent = state.CurrentEvents.front();
}

Flow<Unit> Load()
{
    // Held until the coroutine ends, so the overlay's handle is also released when a table fails
    // to load.
    const Scoped overlay{OrvaneLoading::Show()};
    for (const auto& step : Steps()) co_await LoadStep(step);
    co_await ReadPlayer();
    OrvaneLoading::SetContentString("イベントデータ読み込み中");
    if (IsRunning(Models::GameEventType::TrialTower)) co_await MasterHelper::LoadTables({"TWG", "TWR", "TWF"});
    if (IsRunning(Models::GameEventType::TreasureHunter)) {
        co_await MasterHelper::LoadTables({"RLB", "RBS", "RLT", "BNT"});
    }
    OrvaneLoading::SetContentString("ログインボーナスデータ読み込み中");
    FindLoginBonuses();
    co_await SelectQuest();
}

}
