#include "game/bosses/boss_customizable_behaviour.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "engine/animation/particle_system.h"
#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "framework/assets/template_factory.h"
#include "game/bosses/actions/spawn_rest_aroma_action.h"
#include "game/bosses/attributes_extensions.h"
#include "game/combat/state_manager.h"
#include "game/data/models/enemy.h"
#include "game/enemies/ai/boss_state_actions.h"
#include "game/enemies/ai/change_state_action.h"
#include "game/enemies/ai/move_actions.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/pace_maker.h"
#include "game/run/run_coordinator.h"
#include "game/sound/sound_player.h"

// A boss's life, anger and shields. What he does stands in boss_trees.cpp.

namespace Orvane {

FIELDS(BossCustomizableBehaviour, BASE(CustomizableBehaviour), WeaknessPointsParent, AuraParent, ChangeEffectParent,
       AngerPoints, MoveInitial, MoveForward, MoveRear, ChangeStateAction, ChangeWeakness, ChangeAttributeEffect,
       Allout, SpawnRestAroma, firstWaitTime, weaknessInterval, angerWaitTime, onceIncreaseAngerValue, restRatePerUnit,
       PlaysOut, GoesOnAtFirst, TakesHisTurn, Keeps, MadBlows, RagesNear, HoldTime, StartBattleVoice, DefeatVoice,
       GameOverVoice, BreakBarrierVoice, SpecialAttackVoice, InsanityVoice)
CALLS(Anybody, BossCustomizableBehaviour, RequestReduceShield)

namespace {

constexpr const char* Shield = "Templates/InGame/Boss/WeaknessPoint";
constexpr int Lane_Count = 4;   // of players: no boss has more shields
constexpr float Minded = 0.7f;  // of his temper, that a rush costs him

InGameEvents& Events() { return RunCoordinator::Instance().Events; }

}

const Models::Enemy& BossCustomizableBehaviour::Master() const { return *EnemyController().Emy(); }

BossVoice BossCustomizableBehaviour::GetBossVoice(BossVoiceType type) const
{
    switch (type) {
        case BossVoiceType::StartBattle:
            return StartBattleVoice;
        case BossVoiceType::Defeat:
            return DefeatVoice;
        case BossVoiceType::GameOver:
            return GameOverVoice;
        case BossVoiceType::BreakBarrier:
            return BreakBarrierVoice;
        case BossVoiceType::SpecialAttack:
            return SpecialAttackVoice;
        case BossVoiceType::Insanity:
            return InsanityVoice;
        default:
            return {};
    }
}

// ---- His life ----

void BossCustomizableBehaviour::Initialize(Orvane::EnemyController& controller)
{
    CustomizableBehaviour::Initialize(controller);
    controller.DefeatEffect = {};  // he stays until the run has shown his defeat
    CreateShields();
    for (const auto& marker : AngerPoints) marker->DoReset();
    WatchLife();
    CurrentState().Subscribe([this](State) { BeginState(); }).AddTo(this);
    OnInitialize();
    BuildTrees();
    ShuffleWeakness();
    ChangeState(State::Ready);
    controller.IsInvincible = true;  // a skill on the way may reach him behind his door
}

// The display knows him by now.
void BossCustomizableBehaviour::StartBattle()
{
    wasStartBattle = true;
    EnemyController().IsInvincible = false;
    if (!HasAnger()) Events().OffAngerGageEvent.OnNext();
}

void BossCustomizableBehaviour::WatchLife()
{
    auto* controller = &EnemyController();
    controller->OnHpChanged()
        .Subscribe([controller](std::int32_t) { Events().BossHpUpdateEvent.OnNext(controller); })
        .AddTo(this);
    controller->OnHpChanged()
        .Pairwise()
        .Subscribe([this, controller](const std::pair<std::int32_t, std::int32_t>& change) {
            if (IsInsanity() && !std::exchange(_wasInsane, true)) {
                EnemyManager::Instance().PlayBossVoice(BossVoiceType::Insanity);
            }
            constexpr int felt = 200;  // the share of his life that he notices: what smoulders on him doesn't count
            const bool isBlow = std::abs(change.first - change.second) > controller->GetMaxHP() / felt;
            if (isBlow && IsInterruptableState()) SetAnger(IncreaseAnger + AngerOfOneBlow());
        })
        .AddTo(this);
    Events()
        .OfferedEvent
        .Subscribe([this](float scents) {
            const auto all = static_cast<float>(Master().BossInfo->AngerMaxValue);
            SetAnger(IncreaseAnger - static_cast<int>(restRatePerUnit * all * scents));
        })
        .AddTo(this);
    Events().EndRushAttack.Subscribe([this](Unit) { StandReady(); }).AddTo(this);
    AngerRate.Subscribe([](float rate) { Events().AngerValueUpdateEvent.OnNext(rate); }).AddTo(this);
    AngerRate.Pairwise()
        .Subscribe([](const std::pair<float, float>& change) {
            auto& sounds = SoundPlayer::Instance();
            if (change.second >= 1) {
                sounds.PlaySFX("se_ui_boss_skill_gauge_max");
                sounds.PlaySFX("se_ui_boss_skill_start_warning");
            } else if (change.first < 1 && change.second < change.first) {
                sounds.PlaySFX("se_ui_boss_skill_gauge_down");
            }
        })
        .AddTo(this);
}

bool BossCustomizableBehaviour::IsInsanity() const
{
    const auto life = static_cast<float>(EnemyController().HP()) / static_cast<float>(EnemyController().GetMaxHP());
    return life > 0 && life < Master().BossInfo->InsanityHPRate;  // who falls rages no longer
}

// He has earned a great end: only the rush that this opens fells him.
std::int32_t BossCustomizableBehaviour::LeastLife() const
{
    constexpr int share = 25;  // of all; so much is still seen of it
    return WeaknessPoints.empty() ? 0 : std::max(EnemyController().GetMaxHP() / share, 1);
}

// His best is still to come, and nobody should miss it.
std::int32_t BossCustomizableBehaviour::KeptLife() const
{
    if (_hasOpenedMad || Keeps <= 0) return 0;
    const auto kept = ToInt32(Keeps * static_cast<float>(EnemyController().GetMaxHP()));
    return EnemyController().HP() > kept ? kept : LeastLife();
}

void BossCustomizableBehaviour::OnDead()
{
    CustomizableBehaviour::OnDead();
    for (const auto& shield : WeaknessPoints) shield->Close();
    for (const auto& marker : AngerPoints) marker->DoReset();
    MotionController()->PlayAction("dead", 1);
}

void BossCustomizableBehaviour::Step()
{
    if (!IsRemote()) {
        BreakHeldShield();
        LoseComposure();
    }
    CustomizableBehaviour::Step();
    ShowMarks();
    TellWhatIsLeft();
    _isOffGuard &= IsDistracted();
    OnStep();
}

// Nothing is left but the last rush.
bool BossCustomizableBehaviour::IsSpent() const
{
    return LeastLife() > 0 && EnemyController().HP() <= LeastLife() && (_hasOpenedMad || !TakesHisTurn);
}

// What is over him comes as soon as he can: first that he is stunned, then that he rages.
void BossCustomizableBehaviour::LoseComposure()
{
    const bool isSpent = IsSpent();
    const bool isStunned = CurrentState().Value() == State::Stun, isRaging = CurrentState().Value() == State::Anger;
    const bool areBroken = !WeaknessPoints.empty() && std::ranges::all_of(WeaknessPoints, &WeaknessPoint::IsBroken);
    const bool isStopped = isRaging && areBroken && ShowsMarks();
    if (!IsAcceptableAction() || isStunned || !(isSpent || isStopped || IsInterruptableState())) return;
    const bool waits = !areBroken && (PlaysOut || !isSpent);  // else his cushions would fall into his storm
    if (waits && (_isDefenceless || IsInTrick(0))) return;
    const bool isOpen = isSpent || areBroken;
    if (isStopped) SetAnger(0);
    if (isOpen || AngerRateValue() >= 1) {
        const auto next = Orvane::ChangeStateAction::To(isOpen ? State::Stun : State::Anger);
        std::ignore = CallEnemyAction(1, *ChangeStateAction, next);
    }
}

// Of many hands each blow counts less: he loses his temper as often, whether a child strikes him or a team.
int BossCustomizableBehaviour::AngerOfOneBlow() const
{
    const auto members = static_cast<float>(std::max<std::size_t>(RunCoordinator::Instance().Players().size(), 1));
    return static_cast<int>(std::ceil(onceIncreaseAngerValue / std::sqrt(members)));
}

// What he minds most is a rush. So his greatest attack comes when one knows him, and once more towards the end.
void BossCustomizableBehaviour::MindRush()
{
    SetAnger(IncreaseAnger + static_cast<int>(Minded * static_cast<float>(Master().BossInfo->AngerMaxValue)));
}

// The light is still white when a rush ends. He comes to where he goes on, and needn't walk there before all eyes.
void BossCustomizableBehaviour::StandReady()
{
    if (CurrentState().Value() != State::Stun || EnemyController().IsDead() || !LaneMovement()) return;
    const bool willRage = HasAnger() && AngerRateValue() + Minded >= 1;
    const auto& way = willRage && RagesNear ? MoveForward : MoveRear;
    if (!way) return;
    const float distance = way->CreateParam().Read<MoveActionParam>().TargetRelativeDistance;
    OverrideLaneMovementUpdater([this, distance] {
        LaneMovement()->ForceMove(RunCoordinator::Instance().PaceMakerManager().ForwardLimitPosition() + distance);
    });
}

void BossCustomizableBehaviour::SetAnger(int value)
{
    if (IsRemote() || !HasAnger()) return;
    const int all = Master().BossInfo->AngerMaxValue;
    const bool wasFull = AngerRateValue() >= 1;
    IncreaseAnger = std::max(0, value);
    AngerRate.Set(all > 0 ? Clamp01(static_cast<float>(IncreaseAnger) / static_cast<float>(all)) : 0);
    if (wasFull || AngerRateValue() < 1) return;
    if (const auto mine = RunCoordinator::Instance().MyPlayer()) mine->GetStateManager().ShowIconBeforeSpecialAttack();
    EnemyManager::Instance().PlayBossVoice(BossVoiceType::SpecialAttack);
}

// ---- Shields ----

void BossCustomizableBehaviour::CreateShields()
{
    const auto& boss = *Master().BossInfo;
    const int count = WeaknessPointsParent ? Clamp(boss.ShieldCount, 0, Lane_Count) : 0;
    for (int i = 0; i < count; ++i) {
        const auto shield = TemplateFactory::Clone<WeaknessPoint>(Shield, {.parent = WeaknessPointsParent.Get()});
        shield->Initialize(i, boss.ShieldDurability);
        shield->SetAttributes(GetAttribute());
        shield->DoReset();
        WeaknessPoints.push_back(shield);
    }
    WeaknessPointPositions.assign(WeaknessPoints.size(), -1);
}

void BossCustomizableBehaviour::ShuffleWeakness()
{
    if (IsRemote() || RunCoordinator::Instance().IsStopMotion.Value()) return;
    std::vector<std::int32_t> lanes{0, 1, 2, 3};
    SharedRandom().Shuffle(lanes);
    lanes.resize(WeaknessPoints.size());
    WeaknessPointPositions = lanes;
}

void BossCustomizableBehaviour::ReduceShield(int index, float value)
{
    Call<&BossCustomizableBehaviour::RequestReduceShield>(net::To::Host, index, value);
}

void BossCustomizableBehaviour::RequestReduceShield(std::int32_t index, float value)
{
    const bool isKnown = index >= 0 && index < static_cast<std::int32_t>(WeaknessPoints.size());
    if (!isKnown || value < 0) throw ArgumentException("no such shield, or no such blow");
    if (IsRemote()) return;
    if (_opensMad) value *= MadBlows;
    auto& shield = *WeaknessPoints[static_cast<std::size_t>(index)];
    const bool isLast = LastShield() == Ref<WeaknessPoint>(&shield);
    const bool holds = isLast && (_sparesLast || (!_isDefenceless && IsInTrick())) && value >= shield.Left();
    shield.AddValue(holds ? shield.Left() - WeaknessPoint::Sliver : value);
    if (holds && _heldSince < 0) _heldSince = Time().game;
}

Ref<WeaknessPoint> BossCustomizableBehaviour::LastShield() const
{
    Ref<WeaknessPoint> last;
    for (const auto& shield : WeaknessPoints) {
        if (!shield->IsBroken() && std::exchange(last, shield)) return {};
    }
    return last;
}

bool BossCustomizableBehaviour::IsInTrick(double unread) const
{
    if (IsDistracted()) return !_isOffGuard;  // what takes his mind off them is the party's moment
    if (IsToOpenMad()) return true;
    const bool isRead = _trickBegan >= 0 && Time().game > _trickBegan + (PlaysOut ? 0 : unread);
    return isRead && !(_isTrickSent && HasGroundPassed());
}

bool BossCustomizableBehaviour::IsToOpenMad() const
{
    return Keeps > 0 && !_hasOpenedMad && (_opensMad || (IsInsanity() && CurrentState().Value() == State::Anger));
}

bool BossCustomizableBehaviour::HoldsLastShield() const { return _heldSince >= 0; }

// Who has nearly done it isn't left with nothing.
bool BossCustomizableBehaviour::IsNearlyOpen() const
{
    const auto last = LastShield();
    if (!last || !_areMarksShown) return false;
    return WeaknessPoints.size() > 1 || last->Count() > last->Left();
}

void BossCustomizableBehaviour::BreakHeldShield()
{
    const bool mayOpen = !IsDistracted() && !IsToOpenMad() && BlowsCount() > 0;
    const bool isOver = mayOpen && Time().game >= _heldSince + HoldTime;
    if (!HoldsLastShield() || _sparesLast || (!_isDefenceless && IsInTrick() && !isOver)) return;
    _heldSince = -1;
    if (const auto last = LastShield()) last->AddValue(WeaknessPoint::Sliver);
}

bool BossCustomizableBehaviour::GoesOn() const
{
    return GoesOnAtFirst && !_hasGoneOn && CurrentState().Value() == State::Infight;
}

void BossCustomizableBehaviour::OnTrick(bool begins)
{
    _hasGoneOn |= begins && HasBegun();
    if (begins) _trickBegan = Time().game;
    _isTrickSent = !begins;
    _hasPlayed |= !begins;
}

Ref<WeaknessPoint> BossCustomizableBehaviour::SpareShield() const
{
    const bool isToShowMore = _opensMad && !_hasOpenedMad;
    if (!_areMarksShown || isToShowMore || LastShield()) return {};
    const auto shield = std::ranges::find_if_not(WeaknessPoints, &WeaknessPoint::IsBroken);
    return shield == WeaknessPoints.end() ? Ref<WeaknessPoint>() : *shield;
}

Ref<Entity> BossCustomizableBehaviour::GetWeaknessPoint(int index) const
{
    const auto place = static_cast<std::size_t>(index);
    return place < WeaknessPoints.size() ? Ref<Entity>(&WeaknessPoints[place]->Self()) : Ref<Entity>();
}

// ---- What stands before him ----

bool BossCustomizableBehaviour::ShowsMarks() const
{
    const auto state = CurrentState().Value();
    return state == State::Infight || (RagesNear && state == State::Anger);
}

// All shields have to break before he goes.
void BossCustomizableBehaviour::BeginState()
{
    _isOffGuard = false;
    _hasPlayed &= CurrentState().Value() != State::Stun;
    _opensMad = CurrentState().Value() == State::Infight && IsInsanity();
    _trickBegan = -1;
    if (!_areMarksShown || !ShowsMarks()) {
        for (const auto& shield : WeaknessPoints) shield->Close();
        for (const auto& marker : AngerPoints) marker->DoReset();
        _areMarksShown = false;
        _heldSince = -1;
    }
    if (CurrentState().Value() == State::Infight) LowerShields();
    if (CurrentState().Value() == State::Anger && ShowsMarks() && !AreShieldsUp()) ShuffleWeakness();
    OnStateChanged();
}

// A rush would cut his trick off, and nobody would ever get to know it. Whoever has seen one strikes him meanwhile.
void BossCustomizableBehaviour::LowerShields()
{
    if (std::exchange(_hasBeenNear, true)) return;
    const auto opening = ToLotteryGroupType(State::Infight, true, IsInsanity());
    if (Master().SkillPatterns.GetPatterns(opening).empty()) return;
    std::ranges::fill(WeaknessPointPositions, -1);
}

bool BossCustomizableBehaviour::Opens(bool isInsanity) const
{
    return !TakesHisTurn || !(isInsanity ? _hasOpenedMad : _hasOpened);
}

void BossCustomizableBehaviour::OnOpened()
{
    (_opensMad ? _hasOpenedMad : _hasOpened) = true;
    RaiseShields();
}

void BossCustomizableBehaviour::RaiseShields()
{
    if (CurrentState().Value() == State::Infight && !AreShieldsUp()) ShuffleWeakness();
}

void BossCustomizableBehaviour::DropGuard()
{
    _isOffGuard = ShowsMarks();
    RaiseShields();
}

void BossCustomizableBehaviour::BeDefenceless(bool is)
{
    _isDefenceless = is;
    if (is) DropGuard();
}

void BossCustomizableBehaviour::ComeNear()
{
    if (IsRemote() || CurrentState().Value() != State::Outrange) return;
    std::ignore = CallEnemyAction(1, *ChangeStateAction, Orvane::ChangeStateAction::To(State::Infight));
}

bool BossCustomizableBehaviour::IsInReach() const
{
    if (!IsNear() || !LaneMovement()) return false;
    if (!MoveForward) return true;
    constexpr float about = 0.5f;
    const float distance = MoveForward->CreateParam().Read<MoveActionParam>().TargetRelativeDistance;
    const float line = RunCoordinator::Instance().PaceMakerManager().ForwardLimitPosition();
    return LaneMovement()->Position() - line < distance + about;
}

bool BossCustomizableBehaviour::AreShieldsUp() const
{
    return std::ranges::none_of(WeaknessPointPositions, [](std::int32_t lane) { return lane < 0; });
}

void BossCustomizableBehaviour::ShowMarks()
{
    // None come up while his mind is elsewhere: all look at that. Unless it is their moment.
    const bool mayCome = _areMarksShown || _isOffGuard || !IsDistracted();
    const bool areShown = ShowsMarks() && AreShieldsUp() && mayCome;
    const bool wereShown = std::exchange(_areMarksShown, areShown);
    const bool isNew = areShown && !wereShown;
    for (std::size_t i = 0; i < WeaknessPoints.size(); ++i) {
        auto& shield = *WeaknessPoints[i];
        if (isNew) {
            shield.Show(WeaknessPointPositions[i]);
        } else {
            shield.GoTo(WeaknessPointPositions[i]);
        }
    }
    if (!HasAnger()) return;
    auto& marker = *AngerPoints.front();
    const bool isAngry = _areMarksShown && AngerRateValue() > 0;
    if (isAngry && !marker.IsShown()) marker.Spawn(AngerPointPosition);
    if (!isAngry && marker.IsShown()) marker.DoReset();
    marker.GoTo(AngerPointPosition);
}

bool BossCustomizableBehaviour::IsAtLeast() const
{
    return LeastLife() > 0 && EnemyController().HP() <= LeastLife() && !EnemyController().IsDead();
}

void BossCustomizableBehaviour::TellWhatIsLeft()
{
    if (_toldSince >= 0 || !_areMarksShown || !IsAtLeast()) return;
    _toldShields = static_cast<int>(std::ranges::count_if(WeaknessPoints, std::not_fn(&WeaknessPoint::IsBroken)));
    if (_toldShields > 0) _toldSince = Time().game;
}

bool BossCustomizableBehaviour::IsFirstLeft(const WeaknessPoint& shield) const
{
    const auto first = std::ranges::find_if(WeaknessPoints, std::not_fn(&WeaknessPoint::IsBroken));
    return first != WeaknessPoints.end() && first->Get() == &shield;
}

int BossCustomizableBehaviour::ToldShields() const
{
    constexpr double shown = 1.6;
    return _toldSince >= 0 && Time().game < _toldSince + shown ? _toldShields : 0;
}

// ---- His attribute ----

void BossCustomizableBehaviour::ChangeAttribute(Models::Attributes attribute)
{
    CustomizableBehaviour::ChangeAttribute(attribute);
    for (const auto& shield : WeaknessPoints) shield->SetAttributes(attribute);
}

// Each is made when it is first seen, and kept.
Ref<Entity> BossCustomizableBehaviour::FindEffect(const Ref<Entity>& parent, const std::string& address) const
{
    if (!parent) return {};
    if (const auto known = parent->Find(address)) return known;
    return &TemplateFactory::Clone(address, {.name = address, .parent = parent.Get()});
}

void BossCustomizableBehaviour::OnReachedFront()
{
    const auto before = std::exchange(_shownAttribute, GetAttribute());
    if (before == GetAttribute()) return;
    const auto particles = [](const Ref<Entity>& effect) {
        return effect ? effect->GetInChildren<ParticleSystem>() : Ref<ParticleSystem>();
    };
    if (before != Models::Attributes::Nothing) {
        const auto change =
            FindEffect(ChangeEffectParent, AttributesExtensions::GetChangeEffectAddress(GetAttribute()));
        if (const auto burst = particles(change)) burst->Restart();
        const auto old = FindEffect(AuraParent, AttributesExtensions::GetAuraEffectAddress(before));
        if (const auto aura = particles(old)) aura->Stop();
    }
    if (GetAttribute() == Models::Attributes::Nothing) return;
    const auto now = FindEffect(AuraParent, AttributesExtensions::GetAuraEffectAddress(GetAttribute()));
    if (const auto aura = particles(now)) aura->Restart();
}

// ---- Copies ----

void BossCustomizableBehaviour::OnNetplayStream(net::NetplayStream& stream)
{
    std::vector<float> counts;
    for (const auto& shield : WeaknessPoints) counts.push_back(shield->Count());
    auto lanes = WeaknessPointPositions;
    float anger = AngerRateValue();
    auto angerLane = AngerPointPosition;
    bool hasOpenedMad = _hasOpenedMad;
    stream.Exchange(counts, lanes, anger, angerLane, hasOpenedMad);
    const bool fits = counts.size() == WeaknessPoints.size() && lanes.size() == WeaknessPoints.size();
    if (stream.IsWriting() || !IsInitialize() || !fits) return;
    WeaknessPointPositions = lanes;
    _hasOpenedMad = hasOpenedMad;
    for (std::size_t i = 0; i < counts.size(); ++i) WeaknessPoints[i]->Follow(counts[i]);
    AngerRate.Set(Clamp01(anger));
    AngerPointPosition = angerLane;
}

}
