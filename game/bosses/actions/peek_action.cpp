#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/rx/time.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/bosses/actions/rolling_treat.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/data/helpers/texts.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/attacks/attack_object.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// A children's game. Something good rolls off, and he counts with his eyes covered: then one may creep there. When he
// looks up all the road shines but where it lay: he would never burn that. Each time that he counts there is another
// one. The game changes each time that he plays it, and each member plays it for himself.
class PeekAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override
    {
        return Play(Game(), skill);
    }
    std::vector<std::string> Game() const;
    Flow<bool> Play(std::vector<std::string> motions, Models::SkillData skill);
    Flow<Unit> Count(std::string motion, bool isLast);
    Flow<bool> Look();  // whether he has found somebody
    Flow<bool> Praise();
    void Drop(const Models::SkillData& skill, int away);
    Flow<Unit> Serve();
    void Strike();
    Flow<bool> Eat(std::string motion);
    std::optional<Vector3> Spot(int lane, float ahead) const;  // of the party

    // Each a row of motions, with commas between. The last one is played from then on.
    std::vector<std::string> Games;
    std::string PeekActionName, SeenActionName;   // of them the one in which he looks, and what follows
    std::string CalmActionName, TakenActionName;  // nobody is there; and it has been eaten
    std::string HastyActionName;                  // who counts so leaves time for one step only
    Ref<Entity> SpawnPoint, Mouth;
    Ref<Entity> Offer;   // shows where it lies, until it gets hot elsewhere
    Ref<Entity> Honour;  // is given to whom he hasn't found
    Ref<LaneAttackAction> Blow;
    SFXParam PeekSFXParam, SeenSFXParam;
    float SoonerTime = 0.95f;  // before he looks up the blow begins
    float BlinkTime = 0.25f;   // a step that ends sooner he can't have seen
    float GraceTime = 0.65f;   // then it strikes
    float PeekTime = 1.6f;
    Ref<RollingTreat> _bait;
    int _lane = 0;  // where that comes to rest
    SerialSubscription _blow, _serving;
};

FIELDS(PeekAction, BASE(AttackAction), Games, PeekActionName, SeenActionName, CalmActionName, TakenActionName,
       HastyActionName, SpawnPoint, Mouth, Offer, Honour, Blow, PeekSFXParam, SeenSFXParam, SoonerTime, GraceTime,
       PeekTime)

namespace {

int LaneOf(const PlayerController& party)  // to which it is stepping
{
    return static_cast<int>(std::floor(party.LaneMovement().CurrentCoord().x / LaneWidth)) + 2;
}

}

std::vector<std::string> PeekAction::Game() const
{
    if (Games.empty()) return {};
    return Split(Games[std::min(static_cast<std::size_t>(TimesDone()), Games.size()) - 1], ",");
}

Flow<bool> PeekAction::Play(std::vector<std::string> motions, Models::SkillData skill)
{
    const Scoped end(Subscription::Of([this] {
        if (_bait && !_bait->IsTaken()) _bait->Destroy();
        _bait = {};
        _blow = Subscription();
        _serving = Subscription();
        for (const auto& shown : {Offer, Honour}) shown->SetActive(false);
    }));
    bool isNew = true, isFound = false;
    for (std::size_t i = 0; i < motions.size() && !isFound; ++i) {
        if (motions[i] == PeekActionName) {
            isFound = co_await Look();
            isNew = true;
            continue;
        }
        if (std::exchange(isNew, false)) Drop(skill, motions[i] == HastyActionName ? 1 : 2);
        co_await Count(motions[i], i + 1 < motions.size() && motions[i + 1] == PeekActionName);
    }
    if (!isFound) co_return co_await Praise();
    PlayAttackSFX(SeenSFXParam);
    co_return co_await Eat(SeenActionName);
}

Flow<Unit> PeekAction::Count(std::string motion, bool isLast)
{
    const auto play = PlayAndWait(motion, 1);
    if (isLast) {
        co_await Timer(std::max(0.0f, View()->GetActionDuration(motion) - SoonerTime));
        Strike();
    }
    co_await play;
}

