/*
 * Takes a player from the deck through a run and back to a menu. The deck must be open before
 * SetOff, while SetOffOn opens it itself. BeUnbeatable and MeetABoss tie their subscriptions to
 * the coordinator, so they need a run that has begun. Result waits for the result's menu, from
 * which GoBackTo then leaves.
 */
#pragma once

#include "game/data/models/quest.h"
#include "game/enemies/enemy_manager.h"
#include "game/result/quest_result_params.h"
#include "game/run/run_coordinator.h"
#include "tests/ingame/on_the_road.h"

// A player who runs, and comes back.
class InARun : public OnTheRoad {
protected:
    using OnTheRoad::OnTheRoad;

    static Orvane::RunCoordinator& Run() { return Orvane::RunCoordinator::Instance(); }

    void SetOff()
    {
        stage->hand.Tap("MatchmakingStart");
        stage->hand.WaitFor("Display/Clock", 60);  // some look for companions first
        stage->Pass(1s);
        ASSERT_TRUE(Run().WasRunning.Value());
    }
    // The first quest, on another's course.
    void SetOffOn(const char* course)
    {
        OpenDeckFor("QST1001001");
        // A copy, so that the quest which was selected keeps its own StageID.
        auto quest = std::make_shared<Orvane::Models::Quest>(*State().SelectedQuest);
        quest->StageID = course;
        State().SelectedQuest = quest;
        SetOff();
    }
    void MeetABoss()
    {
        SetOffOn("STG1000001");
        // Refills the life after each blow, so that the party lives to see the boss.
        Run().Events.DamageEvent.Subscribe([](const auto&) { Run().Hp.Set(Run().MaxHp.Value()); }).AddTo(Run());
        stage->hand.WaitFor("BossUI/BossName", 200);
    }
    void BeUnbeatable()
    {
        Run().Events.DamageEvent.Subscribe([](const auto&) { Run().Hp.Set(Run().MaxHp.Value()); }).AddTo(Run());
        engine::EveryFrame()
            .Subscribe([](engine::Unit) {
                const auto boss = Orvane::EnemyManager::Instance().Target.Value();
                // Strikes in each frame of the boss battle, but not one who is dead already.
                if (boss && Run().IsBossBattle.Value() && !boss->IsDead()) boss->ForceDamage(boss->GetMaxHP());
            })
            .AddTo(Run());
    }
    const Orvane::QuestResultParams& Result()
    {
        stage->hand.WaitFor("ResultMenu", 240);
        return *State().QuestResultParam;
    }
    void GoBackTo(const char* menu)
    {
        // Tips and pages come in varying number, so it looks anew at each turn and stops as soon
        // as the menu shows.
        for (int page = 0; page < 8 && !Shows(menu); ++page) {
            stage->Pass(2s);
            if (Shows("ResultMenu")) {
                stage->hand.Tap(Shows("Tips") ? "Tips/CloseButton" : "ResultMenu/NextButton");  // either goes on
            }
            stage->Pass(2s);
        }
        stage->hand.WaitFor(menu);
        stage->hand.WaitUntilGone("RaycastBlock");
    }
};
