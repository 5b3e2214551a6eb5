#pragma once

#include "game/bosses/anger_point.h"
#include "game/bosses/skill_pattern_tree.h"
#include "game/bosses/weakness_point.h"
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
// Near the party he first shows one of his tricks, if he has one to begin with: his shields come up when it is over.
//
// Who breaks all shields within one state stuns him, and the party rushes at him. The last one holds until the trick
// that he plays is over: nobody learns what was cut off. An ordinary blow can't fell him, it opens the last rush. Each
// blow feeds his anger; when it is full he uses his greatest attack. Scents calm him.
//
// The host decides: its trees run, it counts anger and hits on shields, and places the shields. Life reaches everybody
// by damage, states by his actions; the rest is streamed, and every member shows it by himself.
class BossCustomizableBehaviour : public CustomizableBehaviour, private PatternBoss {
public:
    DamageSourceType GetDamageSourceType() const final { return DamageSourceType::Boss; }
    BossVoice GetBossVoice(BossVoiceType type) const final;

    void Initialize(Orvane::EnemyController& controller) final;
    void StartBattle() final;
    void Step() final;
    void OnDead() final;
    bool IsInsanity() const final;  // his life runs low
    std::int32_t LeastLife() const final;
    std::int32_t KeptLife() const final;

    float AngerRateValue() const { return AngerRate.Value(); }  // from 0 to 1

    // ---- Shields
    void ReduceShield(int index, float value);  // asks the host
    void RequestReduceShield(std::int32_t index, float value);
    void OnShieldBroken(int index) { StunCausePointIndex = index; }
    Ref<Entity> GetWeaknessPoint(int index) const final;
    void ShuffleWeakness();
    void OnOpened() final;
    bool Opens(bool isInsanity) const final;
    void OnTrick(bool begins) final;
    bool GoesOn() const final;
    Ref<WeaknessPoint> SpareShield() const;  // one that he can do without: never the last
    void DropGuard();                        // near the party they come up at once, whatever he has in mind
    void BeDefenceless(bool is);             // besides, any blow breaks one
    void SpareLastShield(bool does) { _sparesLast = does; }  // as long as that is said
    bool IsDefenceless() const { return _isDefenceless; }
    void BeOffBalance(float times) { _blowsCount = times; }  // each blow counts so often on his shields; 0: in vain
    float BlowsCount() const { return _blowsCount; }
    // Blows take no more of his life: what counts is left of his shields. How many, is told for a moment, once.
    bool IsAtLeast() const;
    int ToldShields() const;  // 0: nothing is told
    bool IsFirstLeft(const WeaknessPoint& shield) const;
    void ComeNear();  // from far away, at once
    bool IsNear() const { return ShowsMarks(); }
    bool IsInReach() const;                                        // near, and no longer on his way
    bool HasBegun() const { return _hasOpened || _hasOpenedMad; }  // one has seen a whole trick of his
    bool HasPlayed() const { return _hasPlayed; }                  // one since the last rush, or has tried to

    // ---- His attribute shows when he stands before the party again
    void ChangeAttribute(Models::Attributes attribute) final;
    void OnReachedFront() final;

protected:
    // ---- What differs from boss to boss

    virtual void OnInitialize() {}
    virtual void OnStep() {}
    virtual void OnStateChanged() {}
    virtual bool ShowsMarks() const;
    virtual BehaviourTreeBuilder CreateAttacks(State state);  // of a state, for its time
    BehaviourTreeBuilder CreateOpening(State state);          // the trick with which he begins it
    bool HasPassed() const final;                             // all that one has to look at before his next trick
    bool IsSeen() const final;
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
    bool HasAnger() const { return !AngerPoints.empty(); }
    const Models::Enemy& Master() const final;
    std::shared_ptr<ActionExecutor> CreateSkillExecutor(const Models::EnemySkillData& skill) final;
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

    void CreateShields();
    void LowerShields();
    void RaiseShields();
    Ref<WeaknessPoint> LastShield() const;
    // Before anybody can have read what comes, seconds after he has begun, he may still be stopped.
    bool IsInTrick(double unread = 0.5) const;
    bool IsToOpenMad() const;  // what nobody should miss
    bool HasGroundPassed() const;
    bool HoldsLastShield() const;
    bool IsSpent() const;
    bool IsNearlyOpen() const;
    void BreakHeldShield();
    bool AreShieldsUp() const;
    void WatchLife();
    void BeginState();
    void LoseComposure();
    void ShowMarks();
    void TellWhatIsLeft();
    int AngerOfOneBlow() const;
    void MindRush();
    void StandReady();
    void SetAnger(int value);
    Ref<Entity> FindEffect(const Ref<Entity>& parent, const std::string& address) const;

    // On his object.
    Ref<Entity> WeaknessPointsParent, AuraParent, ChangeEffectParent;
    std::vector<Ref<AngerPoint>> AngerPoints;  // the first one; none: he doesn't get angry
    Ref<MoveActionBase> MoveInitial, MoveForward, MoveRear;
    Ref<Orvane::ChangeStateAction> ChangeStateAction;
    Ref<Orvane::ChangeWeaknessAction> ChangeWeakness;
    Ref<Orvane::ChangeAttributeEffectAction> ChangeAttributeEffect;
    Ref<Orvane::AlloutAction> Allout;
    Ref<Orvane::SpawnRestAromaAction> SpawnRestAroma;

    double _trickBegan = -1;     // on the game's clock; below 0: none yet in this state
    bool _isTrickSent = false;   // all that he does for it is done, but it may not have passed
    double _heldSince = -1;      // his last shield; below 0: it isn't
    float firstWaitTime = 0;     // seconds before his first move
    float weaknessInterval = 3;  // in which his shields change their places
    float angerWaitTime = 1;     // before his greatest attack
    float onceIncreaseAngerValue = 2000;
    float restRatePerUnit = 0.2f;  // of a full gauge, for each scent
    bool PlaysOut = false;         // also his last trick, when nothing but the rush is left
    bool GoesOnAtFirst = false;    // what he begins with comes once more, as soon as his first shields stand
    bool TakesHisTurn = false;     // what he begins with comes once; the last rush, not before that of his madness
    float Keeps = 0;               // the share of his life that no rush takes before his madness has opened
    float MadBlows = 1;            // how often each blow counts on his shields once his life runs low
    bool RagesNear = false;        // his greatest attack comes from near, and his shields stand meanwhile
    float HoldTime = 3.5f;         // seconds that his last shield holds at most, until his trick is over
    BossVoice StartBattleVoice, DefeatVoice, GameOverVoice, BreakBarrierVoice, SpecialAttackVoice, InsanityVoice;

    bool wasStartBattle = false;
    bool _wasInsane = false;
    bool _areMarksShown = false;
    bool _isOffGuard = false;
    bool _isDefenceless = false, _sparesLast = false;
    float _blowsCount = 1;
    double _toldSince = -1;  // on the game's clock; below 0: it hasn't been told yet
    int _toldShields = 0;
    bool _hasBeenNear = false, _hasPlayed = false;
    bool _opensMad = false, _hasOpened = false, _hasOpenedMad = false, _hasGoneOn = false;
    int StunCausePointIndex = 0;  // the shield that broke last
    std::vector<Ref<WeaknessPoint>> WeaknessPoints;
    std::vector<std::int32_t> WeaknessPointPositions;  // a lane for each; -1: none yet
    std::int32_t AngerPointPosition = 0;
    int IncreaseAnger = 0;  // it may be more than the gauge holds
    Property<float> AngerRate{0};
    Models::Attributes _shownAttribute = Models::Attributes::Nothing;
};

}
