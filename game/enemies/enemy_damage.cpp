#include <algorithm>

#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "engine/physics/physics.h"
#include "engine/rx/time.h"
#include "game/combat/battlefield.h"
#include "game/combat/damage_calculator.h"
#include "game/data/helpers/streams.h"
#include "game/data/models/enemy.h"
#include "game/data/models/quest.h"
#include "game/enemies/ai/common_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/knock_back_manager.h"
#include "game/enemies/recoil.h"
#include "game/enemies/struck_figure.h"
#include "game/motions/effect_manager.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/character.h"
#include "game/player/member_color.h"
#include "game/player/player_controller.h"
#include "game/rules/draw.h"
#include "game/run/first_run.h"
#include "game/run/layer.h"
#include "game/run/run_coordinator.h"
#include "game/run/team_feats.h"
#include "game/session/messages.h"
#include "game/state/gv.h"

// What hurts an enemy, and its end. Damage reaches everybody and is taken everywhere; the death comes back to its
// sender through the room, so that it comes once and for all in the same order.

namespace Orvane {

CALLS(Anybody, EnemyController, DamageGround, Destroy, AddStateInternal, RemoveStateInternal)
CALLS(Owner, EnemyController, AdjustStateTimeInternal, ChangeActionSpeed)

namespace {

constexpr const char* Hit_Sound = "se_character_common_action_damage_normal_01";

}

// ---- Damage ----

void EnemyController::SyncDamage(const DamageEvent& event)
{
    if (_isDead) return;
    const auto dealt = IsSpecialInvincible ? DamageEventExtensions::ChangeDamage(event, 1) : event;
    TakeDamage(dealt.Infos);
}

void EnemyController::ForceDamage(std::int32_t damage)
{
    if (!_isDead) TakeDamage({{.Damage = damage, .IsActiveKnockBack = true}});
}

void EnemyController::TakeDamage(const std::vector<DamageInfo>& damages)
{
    Call<&EnemyController::DamageGround>(net::To::All, damages);
    auto& mission = RunCoordinator::Instance().BossMission;
    if (_isBoss) mission.SendClear(TreasureHunterMission::SpecifiedBossHP);
    if (HP() >= 1) return;
    if (_isBoss) mission.SendClear(TreasureHunterMission::SpecifiedMyHP);  // he falls, and they still stand
    Die();
}

// Whoever falls in the middle of a skill has lost, however much of it is still to come.
void EnemyController::DamageGround(const std::vector<DamageInfo>& damages, const net::Sender& sender)
{
    auto& run = RunCoordinator::Instance();
    if (!_isInitialized.Value() || _isDead || run.IsLost()) return;
    const auto sum = TotalDamage(damages);
    if (ActionPlayer) ActionPlayer->PlayAction("damage", 0);
    if (sender.number == run.Netplay().Self()) run.Events.PlayerDealDamage.OnNext(sum);
    if (_isBoss) run.Events.PlayerDealDamageForBoss.OnNext(sum);
    if (!damages.empty() && damages.front().SourceType == DamageSourceType::Character) {
        Own<TeamFeats>().Add(sender.number, Feat::Damage, sum);
    }
    const bool isOrdinary = !damages.empty() && damages.front().SourceType != DamageSourceType::None;
    const int least = isOrdinary && _behaviour ? std::min(_behaviour->LeastLife(), HP()) : INT_MIN;
    ShowBlow(damages, sender, HP() > std::max(least, 0));
    if (!Own<Battlefield>().IsBossStunned.Value()) PlaySFX(Hit_Sound);  // a rush has sounds of its own
    _hp.Set(std::max(ToInt32(static_cast<double>(HP()) - sum), least));
    if (!_isBoss && _knockBackManager) _knockBackManager->KnockBack();
}

namespace {

// A newcomer knows nothing of attributes yet: a dull number would only spoil his first skill.
std::vector<DamageInfo> AsSeen(std::vector<DamageInfo> damages)
{
    if (!IsFirstRun()) return damages;
    for (auto& one : damages) {
        if (one.DamageType == DamageType::Resist) one.DamageType = DamageType::Normal;
    }
    return damages;
}

}

// An ordinary enemy is thrown about. What works without a blow, as poison does, only shows its number; what takes
// nothing has none.
void EnemyController::ShowBlow(const std::vector<DamageInfo>& damages, const net::Sender& sender, bool costs) const
{
    auto& run = RunCoordinator::Instance();
    const bool isOwn = sender.number == run.Netplay().Self();
    const auto& players = run.Players();
    const auto striker = std::ranges::find_if(
        players, [&](const auto& player) { return player && player->PlayerNum() == sender.number; });
    const bool isBlow = !damages.empty() && damages.front().SourceType == DamageSourceType::Character;
    const auto& numbers = DamageCalculator::Instance();
    // In a team each number has its member's colour, and the own ones stand out.
    const bool isSeen = costs && (isOwn || (isBlow && striker != players.end()));
    const auto color = striker != players.end() && players.size() > 1
                           ? Lerp(Color::White, MemberColorOf(**striker), 0.55f)
                           : Color::White;
    const bool isSkill = isBlow && striker != players.end() && (*striker)->IsUsingSkill();
    constexpr float skill = 1.7f, firstOnBoss = 2.3f;  // he stands far off
    const float great = _isBoss && IsFirstRun() ? firstOnBoss : skill;
    const float size = !isOwn ? 0.6f : isSkill ? great : 1;
    if (_struckFigure && isBlow && striker != players.end()) {
        _struckFigure->Take(damages, **striker);
        if (costs)
            numbers.DisplayDamage(AsSeen(damages), (*striker)->Self(), _struckFigure->NumberFrom(**striker), color,
                                  size, _struckFigure->FliesIn());
        return;
    }
    if (isSeen) numbers.DisplayDamage(AsSeen(damages), Self(), DamageTextOffset, color, size);
    const Vector3 met = Place().WorldPosition() + HitEffectOffset;
    auto& effects = EffectManager::Instance();
    constexpr float skillBurst = 2.4f, lightBlow = 0.3f;
    isSkill ? effects.PlayEffect(met, (*striker)->CurrentCharacter().Attacks().Burst(), 1, {}, skillBurst)
            : effects.PlayHitEffect(met);
    if (const auto recoil = GetInChildren<Recoil>(); recoil && isBlow) recoil->Take(isSkill ? 1 : lightBlow);
}

// ---- Death ----

// All wait for a boss's fight, so nobody ends one who is still well before it, whatever a member says.
void EnemyController::Destroy(const net::Sender& sender)
{
    auto& run = RunCoordinator::Instance();
    if (!_isInitialized.Value()) return;
    if (_isBoss && (run.IsLost() || (HP() >= 1 && !run.IsBossBattle.Value()))) return;
    if (std::exchange(_isDead, true)) return;
    TouchNobody();
    Self().SetParent(&run.StageRoot());  // it moves no more, and is left behind
    if (_behaviour) _behaviour->OnDead();
    if (!_isBoss && Self().layer == Layer::Enemy) {
        AddScore();
        if (!IsRemote()) LotteryDropItem(sender.number);
    }
    if (!_struckFigure) EffectManager::Instance().PlayHitEffect(Place().WorldPosition());
    Own<TeamFeats>().Add(sender.number, Feat::Felled, 1);
    run.Events.DefeatEnemyEvent.OnNext(this);
    DefeatEffect.First().Subscribe([this](Unit) { Vanish(); }).AddTo(this);
}

// Neither it nor what it hurts with, which lies below its object.
void EnemyController::TouchNobody() const
{
    for (const auto& collider : Self().GetAllInChildren<Collider>()) collider->SetEnabled(false);
}

// Who was struck flies off. Else each falls in a way of its own.
Stream<Unit> EnemyController::Fall()
{
    if (_struckFigure && _struckFigure->IsStruck()) return _struckFigure->FlyOff();
    const auto fall = ActionPlayer ? ActionPlayer->PlayAction("dead", -1) : nullptr;
    if (!fall) return ReturnUnit();
    return EtcHelper::Flagged(fall->IsCompleted).Finally([fall] {});
}

void EnemyController::Vanish()
{
    constexpr float untilDestruction = 1;  // seconds, in which late messages still find it
    if (!_struckFigure || !_struckFigure->IsFelled()) {
        EffectManager::Instance().PlayDieEnemyEffect(Place().WorldPosition());
    }
    PlaySFX(Hit_Sound);
    Timer(untilDestruction).Subscribe([this](std::int64_t) { DestroySelf(); }).AddTo(this);
    Self().SetActive(false);
}

void EnemyController::AddScore() const
{
    auto& run = RunCoordinator::Instance();
    const auto quest = gv::Instance().SelectedQuest;
    const bool counts =
        quest && (quest->Type == Models::QuestType::Boss || quest->Type == Models::QuestType::TrialTower);
    if (!run.IsInGame() || !counts) return;
    EffectManager::Instance().PlayScoreUpEffect(Place().WorldPosition() + DamageTextOffset, &run.StageRoot(), 1);
    run.Events.AddScoreEvent.OnNext({InGameEvents::AddScoreCause::DefeatEnemy, _master->Score, _master->ID});
}

// Who struck the last blow is shown what he gets.
void EnemyController::LotteryDropItem(std::int32_t actNumber) const
{
    std::vector<int> weights;
    for (const auto& drop : _master->DropItems) weights.push_back(drop.Weight);
    const int drawn = Rules::Draw(SharedRandom(), weights);
    if (drawn < 0 || !_master->DropItems[static_cast<std::size_t>(drawn)].ItemData) return;

    const auto& [item, count, weight] = _master->DropItems[static_cast<std::size_t>(drawn)];
    const auto tell = [](const auto& drop) {
        Messages::Tell(RunCoordinator::Instance().Netplay(), drop, net::Receivers::All);
    };
    switch (item->Type) {
        case ItemType::TreHunBronze:
            return tell(Messages::TreasureDrop{.ItemID = item->ID, .Small = count, .Size = 0, .Player = actNumber});
        case ItemType::TreHunSilver:
            return tell(Messages::TreasureDrop{.ItemID = item->ID, .Medium = count, .Size = 1, .Player = actNumber});
        case ItemType::TreHunGold:
            return tell(Messages::TreasureDrop{.ItemID = item->ID, .Large = count, .Size = 2, .Player = actNumber});
        case ItemType::TowerBoostItem:
            return tell(Messages::BoostItemDrop{item->ID, count, actNumber});
        case ItemType::NormalCoin:
            return tell(Messages::CoinDrop{item->ID, 0, count, actNumber});
        case ItemType::RedCoin:
            return tell(Messages::CoinDrop{item->ID, 1, count, actNumber});
        default:
            return tell(Messages::ItemDrop{_master->ID, item->ID, count, actNumber});
    }
}

// ---- States: whoever they come from, all members keep the same ----

void EnemyController::AddState(const Status& status, const StateSerializeObject& record)
{
    if (_states.Accepts(status, record)) Call<&EnemyController::AddStateInternal>(net::To::All, record);
}

void EnemyController::RemoveState(const Status&, const RemoveStateInfo& info)
{
    Call<&EnemyController::RemoveStateInternal>(net::To::All, info);
}

void EnemyController::AdjustStateTime(const Status&, const ChangeTimeInfo& info)
{
    if (!IsRemote()) Call<&EnemyController::AdjustStateTimeInternal>(net::To::All, info);
}

void EnemyController::AddStateInternal(const StateSerializeObject& record)
{
    const auto state = State::CreateState(record);
    if (state && !_statuses.empty()) _states.AddState(*_statuses.front(), state);
}

void EnemyController::RemoveStateInternal(const RemoveStateInfo& info) { _states.RemoveState(info); }

void EnemyController::AdjustStateTimeInternal(const ChangeTimeInfo& info)
{
    if (!_statuses.empty()) _states.ChangeTimeRate(*_statuses.front(), info);
}

}
