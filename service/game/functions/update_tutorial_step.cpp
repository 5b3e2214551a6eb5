/*
 * Moves the tutorial from Login to Run to Finish, with Skip as the way out of the first two, and
 * gives the start gift with the move that ends it.
 */
#include "game/data/server/account.h"
#include "service/game/game_function.h"
#include "service/game/new_player.h"

namespace service {

namespace {

bool MayFollow(TutorialStep now, TutorialStep next)
{
    if (now == TutorialStep::Login) return next == TutorialStep::Run || next == TutorialStep::Skip;
    return now == TutorialStep::Run && (next == TutorialStep::Finish || next == TutorialStep::Skip);
}

Server::UpdateTutorialStepResponse UpdateTutorialStep(Call& call, const Server::UpdateTutorialStepRequest& asked)
{
    auto& step = call.Caller.Status.TutorialStep;
    // A repeated step is answered without a change. As no step follows Finish or Skip, the gift
    // comes only once.
    if (asked.Step != step) {
        if (!MayFollow(step, asked.Step)) throw Refusal::NotPossible;
        step = asked.Step;
        if (step != TutorialStep::Run) GiveStartGift(call);
    }
    return WithParts<Server::UpdateTutorialStepResponse>(call);
}

const GameFunction updateTutorialStep("/api/UpdateTutorialStep", UpdateTutorialStep);

}

}
