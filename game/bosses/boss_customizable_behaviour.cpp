/*
 * Runs a boss from his setup to his death, and decides when he is stunned and when he rages.
 * Shields, temper and tricks are parts with their own state: BeginState tells shields and tricks
 * of a new state, and Step moves them on around the base class's step. The host decides, while a
 * copy takes shield values and temper from OnNetplayStream. Initialize leaves him invincible and
 * without a collider, so StartBattle has to follow before he can be fought.
 */
#include "game/bosses/boss_customizable_behaviour.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/particle_system.h"
#include "engine/physics/collider.h"
#include "framework/assets/template_factory.h"
#include "game/bosses/actions/spawn_rest_aroma_action.h"
#include "game/bosses/attributes_extensions.h"
#include "game/data/models/enemy.h"
#include "game/enemies/ai/boss_state_actions.h"
#include "game/enemies/ai/change_state_action.h"
#include "game/enemies/ai/move_actions.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/motions/motion_controller_base.h"
#include "game/run/pace_maker.h"
#include "game/run/run_coordinator.h"

// A boss's life. What he does stands in boss_trees.cpp.

namespace Orvane {

FIELDS(BossCustomizableBehaviour, BASE(CustomizableBehaviour), AuraParent, ChangeEffectParent, MoveInitial, MoveForward,
       MoveRear, ChangeStateAction, ChangeWeakness, ChangeAttributeEffect, Allout, SpawnRestAroma, firstWaitTime,
       weaknessInterval, angerWaitTime, RagesNear, StartBattleVoice, DefeatVoice, GameOverVoice, BreakBarrierVoice,
       SpecialAttackVoice, InsanityVoice, _tricks, _shields, _anger)
CALLS(Anybody, BossCustomizableBehaviour, RequestReduceShield)

namespace {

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
    _shields.Create();
    _anger.Begin();
    WatchLife();
    // Stands after the shields are created, because BeginState uses them, and before the change to
    // Ready below, so that this change is heard too.
    CurrentState().Subscribe([this](State) { BeginState(); }).AddTo(this);
    OnInitialize();
    BuildTrees();
    ShuffleWeakness();
    ChangeState(State::Ready);
    controller.IsInvincible = true;
    controller.Get<BoxCollider>()->SetEnabled(false);  // a skill on the way may reach him behind his door
}

// The display knows him by now.
void BossCustomizableBehaviour::StartBattle()
{
    // Takes back the invincibility and the disabled collider with which Initialize ends. A boss
    // without a marker for his temper has the gauge switched off.
    wasStartBattle = true;
    EnemyController().IsInvincible = false;
    EnemyController().Get<BoxCollider>()->SetEnabled(true);
    if (!_anger.IsKnown()) Events().OffAngerGageEvent.OnNext();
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
            // The exchange runs only once he is below the limit, and it lets his voice sound a
            // single time, even if his life rises and falls across the limit again.
            if (IsInsanity() && !std::exchange(_wasInsane, true)) {
                EnemyManager::Instance().PlayBossVoice(BossVoiceType::Insanity);
            }
            constexpr int felt = 200;  // the share of his life that he notices: what smoulders on him doesn't count
            // With 10000 life the limit is 50: a change of 50 is ignored, one of 51 counts as a
            // blow.
            const bool isBlow = std::abs(change.first - change.second) > controller->GetMaxHP() / felt;
            if (isBlow && IsInterruptableState() && MindsBlows()) _anger.FeelBlow();
        })
        .AddTo(this);
    Events().EndRushAttack.Subscribe([this](Unit) { StandReady(); }).AddTo(this);
}

void BossCustomizableBehaviour::BeginState()
{
    _tricks.BeginState();
    _shields.BeginState();
    if (!_shields.AreShown()) _anger.Hide();
    OnStateChanged();
}

bool BossCustomizableBehaviour::IsInsanity() const
{
    const auto life = static_cast<float>(EnemyController().HP()) / static_cast<float>(EnemyController().GetMaxHP());
    // With a rate of 0.3 he rages below 30 percent of his life, not at exactly 30, and no longer
    // at 0.
    return life > 0 && life < Master().BossInfo->InsanityHPRate;  // who falls rages no longer
}

