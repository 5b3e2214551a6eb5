#pragma once

#include "game/combat/combatants.h"
#include "game/combat/state_manager.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_part.h"
#include "game/player/player_switching.h"
#include "game/run/act_sync_manager.h"
#include "game/run/lane_movement.h"

namespace Orvane {

class Character;
class DashAndBrake;
class PlayerActions;
class PlayerHits;
class PlayerMovement;
class PlayerSkills;
class PlayerStates;

ENUM(RushPunState, RushStart = 0, TapEnd = 1, RushEnd = 2)

// One member's party in a run: three characters that run as one. Its own device decides what it does and tells all
// members, whose copies do the same. Each subject has a component of its own beside this one:
//
//     PlayerActions     what the player's touches ask for, and blows that come by themselves
//     PlayerMovement    lanes, jumps and the ground
//     DashAndBrake      a line forward, a line back
//     PlayerHits        damage, being thrown back, falling, and all that it touches
//     PlayerSwitching   who of the three leads
//     PlayerSkills      the action skill, boosts, and the announcement of what fires by itself
//     PlayerStates      timed states, the same on every device
//
// This one leads the party's life, and is the face that others know.
class PlayerController : public net::NetplayBehaviour, public IParty, public IActSyncAgent, public IDamageApplicable {
public:
    using ChangeCharacterRequestResult = Orvane::ChangeCharacterRequestResult;
    using RushPunState = Orvane::RushPunState;

    // ---- Its life, led by the run's scene: Initialized -> Appear -> Ready -> AllReadyPlayerRotation -> StartRun

    void Initialized(int index);  // of the member among all: the lane at the start, and the ring's colour
    void Appear();
    void Ready();
    void AllReadyPlayerRotation();
    void StartRun();
    void StopRun();
    void Clear();
    void PlayQuestClearAnimation();
    void SetVisible(bool isVisible) { _isVisible = isVisible; }

    bool IsInitialized() const { return _isInitialized; }
    bool IsReady() const { return _isReady; }
    bool IsRunning() const { return _isRunning; }
    bool IsVisible() const { return _isVisible; }
    bool CanControl() const;
    bool IsUsingSkill() const;             // its leader's, just now
    bool IsCharacterChangeAllowed = true;  // the tutorial forbids it at first, and the action skill too

    // ---- Who it is

    std::string Name() const;
    std::string BackendID() const;
    int PlayerNum() const { return View().Owner(); }
    int MemberIndex() const;  // among all members, by their numbers
    int GetPartyHP() const;

    // ---- The three

    const std::vector<Ref<Character>>& AllCharacter() const { return Characters; }
    Character& CenterCharacter() const;
    Character& CurrentCharacter() const;
    const Property<int>& CurrentCharacterIndex() const { return _switching->CurrentIndex(); }
    const Property<Models::Attributes>& CurrentCharaAttribute() const { return _switching->CurrentAttribute(); }
    const Stream<ChangeCharacterRequestResult>& OnChangeCharacterResult() const { return _switching->OnResult(); }

    // ---- Where it is

    Orvane::LaneMovement& LaneMovement() const;
    int CurrentLaneIndex() const;
    int CurrentLineIndex() const;  // -1 behind the pace maker, 0 beside it, 1 ahead
    bool IsGrounded() const;
    bool UseGravity() const;
    bool IsLifted() const;  // it carries something

    // ---- Its subjects

    PlayerActions& Actions() const;
    PlayerMovement& Movement() const;
    DashAndBrake& Pace() const;
    PlayerHits& Hits() const;
    PlayerSwitching& Switching() const;
    PlayerSkills& Skills() const;

    // ---- What others want of it

    void SetMotionVariable(const std::string& variableName, const MotionVariable& value);
    void SetActionSpeed(float speed);
    void ApplyItemEffect(const std::vector<std::string>& itemIds, const std::vector<int>& itemCounts);  // boosts
    void PlayAction(const std::string& actionName);  // of who leads; on this device alone
    void TellAction(ActionType action) { _onAction.OnNext(action); }
    void GetReward(std::int32_t spawnerID);  // on its own device; everybody hears of it
    const Stream<int>& OnGetReward() const { return _onGetReward; }
    const std::vector<int>& GetRewards() const { return _getRewards; }
    Subject<bool> OnChangeBuffIconActive;  // false: its icons hide while something is staged
    Subject<bool> OnChangeBuffEffectActive;

