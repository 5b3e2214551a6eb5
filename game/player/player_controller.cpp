#include "game/player/player_controller.h"

#include <algorithm>
#include <numeric>

#include "engine/core/exception.h"
#include "engine/core/numbers.h"
#include "engine/core/text.h"
#include "engine/net/room_client.h"
#include "engine/object/template.h"
#include "game/combat/damage_calculator.h"
#include "game/combat/status.h"
#include "game/combat/trigger_cutin_manager.h"
#include "game/data/models/character.h"
#include "game/player/character.h"
#include "game/player/dash_and_brake.h"
#include "game/player/figure_weight.h"
#include "game/player/player_actions.h"
#include "game/player/player_companions.h"
#include "game/player/player_hits.h"
#include "game/player/player_movement.h"
#include "game/player/player_skills.h"
#include "game/player/player_states.h"
#include "game/run/run_coordinator.h"
#include "game/run/team_feats.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(PlayerController, _actions, _movement, _pace, _hits, _switching, _skills, _stateSync, _characterRoot)
CALLS(Owner, PlayerController, CallReady, CallSync, CallRushFinishReady, CallRushReturnGameReady, AddRushAllDamage,
      CallGetReward)
CALLS(Host, PlayerController, CallTreasureHunterMissionSet, ChangeActionSpeed)

// ---- Set-up ----

namespace {

bool HasParty(int member)
{
    return std::ranges::any_of(RunCoordinator::Instance().Players(),
                               [&](const auto& one) { return one && one->PlayerNum() == member; });
}

}

void PlayerController::OnNetplayInstantiate(const net::Sender&)
{
    auto& run = RunCoordinator::Instance();
    if (run.Netplay().Room() && (run.IsInitialized.Value() || HasParty(PlayerNum()))) {
        throw InvalidOperationException("one party for each member, and none once the course stands");
    }
    Self().SetName(Format("{0} (Player{1})", Name(), PlayerNum()));
    Self().SetParent(&run.PlayerRoot());
    MakeCharacters();
    _switching->Lead(0);
    run.Events.SpawnPlayerEvent.OnNext(this);
}

// What is no party's data throws, and the object ends with that.
void PlayerController::MakeCharacters()
{
    constexpr std::size_t most = 3;
    if (View().Data().empty() || View().Data().size() > most) throw FormatException("a party of no such size");
    for (const auto& item : View().Data()) {
        const auto* text = item.As<std::string>();
        if (!text) throw FormatException("a character without strength");
        auto strength = CharacterStrength::Parse(*text);
        auto& entity = Instantiate(strength.CharacterID + ".template", _characterRoot.Get());
        entity.SetName(strength.CharacterID);
        const auto character = entity.Get<Character>();
        character->SetStrengthInfo(std::move(strength));
        Characters.push_back(character);
    }
}

void PlayerController::Initialized(int index)
{
    for (std::size_t i = 0; i < Characters.size(); ++i) {
        Characters[i]->Initialize(*this, index, static_cast<int>(i));
        _statuses.push_back(&Characters[i]->Status());
    }
    _movement->PlaceAtStart(index);
    _isInitialized = true;
    for (const auto& part : Self().GetAllInChildren<PlayerPart>()) part->Begin();
    WatchRun();
}

void PlayerController::WatchRun()
{
    auto& run = RunCoordinator::Instance();
    run.WasRunning.Changes().IsFalse().Subscribe([this](bool) { _isRunning = false; }).AddTo(this);
    run.Events.StartRushAttack.Subscribe([this](const auto&) { _isAllowAnimationMove = true; }).AddTo(this);
    run.Events.EndRushAttack.Subscribe([this](Unit) { _isAllowAnimationMove = false; }).AddTo(this);
    run.Events.OnEndQuest
        .Subscribe([this](bool isClear) {
            StopRun();
            if (const auto lifter = Get<IPartyLifter>()) lifter->LifterDisable();
            for (const auto& one : Characters) isClear ? one->Win() : one->Lose();
        })
        .AddTo(this);
    if (IsRemote()) return;
    run.Events.OnGetRewardLocal.Subscribe([this](int spawnerID) { GetReward(spawnerID); }).AddTo(this);
}

// ---- Life ----

void PlayerController::Appear() { CurrentCharacter().Appear(); }
void PlayerController::Ready() { Call<&PlayerController::CallReady>(net::To::AllInTurn); }

void PlayerController::AllReadyPlayerRotation()
{
    for (const auto& one : Characters) one->SetFaceDirection(Character::FaceDirection::Back);
}

void PlayerController::StartRun()
{
    _isRunning = true;
    for (const auto& one : Characters) one->StartRun();
}