// He has earned a great end: only the rush that this opens fells him.
std::int32_t BossCustomizableBehaviour::LeastLife() const
{
    constexpr int share = 25;  // of all; so much is still seen of it
    // Of 10000 life 400 are kept. Below 25 the division gives 0, so at least 1 is kept. Without
    // shields it is 0, and then IsAtLeast and IsSpent are both false.
    return _shields.All().empty() ? 0 : std::max(EnemyController().GetMaxHP() / share, 1);
}

bool BossCustomizableBehaviour::IsAtLeast() const
{
    return LeastLife() > 0 && EnemyController().HP() <= LeastLife() && !EnemyController().IsDead();
}

void BossCustomizableBehaviour::OnDead()
{
    CustomizableBehaviour::OnDead();
    _shields.Close();
    _anger.Hide();
    MotionController()->PlayAction("dead", 1);
}

void BossCustomizableBehaviour::Step()
{
    // Broken shields and a change of state are settled before the base class's step. The marker
    // comes after the shields' own step, because it goes by whether they are shown.
    if (!IsRemote()) {
        _shields.BreakHeld();
        LoseComposure();
    }
    CustomizableBehaviour::Step();
    _tricks.Step();
    _shields.Step();
    _anger.Show(_shields.AreShown());
    OnStep();
}

void BossCustomizableBehaviour::GiveIn()
{
    if (IsRemote()) return;
    _tricks.Follow(true);
    _shields.BreakAll();
}

// Nothing is left but the last rush.
bool BossCustomizableBehaviour::IsSpent() const
{
    // Asks more than IsAtLeast: his tricks must be ready for the fall too.
    return LeastLife() > 0 && EnemyController().HP() <= LeastLife() && _tricks.IsReadyToFall();
}

// What is over him comes as soon as he can: first that he is stunned, then that he rages.
void BossCustomizableBehaviour::LoseComposure()
{
    const bool isSpent = IsSpent() && !_tricks.OwesStrikes();
    const bool isStunned = CurrentState().Value() == State::Stun, isRaging = CurrentState().Value() == State::Anger;
    const bool areBroken = _shields.AreBroken();
    // Broken shields end his rage only if his marks are shown during it, which needs RagesNear.
    const bool isStopped = isRaging && areBroken && ShowsMarks();
    // A spent boss, or one whose rage is broken off, may be taken out of a state that otherwise
    // can't be interrupted. One who can't take an action now, or is stunned already, is left
    // alone.
    if (!IsAcceptableAction() || isStunned || !(isSpent || isStopped || IsInterruptableState())) return;
    const bool waits =
        !areBroken && (_tricks.PlaysLastOut() || !isSpent);  // else his cushions would fall into his storm
    // This holds back a full temper as well, not just a stun.
    if (waits && (_shields.AreDefenceless() || !_shields.MayStopHim(0))) return;
    // Returns without changing his state; that is left to a later step, when the shields are found
    // broken.
    if (isSpent && !areBroken && _shields.AreShown()) return _shields.BreakAll();  // one sees why the rush begins
    const bool isOpen = isSpent || areBroken;
    // Without this a temper that is still full could send him back into his rage after the stun.
    if (isStopped) _anger.Forget();
    if (isOpen || _anger.IsFull()) {
        // The stun goes first: if his shields are broken and his temper is full at once, he is
        // stunned.
        const auto next = Orvane::ChangeStateAction::To(isOpen ? State::Stun : State::Anger);
        std::ignore = CallEnemyAction(1, *ChangeStateAction, next);
    }
}

// The light is still white when a rush ends. He comes to where he goes on, and needn't walk there before all eyes.
void BossCustomizableBehaviour::StandReady()
{
    if (CurrentState().Value() != State::Stun || EnemyController().IsDead() || !LaneMovement()) return;
    // If the rush will fill his temper and he rages close by, he is put in front at once,
    // otherwise at the rear.
    const auto& way = _anger.WillBeFull() && RagesNear ? MoveForward : MoveRear;
    if (!way) return;
    const float distance = way->CreateParam().Read<MoveActionParam>().TargetRelativeDistance;
    // The distance is read once, but the forward limit anew whenever the updater runs, so he keeps
    // pace with the run.
    OverrideLaneMovementUpdater([this, distance] {
        LaneMovement()->ForceMove(RunCoordinator::Instance().PaceMakerManager().ForwardLimitPosition() + distance);
    });
}

// ---- Shields ----

