/*
 * Leads a rush against the boss from its start until the players have control again. Play calls
 * Begin, which halts the stage and forbids control, and then starts a timeline whose markers
 * arrive in OnNotify and drive cameras, sounds, tapping and damage. Finish waits for the team,
 * deals the damage behind a white picture and clears the scene; Close then lets the stage run and
 * returns control after a pause. StopRush breaks off at once. Both ways out take back _isRush
 * first, so only the one that comes first acts.
 */
#include "game/ingame/rush/allout_direction.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/animator.h"
#include "engine/animation/particle_system.h"
#include "engine/animation/timeline.h"
#include "engine/core/numbers.h"
#include "engine/render/drawings_ahead.h"
#include "engine/rx/combine.h"
#include "engine/scenery/impulse.h"
#include "engine/scenery/particle_renderer.h"
#include "engine/scenery/world_figure.h"
#include "engine/ui/display.h"
#include "framework/rx/observable.h"
#include "game/bosses/boss_lines.h"
#include "game/bosses/rush_gift.h"
#include "game/bosses/rush_wonder.h"
#include "game/combat/battlefield.h"
#include "game/combat/damage_calculator.h"
#include "game/combat/state_manager.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/data/models/quest.h"
#include "game/data/models/score.h"
#include "game/enemies/ai/common_behaviour.h"
#include "game/enemies/enemy_manager.h"
#include "game/ingame/rush/boss_rush_finish_direction.h"
#include "game/ingame/rush/boss_rush_window.h"
#include "game/ingame/rush/dusk_sky.h"
#include "game/ingame/rush/rush_finery.h"
#include "game/ingame/rush/rush_friends.h"
#include "game/ingame/rush/rush_markers.h"
#include "game/ingame/rush/rush_start_part_direction.h"
#include "game/ingame/rush/tap_rings.h"
#include "game/motions/effect_manager.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/character.h"
#include "game/run/in_picture.h"
#include "game/run/run_coordinator.h"
#include "game/run/time_scaler.h"
#include "game/state/gv.h"
#include "game/ui/screen_drawings.h"

// A rush from its first marker to the way back. How its taps are counted and felt stands in rush_taps.cpp.

