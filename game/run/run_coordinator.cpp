#include "game/run/run_coordinator.h"

#include <algorithm>
#include <numeric>

#include "engine/net/room_client.h"
#include "engine/physics/physics.h"
#include "framework/core/logging.h"
#include "game/data/models/stage.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/player/player_controller.h"
#include "game/run/battlefield_news.h"
#include "game/run/camera_effector.h"
#include "game/run/in_game_loader.h"
#include "game/run/object_generator.h"
#include "game/run/pace_maker.h"
#include "game/run/stage_timer.h"
#include "game/run/time_scaler.h"
#include "game/session/messages.h"
#include "game/sound/sound_player.h"

// The course and those who run on it. How a run ends stands in run_end.cpp.

namespace Orvane {

FIELDS(RunCoordinator, _baseSpeed, BonusStageSpeed, _moveLimitForward, _moveLimitBackward, _fallDamageRatio,
       BuffIconListChangingTime, _stageRoot, _playerRoot, _objectRoot, _paceMakerManager, _generator, _stageTimer,
       _bonusTimer, _cameraEffector)

namespace {

constexpr float Pooled_Block_Distance = 150;
constexpr const char* Create_Blocks = "CreateBlocks";  // the room's property with the layout of the course

void ForgetWhoLeft(std::vector<Ref<PlayerController>>& players)
{
    std::erase_if(players, [](const auto& one) { return !one; });
}

}

// ---- Life ----

RunCoordinator::RunCoordinator() = default;
RunCoordinator::~RunCoordinator() = default;

void RunCoordinator::OnCreate()
{
    UniqueComponent::OnCreate();
    _currentBaseSpeed = _baseSpeed;
    WallManager.Add(_group);
    Events.SpawnPlayerEvent
        .Subscribe([this](PlayerController* player) {
            _players.push_back(player);
            Tallies.Follow(*player);
        })
        .AddTo(this);
    WatchRequests();
    Tallies.Begin();
    Controls.Begin();
    KeepBattlefieldTrue(*this);
}

void RunCoordinator::Open(net::NetplayPool& pool, net::RoomClient* room)
{
    _netplay = std::make_unique<net::Netplay>(pool, room);
    _netplay
        ->Handle(Messages::DeclaredEnd::Code, net::Rights::Host, [this](const auto& event) { OnEndDeclared(event); })
        .AddTo(this);
    Tallies.BeginShared();
    BossMission.BeginShared();
    if (room) {
        room->Add(*this);
        SendComplete(false);
    }
}

void RunCoordinator::Initialize(InGameLoader& master, ActDirector& director)
{
    _loader = &master;
    _director = &director;
    _generator->Initialize(master);
    _stage = std::make_unique<Orvane::Stage>(Pooled_Block_Distance, master);
    _stage->OnPublish()
        .Subscribe([this](const net::Table& layout) {
            ShowBlocks();  // before those far ahead wake
            if (auto* room = _netplay->Room()) room->ChangeRoom({{Create_Blocks, layout}});
        })
        .AddTo(this);
    if (_netplay->IsHost()) {
        ExtendCourse();
    } else {
        OnRoomChanged(_netplay->Room()->CurrentRoom()->Properties);
    }
    _paceMakerManager->Initialize(*_stage);
    WatchTimers();
    StartAct(std::make_unique<JourneyAct>(director));
    IsInitialized.Set(true);
}

void RunCoordinator::OnEnd()
{
    // Now, since the room may be gone before this object is freed.
    if (_netplay && _netplay->Room()) _netplay->Room()->Remove(*this);
    _acts.clear();
    _netplay.reset();
}

bool RunCoordinator::IsInGame() const { return Self().Scene() && Self().Scene()->Name() == "InGame"; }

void RunCoordinator::Run()
{
    _isRunning = true;
    _stageTimer->SetupTimer(Time_Limit, true);
    WasRunning.Set(true);
}

void RunCoordinator::Stop()
{
    _isRunning = false;
    _stageTimer->Pause();
    WasRunning.Set(false);
}

void RunCoordinator::PlayerControlForbid(RunHolder who, bool isForbid)
{
    isForbid ? _forbiddenBy.Add(who) : _forbiddenBy.Remove(who);
    IsPlayerControlForbid.Set(!_forbiddenBy.IsEmpty());
}

void RunCoordinator::ForgetTheWay()
{
    _laneBeforePause = -1;
    Events.ChangeRunPauseState.Set(false);
    Resume(RunHolder::Gimmick);
    PlayerControlForbid(RunHolder::Gimmick, false);
}

void RunCoordinator::StartBonusStage()
{
    _currentBaseSpeed = BonusStageSpeed;
    _bonusTimer->Resume();
}

// ---- Who takes part ----

Ref<PlayerController> RunCoordinator::MyPlayer() const
{
    const auto mine = std::ranges::find_if(_players, [](const auto& one) { return one && !one->IsRemote(); });
    return mine == _players.end() ? Ref<PlayerController>() : *mine;
}

std::vector<IActSyncAgent*> RunCoordinator::SyncAgents() const
{
    std::vector<IActSyncAgent*> agents;
    for (const auto& one : _players) {
        if (one) agents.insert(one->IsRemote() ? agents.end() : agents.begin(), one.Get());
    }
    return agents;
}

Entity& RunCoordinator::StageRoot() const { return _stageRoot->Self(); }
Body& RunCoordinator::StageMovement() const { return *_stageRoot; }
PaceMakerManager& RunCoordinator::PaceMakerManager() const { return *_paceMakerManager; }
ObjectGenerator& RunCoordinator::Generator() const { return *_generator; }
StageTimer& RunCoordinator::StageTimer() const { return *_stageTimer; }
StageTimer& RunCoordinator::BonusTimer() const { return *_bonusTimer; }

float RunCoordinator::BasePosition() const
{
    const auto mine = _paceMakerManager->MyPaceMaker();
    return mine ? mine->BasePosition() : 0;
}

float RunCoordinator::ElapsedTime() const { return _stageTimer->ElapsedTime(); }

// ---- A step, and a frame ----

void RunCoordinator::OnPhysicsStep()
{
    ForgetWhoLeft(_players);
    if (!_stage) return;
    _paceMakerManager->UpdateProgresses();
    FollowBlocks();
}

void RunCoordinator::OnUpdate()
{
    if (!_netplay) return;
    ForgetWhoLeft(_players);
    if (_stage) {
        _netplay->IsHost() ? ExtendCourse() : FollowLayout();
        ShowBlocks();
        CountLife();
    }
    PassPauses();
    _netplay->Tick(Time().delta);
}

// ---- The course ----

void RunCoordinator::ExtendCourse() { _stage->CreateUpTo(Mileage()); }

void RunCoordinator::OnRoomChanged(const net::Table& changes)
{
    const auto* layout = net::Find<net::Table>(changes, Create_Blocks);
    if (!layout || !_stage || _netplay->IsHost()) return;
    _layout = *layout;
    FollowLayout();
}

// A host's word may be as long as a message. Nobody builds more of it in one frame than what lies ahead of him.
void RunCoordinator::FollowLayout()
{
    constexpr float sight = 3 * Pooled_Block_Distance;
    const float farthest = BasePosition() + sight;
    if (_layout.empty() || _stage->ConnectedBlockTotalDistance() > farthest) return;
    try {
        if (_stage->OnReceiveSerializedStage(_layout, farthest)) _layout.clear();
    } catch (const Exception& exception) {
        _layout.clear();
        Logging::LogError("コースの並びを読めません。({0})", exception.what());
    }
}

void RunCoordinator::ShowBlocks()
{
    const auto mine = MyPlayer();
    if (!mine || !mine->IsInitialized()) return;
    const float position = mine->LaneMovement().Position();
    for (const auto& block : _stage->ConnectedBlocks()) block->SetActive(block->IsActivateRange(position));
}

// What the own party enters may be a junction or a warp.
void RunCoordinator::FollowBlocks()
{
    const auto mine = MyPlayer();
    if (!mine || !mine->IsInitialized()) return;
    const auto* block = mine->LaneMovement().Progress.TraversingBlock();
    if (block && std::exchange(_traversed, block) != block) Enter(*block);
}

void RunCoordinator::Enter(const Block& block)
{
    if (std::exchange(_awaitsWarp, false)) Events.WarpEvent.OnNext(block.AbsoluteDistance);
    _awaitsWarp = block.Master->IsWarp;
    if (!block.Master->IsJunction) return;
    Events.EnterJunctionEvent.OnNext(&block);
    if (!block.Master->IsWarp) return;
    Events.EnterWarpJunctionEvent.OnNext();
    NextFrame().Subscribe([this](Unit) { Events.ResetLaneEvent.OnNext(); }).AddTo(this);
}

void RunCoordinator::WatchRequests()
{
    Events.WarpEvent
        .Subscribe([this](float distance) {
            ForgetTheWay();
            _paceMakerManager->Warp(distance);
        })
        .AddTo(this);
    Events.PrepareWarpEvent
        .Subscribe([this](float distance) {
            if (_netplay->IsHost()) _stage->CreateUpTo(distance);
        })
        .AddTo(this);
    Events.ForceFillBlockEvent
        .Subscribe([this](ISection* section) {
            if (_netplay->IsHost() && section->IsClear() && !section->IsAllCreated()) _stage->CreateBlocks(1);
        })
        .AddTo(this);
    Events.RunCoordinatorPauseResumeEvent
        .Subscribe([this](const InGameEvents::PauseResumeParameter& request) {
            const auto mine = MyPlayer();
            _laneBeforePause = -1;
            if (!request.IsPause) {
                Resume(RunHolder::Gimmick);
            } else if (request.IsLaneChanged && mine) {
                _laneBeforePause = mine->LaneMovement().LaneIndex();
            } else {
                Pause(RunHolder::Gimmick);
            }
        })
        .AddTo(this);
    Events.ChangeRunPauseState.Changes()
        .Subscribe([this](bool isHeld) { isHeld ? Pause(RunHolder::Gate) : Resume(RunHolder::Gate); })
        .AddTo(this);
    Events.DefeatEnemyEvent
        .Subscribe([this](const EnemyController* enemy) {
            if (enemy->IsBoss()) {
                EnemyManager::Instance().PlayBossVoice(BossVoiceType::Defeat);
            } else {
                PlaySFX("se_character_common_action_enemy_defeat");
            }
        })
        .AddTo(this);
    _isShowBossStartUI.IsTrue().First().Subscribe([this](bool) { UseBoosts(); }).AddTo(this);
    Events.OnEndQuest.Subscribe([this](bool) { WasRunning.Set(false); }).AddTo(this);
    Events.PauseEvent.Subscribe([this](Unit) { IsPause.Set(!IsPause.Value()); }).AddTo(this);
    Events.RetireGameEvent
        .Subscribe([this](Unit) {
            Complete.ClearTime = -static_cast<float>(GameOverReasonType::Retire);
            GameOverReason.Set(GameOverReasonType::Retire);
            IsPause.Set(false);
            SendComplete(true);  // or the others' run would never end
        })
        .AddTo(this);
    IsPause.Changes().Subscribe([](bool isPause) { TimeScaler::SetPauseSpeed(isPause ? 0 : 1); }).AddTo(this);
    IsStopMotion.Changes()
        .Subscribe([this](bool isStopped) {
            if (!_stage) return;
            for (const auto& block : _stage->ConnectedBlocks()) block->SetMotion(!isStopped);
        })
        .AddTo(this);
}

// What was found in the tower helps against its boss.
void RunCoordinator::UseBoosts() const
{
    std::vector<std::string> items;
    std::vector<int> counts;
    for (const auto& [item, count] : Tallies.BoostItems) {
        items.push_back(item);
        counts.push_back(count);
    }
    if (const auto mine = MyPlayer()) mine->ApplyItemEffect(items, counts);
}

// A gimmick may ask for a pause that begins once the party has changed its lane.
void RunCoordinator::PassPauses()
{
    const auto mine = MyPlayer();
    if (_laneBeforePause < 0 || !mine || mine->LaneMovement().LaneIndex() == _laneBeforePause) return;
    _laneBeforePause = -1;
    Pause(RunHolder::Gimmick);
}

// ---- Acts ----

void RunCoordinator::StartAct(std::unique_ptr<IAct> act)
{
    _acts.push_back(std::move(act));
    _acts.back()->Start().Subscribe([this](ISection* section) { OnActEnded(section); }).AddTo(this);
}

void RunCoordinator::OnActEnded(ISection* section)
{
    if (auto next = section ? CreateNextAct(*section) : nullptr) {
        StartAct(std::move(next));
        return;
    }
    if (section) Logging::LogError("この区間では何も始まりません。({0})", section->MasterId());
    Stop();
    if (!_netplay->IsHost()) return AwaitEnd();
    DeclareEnd({ElapsedTime(), static_cast<int>(_players.size()), static_cast<int>(Tallies.RushDamageList.size()),
                Hp.Value(), MaxHp.Value()},
               GameOverReasonType::None);
}

bool RunCoordinator::WasCreateBossAct() const
{
    return std::ranges::any_of(_acts, [](const auto& one) { return dynamic_cast<const BossAct*>(one.get()); });
}

std::unique_ptr<IAct> RunCoordinator::CreateNextAct(ISection& section)
{
    const auto type = section.ClearConditionType();
    if (type == ClearType::Bonus) return std::make_unique<BonusAct>(SyncTable, *_director, section);
    if (type != ClearType::DefeatBoss) return nullptr;
    if (WasCreateBossAct()) return std::make_unique<ExtraBossAct>(SyncTable, *_director, section);
    return std::make_unique<BossAct>(SyncTable, *_director, section);
}

void RunCoordinator::PlaySFX(const std::string& path) const
{
    if (IsInGame()) SoundPlayer::Instance().PlaySFX(path);
}

}
