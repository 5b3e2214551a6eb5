#pragma once

#include <regex>

#include "engine/core/files.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/ingame/in_game.h"
#include "game/ingame/rush/allout_direction.h"
#include "game/run/run_coordinator.h"
#include "tests/coop/friends.h"

// What the player whose turn it is sees of his run.
inline Orvane::RunCoordinator& Coordinator() { return Orvane::RunCoordinator::Instance(); }
inline bool IsThere() { return bool(engine::World::Current().Find<Orvane::InGame>()); }  // behind home, a party strolls
inline bool IsRunning() { return IsThere() && Coordinator().WasRunning.Value(); }
inline bool IsHost() { return Orvane::SessionManager::Instance().IsHost().Value(); }

// Nobody beats them, and they break every boss's shields and fell him after the rush.
inline void Win()
{
    using namespace Orvane;
    if (!IsRunning()) return;
    Coordinator().Hp.Set(Coordinator().MaxHp.Value());
    const auto boss = EnemyManager::Instance().Target.Value();
    if (!boss || boss->IsDead() || !IsHost() || !Coordinator().IsBossBattle.Value() ||
        AlloutDirection::Instance().IsRush())
        return;
    if (!Coordinator().Tallies.RushDamageList.empty()) return boss->ForceDamage(boss->GetMaxHP());
    const auto behaviour = boss->Get<BossCustomizableBehaviour>();
    for (int i = 0; i < boss->Emy()->BossInfo->ShieldCount; ++i) behaviour->ReduceShield(i, 1e6f);
}

// Strangers who have only a short way to go, and may go anywhere.
class FourGames : public Friends {
protected:
    FourGames()
    {
        const std::regex way(R"("SectionIDs": "(?:SCT\d+,)*(SCT\d+,SCT9000001))"),
            level(R"("ReleaseConditionLevel": \d+)");
        const std::string stages = "tables/STGCatalogue.asset.json", quests = "/tables/QSTCatalogue.asset.json";
        content = ContentWith(folder.path, stages,
                              std::regex_replace(engine::ReadFile("content/" + stages), way, R"("SectionIDs": "$1)"));
        const auto all =
            std::regex_replace(engine::ReadFile("content" + quests), level, R"("ReleaseConditionLevel": 1)");
        std::filesystem::remove(content + quests);
        engine::WriteFile(content + quests, all);
        services = std::make_shared<service::Services>(Settings(content));
        Gather(4);
    }

    std::size_t Find(bool isHost)  // him, or one of the others
    {
        std::size_t found = 0;
        for (std::size_t who = 0; who < players.size(); ++who) {
            As(who, [&](tools::Hand&) { found = IsHost() == isHost ? who : found; });
        }
        return found;
    }
    template<class F> void WinUntil(F isSo)
    {
        Await([&] {
            Win();
            return isSo();
        });
    }
};