    // Snow falls on it, if something on its object knows of snow.
    void SetBlizzard(float allTime, float stepTime, int upLevel, int index);
    void AccumulateSnow(int addLevel, int playerIndex, bool isBreak);
    bool IsSnowLevelMax() const;

    // ---- The rush: its staging moves the party, and everybody waits for everybody

    bool IsAllowAnimationMove() const { return _isAllowAnimationMove; }
    void ReadyRushFinish();
    void ReadyRushEnd();
    void ResetRushReady() { _onChangeRushState.Set(RushPunState::RushStart); }
    const Property<RushPunState>& OnChangeRushState() const { return _onChangeRushState; }
    void SetRushAllDamage(int damage, int tapCount);
    void ForceChangeLaneRushFinish(int laneIndex);
    void ForceMoveTransform();
    const Vector3& BeforeAlloutPos() const;
    Vector3 AnimationStartPos;

    // ---- As the fight, the acts and the skills know it

    Orvane::StateManager& GetStateManager() const override { return _states; }
    const Property<Ref<Status>>& CurrentStatus() const override { return _switching->CurrentStatus(); }
    const std::vector<Ref<Status>>& GetStatuses() const override { return _statuses; }
    bool IsRemote() const override { return NetplayBehaviour::IsRemote(); }
    std::int32_t NetplayID() const override { return View().ID(); }
    std::int32_t GetPlayerNum() const override { return PlayerNum(); }
    bool IsInvincible() const override;
    const Stream<ActionType>& OnAction() const override { return _onAction; }
    Ref<Orvane::TriggerCutinManager> GetTriggerCutinManager() const override;
    void SyncDamage(const DamageEvent& event) override;
    void ApplyDamage(const DamageEvent& event) override { SyncDamage(event); }
    void AddState(const Status& status, const StateSerializeObject& record) override;
    void RemoveState(const Status& status, const RemoveStateInfo& info) override;
    void AdjustStateTime(const Status& status, const ChangeTimeInfo& info) override;
    void AdjustActionSkillTime(float rate, int characterIndex) override;
    void AdjustCharacterChangeTime(float rate, int characterIndex) override;
    void ForceLaneMove(DirectionType direction) override;
    void ForceChangeCharacter() override { _switching->ForceChangeCharacter(); }

    std::string AgentID() const override { return std::to_string(View().ID()); }
    int CurrentActIndex() const override { return _currentActIndex; }
    void StartSync(int index) override;
    void SetTreasureHunterMission(std::int32_t missionsNumber,
                                  std::int32_t missionNumber);  // the host's, for everybody

    // ---- To all members

    void CallReady() { _isReady = true; }
    void CallSync(std::int32_t index) { _currentActIndex = index; }
    void CallTreasureHunterMissionSet(std::int32_t missionsNumber, std::int32_t missionNumber);
    void CallRushFinishReady() { _onChangeRushState.Set(RushPunState::TapEnd); }
    void CallRushReturnGameReady() { _onChangeRushState.Set(RushPunState::RushEnd); }
    void AddRushAllDamage(std::int32_t damage);
    void CallGetReward(std::int32_t spawnerID);
    void ChangeActionSpeed(float speed);

protected:
    void OnNetplayInstantiate(const net::Sender& sender) override;
    void OnUpdate() override;

private:
    void MakeCharacters();
    void WatchRun();
    void BlinkWhileHurt();

    Ref<PlayerActions> _actions;
    Ref<PlayerMovement> _movement;
    Ref<DashAndBrake> _pace;
    Ref<PlayerHits> _hits;
    Ref<PlayerSwitching> _switching;
    Ref<PlayerSkills> _skills;
    Ref<PlayerStates> _stateSync;
    Ref<Entity> _characterRoot;

    mutable Orvane::StateManager _states{*this};
    std::vector<Ref<Character>> Characters;
    std::vector<Ref<Status>> _statuses;
    int _currentActIndex = 0;
    bool _isInitialized = false;
    bool _isReady = false;
    bool _isRunning = false;
    bool _isVisible = true;
    bool _isBlinking = false;
    bool _isAllowAnimationMove = false;
    Property<RushPunState> _onChangeRushState{RushPunState::RushStart};
    std::vector<int> _getRewards;
    Subject<int> _onGetReward;
    Subject<ActionType> _onAction;
};

}
