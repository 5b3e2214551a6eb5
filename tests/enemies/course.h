/*
 * Sets up a run on a game stage so that tests can put enemies before the party and watch them. A
 * test makes an EnemyCourse, calls Begin once, then Put for each enemy, and lets time pass with
 * the stage's own methods.
 */
#pragma once

#include "game/data/models/enemy.h"
#include "game/enemies/ai/common_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "tests/run/run_member.h"
#include "tests/support/game_stage.h"

// A running course whose enemies are looked at. The party runs on; a test puts its own enemies before it.
class EnemyCourse : public GameStage {
public:
    explicit EnemyCourse(engine::net::RoomClient* room = nullptr, const std::string& stageID = "STG9000002")
        : member(std::make_unique<RunMember>(stageID, room))
    {
    }

    // Two seconds of stage time go by before Start, so a test that counts time counts from the end
    // of Begin.
    void Begin(const std::vector<std::string>& party = RunMember::Beginners)
    {
        Pass(1s);
        RunMember::Spawn(party);
        Pass(0.5s);
        member->SetUp();
        Pass(0.5s);
        RunMember::Start();
    }
    // Hides the Run of GameStage, which Put calls for loading; the using line below brings it
    // back.
    static Orvane::RunCoordinator& Run() { return RunMember::Run(); }
    using GameStage::Run;

    // Somebody this far before the party.
    engine::Ref<Orvane::EnemyController> Put(const std::string& id, float ahead, int lane = 1, bool isBoss = false)
    {
        const auto master = Orvane::MasterLoader::GetMaster<Orvane::Models::Enemy>(id);
        const auto address = Orvane::InGameLoader::GetEnemyAddress(*master);
        Run(member->Loader().NetworkObjectPool().PreLoadCatalog({address}));
        auto& view = Run().Netplay().Instantiate(address, {});
        view.Self().SetParent(&Run().ObjectRoot());
        view.Self().SetActive(true);
        const auto enemy = view.Get<Orvane::EnemyController>();
        // Read after the loading, so ahead is measured from where the party stands at the moment
        // the enemy appears.
        const float at = Run().BasePosition() + ahead;
        enemy->Initialized(Run().Stage().GetLane(at, Orvane::Lane::FilterType::Enemy, lane), at, master, isBoss);
        return enemy;
    }

    // Destroyed before the GameStage base, so the stage outlives the run.
    std::unique_ptr<RunMember> member;
};