// The first time he takes him for a statue.
Flow<bool> PeekAction::Praise()
{
    Honour->SetActive(true);
    if (_bait && !_bait->IsTaken()) co_return co_await Eat(CalmActionName);
    co_await PlayAndWait(TimesDone() == 1 ? CalmActionName : TakenActionName, 1);
    co_return true;
}

// Unless somebody else has.
Flow<bool> PeekAction::Eat(std::string motion)
{
    constexpr float hop = 0.7f;
    _serving = Subscription();
    if (_bait && !_bait->IsTaken()) _bait->Roll({_bait->Place().WorldPosition(), Mouth->place.WorldPosition()}, hop);
    const auto play = PlayAndWait(motion, 1);
    co_await Timer(hop);
    if (_bait && !_bait->IsTaken()) _bait->Destroy();
    co_await play;
    co_return true;
}

// Past one's nose, and some steps aside: whoever just stands there doesn't get it. Who knows the game finds his shields
// there, too.
void PeekAction::Drop(const Models::SkillData& skill, int away)
{
    constexpr float past = 5, rest = 0.5f, hop = 0.35f;
    if (_bait && !_bait->IsTaken()) _bait->Destroy();
    _bait = &SpawnAttack<RollingTreat>(SpawnObject, skill, Enemy());
    EndWithFight(*_bait);
    std::vector<Vector3> way{SpawnPoint->place.WorldPosition()};
    if (const auto party = RunCoordinator::Instance().MyPlayer()) {
        const int lane = LaneOf(*party);
        _lane = lane < 2 ? lane + away : lane - away;
        for (const auto& spot : {Spot(lane, past), Spot(_lane, rest)}) {
            if (spot) way.push_back(*spot);
        }
    }
    Offer->place.SetWorldPosition(way.back());
    Offer->Find("Way")->SetActive(TimesDone() == 1);
    Offer->SetActive(true);
    _bait->Roll(std::move(way), hop);
    _serving = Serve().Subscribe();
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    if (boss && TimesDone() > 1) boss->Shields().DropGuard();
}

// To whoever has come to its lane, also before or behind it.
Flow<Unit> PeekAction::Serve()
{
    constexpr float hop = 0.15f;
    while (_bait && !_bait->IsTaken()) {
        const auto party = RunCoordinator::Instance().MyPlayer();
        const auto spot = Spot(_lane, 0);
        if (party && spot && _bait->HasArrived() && LaneOf(*party) == _lane) {
            _bait->Roll({_bait->Place().WorldPosition(), *spot}, hop);
        }
        co_await NextFrame();
    }
}

std::optional<Vector3> PeekAction::Spot(int lane, float ahead) const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    const auto offset = party ? LaneOffsetTo(lane, LaneMovement()) : std::nullopt;
    if (!offset) return std::nullopt;
    return MiddleOf(party->LaneMovement().Position() + ahead, LaneIndex(LaneMovement()) + *offset, 1);
}

void PeekAction::Strike()
{
    std::vector<int> others;
    for (int lane = 0; lane < PlayerLaneCount(LaneMovement()); ++lane) {
        if (lane != _lane) others.push_back(lane);
    }
    _blow = Blow->StrikeLanes(others).Subscribe([](bool) {});
}

Flow<bool> PeekAction::Look()
{
    PlayAttackSFX(PeekSFXParam);
    View()->PlayAction(PeekActionName, 1);
    co_await Timer(BlinkTime);
    const auto party = RunCoordinator::Instance().MyPlayer();
    const int stood = party ? LaneOf(*party) : _lane;
    bool hasMoved = false;  // it is cool there, but he has seen it
    for (float since = BlinkTime; since < PeekTime; since += Time().delta) {
        if (!party) co_return false;  // who leaves meanwhile is out of the game
        hasMoved |= LaneOf(*party) != stood;
        if (since >= GraceTime) {
            Offer->SetActive(false);
            if (hasMoved || LaneOf(*party) != _lane) co_return true;
        }
        co_await NextFrame();
    }
    co_return false;
}

}
