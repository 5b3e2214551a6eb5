#include <algorithm>
#include <utility>

#include "game/data/server/run.h"
#include "game/rules/end_of_run.h"
#include "service/game/event_scores.h"
#include "service/game/game_function.h"
#include "service/game/quest_rewards.h"

// How runs end. The request names no quest: the ticket that `Run` has opened does, and closes here, so that a run is
// paid and rewarded once.
namespace service {

namespace {

std::string_view FunctionFor(Models::QuestType type)
{
    switch (type) {
        case Models::QuestType::Boss:
            return "FinishBoss";
        case Models::QuestType::TrialTower:
            return "FinishTower";
        case Models::QuestType::TreasureHunter:
            return "FinishTreHun";
        default:
            return "Finish";
    }
}

// The request names the run. One that doesn't means the last; a run that an older version has begun has no name.
bool IsAbout(const Call& call, const std::string& run)
{
    const bool namesIt = call.RequestID.starts_with(Rules::EndOf(""));
    return !namesIt || run.empty() || call.RequestID == Rules::EndOf(run);
}

// The ticket of the run that is told of. None if that was told before, or never began.
std::optional<RunTicket> Close(Call& call)
{
    auto& notes = call.Caller.Notes;
    const auto former = std::ranges::find_if(
        notes.FormerRuns, [&](const RunTicket& run) { return call.RequestID == Rules::EndOf(run.ID); });
    if (former != notes.FormerRuns.end()) {
        auto run = std::move(*former);
        notes.FormerRuns.erase(former);
        return run;
    }
    if (!notes.Run || !IsAbout(call, notes.Run->ID)) return std::nullopt;
    call.Caller.Quest.EntryQuestID.clear();
    return std::exchange(notes.Run, std::nullopt);
}

// What the device was told already, with the player as he is now.
template<class Reply> Reply TellAgain(Call& call, std::string_view function)
{
    const auto& last = call.Caller.LastRun;
    if (last.Function != function || !IsAbout(call, last.ID)) throw Refusal::NotRunning;
    auto reply = FromJson<Reply>(last.Reply);
    call.AnyOverLimitItem = reply.QuestResult.AnyOverLimitItem;
    FillParts(call, reply.QuestResult);
    return reply;
}

template<class Reply, class Asked, class F>
Reply End(Call& call, const Asked& asked, std::string_view function, F scoreEvent)
{
    const auto ticket = Close(call);
    if (!ticket) return TellAgain<Reply>(call, function);
    const auto run = Believe(call, *ticket, asked.QuestData);
    if (FunctionFor(run.Quest.QuestType) != function) throw Refusal::NotRunning;

    Reply reply;
    auto& result = reply.QuestResult;
    result.IsConsumedToken = run.Ticket.IsPaid;
    Record(call, run);
    if (run.IsRewarded()) Reward(call, run, result);
    scoreEvent(reply, run);
    result.AnyOverLimitItem = call.AnyOverLimitItem;
    call.Caller.LastRun = {ticket->ID, std::string(function), ToJson(reply)};
    FillParts(call, result);
    return reply;
}

Server::FinishResponse Finish(Call& call, const Server::FinishRequest& asked)
{
    return End<Server::FinishResponse>(call, asked, "Finish", [](auto&, const auto&) {});
}

Server::FinishBossResponse FinishBoss(Call& call, const Server::FinishBossRequest& asked)
{
    return End<Server::FinishBossResponse>(call, asked, "FinishBoss", [&](auto& reply, const auto& run) {
        reply.BossEventResult = ScoreBoss(call, run, asked.BossEventScoreData);
    });
}

Server::FinishTowerResponse FinishTower(Call& call, const Server::FinishTowerRequest& asked)
{
    return End<Server::FinishTowerResponse>(call, asked, "FinishTower", [&](auto& reply, const auto& run) {
        reply.TowerEventResult = ScoreTower(call, run, asked.TowerEventData);
    });
}

Server::FinishTreHunResponse FinishTreHun(Call& call, const Server::FinishTreHunRequest& asked)
{
    return End<Server::FinishTreHunResponse>(call, asked, "FinishTreHun", [&](auto& reply, const auto& run) {
        reply.TreasureHunterResult = CountTreasures(call, run, asked.TreasureHunterData.DropTreHunItemCounts);
    });
}

const GameFunction finish("/api/Finish", Finish);
const GameFunction finishBoss("/api/FinishBoss", FinishBoss);
const GameFunction finishTower("/api/FinishTower", FinishTower);
const GameFunction finishTreHun("/api/FinishTreHun", FinishTreHun);

}

}
