#include "game/ingame/run_finish.h"

#include <algorithm>
#include <cmath>

#include "engine/app/preferences.h"
#include "engine/core/json.h"
#include "framework/app/scenes.h"
#include "framework/rx/observable.h"
#include "game/data/master_loader.h"
#include "game/data/models/enemy.h"
#include "game/data/models/event.h"
#include "game/quest/quest_helper.h"
#include "game/rules/end_of_run.h"
#include "game/rules/limits.h"
#include "game/server/ask_server.h"
#include "game/server/backend_api.h"
#include "game/server/exceptions.h"
#include "game/server/exchange.h"
#include "game/server/server_api.h"
#include "game/server/tracking_manager.h"
#include "game/session/session_manager.h"
#include "game/state/gv.h"
#include "game/ui/message_box.h"
#include "game/ui/navigation.h"

// A run that has ended lies on the device until its result is known, or the server says that it can't count. So it is
// told whatever ends on the way: the connection, the services, the game or the device. Meanwhile the player may play
// on, and several may lie there. The server closes each run once, however often it is told of.

namespace Orvane {

FIELDS(ResultPlayerLevel, Experience, Level)
FIELDS(ResultPlayerParam, Mine, Index, BackendID, Name, Characters)
FIELDS(RunEnd, ClearTime, IsBossBattle, Participants, Counts, Boss, Tower)

namespace {

struct UntoldRun {
    std::string RequestID;
    std::string QuestID;
    RunEnd Run;
    ResultPlayerLevel PlayerLevel;  // before it, as the missions: a login may already tell what it has brought
    std::vector<UserQuestMission> Missions;
    bool IsToldLate = false;  // after another login. On the disk: the game ended meanwhile
};
FIELDS(UntoldRun, RequestID, QuestID, Run, PlayerLevel, Missions, IsToldLate)

// ---- On the device, where nobody can change it

std::string KeyOfPlayer() { return "UntoldRun" + BackendAPI::Current().PlayerID; }

std::vector<UntoldRun> UntoldRuns()
{
    auto text = SecurePreferences().GetString(KeyOfPlayer(), "[]");
    if (text.starts_with('{')) text = "[" + text + "]";  // an older version kept only one
    try {
        return FromJson<std::vector<UntoldRun>>(text, "the untold runs");
    } catch (const FormatException&) {
        LogError("the untold runs", std::current_exception());
        return {};
    }
}

std::vector<UntoldRun> AllBut(const UntoldRun& run)
{
    auto others = UntoldRuns();
    std::erase_if(others, [&](const UntoldRun& one) { return one.RequestID == run.RequestID; });
    return others;
}

void Keep(const std::vector<UntoldRun>& runs)
{
    SecurePreferences().Set(KeyOfPlayer(), Json(ToJson(runs)));
    SecurePreferences().Save();
}

void Keep(const UntoldRun& run)  // behind the others
{
    auto runs = AllBut(run);
    runs.push_back(run);
    Keep(runs);
}

void Forget(const UntoldRun& run) { Keep(AllBut(run)); }

// ---- What is told

std::vector<UserQuestMission> GetUserQuestMission(const std::string& questID)
{
    const auto& records = gv::Instance().CurrentUser.Quest.QuestRecords;
    const auto record = records.find(questID);
    return record == records.end() ? std::vector<UserQuestMission>() : record->second.QuestMissions;
}

std::vector<std::string> MemberIDs()
{
    std::vector<std::string> ids;
    if (const auto& session = SessionManager::Instance().CurrentSession().Value()) {
        for (const auto& [number, member] : session->Members().Items()) {
            if (member->PlayerDetail().HasValue()) ids.push_back(member->PlayerDetail().Value().ID);
        }
    }
    if (ids.empty()) ids.push_back(gv::Instance().CurrentUser.UserID());
    return ids;
}

// With what the run doesn't know of itself.
UntoldRun Complete(RunEnd run)
{
    const auto& state = gv::Instance();
    const auto& quest = *state.SelectedQuest;
    auto& data = run.Counts;
    data.ClearTime = run.ClearTime > 0 ? static_cast<int>(std::floor((Rules::LongestRun - run.ClearTime) * 100)) : -1;
    data.FriendsCount = state.LastGameFriendCount;
    data.EventID = state.CurrentEvent ? state.CurrentEvent->ID : "";
    data.BossID.clear();
    for (const auto& boss : QuestHelper::BossesOf(quest)) data.BossID.push_back(boss->ID);
    data.TeamMemberUserIDs = MemberIDs();
    if (state.IsTeamPlay) run.Tower.BestRushDamage = 0;
    const auto& status = state.CurrentUser.Status;
    return {Rules::EndOf(LastRequestID("Run")),
            quest.ID,
            std::move(run),
            {status.EXP, status.LV},
            GetUserQuestMission(quest.ID)};
}

template<class Reply> void Take(QuestResultParams& result, const Reply& reply)
{
    auto& state = gv::Instance();
    result.IsTutorial = state.CurrentUser.Status.TutorialStep == TutorialStep::Run;
    result.Respond = reply;
    state.Store(reply).Subscribe().Detach();
    result.AfterUserQuestMissions = GetUserQuestMission(result.Quest->ID);
}

// ---- Until there is an answer

constexpr const char* boxTitle = "走った記録";

bool CanNeverCount(const std::exception_ptr& failure) { return RefusalOf(failure) == Server::Refusal::NotRunning; }

// Asking again may help.
bool MayPass(const ErrorMessages::ErrorInfomation& error)
{
    const auto is = [&](Server::Refusal why) { return error.Code == static_cast<int>(why); };
    return error.Code == ErrorMessages::NoNetwork || error.Code == ErrorMessages::TimedOut ||
           error.Code == ErrorMessages::DiskFull || is(Server::Refusal::Maintenance) ||
           is(Server::Refusal::NotPossible);
}

// Goes on if the player wants to ask again. Else it ends at the title; the run is told after the next login.
Flow<Unit> AfterFailure(std::exception_ptr failure, UntoldRun run)
{
    if (SceneTransitionController::IsInTransition()) co_await Empty<Unit>();  // to the title already
    if (!failure) {
        co_await Observable::WaitForFalse(&ServerAPI::IsUpdateOffered).First();
    } else if (const auto error = GetErrorMessage(failure); MayPass(error)) {
        const auto reason = error.Message.substr(0, error.Message.find('\n'));
        const auto answer = co_await MessageBox::Choice(
            boxTitle,
            reason + "\n\n走った記録は、とってあります。\n次に始めるときにも、届けられます。\nもう一度、送りますか？");
        if (answer == MessageBox::Reason::Yes) co_return;
    } else {
        if (CanNeverCount(failure)) Forget(run);
        co_await HandleExceptionNext(Throw<Unit>(failure)).Catch([] { return ReturnUnit(); });
    }
    co_await EtcHelper::TransitionToTitle();
    co_await Empty<Unit>();
}

// Always as the same request: it counts once.
template<class F, class Reply = rx::Element<std::invoke_result_t<F&>>> Flow<Reply> Tell(UntoldRun run, F call)
{
    const auto tell = [id = run.RequestID, call]() mutable {
        RepeatRequest(id);
        return call();
    };
    for (;;) {
        std::optional<Reply> reply;
        std::exception_ptr failure;
        try {
            reply = co_await OrvaneLoading::OrvaneWaitForCompleted(tell)
                        .Map([](const Reply& answer) { return std::optional(answer); })
                        .DefaultIfEmpty(std::nullopt);
        } catch (const std::exception&) {
            failure = std::current_exception();
        }
        if (reply) co_return *reply;
        if (failure && run.IsToldLate) std::rethrow_exception(failure);
        co_await AfterFailure(failure, run);
    }
}

Flow<Unit> Ask(std::shared_ptr<QuestResultParams> result, UntoldRun untold)
{
    const auto& run = untold.Run;
    const auto& data = run.Counts;
    switch (result->Quest->Type) {
        case Models::QuestType::Boss: {
            const Server::FinishBossRequest request{data, run.Boss};
            const auto reply = co_await Tell(untold, [request] { return ServerAPI::FinishBossAsObservable(request); });
            Take(*result, reply);
            result->BossResult = reply.BossEventResult;
            break;
        }
        case Models::QuestType::TrialTower: {
            const Server::FinishTowerRequest request{data, run.Tower};
            const auto reply = co_await Tell(untold, [request] { return ServerAPI::FinishTowerAsObservable(request); });
            Take(*result, reply);
            result->TowerResult = {reply.TowerEventResult, run.Tower.BestRushDamage};
            break;
        }
        case Models::QuestType::TreasureHunter: {
            const auto& bonuses = data.RunBonuses;
            const std::vector<int> treasures(bonuses.begin() + 3, bonuses.begin() + 6);
            const Server::FinishTreHunRequest request{data, {treasures}};
            const auto reply =
                co_await Tell(untold, [request] { return ServerAPI::FinishTreHunAsObservable(request); });
            Take(*result, reply);
            result->TreasureHunterResult = {treasures, reply.TreasureHunterResult};
            break;
        }
        default: {
            const Server::FinishRequest request{data};
            const auto reply = co_await Tell(untold, [request] { return ServerAPI::FinishAsObservable(request); });
            Take(*result, reply);
        }
    }
}

// The tutorial's run lies behind the player only when he has won it.
Flow<Unit> EndTutorial()
{
    const auto reply =
        co_await AskServer([] { return ServerAPI::UpdateTutorialStepAsObservable({.Step = TutorialStep::Finish}); });
    co_await gv::Instance().Store(reply);
    TrackingManager::Instance().TutorialComplete();
}

Flow<Unit> Finish(UntoldRun untold)
{
    auto& state = gv::Instance();
    const auto quest = state.SelectedQuest;
    const auto& run = untold.Run;
    const auto& bonuses = run.Counts.RunBonuses;
    const auto result = std::make_shared<QuestResultParams>();
    result->Participants = run.Participants;
    result->Quest = quest;
    result->IsClear = !run.IsGameOver();
    result->ClearTime = static_cast<int>(run.ClearTime);
    result->IsBossBattle = run.IsBossBattle;
    result->PlayerLevel = untold.PlayerLevel;
    result->BeforeUserQuestMissions = untold.Missions;
    if (quest->Type != Models::QuestType::TreasureHunter) {
        result->NormalCoin = bonuses[0];
        result->RedCoin = bonuses[1];
    }
    if (quest->Type == Models::QuestType::Special) {
        result->ChallengeMax = Rules::MostChallenges;
        result->ChallegneCount = bonuses[6];
    }
    co_await Ask(result, untold);
    state.QuestResultParam = result;
    if (result->IsTutorial && result->IsClear) co_await EndTutorial();
    Forget(untold);
    co_await QuestHelper::SelectNewQuest();  // one that has ended meanwhile gives way to another
}

// There is an answer, but no result.
Stream<Unit> PutAside(UntoldRun run, const std::exception_ptr& failure)
{
    if (CanNeverCount(failure)) {
        Forget(run);
        return MessageBox::Confirm(boxTitle, "前に走った記録は、\nもう受けつけが終わっていました。");
    }
    LogError("a former run", failure);
    run.IsToldLate = false;
    Keep(run);
    return MessageBox::Confirm(
        boxTitle, "前に走った記録を、まだ届けられません。\nとってありますので、\n次に始めるときに、また届けます。");
}

}

void KeepRun(RunEnd run) { Keep(Complete(std::move(run))); }

Flow<Unit> FinishRun(RunEnd run)
{
    const auto untold = Complete(std::move(run));
    Keep(untold);
    co_await Finish(untold);
}

Flow<bool> FinishFormerRuns()
{
    const auto quests = MasterLoader::GetMaster<Models::QuestCatalogue>("QSTCatalogue");
    const auto selected = gv::Instance().SelectedQuest;
    for (auto run : UntoldRuns()) {
        const auto quest = quests->GetQuest(run.QuestID);
        if (!quest) {  // it has left the game
            Forget(run);
            continue;
        }
        // If the game ended while it was told, that may have been the cause: this time it goes on without it. Whatever
        // happens now, the others come before it the next time.
        run.IsToldLate = !run.IsToldLate;
        Keep(run);
        if (!run.IsToldLate) continue;

        QuestHelper::SelectQuest(quest);
        std::exception_ptr failure;
        try {
            co_await Finish(run);
        } catch (const std::exception&) {
            failure = std::current_exception();
        }
        if (failure) {
            QuestHelper::SelectQuest(selected);  // that of the run may have closed long ago
            co_await PutAside(run, failure);
            if (!CanNeverCount(failure)) co_return false;  // the others might only wait for the same
        } else if (gv::Instance().QuestResultParam->IsClear) {
            co_return true;
        }
    }
    co_return false;
}

}
