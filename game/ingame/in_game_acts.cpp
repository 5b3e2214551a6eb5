#include "engine/animation/animator.h"
#include "engine/animation/timeline.h"
#include "engine/physics/body.h"
#include "engine/scenery/camera_rig.h"
#include "framework/rx/alarm.h"
#include "framework/rx/observable.h"
#include "game/bosses/boss_lines.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/ingame/announcement.h"
#include "game/ingame/boss_start_direction.h"
#include "game/ingame/in_game.h"
#include "game/ingame/met_bosses.h"
#include "game/ingame/run_display.h"
#include "game/ingame/run_theatre.h"
#include "game/ingame/rush/allout_direction.h"
#include "game/motions/animation_event_observable.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/quest/quest_helper.h"
#include "game/run/lane_movement.h"
#include "game/run/run_coordinator.h"
#include "game/run/time_scaler.h"
#include "game/state/gv.h"
#include "game/ui/fader.h"

// What a run shows where one act ends and the next begins.

namespace Orvane {

Stream<Unit> InGame::PlayLogo(const Ref<Animator>& logo, const std::string& state) const
{
    return engine::PlayToEnd(logo, state).Do([logo](Unit) { logo->Self().SetActive(false); });
}

Stream<Unit> InGame::NextStart() const
{
    return StartAnimationObservable->OnFire().First([](const std::string& name) { return name == "Start"; }).ToUnit();
}

// ---- What the course asks for on the way ----

void InGame::WatchCourse()
{
    auto& events = Coordinator->Events;
    Theatre->FollowCourse(*Coordinator);
    EnemyManager::Instance().Target.Subscribe([this](const auto& boss) { HideBoss(boss); }).AddTo(this);
    events.FocusCameraEvent.Subscribe([this](const auto& focus) { Focus(focus); }).AddTo(this);
    events.DefeatEnemyEvent.Subscribe([this](const EnemyController* enemy) { _felledBosses += enemy->IsBoss(); })
        .AddTo(this);
    events.OfferedEvent
        .Subscribe([this](float) {
            Theatre->BossAngerDownDirection->Self().SetActive(true);
            Theatre->BossAngerDownDirection->Play();
        })
        .AddTo(this);
}

void InGame::Focus(const InGameEvents::FocusCameraParameter& focus) const
{
    LetterBoxAnimator->Self().SetActive(true);
    LetterBoxAnimator->Play("LetterBox_Open");
    Display->SetActive(!focus.HideHUD);
}

// ---- The journey ----

Stream<Unit> InGame::PlayBeginJourneyActDirection()
{
    return Defer([this] { return PlayLogo(QuestReadyAnimation, "InGameLogo_StageReadyStart"); }).Do([this](Unit) {
        PlayLogo(LetterBoxAnimator, "LetterBox_Close").Subscribe().AddTo(this);
        PlayLogo(QuestStartAnimation, "InGameLogo_StageStart").Subscribe().AddTo(this);
        Display->Open();
    });
}

// Where a boss waits somebody knocks, and whoever knows him walks in.
Stream<Unit> InGame::PlayEndJourneyActDirection()
{
    constexpr float atTheDoor = 2, knocksAfter = 1.4f;
    return Defer([this] {
        if (QuestHelper::BossesOf(*gv::Instance().SelectedQuest).empty()) return WhiteFader->FadeOut(Fade_Out_Time);
        if (IsBossKnown()) return WhiteFader->FadeOut(Known_Fade_Out_Time);
        BossStart->Knock(knocksAfter).Subscribe().AddTo(this);
        return WhiteFader->FadeOut(atTheDoor);
    });
}

// ---- A boss ----

// A team sees all of it, for it begins its fight together.
bool InGame::IsBossKnown() const
{
    const auto bosses = QuestHelper::BossesOf(*gv::Instance().SelectedQuest);
    return !IsTeam() && !bosses.empty() && HasMet(*bosses.front());
}

// He is there long before his entrance, and nobody may see him then.
void InGame::HideBoss(const Ref<EnemyController>& boss) const
{
    const auto motions = boss && !Coordinator->IsBossBattle.Value() ? boss->MotionController() : nullptr;
    if (motions) motions->SetVisible(false);
}

void InGame::ShowBoss(EnemyController& boss)
{
    Display->ShowBoss(boss);
    Display->Open();
    Speech->Listen(boss, *Coordinator);
}

Stream<Unit> InGame::PlayBeginBossActDirection(EnemyController& boss)
{
    return Defer([this, boss = Ref<EnemyController>(&boss)] {
        if (const auto motions = boss->MotionController()) motions->SetVisible(true);  // behind white light
        const bool isKnown = IsBossKnown();
        Rush->SetKnown(isKnown);
        return AsStream(BossStart->Show(boss->Emy(), _environmentApplier, isKnown)).Do([this, boss](Unit) {
            if (!boss) return;
            RememberMeeting(*boss->Emy());
            ShowBoss(*boss);
        });
    });
}

Stream<Unit> InGame::PlayEndBossActDirection(EnemyController& boss) { return AsStream(EndBoss(&boss)); }
Stream<Unit> InGame::PlayEndExtraBossActDirection(EnemyController& boss) { return AsStream(EndBoss(&boss)); }

// The last blow holds time for a moment. A rush that fells him ends in white by itself, and clears for his farewell.
Flow<Unit> InGame::EndBoss(Ref<EnemyController> boss)
{
    Rush->HoldTime();
    for (const auto& player : Coordinator->Players()) {
        if (player) player->Hits().StayInvincible();  // from what still flies
    }
    constexpr float blowHeld = 0.14f;  // seconds, in which he hardly moves
    co_await Observable::WaitForTrue([this] { return !Rush->IsRush() || Rush->WasSuspend().Value(); });
    if (!Rush->IsRush()) co_await Alarm::Timer(blowHeld);
    TimeScaler::SetInGameSpeed(1);
    if (boss) co_await SayFarewell(boss);
    Speech->FallSilent();
    co_await WhiteFader->FadeOut(-1);
    Display->HideBoss();
    if (const auto hud = Display->Get<Animator>()) hud->Play("HUD");
    Theatre->FarewellCamera->Self().SetActive(false);
    Coordinator->Resume(RunHolder::Act);
    for (const auto& player : Coordinator->Players()) {
        if (!player) continue;
        player->Hits().StayInvincible(false);
        player->OnChangeBuffIconActive.OnNext(true);
    }
}

namespace {

// A rush finds him wherever he is just then, and he may lie far ahead or half upon the party.
void StandBeforeParty(EnemyController& boss)
{
    constexpr float before = 8.5f;
    const auto& run = RunCoordinator::Instance();
    auto* movement = boss.LaneMovement();
    if (!movement) return;
    movement->ForceMove(run.BasePosition() + run.MoveLimitForward() + before);
    boss.Get<Body>()->PlaceAt(movement->CurrentCoord());
}

}

// All stand still while he gives in and says his last line: who has felled him wants to see his face.
Flow<Unit> InGame::SayFarewell(Ref<EnemyController> boss)
{
    constexpr float untilHeSpeaks = 0.5f, heardOut = 1.9f;
    const auto& lines = LinesOf(*boss->Emy());  // the host's device may take him away before he says the last
    Coordinator->PlayerControlForbid(RunHolder::Act, true);
    Coordinator->Pause(RunHolder::Act);
    for (const auto& player : Coordinator->Players()) {
        if (!player) continue;
        player->OnChangeBuffIconActive.OnNext(false);
    }
    if (const auto hud = Display->Get<Animator>()) hud->Play("Reverse");
    Theatre->FarewellCamera->Self().SetActive(true);
    if (Rush->IsRush()) {
        Rush->CloseFinishDirection();
        StandBeforeParty(*boss);                                                            // behind the white light
        if (const auto motions = boss->MotionController()) motions->PlayAction("dead", 1);  // none has seen it
        WhiteFader->FadeIn(-1).Subscribe().AddTo(this);
    }
    co_await Alarm::Timer(untilHeSpeaks + lines.Silence);
    Speech->Say(lines.Defeat);
    co_await Alarm::Timer(heardOut + lines.Finale);
}

Stream<Unit> InGame::PlayBeginExtraBossActDirection(EnemyController& boss) { return AsStream(BringIn(&boss)); }

// Nobody sees him before he has been announced.
Flow<Unit> InGame::BringIn(Ref<EnemyController> boss)
{
    co_await CloseRush();
    co_await ExtraBoss->Show(WhiteFader);
    if (const auto motions = boss ? boss->MotionController() : nullptr) {
        motions->SetVisible(true);
        motions->PlayAction("appearance", 0);
    }
    if (boss) ShowBoss(*boss);
    co_await PlayReadyDirection();
}

// ---- The rush ----

// The tutorial holds the first one back until it has explained it.
void InGame::WatchRush()
{
    Rush->Initialize(Display->Get<Animator>(), LetterBoxAnimator);
    const auto start = std::make_shared<Subject<InGameEvents::AlloutParameter>>();
    start->SwitchMap([this](const auto& param) { return Rush->Play(param); }).Subscribe().AddTo(this);
    _pause.Initialize(*Coordinator, [start](const auto& param) { start->OnNext(param); });
    const bool isTutorial = gv::Instance().CurrentUser.Status.TutorialStep == TutorialStep::Run;
    Coordinator->Events.StartRushAttack
        .Subscribe([this, isTutorial](const InGameEvents::AlloutParameter& param) {
            _pause.RushParam = param;
            if (!isTutorial || !_pause.IsFirstRush) return _pause.TutorialRushStart();
            _pause.CanPlayRush = true;
            Coordinator->Events.TutorialEvent.OnNext(InGameTutorialType::BossRushStart);
        })
        .AddTo(this);
}

// One that felled the boss is over only now, when something else begins.
Flow<Unit> InGame::CloseRush()
{
    if (!Rush->IsRush()) co_return;
    Rush->Close(true);
    co_await WhiteFader->FadeIn(-1);
    co_await Observable::WaitForFalse([this] { return Coordinator->IsControlForbiddenBy(RunHolder::Rush); });
}

Flow<Unit> InGame::Announce(Ref<Announcement> what)
{
    co_await CloseRush();
    co_await what->Show(WhiteFader);
    co_await PlayReadyDirection();
}

// ---- The bonus stage ----

Stream<Unit> InGame::PlayBeginBonusActDirection(const Models::TreasureHunterMission&)
{
    return Defer([this] {
        _environmentApplier->ChangeNormalEnvironment();  // who made the weather has gone home
        return AsStream(Announce(BonusStage));
    });
}

Stream<Unit> InGame::PlayEndBonusActDirection()
{
    return Defer([this] { return WhiteFader->FadeOut(-1); });
}

// Those who wait run again with the next "Start".
Stream<Unit> InGame::PlayReadyDirection()
{
    return PlayLogo(QuestReadyAnimation, "InGameLogo_StageReadyStart")
        .FlatMap([this](Unit) {
            const auto start = NextStart();
            PlayLogo(QuestStartAnimation, "InGameLogo_StageStart").Subscribe().AddTo(this);
            return start;
        })
        .Do([this](Unit) {
            Coordinator->PlaySFX("se_stage_start_smoke");
            PlayStartEffect(Coordinator->MyPlayer()->CurrentLaneIndex());
        });
}

}
