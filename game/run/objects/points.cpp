#include "game/run/objects/points.h"

#include "game/data/master_loader.h"
#include "game/data/models/quest.h"
#include "game/data/models/score.h"
#include "game/motions/effect_manager.h"
#include "game/run/run_coordinator.h"
#include "game/state/gv.h"

namespace Orvane {

namespace {

int Worth(Points points)
{
    const auto values = MasterLoader::GetMaster<Models::Score>("SCRCatalogue");
    if (!values) return 0;
    if (points == Points::Lift) return values->Data.SuccessLiftScore;
    return points == Points::RedCoin ? values->Data.RedCoinScore : values->Data.YellowCoinScore;
}

}

void Score(Points points, const Vector3& at)
{
    using Models::QuestType;
    using Cause = InGameEvents::AddScoreCause;
    auto& run = RunCoordinator::Instance();
    const auto quest = gv::Instance().SelectedQuest;
    if (!run.IsInGame() || !quest || (quest->Type != QuestType::Boss && quest->Type != QuestType::TrialTower)) return;
    EffectManager::Instance().PlayScoreUpEffect(at, &run.StageRoot(), 1);
    run.Events.AddScoreEvent.OnNext(
        {.Cause = points == Points::Lift ? Cause::SuccessLift : Cause::GetCoin, .Score = Worth(points)});
}

}
