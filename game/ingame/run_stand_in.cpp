/*
 * Plays a run without a course: it opens the picture, lets Seconds pass, hands in an invented
 * result and loads the result scene through the session. What is thrown on the way ends in
 * OnErrorTransitionToTitle.
 */
#include "game/ingame/run_stand_in.h"

#include "framework/rx/alarm.h"
#include "game/coop/session_manager.h"
#include "game/data/gv.h"
#include "game/server/error_handler.h"
#include "game/ui/fade_controller.h"

namespace Orvane {

FIELDS(RunStandIn, Seconds)

void RunStandIn::OnStart()
{
    BrindleBehaviour::OnStart();
    OnErrorTransitionToTitle(Stream<Unit>(Run())).Subscribe().AddTo(this);
}

Flow<Unit> RunStandIn::Run()
{
    co_await FadeController::Instance().IrisIn();
    co_await Alarm::Timer(Seconds);
    co_await FinishRun(End());
    // Looked up only now, since the room may have been lost during the waits above.
    const auto& session = SessionManager::Instance().CurrentSession().Value();
    if (!session) throw InvalidOperationException("the room is gone");
    co_await session->LoadSceneAsync("Result");
}

// What anybody gathers in so short a time.
RunEnd RunStandIn::End() const
{
    const auto& player = gv::Instance().CurrentUser;
    const auto& party = gv::Instance().CurrentParty();
    RunEnd run{.ClearTime = Seconds};
    run.Participants = {{.Mine = true, .BackendID = player.UserID(), .Name = player.Name(), .Characters = party.Characters()}};
    // Seven values, in the same places that Bonuses fills for a real run.
    run.Counts.RunBonuses = {30, 2, 0, 1, 1, 0, 1};
    // The party ends with full life, so both numbers are the same total.
    run.Counts.ResidualTeamHP = run.Counts.MaxTeamHP = party.TotalHP();
    run.Counts.OutEnemyCount = 4;
    run.Counts.IsNoDamage = true;
    return run;
}

}
