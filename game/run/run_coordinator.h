#pragma once

#include "engine/net/netplay.h"
#include "framework/app/unique_component.h"
#include "game/rules/limits.h"
#include "game/rules/score.h"
#include "game/run/act.h"
#include "game/run/in_game_events.h"
#include "game/run/run_controls.h"
#include "game/run/run_tallies.h"
#include "game/run/stage.h"
#include "game/run/step_order.h"
#include "game/run/treasure_hunter_boss.h"
#include "game/run/wall.h"

namespace engine {
class Body;
}

namespace Orvane {

class CameraEffector;
class InGameLoader;
class ObjectGenerator;
class PaceMakerManager;
class StageTimer;

ENUM(GameOverReasonType, None = 0, Wannihilation = 1, TimeOut = 2, Retire = 3)

// Who may hold a run. Several do at once: a lesson opens when a rush has just ended.
enum class RunHolder { Act, Rush, Staging, Lesson, Gate, Gimmick };

// Leads one run from its set-up to its end, and is where everybody in it finds everybody else. In each physics step it
// moves first: pace makers, then the stage under them.
//
//     Open        the scene has its room, or none: shared objects can be made
//     Initialize  all members have loaded: the course stands
//     Run         the clock starts
//     OnComplete, or a GameOverReason
//
// Every member runs the same; only the host lays the course and declares the end.
class RunCoordinator : public UniqueComponent<RunCoordinator>, private net::RoomReports {
public:
    static constexpr int executionOrder = StepOrder::Course;
    static constexpr const char* Member_Property_Is_Finish = "IS_FINISH";
    static constexpr float Time_Limit = Rules::LongestRun;

    RunCoordinator();  // nobody else should compile what all these events are made of
    ~RunCoordinator() override;

    // ---- The run's life

    void Open(net::NetplayPool& pool, net::RoomClient* room);  // none: alone
    void Initialize(InGameLoader& master, ActDirector& director);
    void Run();
    void Stop();

    Property<bool> IsInitialized{false};
    Property<bool> WasRunning{false};  // from Run to Stop

    // ---- What holds it
    //
    //                          its clock   the course   the party                 enemies   touches
    //     IsPause              stands      stands       stands                    stand     nothing
    //     IsStopMotion         stands      stands       stands                    stand     nothing
    //     PlayerControlForbid  stands      runs         runs on, strikes nobody   act       nothing
    //     Pause                runs        stands       strikes where it stands   act       steer
    //     StopStage            runs        stands       strikes where it stands   act       steer
    //
    // IsPause is the pause menu's and halts the whole game's time. IsStopMotion is a lesson's, which forbids control as
    // well. StopStage is the rush's. A closed gate (ChangeRunPauseState) and a gimmick (RunCoordinatorPauseResumeEvent)
    // pause. Whoever holds says who he is and lets go only of his own hold: the run goes on when nobody holds it. What
    // stands on the course holds nobody who was taken elsewhere.

    void Pause(RunHolder who) { _pausedBy.Add(who); }
    void Resume(RunHolder who) { _pausedBy.Remove(who); }
    void StopStage() { _isStageStopped = true; }
    void RunStage() { _isStageStopped = false; }
    bool IsStageStopped() const { return _isStageStopped; }
    void PlayerControlForbid(RunHolder who, bool isForbid);
    bool IsControlForbiddenBy(RunHolder who) const { return _forbiddenBy.Has(who); }

    Property<bool> IsStopMotion{false};
    Property<bool> IsPause{false};
    Property<bool> IsPlayerControlForbid{false};  // by anybody

    // ---- Its end. Who loses, the host tells everybody; who gives up, leaves the others running.

    Subject<Unit> OnComplete;  // once, when the last section is done
    // Of a boss battle or a tower's floor that is cleared, or was. Heard by nobody yet: the result shows the server's.
    Stream<Rules::RunScore> OnValidateScore();
    Property<bool> IsAllCompleted{false};
    Property<GameOverReasonType> GameOverReason{GameOverReasonType::None};
    bool IsGameOver() const { return GameOverReason.Value() != GameOverReasonType::None; }
    // Whether that was declared or not yet.
    bool IsLost() const { return IsGameOver() || (MaxHp.Value() > 0 && Hp.Value() < 1); }
    struct CompleteRecord {  // as the host saw it; a lost run's time is minus its reason
        float ClearTime = 0;
        int ClearMemberCount = 0;
        int ClearRushCount = 0;
        int ClearHP = 0;
        int ClearMaxHP = 0;
    } Complete;

    // ---- Who and what takes part

    InGameEvents Events;
    Orvane::WallManager WallManager;
    RunTallies Tallies{*this};
    TreasureHunterBoss BossMission{*this};
    RunControls Controls{*this};
    net::Netplay& Netplay() const { return *_netplay; }
    bool IsOpen() const { return _netplay != nullptr; }
    bool IsInGame() const;  // a quest; else the stroll behind home, or a developer's course
    InGameLoader& Loader() const { return *_loader; }
    const Orvane::Stage& Stage() const { return *_stage; }
    const std::vector<Ref<PlayerController>>& Players() const { return _players; }  // in the order in which they came
    Ref<PlayerController> MyPlayer() const;
    const PlayerGroup& Group() const { return _group; }
    ActSyncManager SyncTable{[this] { return SyncAgents(); }};

