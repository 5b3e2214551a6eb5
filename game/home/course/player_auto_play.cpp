/*
 * Lets runners act without input. An enemy ahead makes a runner draw a weighted answer, and a coin
 * is offered to the nearest runner who is not busy. Both ways lead to Act, which marks him busy
 * for a while, lets him rest and then brings him back to the lane he had in OnStart. OnStart must
 * come first, since the moves use the controller it stores.
 */
#include "game/home/course/player_auto_play.h"

#include <algorithm>

#include "engine/core/random.h"
#include "engine/physics/collider.h"
#include "framework/rx/alarm.h"
#include "game/enemies/enemy_controller.h"
#include "game/home/course/home_course_editor.h"
#include "game/player/player_actions.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/layer.h"
#include "game/run/objects/coin_trap.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(PlayerAutoPlay)
FIELDS(PlayerAutoPlayEnemyTrigger)
FIELDS(PlayerAutoPlayCoinTrigger, HomeCourseEditor)

// ---- A runner

PlayerAutoPlay::Rates PlayerAutoPlay::RatesOf(int playerLevel)
{
    // The bands must stay in ascending order, because the first one whose highest level is not
    // below the player's is taken. Level 45 passes 19 and 39 and gets the band of 59; a level
    // above 99 gets the last band.
    static constexpr struct {
        int highestLevel;
        Rates rates;
    } bands[] = {
        {19, {10, 10, 30, 40}}, {39, {15, 15, 30, 50}}, {59, {15, 15, 40, 60}},
        {79, {10, 15, 45, 70}}, {99, {20, 20, 60, 90}},
    };
    const auto found = std::ranges::find_if(bands, [&](const auto& band) { return playerLevel <= band.highestLevel; });
    return found == std::end(bands) ? std::rbegin(bands)->rates : found->rates;
}

void PlayerAutoPlay::OnStart()
{
    _author = Get<PlayerController>();
    _firstLaneIndex = _author->CurrentLaneIndex();
    _author->Hits().StayInvincible();
}

void PlayerAutoPlay::OnHitToEnemy()
{
    AnswerEnemy();
    // Begins even when he has chosen to stay on his lane. Replacing the earlier action also ends a
    // walk home that is still under way, so the two cannot pull him in different directions.
    _action = Act(1).Subscribe();
}

// Afterwards he goes back to his own lane, or two heroes would soon hide behind each other.
Flow<Unit> PlayerAutoPlay::Act(float seconds)
{
    constexpr float resting = 1.5f, betweenLanes = 0.25f;
    _isInAction = true;
    co_await Alarm::Timer(seconds);
    _isInAction = false;
    co_await Alarm::Timer(resting);
    // The lane is read anew on each turn, so a move that did not happen is simply tried again a
    // quarter of a second later.
    while (_author->CurrentLaneIndex() != _firstLaneIndex) {
        MoveLane(_author->CurrentLaneIndex() < _firstLaneIndex);
        co_await Alarm::Timer(betweenLanes);
    }
}

void PlayerAutoPlay::AnswerEnemy()
{
    const auto rates = RatesOf(gv::Instance().CurrentUser.Status.LV);
    // The weights need not add up to 100. At level 10 they are 10, 10 and 30: a draw of 7 jumps,
    // 15 changes lane, and 20 or more holds the lane.
    const float drawn = SharedRandom().Range(0.0f, rates.Jump + rates.MoveLane + rates.Attack);
    if (drawn < rates.Jump) return Jump();
    if (drawn >= rates.Jump + rates.MoveLane) return;
    const int lane = _author->CurrentLaneIndex();
    // From lane 0 he can only go right and from lane 3 only left; between them the draw decides.
    MoveLane(lane <= 0 || (lane < 3 && SharedRandom().Range(0, 100) > 49));
}

void PlayerAutoPlay::ToGetCoin(const CoinTrap& coin)
{
    // At level 10 Coin is 40, so a draw of 39 lets the coin pass and a draw of 40 goes for it.
    if (RatesOf(gv::Instance().CurrentUser.Status.LV).Coin > static_cast<float>(SharedRandom().Range(0, 100))) return;
    const Vector3 way = coin.Place().WorldPosition() - Place().WorldPosition();
    const bool isAside = std::abs(way.x) > 0.5f;
    const bool isAbove = way.y > 1;
    // A coin straight ahead and low needs no move, and returning here leaves a walk home
    // undisturbed.
    if (!isAside && !isAbove) return;
    if (isAside) MoveLane(way.x > 0);
    if (isAbove) Jump();
    _action = Act(0.25f).Subscribe();
}

void PlayerAutoPlay::MoveLane(bool toTheRight)
{
    if (!_author->IsRunning()) return;
    const int leader = _author->CurrentCharacterIndex().Value();
    toTheRight ? _author->Actions().ChangeLaneRight(leader) : _author->Actions().ChangeLaneLeft(leader);
}

void PlayerAutoPlay::Jump()
{
    if (_author->IsRunning()) _author->Actions().Jump(_author->CurrentCharacterIndex().Value());
}

// ---- What he sees

void PlayerAutoPlayEnemyTrigger::OnTriggerEnter(const Touch& touch)
{
    if (touch.other->Self().layer != Layer::Enemy) return;
    const auto enemy = touch.other->GetInParent<EnemyController>();
    // An enemy already being knocked back needs no answer.
    if (enemy && !enemy->IsKnockbacking()) GetInParent<PlayerAutoPlay>()->OnHitToEnemy();
}

void PlayerAutoPlayCoinTrigger::OnLateUpdate()
{
    const auto& runners = HomeCourseEditor->Players();
    if (runners.empty()) return;
    const auto ahead = [](const auto& runner) { return runner->Place().WorldPosition().z; };
    Place().SetWorldPosition((*std::ranges::max_element(runners, {}, ahead))->Place().WorldPosition());
}

void PlayerAutoPlayCoinTrigger::OnTriggerEnter(const Touch& touch)
{
    const auto coin = touch.other->Get<CoinTrap>();
    if (!coin) return;
    Ref<PlayerAutoPlay> nearest;
    float shortest = 0;
    for (const auto& runner : HomeCourseEditor->Players()) {
        const auto one = runner->Get<PlayerAutoPlay>();
        const float way = (coin->Place().WorldPosition() - runner->Place().WorldPosition()).Length();
        // Busy runners are passed over, and of two equally near the earlier in the list stays
        // chosen. The distance in shortest counts only once nearest is set.
        if (one->IsInAction() || (nearest && way >= shortest)) continue;
        nearest = one;
        shortest = way;
    }
    if (nearest) nearest->ToGetCoin(*coin);
}

}