void PlayerController::StopRun()
{
    _isRunning = false;
    for (const auto& one : Characters) one->StopRun();
}

void PlayerController::Clear()
{
    _movement->SetColliderEnabled(false);
    for (const auto& one : Characters) one->Clear();
}

void PlayerController::PlayQuestClearAnimation()
{
    for (const auto& one : Characters) one->FrontMotionController().PlayAction("win", 0);
}

void PlayerController::OnUpdate()
{
    if (!_isInitialized) return;
    BlinkWhileHurt();
    auto& leader = CurrentCharacter();
    leader.Weight().Lean(_isRunning ? _movement->Velocity().x : 0);
    leader.MotionController().SetVariable("y_speed", _movement->Velocity().y);
    leader.MotionController().SetVariable("z_speed", _movement->Speed());
    leader.MotionController().SetVariable("is_waiting", RunCoordinator::Instance().BaseSpeed() == 0);
}

void PlayerController::BlinkWhileHurt()
{
    const bool blinks = _hits->IsHurt() || _hits->IsSpared();
    if (_isBlinking == blinks || !RunCoordinator::Instance().IsInGame()) return;
    _isBlinking = blinks;
    for (const auto& one : Characters) one->SetBlink(_isBlinking);
}

// ---- Who and where it is ----

std::string PlayerController::Name() const
{
    // In the first run nobody has been asked for his name yet, but whoever leads has one.
    const auto& status = gv::Instance().CurrentUser.Status;
    if (status.TutorialStep == TutorialStep::Run && !Characters.empty()) return CurrentCharacter().Master()->Name;
    const auto owner = View().OwningPlayer();
    return owner ? owner->Nickname : "エディター";
}

std::string PlayerController::BackendID() const
{
    const auto owner = View().OwningPlayer();
    return owner ? owner->UserID : "xxx";
}

int PlayerController::MemberIndex() const
{
    const auto* room = RunCoordinator::Instance().Netplay().Room();
    if (!room || !room->CurrentRoom()) return 0;
    return static_cast<int>(std::ranges::count_if(room->CurrentRoom()->Players,
                                                  [this](const auto& member) { return member->Number < PlayerNum(); }));
}

int PlayerController::GetPartyHP() const
{
    return std::accumulate(Characters.begin(), Characters.end(), 0,
                           [](int sum, const auto& one) { return sum + one->GetCharacterHP(); });
}

PlayerActions& PlayerController::Actions() const { return *_actions; }
PlayerMovement& PlayerController::Movement() const { return *_movement; }
DashAndBrake& PlayerController::Pace() const { return *_pace; }
PlayerHits& PlayerController::Hits() const { return *_hits; }
PlayerSwitching& PlayerController::Switching() const { return *_switching; }
PlayerSkills& PlayerController::Skills() const { return *_skills; }

Character& PlayerController::CenterCharacter() const { return *Characters.front(); }
Character& PlayerController::CurrentCharacter() const
{
    return *Characters.at(static_cast<std::size_t>(CurrentCharacterIndex().Value()));
}

bool PlayerController::CanControl() const
{
    const auto& run = RunCoordinator::Instance();
    return !_hits->IsKnockbacking() && !run.IsAllCompleted.Value() && !run.IsPlayerControlForbid.Value() &&
           !IsUsingSkill();
}

bool PlayerController::IsUsingSkill() const { return CurrentCharacter().IsActivatingSkill().Value(); }

LaneMovement& PlayerController::LaneMovement() const { return _movement->LaneMovement(); }
int PlayerController::CurrentLaneIndex() const { return _movement->CurrentLaneIndex(); }
int PlayerController::CurrentLineIndex() const { return _movement->CurrentLineIndex(); }
bool PlayerController::IsGrounded() const { return _movement->IsGrounded(); }
bool PlayerController::UseGravity() const { return _movement->UseGravity(); }

bool PlayerController::IsLifted() const
{
    const auto lifter = Get<IPartyLifter>();
    return lifter && lifter->IsLifted();
}

// ---- What others want of it ----

void PlayerController::SetMotionVariable(const std::string& variableName, const MotionVariable& value)
{
    for (const auto& one : Characters) one->MotionController().SetVariable(variableName, value);
}

void PlayerController::PlayAction(const std::string& actionName)
{
    CurrentCharacter().MotionController().PlayAction(actionName, 0);
}

void PlayerController::SetActionSpeed(float speed) { Call<&PlayerController::ChangeActionSpeed>(net::To::All, speed); }
void PlayerController::ChangeActionSpeed(float speed)
{
    CurrentCharacter().Weight().SetActionSpeed(std::max(speed, 0.0f));
}

