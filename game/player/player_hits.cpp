#include "game/player/player_hits.h"

#include <algorithm>
#include <numeric>

#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "engine/scenery/impulse.h"
#include "engine/scenery/world_sprite.h"
#include "engine/scenery/world_text.h"
#include "framework/rx/observable.h"
#include "game/combat/state_manager.h"
#include "game/enemies/early_blows.h"
#include "game/enemies/enemy_manager.h"
#include "game/motions/effect_manager.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/character.h"
#include "game/player/effective_skills.h"
#include "game/player/figure_weight.h"
#include "game/player/hindrances.h"
#include "game/player/player_companions.h"
#include "game/player/player_controller.h"
#include "game/player/player_movement.h"
#include "game/rules/elements.h"
#include "game/run/first_run.h"
#include "game/run/losses.h"
#include "game/run/run_coordinator.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(PlayerHits, BASE(PlayerPart), InvincibleTime, ReturnHeight, ReturnTime, Spared, Halved, Dodged, Weakness,
       Guarded)
CALLS(Anybody, PlayerHits, Damage)

namespace {

constexpr float FallJudgeValue = 3;  // below the course one is falling,
constexpr float OutOfBounds = 4;     // and a little later is brought back: waiting longer only steals control
constexpr float RecoveryTime = 10;   // seconds, after which one believes that a whole party is hurt again
constexpr float SightTime = 0.2f;    // from the end of a skill, whose light hid what is coming
constexpr float GuardLasts = 0.3f;   // after a skill's bright rim is gone: one still had it before one's eyes,
constexpr float FirstLasts = 1;      // and who sees his first ones looks at nothing else
constexpr float UnsettledTime = 4;
constexpr float SparedTime = 0.8f;  // one blow may last, or come down in several lanes one after the other
constexpr const char* Wave_Trap = "se_character_common_status_effect_wave_trap";

}

bool PlayerHits::IsInvincible() const
{
    const bool isSpared = (IsGuarded() || _sparedRest > 0) && (!Run().IsBossBattle.Value() || IsFirstRun());
    return _isAlwaysInvincible || _invincibleRest > 0 || isSpared || Run().IsStopMotion.Value() ||
           Run().IsControlForbiddenBy(RunHolder::Rush) || Run().IsControlForbiddenBy(RunHolder::Act);
}

// By its leader's skill, which saves the party from any blow on the way and in its first run, and from half of each
// before a boss.
bool PlayerHits::IsGuarded() const { return _blindRest > -(IsFirstRun() ? FirstLasts : GuardLasts); }

Stream<Unit> PlayerHits::OnceItStands() const
{
    return Observable::WaitForTrue([this] { return !_isKnockbacking; }).First();
}

// The leader blinks, as after a hit, and says so: else one would think that the blow had missed him. Before a boss he
// is still hurt, so he mustn't blink for longer than he is safe.
void PlayerHits::TellSpared()
{
    if (!IsGuarded() || Run().IsBossBattle.Value()) return;
    if (_invincibleRest <= 0 && _sparedRest <= 0) Praise(Spared);
    _sparedRest = SparedTime;
}

void PlayerHits::TellDodged()
{
    constexpr float passes = 0.5f;
    if (!IsInvincible() && Player->CanControl()) _dodgedRest = passes;
}

void PlayerHits::Praise(const Ref<Entity>& word)
{
    constexpr float shown = 0.7f, apart = 2;  // seconds
    const auto effects = EffectManager::TryInstance();
    if (_praisedRest > 0 || !effects) return;
    _praisedRest = apart;
    effects->PlayEffect(Place().WorldPosition(), word, shown, &Self());
}

// The player reads which element beats his leader's when such a blow has hit him, unless he reads something else.
void PlayerHits::TellWeakness(const std::vector<DamageInfo>& damages)
{
    constexpr float shown = 1.1f;
    const auto isWorse = [](const DamageInfo& one) { return one.Damage > 0 && one.DamageType == DamageType::Weak; };
    if (IsRemote() || !Weakness || _praisedRest > 0 || std::ranges::none_of(damages, isWorse)) return;
    const auto own = Player->CurrentCharaAttribute().Value();
    const auto name = [](Models::Attributes one) { return TranslationAttributes(static_cast<int>(one)); };
    const auto foe = Rules::GetWeaknessAttribute(own);
    const bool isMutual = Rules::GetWeaknessAttribute(foe) == own;  // and he may have been chosen for that
    Weakness->Text =
        isMutual ? name(foe) + "と" + name(own) + "は いたみわけ！" : name(foe) + "は " + name(own) + "に つよい！";
    _praisedRest = _weaknessRest = shown;
}

// ---- Its own device ----