void BossCustomizableBehaviour::ReduceShield(int index, float value)
{
    // Any player's hit goes to the host, who alone takes it off the shield.
    Call<&BossCustomizableBehaviour::RequestReduceShield>(net::To::Host, index, value);
}

void BossCustomizableBehaviour::RequestReduceShield(std::int32_t index, float value)
{
    // The index comes over the network, so it is checked before it is turned into an unsigned one
    // to reach a shield.
    const bool isKnown = index >= 0 && index < static_cast<std::int32_t>(_shields.All().size());
    if (!isKnown || value < 0) throw ArgumentException("no such shield, or no such blow");
    if (!IsRemote()) _shields.Strike(static_cast<std::size_t>(index), value);
}

Ref<Entity> BossCustomizableBehaviour::GetWeaknessPoint(int index) const
{
    // A negative index becomes a huge number here, so the one comparison below turns it away as
    // well.
    const auto place = static_cast<std::size_t>(index);
    return place < _shields.All().size() ? Ref<Entity>(&_shields.All()[place]->Self()) : Ref<Entity>();
}

// ---- Where he is ----

bool BossCustomizableBehaviour::ShowsMarks() const
{
    const auto state = CurrentState().Value();
    return state == State::Infight || (RagesNear && state == State::Anger);
}

void BossCustomizableBehaviour::ComeNear()
{
    // Does nothing outside Outrange, so a second call after the change can't start Infight anew.
    if (IsRemote() || CurrentState().Value() != State::Outrange) return;
    std::ignore = CallEnemyAction(1, *ChangeStateAction, Orvane::ChangeStateAction::To(State::Infight));
}

bool BossCustomizableBehaviour::IsInReach() const
{
    if (!IsNear() || !LaneMovement()) return false;
    // Without a move to the front there is no distance to measure, and being near is enough.
    if (!MoveForward) return true;
    constexpr float about = 0.5f;
    const float distance = MoveForward->CreateParam().Read<MoveActionParam>().TargetRelativeDistance;
    const float line = RunCoordinator::Instance().PaceMakerManager().ForwardLimitPosition();
    // If the move leads to 3 units ahead of the limit, he is in reach below 3.5, so he needn't
    // have quite arrived.
    return LaneMovement()->Position() - line < distance + about;
}

// ---- His attribute ----

void BossCustomizableBehaviour::ChangeAttribute(Models::Attributes attribute)
{
    CustomizableBehaviour::ChangeAttribute(attribute);
    _shields.SetAttributes(attribute);
}

// Each is made when it is first seen, and kept.
Ref<Entity> BossCustomizableBehaviour::FindEffect(const Ref<Entity>& parent, const std::string& address) const
{
    if (!parent) return {};
    // The address serves as the entity's name too, and that is how a later call finds the clone
    // made below.
    if (const auto known = parent->Find(address)) return known;
    return &TemplateFactory::Clone(address, {.name = address, .parent = parent.Get()});
}

void BossCustomizableBehaviour::OnReachedFront()
{
    // Remembers what is shown now, so reaching the front again with the same attribute starts
    // nothing anew.
    const auto before = std::exchange(_shownAttribute, GetAttribute());
    if (before == GetAttribute()) return;
    const auto particles = [](const Ref<Entity>& effect) {
        return effect ? effect->GetInChildren<ParticleSystem>() : Ref<ParticleSystem>();
    };
    // Coming from Nothing there is no old aura to stop, and the burst is left out: just the new
    // aura starts.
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
    // The locals start with his own values, as the same exchange serves for writing and for
    // reading.
    auto counts = _shields.Counts();
    auto lanes = _shields.Lanes();
    float bar = _shields.Bar();
    float anger = _anger.Rate();
    auto angerLane = _anger.Lane();
    bool hasOpenedMad = _tricks.HasOpenedMad();
    stream.Exchange(counts, lanes, bar, anger, angerLane, hasOpenedMad);
    // Both lists must match his shields in number, or the whole message is dropped, temper
    // included. The check stands after the exchange, so the stream has been read to the end by
    // then.
    const bool fits = counts.size() == _shields.All().size() && lanes.size() == _shields.All().size();
    if (stream.IsWriting() || !IsInitialize() || !fits) return;
    _tricks.Follow(hasOpenedMad);
    _shields.Follow(counts, lanes, bar);
    _anger.Follow(anger, angerLane);
}

}
