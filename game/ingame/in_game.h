#pragma once

#include <memory>

#include "framework/app/behaviour.h"
#include "game/ingame/in_game_pause.h"
#include "game/ingame/run_finish.h"
#include "game/ingame/run_gathering.h"
#include "game/run/act.h"
#include "game/run/in_game_loader.h"
#include "game/run/quest_mission.h"
#include "game/run/stage_environment_settings.h"

namespace engine {
class Animator;
class VirtualCamera;
}

namespace Orvane {

class AlloutDirection;
class AnimationEventObservable;
class Announcement;
class AppearExtraBossDirector;
class BonusStageDirector;
class BossSpeech;
class BossStartDirection;
class DropItemManager;
class DuskSky;
class Fader;
class PlayerController;
class RunCoordinator;
class RunDisplay;
class RunTheatre;
class RunView;
class TeamHonours;
class TutorialController;

// The scene of one run, always in a room, if need be with one member:
//
//     GetReady   the members load and wait for each other; parties and pace makers come
//     SetUp      the course stands, the display is bound
//     Start      staged until the start animation's event "Start": all run
//     PlayToEnd  won or lost, it is staged, reported to the server and handed to the result
//
// Between start and end the coordinator leads from act to act, and has their turning points staged here
// (in_game_acts.cpp). What a run's end brings stands in in_game_end.cpp.
class InGame : public BrindleBehaviour, public ActDirector {
public:
    static constexpr float Fade_Out_Time = 3;
    static constexpr float Known_Fade_Out_Time = 0.7f;  // where somebody known waits behind the door

    InGameLoader& Loader() const { return *_loader; }
    InGamePause& Pause() { return _pause; }

    // ---- Acts
    Stream<Unit> PlayBeginJourneyActDirection() override;
    Stream<Unit> PlayEndJourneyActDirection() override;
    Stream<Unit> PlayBeginBossActDirection(EnemyController& boss) override;
    Stream<Unit> PlayEndBossActDirection(EnemyController& boss) override;
    Stream<Unit> PlayBeginBonusActDirection(const Models::TreasureHunterMission& mission) override;
    Stream<Unit> PlayEndBonusActDirection() override;
    Stream<Unit> PlayBeginExtraBossActDirection(EnemyController& boss) override;
    Stream<Unit> PlayEndExtraBossActDirection(EnemyController& boss) override;
    Stream<Unit> PlayReadyDirection();

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    // ---- Its beginning
    void PlayStageBGM() const;
    Flow<Unit> GetReady(SessionPtr session);
    Flow<Unit> Load();
    void Spawn() const;
    bool HasSpawned(int number) const;
    void SetUp();
    void SetUp(PlayerController& player) const;
    void MakeDrawings() const;
    Flow<Unit> PlayStartDirection();
    void StartRun();
    void PlayStartEffect(int index) const;
    void GiveUpStart(const std::exception_ptr& error);

    // ---- Its end
    Flow<Unit> PlayToEnd();
    Flow<Unit> FinishAnimation();
    Flow<Unit> GameOverAnimation();
    Stream<Unit> Finish();
    void LeaveTheOthers() const;
    Flow<Unit> OnSessionLost();
    std::vector<ResultPlayerParam> WhoIsThere() const;
    RunEnd Report() const;
    void KeepVictory();
    bool IsTeam() const;
    void LineUp(VirtualCamera& eye) const;

    Stream<Unit> PlayLogo(const Ref<Animator>& logo, const std::string& state) const;
    Stream<Unit> NextStart() const;
    void WatchCourse();
    void Focus(const InGameEvents::FocusCameraParameter& focus) const;
    void HideBoss(const Ref<EnemyController>& boss) const;
    bool IsBossKnown() const;
    void ShowBoss(EnemyController& boss);
    Flow<Unit> EndBoss(Ref<EnemyController> boss);
    Flow<Unit> BringIn(Ref<EnemyController> boss);
    Flow<Unit> SayFarewell(Ref<EnemyController> boss);
    void WatchRush();
    Flow<Unit> CloseRush();
    Flow<Unit> Announce(Ref<Announcement> what);

    Ref<RunCoordinator> Coordinator;
    Ref<RunView> View;
    Ref<RunDisplay> Display;
    Ref<RunTheatre> Theatre;
    Ref<AlloutDirection> Rush;
    Ref<DuskSky> Dusk;
    Ref<Fader> WhiteFader;
    Ref<Animator> LetterBoxAnimator;
    Ref<DropItemManager> DropItems;
    Ref<Animator> QuestReadyAnimation, QuestStartAnimation, QuestOverAnimation, QuestEndAnimation;
    Ref<AnimationEventObservable> StartAnimationObservable;
    Ref<BossStartDirection> BossStart;
    Ref<AppearExtraBossDirector> ExtraBoss;
    Ref<BonusStageDirector> BonusStage;
    Ref<BossSpeech> Speech;
    Ref<TutorialController> Tutorial;
    Ref<TeamHonours> Honours;

    std::unique_ptr<RunGathering> _gathering;
    std::unique_ptr<InGameLoader> _loader;
    std::vector<ResultPlayerParam> _participants;
    std::unique_ptr<QuestMission::QuestMissionManager> _questMissionManager;
    InGamePause _pause;
    std::size_t _felledBosses = 0;
    std::shared_ptr<StageEnvironmentSettings::EnvironmentApplier> _environmentApplier;
    std::shared_ptr<ResultSubject<Unit>> _finish;  // the report to the server, once it has begun
    SerialSubscription _room;                      // what waits for its loss
};

}
