/*
 * Keeps count of what a boss has shown and what he still has to show, so that his shields can ask
 * before they let the party stop him. BeginState sets the marks for a new state, OnTrick dates the
 * beginning of a trick and notes its end, and Step counts owed strikes down. Whether a trick is
 * over depends on the road too: the warning areas have to be behind the player.
 */
#include "game/bosses/boss_tricks.h"

#include <algorithm>

#include "engine/core/numbers.h"
#include "engine/object/world.h"
#include "engine/rx/time.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(BossTricks, PlaysOut, GoesOnAtFirst, TakesHisTurn, EndsWithBest, Keeps, YieldsInRage, StrikesBetween, InRounds)

void BossTricks::BeginState()
{
    const auto state = _boss.CurrentState().Value();
    _hasPlayed &= state != BehaviourState::Stun;
    if (state == BehaviourState::Stun) _owed = StrikesBetween;
    // exchange has stored the new state by the time _wasStunned is read again, so this is true
    // only in the first state after a stun.
    const bool hasSurvived = std::exchange(_wasStunned, state == BehaviourState::Stun) && !_wasStunned;
    if (hasSurvived && EndsWithBest) _hasOpenedMad = false;
    _opensMad = state == BehaviourState::Infight && IsInsanity();
    _began = -1;
}

void BossTricks::Step()
{
    constexpr double shown = 2.5;  // seconds after which one has seen what he is up to, though more may follow
    _hasPlayed |= _began >= 0 && Time().game > _began + shown;
    if (_owed <= 0 || _boss.CurrentState().Value() == BehaviourState::Stun) return;
    // A strike is done on the step in which the ground is clear after it wasn't. Those that end
    // while he is defenceless pay nothing off.
    const bool wasStriking = std::exchange(_isStriking, !HasGroundPassed());
    if (wasStriking && !_isStriking && !_boss.Shields().AreDefenceless()) --_owed;
}

// The last one is seen when it comes down.
bool BossTricks::OwesStrikes() const { return _owed > 1 || (_owed == 1 && !IsAtHand()); }

bool BossTricks::IsAtHand() const
{
    constexpr double soon = 0.25;
    return std::ranges::any_of(World::Current().FindAll<WarningArea>(false), [](const auto& mark) {
        // A warning of 2 seconds shown at 10 has 0.2 left at 11.8, which is at hand, and 0 at 12,
        // which no longer is.
        const double left = mark->StrikesAfter - (Time().game - mark->ShownSince());
        return mark->StrikesAfter > 0 && left > 0 && left < soon;
    });
}

void BossTricks::OnTrick(bool begins)
{
    _hasGoneOn |= begins && HasBegun();
    if (begins) _began = Time().game;
    _isSent = !begins;
    _hasPlayed |= !begins;
}

void BossTricks::OnOpened()
{
    (_opensMad ? _hasOpenedMad : _hasOpened) = true;
    // Gives lanes to the shields from which BossShields::BeginState took them for this opening.
    _boss.Shields().Raise();
}

bool BossTricks::IsPlaying(double unread) const
{
    if (IsToOpenMad()) return true;
    // Begun at 10 with 0.5 unread, he counts as playing after 10.5; with PlaysOut, as soon as the
    // clock moves on.
    const bool isRead = _began >= 0 && Time().game > _began + (PlaysOut ? 0 : unread);
    return isRead && !(_isSent && HasGroundPassed());
}

// ---- What is still to come ----

bool BossTricks::HasOpening() const
{
    const auto opening = ToLotteryGroupType(BehaviourState::Infight, true, IsInsanity());
    return !Master().SkillPatterns.GetPatterns(opening).empty();
}

bool BossTricks::Opens(bool isInsanity) const { return !TakesHisTurn || !(isInsanity ? _hasOpenedMad : _hasOpened); }

bool BossTricks::GoesOn() const
{
    return GoesOnAtFirst && !_hasGoneOn && _boss.CurrentState().Value() == BehaviourState::Infight;
}

bool BossTricks::IsDue(const Models::EnemySkillPattern& pattern,
                       const std::vector<Models::EnemySkillPattern>& table) const
{
    // A pattern played twice waits while another with weight has been played once. Weight 0 is
    // left out, or one that doesn't get its turn would hold up the rest for ever.
    return !InRounds || std::ranges::none_of(table, [&](const auto& other) {
        return other.Weight > 0 && TimesPlayed(other) < TimesPlayed(pattern);
    });
}

int BossTricks::TimesPlayed(const Models::EnemySkillPattern& pattern) const
{
    const auto found = _timesPlayed.find(pattern.SkillIDs);
    return found == _timesPlayed.end() ? 0 : found->second;
}

bool BossTricks::IsToOpenMad() const
{
    const bool ragesMad = !YieldsInRage && IsInsanity() && _boss.CurrentState().Value() == BehaviourState::Anger;
    return Keeps > 0 && !_hasOpenedMad && (_opensMad || ragesMad);
}

std::int32_t BossTricks::KeptLife() const
{
    if (_hasOpenedMad || Keeps <= 0) return 0;
    const auto kept = ToInt32(Keeps * static_cast<float>(_boss.EnemyController().GetMaxHP()));
    // With Keeps at 0.3 and 1000 life at most, the answer is 300 while he has more than that; from
    // 300 down it is LeastLife.
    return _boss.EnemyController().HP() > kept ? kept : _boss.LeastLife();
}

// ---- As his trees know him ----

const Models::Enemy& BossTricks::Master() const { return _boss.Master(); }

bool BossTricks::IsInsanity() const { return _boss.IsInsanity(); }

std::shared_ptr<ActionExecutor> BossTricks::CreateSkillExecutor(const Models::EnemySkillData& skill)
{
    const auto action = _boss.GetSkillAction(skill.SkillTemplateName);
    return action ? CreateEnemySkillExecutor(*action, _boss, skill) : nullptr;
}

// The picture of a skill would cover what he is about to do. And whoever was just hit can't be struck: a blow that goes
// through him teaches nothing.
bool BossTricks::IsSeen() const
{
    constexpr float soonest = 0.8f;  // from what he begins with to its blow
    const auto party = RunCoordinator::Instance().MyPlayer();
    return !party || !(party->IsUsingSkill() || party->Hits().IsHurt(soonest));
}

bool BossTricks::HasGroundPassed() const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!party) return true;
    const float at = party->Place().WorldPosition().z;
    return std::ranges::none_of(World::Current().FindAll<WarningArea>(false), [at](const auto& mark) {
        // A mark at 50 with Before 5 and Length 20 ends at 65: a player at 60 still has some of it
        // ahead, one at 65 doesn't.
        return mark->Place().WorldPosition().z - mark->Before + mark->Length > at;
    });
}

}