void PlayerController::ApplyItemEffect(const std::vector<std::string>& itemIds, const std::vector<int>& itemCounts)
{
    _skills->ApplyItemEffect(itemIds, itemCounts);
}

void PlayerController::GetReward(std::int32_t spawnerID)
{
    Call<&PlayerController::CallGetReward>(net::To::All, spawnerID);
}

void PlayerController::CallGetReward(std::int32_t spawnerID)
{
    if (std::ranges::find(_getRewards, spawnerID) != _getRewards.end()) return;
    _getRewards.push_back(spawnerID);
    Own<TeamFeats>().Add(PlayerNum(), Feat::Found, 1);
    _onGetReward.OnNext(spawnerID);
}

void PlayerController::SetBlizzard(float allTime, float stepTime, int upLevel, int index)
{
    if (const auto snow = Get<IPartySnow>()) snow->SetBlizzard(allTime, stepTime, upLevel, index);
}
void PlayerController::AccumulateSnow(int addLevel, int playerIndex, bool isBreak)
{
    if (const auto snow = Get<IPartySnow>()) snow->AccumulateSnow(addLevel, playerIndex, isBreak);
}
bool PlayerController::IsSnowLevelMax() const
{
    const auto snow = Get<IPartySnow>();
    return snow && snow->IsSnowLevelMax();
}

// ---- Rush and acts ----

void PlayerController::StartSync(int index) { Call<&PlayerController::CallSync>(net::To::AllInTurn, index); }

void PlayerController::SetTreasureHunterMission(std::int32_t missionsNumber, std::int32_t missionNumber)
{
    Call<&PlayerController::CallTreasureHunterMissionSet>(net::To::AllInTurn, missionsNumber, missionNumber);
}
void PlayerController::CallTreasureHunterMissionSet(std::int32_t missionsNumber, std::int32_t missionNumber)
{
    RunCoordinator::Instance().BossMission.Decide(missionsNumber, missionNumber);
}
void PlayerController::ReadyRushFinish() { Call<&PlayerController::CallRushFinishReady>(net::To::AllInTurn); }
void PlayerController::ReadyRushEnd() { Call<&PlayerController::CallRushReturnGameReady>(net::To::AllInTurn); }

void PlayerController::SetRushAllDamage(int damage, int tapCount)
{
    RunCoordinator::Instance().Tallies.AddRushAttackCount(tapCount);
    Call<&PlayerController::AddRushAllDamage>(net::To::All, damage);
}

void PlayerController::AddRushAllDamage(std::int32_t damage)
{
    if (damage <= 0) return;
    DamageCalculator::AddAllOutAllDamage(damage);
    Own<TeamFeats>().Add(PlayerNum(), Feat::Rush, damage);
}

void PlayerController::ForceChangeLaneRushFinish(int laneIndex)
{
    _movement->ForceChangeLane(laneIndex);
    _hits->Unsettle();
}

void PlayerController::ForceMoveTransform() { _movement->ForceMoveTransform(); }
const Vector3& PlayerController::BeforeAlloutPos() const { return _movement->LaneCoord(); }

// ---- As the fight knows it ----

bool PlayerController::IsInvincible() const { return _hits->IsInvincible(); }
Ref<TriggerCutinManager> PlayerController::GetTriggerCutinManager() const { return Get<Orvane::TriggerCutinManager>(); }
void PlayerController::SyncDamage(const DamageEvent& event) { _hits->SyncDamage(event); }

void PlayerController::AddState(const Status& status, const StateSerializeObject& record)
{
    _stateSync->AddState(status.GetCharacterIndex(), record);
}
void PlayerController::RemoveState(const Status& status, const RemoveStateInfo& info)
{
    _stateSync->RemoveState(status.GetCharacterIndex(), info);
}
void PlayerController::AdjustStateTime(const Status& status, const ChangeTimeInfo& info)
{
    _stateSync->AdjustStateTime(status.GetCharacterIndex(), info);
}

void PlayerController::AdjustActionSkillTime(float rate, int characterIndex)
{
    _skills->AdjustActionSkillTime(rate, characterIndex);
}
void PlayerController::AdjustCharacterChangeTime(float rate, int characterIndex)
{
    _skills->AdjustCharacterChangeTime(rate, characterIndex);
}
void PlayerController::ForceLaneMove(DirectionType direction)
{
    _actions->ForceLaneMove(direction == DirectionType::Left ? LaneGroupAnchor::Direction::Left
                                                             : LaneGroupAnchor::Direction::Right);
}

}