void PlayerHits::SyncDamage(const DamageEvent& event)
{
    std::vector<std::int32_t> damages;
    const auto early = event.Dealer ? event.Dealer->Get<EarlyBlows>() : Ref<EarlyBlows>();
    for (const auto& info : event.Infos) {
        const auto damage = Weigh(info);
        damages.push_back(early ? early->Soften(damage, Player->GetPartyHP()) : damage);
    }
    const bool bears = std::ranges::any_of(event.Infos, [this](const DamageInfo& info) { return Bears(info); });
    const auto lost = std::accumulate(damages.begin(), damages.end(), std::int64_t{0});
    const bool survives = lost < Run().Hp.Value();
    if (bears && survives) Praise(lost > 0 ? Halved : Spared);
    const auto left = DamageEventExtensions::ChangeDamage(event, damages);
    Call<&PlayerHits::Damage>(net::To::All, left.Infos, Player->GetStateManager().IsLiftArmor());
}

// Half of a boss's blow. Whoever uses his skill can't step aside, but nobody shall use skills instead of his eyes.
bool PlayerHits::Bears(const DamageInfo& info) const
{
    return info.Damage > 0 && IsGuarded() && Run().IsBossBattle.Value() &&
           LiesIn(info.SourceType, DamageSourceType::Enemy);
}

std::int32_t PlayerHits::Weigh(const DamageInfo& info) const
{
    if (IsBlocked(info)) return 0;
    auto damage = static_cast<float>(info.Damage) * (Bears(info) ? 0.5f : 1);
    Player->GetStateManager().Apply(*Player->CurrentStatus().Value(), StateType::Shield, 0, damage);
    return ToInt32(damage);
}

bool PlayerHits::IsBlocked(const DamageInfo& info) const
{
    auto& states = Player->GetStateManager();
    const auto& status = *Player->CurrentStatus().Value();
    if (states.IsAntiTrap(status, info.TrapType)) return true;
    const auto target = EnemyManager::Instance().Target.Value();
    const auto enemy = target ? target->Get<Status>() : Ref<Status>();
    if (enemy && states.IsAntiAttributeAttack(status, enemy->GetAttributes())) return true;
    return states.IsGuardSpecialAttack(status, info.SourceType);
}

// ---- Every member ----

void PlayerHits::Unsettle() { _unsettledRest = UnsettledTime; }

void PlayerHits::Damage(const std::vector<DamageInfo>& damages, bool isLiftArmor, const net::Sender& sender)
{
    if (!Run().WasRunning.Value()) return;  // won or lost, it is over
    const auto smoulders = [](const DamageInfo& one) { return one.SourceType == DamageSourceType::Dot; };
    if (std::ranges::all_of(damages, smoulders)) return Tell(damages, false, sender);  // it costs life, and no more
    const bool isKnockedBack = TotalDamage(damages) > 0 && TakeBlow(damages, isLiftArmor);
    Tell(damages, isKnockedBack, sender);
    ShakeOff();
}

bool PlayerHits::TakeBlow(const std::vector<DamageInfo>& damages, bool isLiftArmor)
{
    _dodgedRest = 0;
    const bool isKnockedBack = TryKnockBack(damages);
    const auto lifter = Player->Get<IPartyLifter>();
    if (!isLiftArmor && lifter && lifter->IsLifted()) lifter->Drop();
    if (!IsInvincible()) _invincibleRest = InvincibleTime;  // another hit doesn't lengthen it
    Unsettle();
    TellWeakness(damages);
    ShowHit(isKnockedBack);
    return isKnockedBack;
}

void PlayerHits::Tell(const std::vector<DamageInfo>& damages, bool isKnockedBack, const net::Sender& sender)
{
    for (const auto& one : damages) {
        if (one.Damage > 0) Run().IsNoDamage = false;
        if (!IsRemote()) Own<Losses>().Add(one);
        Run().Events.DamageEvent.OnNext(
            {Player.Get(), Believe(one.Damage, sender), std::exchange(isKnockedBack, false)});
    }
}

// All have one life, so nobody may talk it away: a party is hurt by its own device or by the host's enemies, and loses
// within a few seconds no more than it has brought along.
std::int32_t PlayerHits::Believe(std::int32_t damage, const net::Sender& sender)
{
    const int all = Run().MaxHp.Value();
    if (!IsRemote() || damage <= 0) return Clamp(damage, -all, all);
    const bool isHosts = sender.number != Player->PlayerNum();
    const auto player = Run().Netplay().FindPlayer(sender.number);
    if (isHosts && !(player && player->IsHost)) return 0;
    const auto left = std::max(static_cast<float>(Player->GetPartyHP()) - _lost, 0.0f);
    const auto lost = std::min(damage, ToInt32(left));
    _lost += static_cast<float>(lost);
    return lost;
}

bool PlayerHits::TryKnockBack(const std::vector<DamageInfo>& damages)
{
    if (Player->IsUsingSkill()) return false;
    if (std::ranges::none_of(damages, &DamageInfo::IsActiveKnockBack)) return false;
    if (Player->GetStateManager().IsAntiKnockBack(*Player->CurrentStatus().Value())) return false;
    _isKnockbacking = true;
    Player->Movement().KnockBack();
    Player->TellAction(ActionType::Knockback);
    return true;
}