namespace Orvane {

FIELDS(AlloutDirection, Director, Again, StartPart, BossRushWindow, FinishDirection, Cameras, FinishCamera,
       AlloutShakeSource, BoccoEffect, Bits, Rings, Finery, Friends, Cheer, FinishWonder, Dusk, TapTime, LaterTapTime,
       addTapTime, LastTapLock, ChangeShakeTime, DestroyTapEffectTime, RandamPositionRate, LimitTapAmount,
       SkipTapAmount, AttackRateOneTap, RateGrowth, StartFinishTime, FinishWindowTime, FinishFadeStartTime,
       LaterFadeStartTime, LastFadeStartTime, FinishFadeInTime, FinishFadeOutTimeLiveBoss, FinishCameraRotateTime,
       RetunrGameCameraTime, ReturnGameCameraStyle, CanAttackTime, FinishRushRoundPlayerSpeed, LongestWait)

namespace {

constexpr int Raised = 100;  // the priority of the camera that shows the rush
constexpr float DuskTime = 0.5f;

RunCoordinator& Run() { return RunCoordinator::Instance(); }

void PlayIfThere(const Ref<Animator>& animator, const char* state)
{
    if (!animator) return;
    animator->Self().SetActive(true);
    animator->Play(state);
}

}

void AlloutDirection::Initialize(const Ref<Animator>& hud, const Ref<Animator>& letterBox)
{
    _hud = hud;
    _letterBox = letterBox;
    // The cameras follow this object, so Begin has only to move it to the boss to bring them
    // along.
    for (const auto& camera : Self().GetAllInChildren<VirtualCamera>()) camera->Follow = &Self();
    for (const char* track : {"Signals", "Leap"}) Again->Bind(track, &Self());
    MakeDrawings();
}

// The great moment must not wait for its pictures.
void AlloutDirection::MakeDrawings() const
{
    engine::MakeDrawings(Self());
    auto& drawings = DrawingsAhead::Current();
    drawings.Picture("run/hit.svg");
    // The leaders are put in before the screens are prepared, so that the start screen is prepared
    // with them.
    StartPart->ShowLeaders();
    for (const auto* screen : {&StartPart->Self(), &FinishDirection->Self(), &BossRushWindow->Self()}) {
        PrepareScreen(*screen);
    }
    constexpr float announced = 420, counted = 300;  // how high they stand on the screen
    for (const auto& player : Run().Players()) {
        if (!player) continue;
        for (const auto& hero : player->AllCharacter()) {
            // Each hero is asked for in both heights: a team of four with three heroes each makes
            // 24 figures.
            for (const float height : {announced, counted}) drawings.Figure(hero->Master()->ID, height);
        }
    }
}

// The room may be lost in the middle of it.
void AlloutDirection::OnEnd()
{
    // The switch belongs to the shared Impulses and not to this object, so it would stay on after
    // a rush that ends with the scene.
    if (_isRush) Impulses::Current().IgnoresTimeScale = false;
}

Ref<EnemyController> AlloutDirection::Boss() const { return EnemyManager::Instance().Target.Value(); }

// No boss and a fallen boss both give 0, so a test for less than 1 covers the two cases.
int AlloutDirection::BossHP() const
{
    const auto boss = Boss();
    return boss ? std::max(boss->HP(), 0) : 0;
}

int AlloutDirection::Damage() const
{
    const auto boss = Boss();
    if (!boss) return 0;
    // A specially invincible boss takes 1, however much was tapped. Otherwise the team's sum is
    // scaled by Weariness.
    const int damage = boss->IsSpecialInvincible
                           ? 1
                           : ToInt32(Weariness() * static_cast<double>(DamageCalculator::GetRushAllDamage()));
    // A boss who keeps some life can't be brought below it: with 500 left and 100 kept, 900
    // becomes 400. The upper bound is never less than 1, so a blow still counts for something when
    // he has nothing more to give.
    if (const int kept = KeptLife(); kept > 0) return std::clamp(damage, 0, std::max(BossHP() - kept, 1));
    // A blow that would leave him almost dead is raised to all he has left, so he falls now and
    // not with a sliver of life.
    return Fells(damage) ? std::max(damage, BossHP()) : damage;
}

// All have tapped as they could. So the one that fells him is told alike, whether it is his second or his fifth.
int AlloutDirection::Feat() const
{
    const int tapped = DamageCalculator::GetRushAllDamage();
    if (const auto boss = Boss(); !boss || boss->IsSpecialInvincible) return Damage();
    // While he survives, the plain sum of the taps is told. When he falls, it grows by RateGrowth
    // once for each rush still lacking to Greatest: if Greatest were 4 and _rushes 1, the sum
    // would be multiplied three times. From Greatest on it stays as tapped.
    return Damage() < BossHP() ? tapped
                               : ToInt32(tapped * std::pow(RateGrowth, Greatest - std::min(_rushes, Greatest)));
}

int AlloutDirection::KeptLife() const
{
    const auto boss = Boss();
    return boss && boss->Behaviour() ? boss->Behaviour()->KeptLife() : 0;
}

// Whoever has been through it before gives in sooner.
bool AlloutDirection::Fells(int damage) const
{
    const auto boss = Boss();
    const int seen = IsLater() ? 5 : 20;  // the share of all life that he would fight on for
    // Of 1000 life, a first rush fells him when fewer than 50 would remain, a later one when fewer
    // than 200 would. So 240 left and a blow of 50 is enough later, but not the first time. A boss
    // with kept life is never felled this way.
    return boss && KeptLife() == 0 && BossHP() - damage < boss->GetMaxHP() / seen;
}

// ---- The start ----

Stream<Unit> AlloutDirection::Play(InGameEvents::AlloutParameter param)
{
    // Nothing happens until somebody subscribes; Begin runs then, and not when Play is called.
    return Defer([this, param]() -> Stream<Unit> {
        Begin(param);
        // Whoever asked for the rush waits for its end only after this call.
        if (BossHP() < 1) return NextFrame().Do([this](Unit) { StopRush(); });
        const auto& director = IsLater() || _isKnown ? Again : Director;
        director->Play();
        return director->OnStopped().First();
    });
}

void AlloutDirection::Begin(const InGameEvents::AlloutParameter& param)
{
    auto& run = Run();
    _tapping.Clear();
    // A ReturnToRun still waiting from the rush before would otherwise give control back in the
    // middle of this one.
    _course.Clear();
    _isRush = true;
    _isRushTap = _hasDealt = false;
    _rushState = RushState::Start;
    _wasSuspend.Set(false);
    const auto boss = Boss();
    // Counts the rushes against the same boss from 0: his first gives 0, his second 1, and another
    // boss starts again at 0.
    _rushes = boss == std::exchange(_struck, boss) ? _rushes + 1 : 0;
    // Asks with no damage at all: a boss already this low will fall in this rush, however little
    // is tapped.
    _isLast = _isDoomed = IsLater() && Fells(0);
    const auto gift = Gift();
    Own<Battlefield>().AttackRateOneTap = GetAttackRateOneTap() * (gift ? gift->Times : 1);
    run.StopStage();
    run.PlayerControlForbid(RunHolder::Rush, true);
    // WaitForAll strikes the slow ones from this list, so each rush starts with the whole team
    // again.
    _awaited = run.Players();
    for (const auto& player : _awaited) {
        if (player) player->ResetRushReady();
    }
    ShowIcons(false);
    // Without a boss the stage is already halted and control taken. Play sees a life of 0 then and
    // calls StopRush in the next frame, which gives both back.
    if (!boss) return;

    _alloutTargetPosition = boss->Place().WorldPosition();
    const auto motions = boss->MotionController();
    _bossFigure = motions ? motions->Get<WorldFigure>() : Ref<WorldFigure>();
    Place().SetWorldPosition(_alloutTargetPosition);
    _beaten.Begin(Bout().Way);
    Bits->SetPictures(Manner().Flies);
    Bits->MakeDrawings();
    Finery->Begin(_bossFigure, Bout().Hangs);
    if (param.WeaknessPoint)
        EffectManager::Instance().PlayCriticalHitEffect(param.WeaknessPoint->place.WorldPosition());
    Impulses::Current().IgnoresTimeScale = true;
    SetDusk(true);
    ClearView();
}

void AlloutDirection::OnNotify(const Marker& marker)
{
    // A marker that still arrives after the rush has been broken off must not start anything.
    if (!_isRush) return;
    if (const auto* box = dynamic_cast<const RushLetterBoxMarker*>(&marker)) {
        PlayIfThere(_letterBox, box->isOpen ? "LetterBox_Open" : "LetterBox_Close");
        // The display is sent away as the bars open. It doesn't come back when they close but in
        // EndStaging.
        if (box->isOpen) PlayIfThere(_hud, "Reverse");
    } else if (const auto* camera = dynamic_cast<const RushCameraChangeMarker*>(&marker)) {
        ChangeCamera(camera->CamID, camera->style);
    } else if (dynamic_cast<const StartRushMarker*>(&marker)) {
        StartPart->SetActive(true);
        StartPart->EnableCharaCutIn();
    } else if (dynamic_cast<const RushSkillCutinMarker*>(&marker)) {
        if (const auto mine = Run().MyPlayer()) mine->GetStateManager().ShowIconInRush();
    } else if (dynamic_cast<const RushTapMaker*>(&marker)) {
        StartRushTap();
    } else if (dynamic_cast<const AlloutDamageMarker*>(&marker)) {
        DamageBoss();
    } else if (const auto* sound = dynamic_cast<const ShotSESignal*>(&marker)) {
        sound->Play();
    } else if (const auto* cutIn = dynamic_cast<const ShotRushCutInSESignal*>(&marker)) {
        // A cut-in sounds only if the team is big enough for it: number 3 is silent with two
        // players and heard with three.
        if (static_cast<int>(Run().Players().size()) >= cutIn->CutinIndex) Run().PlaySFX(cutIn->SEName);
    }
}

// Side by side before the boss, the whole team in the middle.
Vector3 AlloutDirection::StandOf(std::size_t place, std::size_t count) const
{
    constexpr float before = 2.6f;
    const float apart = count > 3 ? 1.45f : 1.9f;  // four fill the picture
    // Places are counted from the middle of the row. Three stand at -1.9, 0 and 1.9 beside the
    // boss, four at -2.175, -0.725, 0.725 and 2.175, and one alone straight before him.
    const float aside = static_cast<float>(place) - static_cast<float>(count - 1) / 2;
    return _alloutTargetPosition + Vector3{aside * apart, 0, -before};
}

void AlloutDirection::SetOut()
{
    _setOut.clear();
    for (const auto& player : Run().Players()) {
        // A missing player still takes a place in the list, so that the indices here and in
        // Players() stay the same.
        _setOut.push_back(player ? player->CurrentCharacter().Place().WorldPosition() : Vector3{});
    }
    if (_setOut.size() == 1) Friends->Join(Run().MyPlayer());
}

// Sets the heroes somewhere between where SetOut found them and their stand: progress 0 is the
// start, 1 the stand, and values beyond 1 overshoot it. Height lifts them and before keeps them
// further from the boss. SetOut has to come first, or nobody moves.
void AlloutDirection::MoveToBoss(float progress, float height, float before) const
{
    if (BossHP() < 1) return;
    const auto& players = Run().Players();
    // The eye is near by now. Who comes from an outer lane comes along the edge of the picture, not from beyond it.
    constexpr float half = 0.55f;  // of a hero's width
    // The team may have changed since SetOut, so only places known to both lists are used.
    for (std::size_t i = 0; i < std::min(players.size(), _setOut.size()); ++i) {
        if (!players[i]) continue;
        const Vector3 stand = StandOf(i, players.size()) - Vector3{0, 0, before};
        const Vector3 way = LerpUnclamped(_setOut[i], stand, progress) + Vector3{0, height, 0};
        players[i]->CurrentCharacter().Place().SetWorldPosition(InPicture(way, half));
    }
}

void AlloutDirection::ReachBoss() const
{
    if (BossHP() < 1) return;
    FinishDirection->ResetLaneRushEnd();
    // Full progress without height puts everybody down on his stand, wherever the leap had left
    // him.
    MoveToBoss(1, 0);
    AlloutShakeSource->Fire({0, -0.4f, 0});
}

// ---- The finish ----

// Who has kept them waiting once isn't waited for again.
Flow<Unit> AlloutDirection::WaitForAll(RushPunState state)
{
    // The states are compared by their order, so who is already further counts as there. An empty
    // place is never missing.
    const auto isMissing = [state](const auto& one) { return one && one->OnChangeRushState().Value() < state; };
    const auto areThere = [this, isMissing] { return std::ranges::none_of(_awaited, isMissing); };
    co_await Race<Unit>({Observable::WaitForTrue(areThere), Timer(LongestWait).ToUnit()});
    // Finish calls this twice with the same list, so who misses the end of the tapping isn't
    // waited for at the end of the rush.
    std::erase_if(_awaited, isMissing);
}

Flow<Unit> AlloutDirection::Finish()
{
    co_await WaitForAll(RushPunState::TapEnd);
    for (const auto& sparks : BoccoEffect->GetAllInChildren<ParticleSystem>()) sparks->Stop();
    co_await Timer(StartFinishTime);
    _rushState = RushState::Finish;
    TipCamera();
    // Chooses _wonder if there is none yet, so it has to come before the fall.
    RaiseWonder();
    _wonder->Fall();
    _beaten.Flatten();
    FinishDirection->FinishRoundPlayer(FinishRushRoundPlayerSpeed);
    co_await Timer(FinishWindowTime);
    if (Finery->IsFull() || Damage() >= BossHP()) Cheer->Play(true);
    const bool isLast = Damage() >= BossHP();
    // The felling blow goes before the full finery: when both are true, its caption is shown.
    const char* caption = isLast             ? "めざめの いちげき！"
                          : Finery->IsFull() ? "まんてん ラッシュ！"
                                             : "みんなの ラッシュ！";
    Finery->FlyOff();
    FinishDirection->Play(caption, _wonder ? _wonder->Sound() : std::string(), {.now = Feat(), .isLast = isLast});
    co_await Timer(isLast ? LastFadeStartTime : IsLater() ? LaterFadeStartTime : FinishFadeStartTime);
    Run().Events.FadeOutEvent.OnNext({.FadeColor = Color::White, .FadeInTime = FinishFadeInTime});
    Run().PlaySFX("SE_Ingame_Rush_Finish_Whiteout");
    // Does nothing if a marker has already dealt the damage.
    DamageBoss();
    co_await Timer(FinishFadeInTime);
    // The picture is white by now, so nobody sees the heroes jump back and the props vanish.
    EndStaging();
    FinishDirection->ResetLaneRushEnd();
    _rushState = RushState::End;
    if (const auto mine = Run().MyPlayer()) mine->ReadyRushEnd();
    co_await WaitForAll(RushPunState::RushEnd);
    // A living boss lets the rush close here. With a fallen one only _wasSuspend is set, and the
    // rush stays open until Close is called for his death.
    if (BossHP() < 1) {
        _wasSuspend.Set(true);
    } else {
        Close(false);
    }
}

void AlloutDirection::DamageBoss()
{
    const auto boss = Boss();
    // Both a damage marker and Finish lead here, and only the first call with a boss counts.
    // Without one _hasDealt stays as it was, since the test stops before the exchange.
    if (!boss || std::exchange(_hasDealt, true)) return;
    auto& run = Run();
    const int taken = Damage(), life = BossHP();
    // With 300 life left, a blow of 200 shows 200. A felling one shows Feat, say 450, but never
    // less than the 300 it takes.
    const int damage = taken < life ? taken : std::max(life, Feat());  // who falls shows the number that was told
    const auto quest = gv::Instance().SelectedQuest;
    if (quest && quest->Type == Models::QuestType::Boss) {
        EffectManager::Instance().PlayScoreUpEffect(boss->Place().WorldPosition(), &run.StageRoot(), 1);
        const auto values = MasterLoader::GetMaster<Models::Score>("SCRCatalogue");
        run.Events.AddScoreEvent.OnNext(
            {.Cause = InGameEvents::AddScoreCause::Rush, .Score = values ? values->Data.BossRushScore : 0});
    }
    run.Tallies.SetRushMaxDamage(damage);
    run.Tallies.AddRushDamage(damage);
    run.BossMission.SendClear(TreasureHunterMission::DamageRush);  // before he falls of it, which ends the mission
    // Everybody enters the damage in his own tallies, but the host alone deals it to the boss.
    if (run.Netplay().IsHost()) boss->ForceDamage(damage);
}

// ---- The way back ----

void AlloutDirection::EndStaging()
{
    // Serves both Finish and StopRush, so it has to cope with a rush that has hardly begun. The
    // wonder and the arches are taken out of their fields as they are put back, and a second call
    // finds nothing left to do.
    BossRushWindow->Close();
    BoccoEffect->SetActive(false);
    Finery->Clear();
    Friends->Leave();
    if (const auto wonder = std::exchange(_wonder, {})) wonder->Self().SetActive(false);
    SetDusk(false);
    for (const auto& arch : std::exchange(_taken, {})) {
        if (arch) arch->SetActive(true);
    }
    Impulses::Current().IgnoresTimeScale = false;
    // Takes back whatever the blows have done to his shape.
    if (_bossFigure) _bossFigure->Stretch = {1, 1}, _bossFigure->Turn = 0, _bossFigure->Shift = {};
    _bossFigure = nullptr;  // the rush isn't over yet, and would beat him out of shape again
    for (const auto& player : Run().Players()) {
        // Undoes MoveToBoss, which has carried the heroes away from their own place.
        if (player) player->CurrentCharacter().Place().position = {};
    }
    PlayIfThere(_hud, "HUD");
}

void AlloutDirection::Close(bool isEnemyDeath)
{
    if (!std::exchange(_isRush, false)) return;
    auto& run = Run();
    CloseFinishDirection();
    // The saved blend time is still kept here, so the way back takes RetunrGameCameraTime.
    // ReturnToRun puts the old time back afterwards.
    ReturnCamera();
    // The white picture clears and the stun ends only for a boss who lives on.
    if (!isEnemyDeath) {
        run.Events.FadeInEvent.OnNext({.FadeColor = Color::White, .FadeInTime = FinishFadeOutTimeLiveBoss});
        run.Events.EndBossStun.OnNext();
    }
    DamageCalculator::ResetRushAllDamage();
    ShowIcons(true);
    _wasSuspend.Set(false);
    run.RunStage();
    run.Events.EndRushAttack.OnNext();
    _course = ReturnToRun().Subscribe();
}

Flow<Unit> AlloutDirection::ReturnToRun()
{
    // The blend settings change only when the camera has had its time to travel back. Control
    // follows after a second pause: with times of 1 and 0.5 it returns after 1.5 seconds.
    co_await Timer(RetunrGameCameraTime);
    RestoreBlend();
    co_await Timer(CanAttackTime);
    Run().PlayerControlForbid(RunHolder::Rush, false);
}

// A rush that has only begun by then is called off.
void AlloutDirection::HoldTime()
{
    if (_rushState == RushState::Start) StopRush();
    // _isRush is read after StopRush may have cleared it, so a rush just called off gets 0.2, and
    // one that goes on gets 1.5.
    TimeScaler::SetInGameSpeed(_isRush ? 1.5f : 0.2f);
}

// The short way out. It waits for nothing, so stage, blend and control are all given back within
// this one call.
void AlloutDirection::StopRush()
{
    if (!std::exchange(_isRush, false)) return;
    auto& run = Run();
    _isRushTap = false;
    _tapping.Clear();
    _course.Clear();
    Director->Stop();
    Again->Stop();
    StartPart->SetActive(false);
    EndStaging();
    CloseFinishDirection();
    // Comes before ReturnCamera, unlike in Close: it empties the saved blend time, so ReturnCamera
    // won't put the slower way back in place of the game's own.
    RestoreBlend();
    ReturnCamera();
    PlayIfThere(_letterBox, "LetterBox_Close");
    DamageCalculator::ResetRushAllDamage();
    ShowIcons(true);
    run.RunStage();
    run.PlayerControlForbid(RunHolder::Rush, false);
    run.Events.EndRushAttack.OnNext();
}

void AlloutDirection::CloseFinishDirection() const { FinishDirection->CloseFinishDirector(); }

// ---- What one sees ----

void AlloutDirection::ChangeCamera(int index, BlendStyle style)
{
    // The camera before gets its priority back first. Otherwise it would stay raised, and choosing
    // the same one twice would save 100 as its own priority.
    RestoreCamera();
    _targetCamera = Cameras.at(static_cast<std::size_t>(index));
    _targetCameraPriority = std::exchange(_targetCamera->Priority, Raised);
    if (const auto brain = CameraBrain::Main()) brain->DefaultStyle = style;
}

void AlloutDirection::RestoreCamera()
{
    if (const auto before = std::exchange(_targetCamera, {})) before->Priority = _targetCameraPriority;
}

// For the great blow the eye tips over. It rights itself while the white light clears.
void AlloutDirection::TipCamera()
{
    // A second call would save the rotate time as if it were the game's own, and the true one
    // would be lost.
    if (FinishCamera->Self().IsActiveSelf()) return;
    FinishCamera->Self().SetActive(true);
    const auto brain = CameraBrain::Main();
    if (!brain) return;
    _blendTime = std::exchange(brain->DefaultTime, FinishCameraRotateTime);
    brain->DefaultStyle = BlendStyle::EaseIn;
}

void AlloutDirection::ReturnCamera()
{
    FinishCamera->Self().SetActive(false);
    RestoreCamera();
    // Only a camera that TipCamera has tipped needs a set time for its way back.
    if (const auto brain = CameraBrain::Main(); brain && _blendTime) brain->DefaultTime = RetunrGameCameraTime;
}

void AlloutDirection::RestoreBlend()
{
    const auto brain = CameraBrain::Main();
    if (!brain || !_blendTime) return;
    // Takes the saved time out as it is used, so a later call changes nothing.
    brain->DefaultTime = *std::exchange(_blendTime, {});
    brain->DefaultStyle = ReturnGameCameraStyle;
}

Ref<RushWonder> AlloutDirection::NextWonder() const
{
    const auto boss = Boss();
    if (!boss) return FinishWonder;
    auto own = boss->Self().GetAllInChildren<RushWonder>();
    const auto isKept = [](const auto& wonder) { return wonder->IsForLast(); };
    // A wonder kept for the last rush is shown only in it. The others follow the count: with two
    // of them the first rush gets the first, and the second and all later ones the second. A boss
    // with none left to show gets FinishWonder.
    if (const auto last = std::ranges::find_if(own, isKept); _isLast && last != own.end()) return *last;
    std::erase_if(own, isKept);
    return own.empty() ? FinishWonder : own[std::min(static_cast<std::size_t>(_rushes), own.size() - 1)];
}

// A team's course runs on for a moment, and takes the boss nearer. The great bell comes down before him all the same.
void AlloutDirection::RaiseWonder()
{
    if (!_wonder) _wonder = NextWonder();
    if (const auto boss = Boss()) _wonder->Place().SetWorldPosition(boss->Place().WorldPosition());
}

const RushManner& AlloutDirection::Manner() const
{
    // Static, because a reference to it is returned when there is no boss.
    static const RushManner none;
    const auto boss = Boss();
    return boss ? MannerOf(*boss->Emy()) : none;
}

const RushManner::Bout& AlloutDirection::Bout() const { return Manner().BoutOf(_rushes, _isDoomed); }

Ref<RushGift> AlloutDirection::Gift() const
{
    const auto boss = Boss();
    const auto gifts = boss ? boss->Self().GetAllInChildren<RushGift>(false) : std::vector<Ref<RushGift>>();
    return gifts.empty() ? Ref<RushGift>() : gifts.front();
}

// An arch over the lanes would hang before the boss's face, and what he says over the count.
void AlloutDirection::ClearView()
{
    for (const auto& speech : World::Current().FindAll<BossSpeech>(false)) speech->FallSilent();
    for (const auto& bubble : World::Current().FindAll<WorldBubble>(false)) bubble->Close();
    // With the boss at 20, arches from -3 to 22 are hidden. They are noted in _taken, from which
    // EndStaging shows them again.
    constexpr float behindUs = -3, behindHim = 2;
    for (const auto& arch : World::Current().FindByTag("Arch")) {
        const float z = arch->place.WorldPosition().z;
        if (z < behindUs || z > _alloutTargetPosition.z + behindHim) continue;
        arch->SetActive(false);
        _taken.push_back(arch);
    }
}

void AlloutDirection::SetDusk(bool isDusk)
{
    // A repeated wish does nothing, so EndStaging may end a dusk that has never begun.
    if (std::exchange(_isDusk, isDusk) == isDusk) return;
    isDusk ? Dusk->Begin(DuskTime, DuskSky::Mood::Festive) : Dusk->End();
}

void AlloutDirection::ShowIcons(bool areShown) const
{
    for (const auto& player : Run().Players()) {
        if (player) player->OnChangeBuffIconActive.OnNext(areShown);
    }
}

}