    Entity& StageRoot() const;
    Body& StageMovement() const;
    Entity& PlayerRoot() const { return *_playerRoot; }
    Entity& ObjectRoot() const { return *_objectRoot; }  // of what spawners ask for
    Orvane::PaceMakerManager& PaceMakerManager() const;
    ObjectGenerator& Generator() const;
    const Ref<CameraEffector>& GetCameraEffector() const { return _cameraEffector; }  // none where nobody looks

    // ---- Where and how fast

    float Mileage() const { return _group.HeadPosition(); }  // of the foremost
    float BasePosition() const;                              // of the own pace maker
    float BaseSpeed() const { return IsMoving() ? _currentBaseSpeed : 0; }
    float MoveLimitForward() const { return _moveLimitForward; }
    float MoveLimitBackward() const { return _moveLimitBackward; }

    // ---- Life and time

    Property<int> Hp;  // of all members together; it may fall below 0
    Property<int> MaxHp;
    bool IsNoDamage = true;
    float FallDamageRatio() const { return _fallDamageRatio; }
    float BuffIconListChangingTime = 3;
    Property<float> TimeLimit;  // seconds that are left
    float ElapsedTime() const;
    Orvane::StageTimer& StageTimer() const;
    Orvane::StageTimer& BonusTimer() const;

    // ---- Acts

    const std::vector<std::unique_ptr<IAct>>& Acts() const { return _acts; }  // the last one runs
    bool WasCreateBossAct() const;
    Property<bool> IsBossBattle{false};
    void OnBossBattle() { IsBossBattle.Set(true); }
    void OffBossBattle() { IsBossBattle.Set(false); }
    void StartBonusStage();
    void EndBonusStage() { _currentBaseSpeed = _baseSpeed; }

    // While the boss is announced, the soundscape is silent.
    const Property<bool>& IsShowBossStartUI() const { return _isShowBossStartUI; }
    void OnShowBossStartUI() { _isShowBossStartUI.Set(true); }
    void OffShowBossStartUI() { _isShowBossStartUI.Set(false); }

    void PlaySFX(const std::string& path) const;  // silent behind home

protected:
    void OnCreate() override;
    void OnPhysicsStep() override;
    void OnUpdate() override;
    void OnEnd() override;

private:
    class Holders {
    public:
        void Add(RunHolder who) { _who |= Bit(who); }
        void Remove(RunHolder who) { _who &= ~Bit(who); }
        bool Has(RunHolder who) const { return (_who & Bit(who)) != 0; }
        bool IsEmpty() const { return _who == 0; }

    private:
        static unsigned Bit(RunHolder who) { return 1u << static_cast<unsigned>(who); }

        unsigned _who = 0;
    };

    void OnRoomChanged(const net::Table& changes) override;
    void OnPlayerChanged(const std::shared_ptr<net::Player>&, const net::Table&) override { CheckAllCompleted(); }
    void OnPlayerLeft(const std::shared_ptr<net::Player>&) override { CheckAllCompleted(); }
    void OnEndDeclared(const net::EventRaised& event);

    std::vector<IActSyncAgent*> SyncAgents() const;
    bool IsMoving() const { return _isRunning && !_isStageStopped && _pausedBy.IsEmpty() && !IsStopMotion.Value(); }
    void ForgetTheWay();
    void WatchRequests();
    void WatchTimers();
    void UseBoosts() const;
    void PassPauses();
    void ExtendCourse();
    void FollowLayout();
    void ShowBlocks();
    void CountLife();
    void FollowBlocks();
    void Enter(const Block& block);

    void StartAct(std::unique_ptr<IAct> act);
    void OnActEnded(ISection* section);
    std::unique_ptr<IAct> CreateNextAct(ISection& section);

    void DeclareGameOver(GameOverReasonType reason);
    void AwaitEnd();
    void DeclareEnd(const CompleteRecord& record, GameOverReasonType reason);
    void CheckAllCompleted();
    void SendComplete(bool isComplete);

    float _baseSpeed = 10;
    float BonusStageSpeed = 14;
    float _moveLimitForward = 4;  // how far a party may be before and behind its pace maker
    float _moveLimitBackward = 4;
    float _fallDamageRatio = 20;  // a fall costs this part of the life
    Ref<Body> _stageRoot;
    Ref<Entity> _playerRoot;
    Ref<Entity> _objectRoot;
    Ref<Orvane::PaceMakerManager> _paceMakerManager;
    Ref<ObjectGenerator> _generator;
    Ref<Orvane::StageTimer> _stageTimer;
    Ref<Orvane::StageTimer> _bonusTimer;
    Ref<CameraEffector> _cameraEffector;

    InGameLoader* _loader = nullptr;
    ActDirector* _director = nullptr;
    std::unique_ptr<net::Netplay> _netplay;
    std::unique_ptr<Orvane::Stage> _stage;
    std::vector<Ref<PlayerController>> _players;
    PlayerGroup _group{_players};
    std::vector<std::unique_ptr<IAct>> _acts;

    bool _isRunning = false;  // from Run to Stop
    bool _isStageStopped = false;
    Holders _pausedBy, _forbiddenBy;
    float _currentBaseSpeed = 10;       // faster in the bonus stage
    net::Table _layout;                 // the host's, as long as some of it lies too far ahead
    const Block* _traversed = nullptr;  // that the own party runs on
    bool _awaitsWarp = false;           // it has come through a warp: the next block is where it leads
    int _laneBeforePause = -1;          // a pause waits until the party has left it
    int _countDown = 10;
    bool _isJudged = false;   // the host has declared the end
    bool _hasWaited = false;  // long enough for whoever isn't done
    Scoped _untilHostIsLost;
    Property<bool> _isShowBossStartUI{false};
};

}