// A hit is felt: the figure gives, holds still for a moment, and the eye shakes with one's own party.
void PlayerHits::ShowHit(bool isKnockedBack) const
{
    auto& character = Player->CurrentCharacter();
    if (isKnockedBack) character.MotionController().PlayAction("damage_knockback", 0);
    character.Weight().Squash(isKnockedBack ? 5.0f : 2.5f);
    character.Weight().Stop(0.08f);
    character.PlaySFX("se_character_common_action_damage_normal_0" + std::to_string(SharedRandom().Range(1, 4)));
    character.PlayDamageVoice();
    EffectManager::Instance().PlayHitEffect(Place().WorldPosition() + Vector3(0, 1, 0.2f));
    const auto shake = Get<ImpulseSource>();
    if (shake && !IsRemote()) shake->Fire({0.12f, -0.2f, 0});
}

// What holds the party fast lets go of it with the next hit.
void PlayerHits::ShakeOff()
{
    auto& states = Player->GetStateManager();
    const auto& status = *Player->CurrentStatus().Value();
    if (const auto snow = Player->Get<IPartySnow>(); snow && states.IsSnowMan(status)) snow->ResetSnow();
    for (const auto& one : hindrances) {
        if (!one.IsShakenOff || !states.IsBadStatus(status, one.Status)) continue;
        status.OnRemoveState(RemoveStateInfo::OfBadStatus(one.Status));
    }
}

// ---- Falling ----

void PlayerHits::OnGround()
{
    _isKnockbacking = false;
    _isFalling = false;
}

void PlayerHits::OnPhysicsStep()
{
    _invincibleRest -= Time().delta;
    _unsettledRest -= Time().delta;
    _blindRest -= Time().delta;
    if (Guarded) {
        Guarded->SetPicture(Run().IsBossBattle.Value() ? 1 : 0);
        Guarded->Self().SetActive(_blindRest > 0);
    }
    if (Weakness) Weakness->Self().SetActive((_weaknessRest -= Time().delta) > 0);
    _sparedRest -= Time().delta;
    _praisedRest -= Time().delta;
    if (_dodgedRest > 0 && (_dodgedRest -= Time().delta) <= 0) Praise(Dodged);
    _lost = std::max(_lost - static_cast<float>(Player->GetPartyHP()) / RecoveryTime * Time().delta, 0.0f);
    if (!Player->IsInitialized() || !Player->IsRunning()) return;
    if (Player->IsUsingSkill()) _blindRest = SightTime;
    const float depth = Player->LaneMovement().AbsoluteHeight() - Place().WorldPosition().y;
    if (depth > FallJudgeValue && !std::exchange(_isFalling, true)) {
        Player->CurrentCharacter().PlaySFX("se_character_common_action_falling");
    }
    if (depth > OutOfBounds) ReturnToCourse();
}

void PlayerHits::RunIntoWall(const Vector3& at)
{
    EffectManager::Instance().PlayHitEffect(at + Vector3(0, 1, 0.4f));
    Run().PlaySFX("se_character_common_action_hit_strike_01");
    if (!IsRemote()) Own<Losses>().RunIntoWall();
    ReturnToCourse();
}

// It hangs above its lane for a moment, and the fall has cost some life.
void PlayerHits::ReturnToCourse()
{
    Player->Movement().ReturnTo(Player->LaneMovement().AbsoluteHeight() + ReturnHeight);
    OnGround();
    Timer(ReturnTime).Subscribe([this](std::int64_t) { Player->Movement().SetUseGravity(true); }).AddTo(this);
    if (!IsRemote()) TakeFallDamage();
}

void PlayerHits::TakeFallDamage()
{
    const auto& run = Run();
    float damage = static_cast<float>(run.MaxHp.Value()) / run.FallDamageRatio();
    Player->GetStateManager().Apply(*Player->CurrentStatus().Value(), StateType::FallDamageCut, 0, damage);
    SyncDamage({.Infos = {{.Damage = ToInt32(damage), .SourceType = DamageSourceType::Fall}}});
    run.Tallies.TellCaughtGimmick();
}

// ---- What one hears of bad statuses ----

void PlayerHits::OnUpdate()
{
    if (!Player->IsInitialized() || IsRemote()) return;
    FollowStatusSounds();
}

void PlayerHits::FollowStatusSounds()
{
    const auto& states = Player->GetStateManager();
    const auto& status = *Player->CurrentStatus().Value();
    const bool isInWeb = states.IsSpiderWeb(status), isInWater = states.IsWaterFlow(status) || states.IsVortex(status);
    if (isInWeb && !_isInWeb) Run().PlaySFX("se_character_common_status_effect_spiderweb");
    if (isInWater && !_isInWater) Run().PlaySFX(Wave_Trap);
    if (!isInWater && _isInWater) SoundPlayer::Instance().StopSFX(Wave_Trap);
    _isInWeb = isInWeb;
    _isInWater = isInWater;
}

}
