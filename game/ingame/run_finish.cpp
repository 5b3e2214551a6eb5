#include "game/ingame/run_finish.h"

#include <algorithm>
#include <cmath>

#include "engine/core/guid.h"
#include "framework/app/scenes.h"
#include "game/coop/session_manager.h"
#include "game/data/gv.h"
#include "game/data/helpers/navigation.h"
#include "game/data/models/enemy.h"
#include "game/data/models/event.h"
#include "game/quest/quest_helper.h"
#include "game/rules/limits.h"
#include "game/server/ask_server.h"
#include "game/server/exchange.h"
#include "game/server/server_api.h"
#include "game/server/tracking_manager.h"
#include "game/ui/message_box.h"

namespace Orvane {

namespace {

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

Server::QuestData Report(const RunEnd& run, const Models::Quest& quest)
{
    const auto& state = gv::Instance();
    auto data = run.Counts;
    data.ClearTime = run.ClearTime > 0 ? static_cast<int>(std::floor((Rules::LongestRun - run.ClearTime) * 100)) : -1;
    data.FriendsCount = state.LastGameFriendCount;
    data.EventID = state.CurrentEvent ? state.CurrentEvent->ID : "";
    data.BossID.clear();
    for (const auto& boss : QuestHelper::BossesOf(quest)) data.BossID.push_back(boss->ID);
    data.TeamMemberUserIDs = MemberIDs();
    return data;
}

// The order matters: what the player was like before the reply goes first.
template<class Reply> void Take(QuestResultParams& result, const Reply& reply)
{
    auto& state = gv::Instance();
    const auto& status = state.CurrentUser.Status;
    result.PlayerLevel = {status.EXP, status.LV};
    result.IsTutorial = status.TutorialStep == TutorialStep::Run;
    result.Respond = reply;
    state.Store(reply).Subscribe().Detach();
    result.AfterUserQuestMissions = GetUserQuestMission(result.Quest->ID);
}

// A run must neither be lost nor count twice: it is told until there is an answer, always as the same request.
template<class F, class Reply = rx::Element<std::invoke_result_t<F&>>> Flow<Reply> Tell(F call)
{
    const auto id = Guid::NewGuid().ToString();
    const auto tell = [id, call]() mutable {
        RepeatRequest(id);
        return call();
    };
    for (;;) {
        std::optional<Reply> reply;
        try {
            reply = co_await AskServer(tell)
                        .Map([](const Reply& answer) { return std::optional(answer); })
                        .DefaultIfEmpty(std::nullopt);
        } catch (const std::exception&) {
            // The player has read why.
        }
        if (reply) co_return *reply;
        if (SceneTransitionController::IsInTransition()) co_await Empty<Unit>();  // to the title already
        const auto answer =
            co_await MessageBox::Choice("走った記録", "記録が、まだ届いていません。\nもう一度、送りますか？");
        if (answer == MessageBox::Reason::Yes) continue;
        co_await EtcHelper::TransitionToTitle();
        co_await Empty<Unit>();
    }
}

Flow<Unit> Ask(std::shared_ptr<QuestResultParams> result, Server::QuestData data, RunEnd run)
{
    switch (result->Quest->Type) {
        case Models::QuestType::Boss: {
            const Server::FinishBossRequest request{data, run.Boss};
            const auto reply = co_await Tell([request] { return ServerAPI::FinishBossAsObservable(request); });
            Take(*result, reply);
            result->BossResult = reply.BossEventResult;
            break;
        }
        case Models::QuestType::TrialTower: {
            if (gv::Instance().IsTeamPlay) run.Tower.BestRushDamage = 0;
            const Server::FinishTowerRequest request{data, run.Tower};
            const auto reply = co_await Tell([request] { return ServerAPI::FinishTowerAsObservable(request); });
            Take(*result, reply);
            result->TowerResult = {reply.TowerEventResult, run.Tower.BestRushDamage};
            break;
        }
        case Models::QuestType::TreasureHunter: {
            const auto& bonuses = data.RunBonuses;
            const std::vector<int> treasures(bonuses.begin() + 3, bonuses.begin() + 6);
            const Server::FinishTreHunRequest request{data, {treasures}};
            const auto reply = co_await Tell([request] { return ServerAPI::FinishTreHunAsObservable(request); });
            Take(*result, reply);
            result->TreasureHunterResult = {treasures, reply.TreasureHunterResult};
            break;
        }
        default: {
            const Server::FinishRequest request{data};
            const auto reply = co_await Tell([request] { return ServerAPI::FinishAsObservable(request); });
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

}

Flow<Unit> FinishRun(RunEnd run)
{
    auto& state = gv::Instance();
    const auto quest = state.SelectedQuest;
    const auto data = Report(run, *quest);
    const auto result = std::make_shared<QuestResultParams>();
    result->Participants = run.Participants;
    result->Quest = quest;
    result->IsClear = !run.IsGameOver();
    result->ClearTime = static_cast<int>(run.ClearTime);
    result->IsBossBattle = run.IsBossBattle;
    result->BeforeUserQuestMissions = GetUserQuestMission(quest->ID);
    if (quest->Type != Models::QuestType::TreasureHunter) {
        result->NormalCoin = data.RunBonuses[0];
        result->RedCoin = data.RunBonuses[1];
    }
    if (quest->Type == Models::QuestType::Special) {
        result->ChallengeMax = Rules::MostChallenges;
        result->ChallegneCount = data.RunBonuses[6];
    }
    co_await Ask(result, data, run);
    state.QuestResultParam = result;
    if (result->IsTutorial && result->IsClear) co_await EndTutorial();
    co_await QuestHelper::SelectNewQuest();  // one that has ended meanwhile gives way to another
}

}
