#pragma once

#include "game/bosses/boss_anger.h"
#include "game/bosses/boss_shields.h"
#include "game/bosses/boss_tricks.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/ai/enemy_action_executor.h"

namespace Orvane {

class AlloutAction;
class ChangeAttributeEffectAction;
class ChangeStateAction;
class ChangeWeaknessAction;
class MoveActionBase;
class SpawnRestAromaAction;

// A boss. His fight goes round between two places:
//
//     Ready -> Infight, near: his shields stand before him -> Outrange, far and out of reach -> Infight ...
//
// An ordinary blow can't fell him, it opens the last rush. What else there is to know of him has a place of its own:
//
//     BossTricks    which of his tricks one has seen, and what he keeps for later
//     BossShields   who breaks them stuns him, and the party rushes at him
//     BossAnger     when it is full he uses his greatest attack
//
// This one leads his life. The host decides: its trees run, it counts anger and hits on shields, and places the
// shields. Life reaches everybody by damage, states by his actions; the rest is streamed, and every member shows it by
// himself.
class BossCustomizableBehaviour : public CustomizableBehaviour {
public:
    DamageSourceType GetDamageSourceType() const final { return DamageSourceType::Boss; }
    BossVoice GetBossVoice(BossVoiceType type) const final;
    const Models::Enemy& Master() const;

    void Initialize(Orvane::EnemyController& controller) final;
    void StartBattle() final;
    void Step() final;
    void OnDead() final;

    // ---- His life
    bool IsInsanity() const;  // it runs low
    bool IsAtLeast() const;   // blows take no more of it: what counts is left of his shields
    void GiveIn();            // the last rush comes, whatever he had in mind
    std::int32_t LeastLife() const final;
    std::int32_t KeptLife() const final { return _tricks.KeptLife(); }

    // ---- His subjects
    BossTricks& Tricks() { return _tricks; }
    BossShields& Shields() { return _shields; }
    const BossAnger& Anger() const { return _anger; }
    float AngerRateValue() const { return _anger.Rate(); }  // from 0 to 1
    void ReduceShield(int index, float value);              // asks the host
    void RequestReduceShield(std::int32_t index, float value);
    void ShuffleWeakness() { _shields.Shuffle(); }
    void OnShieldBroken(int index) { StunCausePointIndex = index; }
    Ref<Entity> GetWeaknessPoint(int index) const final;

    // ---- Where he is
    void ComeNear();  // from far away, at once
    bool IsNear() const { return ShowsMarks(); }
    bool IsInReach() const;  // near, and no longer on his way

    // ---- His attribute shows when he stands before the party again
    void ChangeAttribute(Models::Attributes attribute) final;
    void OnReachedFront() final;
    Models::Attributes ShownAttribute() const { return _shownAttribute; }

protected:
    // ---- What differs from boss to boss

    virtual void OnInitialize() {}
    virtual void OnStep() {}
    virtual void OnStateChanged() {}
    virtual bool ShowsMarks() const;
    virtual bool MindsBlows() { return true; }                // else they don't make him angry yet
    virtual BehaviourTreeBuilder CreateAttacks(State state);  // of a state, for its time
    // Nodes of his own, at these moments of his trees.
    enum class Moment {
        Announced,  // before the first fight, until the battle begins
        Near,       // he stands before the party
        Far,        // he has withdrawn
        Returning,  // he is about to come back
        Awake,      // the rush is over
        Aroma,      // he is about to lose scents
    };
    virtual void AddMoment(BehaviourTreeBuilder& tree, Moment moment);

    BehaviourTreeBuilder& AddAction(BehaviourTreeBuilder& tree, const std::string& name, const Ref<EnemyAction>& action,
                                    ParamCreator createParam = {});

private:
    void OnNetplayStream(net::NetplayStream& stream) final;

    // boss_trees.cpp
    void BuildTrees();
    BehaviourTreeBuilder CreateInitializeState();
    BehaviourTreeBuilder CreateInFightBehaviour();
    BehaviourTreeBuilder CreateOutRangeBehaviour();
    BehaviourTreeBuilder CreateAngerBehaviour();
    BehaviourTreeBuilder CreateStunBehaviour();
    void AddMove(BehaviourTreeBuilder& tree, const std::string& name, const Ref<MoveActionBase>& move);
    void AddNextWeakness(BehaviourTreeBuilder& tree);
    void AddStateChange(BehaviourTreeBuilder& tree, State state);
    void AddWayTo(BehaviourTreeBuilder& tree, State state);
    void AddMarkerMoves(BehaviourTreeBuilder& tree);

    void WatchLife();
    void BeginState();
    bool IsSpent() const;
    void LoseComposure();
    void StandReady();
    Ref<Entity> FindEffect(const Ref<Entity>& parent, const std::string& address) const;

    // On his object.
    Ref<Entity> AuraParent, ChangeEffectParent;
    Ref<MoveActionBase> MoveInitial, MoveForward, MoveRear;
    Ref<Orvane::ChangeStateAction> ChangeStateAction;
    Ref<Orvane::ChangeWeaknessAction> ChangeWeakness;
    Ref<Orvane::ChangeAttributeEffectAction> ChangeAttributeEffect;
    Ref<Orvane::AlloutAction> Allout;
    Ref<Orvane::SpawnRestAromaAction> SpawnRestAroma;

    float firstWaitTime = 0;     // seconds before his first move
    float weaknessInterval = 3;  // in which his shields change their places
    float angerWaitTime = 1;     // before his greatest attack
    bool RagesNear = false;      // it comes from near, and his shields stand meanwhile
    BossVoice StartBattleVoice, DefeatVoice, GameOverVoice, BreakBarrierVoice, SpecialAttackVoice, InsanityVoice;

    BossTricks _tricks{*this};
    BossShields _shields{*this};
    BossAnger _anger{*this};
    bool wasStartBattle = false;
    bool _wasInsane = false;
    int StunCausePointIndex = 0;  // the shield that broke last
    Models::Attributes _shownAttribute = Models::Attributes::Nothing;
};

}
