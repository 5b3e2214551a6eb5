#include "game/run/battlefield_news.h"

#include "engine/app/engine.h"
#include "game/combat/battlefield.h"
#include "game/combat/status.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

Ref<IParty> PartyOf(const Ref<PlayerController>& player)
{
    return player ? player->Self().Get<IParty>() : Ref<IParty>();
}

template<class T> void Mirror(const Property<T>& from, Property<T>& to, RunCoordinator& run)
{
    from.Subscribe([&to](const T& value) { to.Set(value); }).AddTo(run);
}

}

void KeepBattlefieldTrue(RunCoordinator& run)
{
    auto& field = Own<Battlefield>();  // lives as long as the engine
    field.Reset();
    Mirror(run.WasRunning, field.WasRunning, run);
    Mirror(run.Hp, field.Hp, run);
    Mirror(run.MaxHp, field.MaxHp, run);
    Mirror(run.TimeLimit, field.TimeLimit, run);
    Mirror(run.IsBossBattle, field.IsBossBattle, run);
    run.IsStopMotion.Subscribe([&field](bool is) { field.IsStopMotion = is; }).AddTo(run);

    auto& events = run.Events;
    events.DefeatEnemyEvent.Subscribe([&field](EnemyController*) { field.DefeatEnemyEvent.OnNext(); }).AddTo(run);
    events.DamageEvent
        .Subscribe([&field](const InGameEvents::DamageEventParam& damage) {
            field.DamageEvent.OnNext(PartyOf(damage.Sender));
        })
        .AddTo(run);
    events.StartRushAttack.Subscribe([&field](const auto&) { field.IsBossStunned.Set(true); }).AddTo(run);
    events.EndRushAttack.Subscribe([&field](Unit) { field.IsBossStunned.Set(false); }).AddTo(run);

    EnemyManager::Instance()
        .Target
        .Subscribe([&field](const Ref<EnemyController>& boss) {
            field.Target = boss ? boss->Self().Get<Status>() : Ref<Status>();
            field.BossID.Set(boss ? boss->MasterID() : "");
        })
        .AddTo(run);

    EveryFrame()
        .Subscribe([&field, &run](Unit) {
            if (!run.IsInitialized.Value()) return;
            field.MyParty = PartyOf(run.MyPlayer());
            field.ElapsedTime.Set(run.ElapsedTime());
            field.BasePosition.Set(run.BasePosition());
        })
        .AddTo(run);
}

}
