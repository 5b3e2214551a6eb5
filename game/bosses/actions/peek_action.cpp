#include <algorithm>
#include <cmath>

#include "engine/rx/time.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/bosses/actions/rolling_treat.h"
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
// looks up all the road shines but where one stands, and whoever moves is seen. What nobody has fetched he eats
// himself. The game changes each time that he plays it, and each member plays it for himself.
class PeekAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override
    {
        return Play(Game(), skill);
    }
    std::vector<std::string> Game() const;
    Flow<bool> Play(std::vector<std::string> motions, Models::SkillData skill);
    Flow<bool> Look();  // whether he has seen somebody
    Flow<Unit> Present();
    void Drop(const Models::SkillData& skill);
    Flow<bool> Eat(std::string motion);
    std::optional<Vector3> Spot(int lane, float ahead) const;  // of the party

    // Each a row of motions, with commas between. The last one is played from then on.
    std::vector<std::string> Games;
    std::string PeekActionName, SeenActionName;   // of them the one in which he looks, and what follows
    std::string CalmActionName, TakenActionName;  // nobody has moved; and it has been eaten
    Ref<Entity> SpawnPoint, Mouth;
    Ref<Entity> Offer;   // shows where it lies, while he covers his eyes
    Ref<Entity> Refuge;  // the first time, while he looks: it is cool where one stands
    Ref<Entity> Honour;  // is given to who has kept still
    Ref<LaneAttackAction> Blow;
    SFXParam PeekSFXParam, SeenSFXParam;
    float GraceTime = 0.45f;  // in which a last step still counts as before
    float PeekTime = 1.9f;
    Ref<RollingTreat> _bait;
    Vector3 _lies;  // where that comes to rest
    SerialSubscription _blow;
    SerialSubscription _offer;
};

FIELDS(PeekAction, BASE(AttackAction), Games, PeekActionName, SeenActionName, CalmActionName, TakenActionName,
       SpawnPoint, Mouth, Offer, Refuge, Honour, Blow, PeekSFXParam, SeenSFXParam, GraceTime, PeekTime)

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
        _offer = Subscription();
        for (const auto& shown : {Offer, Refuge, Honour}) shown->SetActive(false);
    }));
    Drop(skill);
    bool isSeen = false;
    for (const auto& motion : motions) {
        if (motion != PeekActionName) {
            _offer = Present().Subscribe();
            co_await PlayAndWait(motion, 1);
            continue;
        }
        _offer = Subscription();
        Offer->SetActive(false);
        Refuge->SetActive(TimesDone() == 1);
        isSeen = co_await Look();
        Refuge->SetActive(false);
        if (isSeen) break;
    }
    if (isSeen) {
        PlayAttackSFX(SeenSFXParam);
        co_return co_await Eat(SeenActionName);
    }
    Honour->SetActive(true);
    const bool isTaken = !_bait || _bait->IsTaken();
    if (!isTaken) co_return co_await Eat(CalmActionName);
    co_await PlayAndWait(TakenActionName, 1);
    co_return true;
}

// Unless somebody else has.
Flow<bool> PeekAction::Eat(std::string motion)
{
    constexpr float hop = 0.7f;
    if (_bait && !_bait->IsTaken()) _bait->Roll({_bait->Place().WorldPosition(), Mouth->place.WorldPosition()}, hop);
    const auto play = PlayAndWait(motion, 1);
    co_await Timer(hop);
    if (_bait && !_bait->IsTaken()) _bait->Destroy();
    co_await play;
    co_return true;
}

// Until it is taken.
Flow<Unit> PeekAction::Present()
{
    Offer->place.SetWorldPosition(_lies);
    Offer->SetActive(true);
    while (_bait && !_bait->IsTaken()) co_await NextFrame();
    Offer->SetActive(false);
}

// Past one's nose, and two steps aside: whoever just stands there doesn't get it.
void PeekAction::Drop(const Models::SkillData& skill)
{
    constexpr float past = 5, rest = 0.5f, hop = 0.35f;
    constexpr int away = 2;
    _bait = &SpawnAttack<RollingTreat>(SpawnObject, skill, Enemy());
    EndWithFight(*_bait);
    std::vector<Vector3> way{SpawnPoint->place.WorldPosition()};
    if (const auto party = RunCoordinator::Instance().MyPlayer()) {
        const int lane = LaneOf(*party), aside = lane < 2 ? lane + away : lane - away;
        for (const auto& spot : {Spot(lane, past), Spot(aside, rest)}) {
            if (spot) way.push_back(*spot);
        }
    }
    _lies = way.back();
    _bait->Roll(std::move(way), hop);
}

std::optional<Vector3> PeekAction::Spot(int lane, float ahead) const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    const auto offset = party ? LaneOffsetTo(lane, LaneMovement()) : std::nullopt;
    if (!offset) return std::nullopt;
    return MiddleOf(party->LaneMovement().Position() + ahead, LaneIndex(LaneMovement()) + *offset, 1);
}

Flow<bool> PeekAction::Look()
{
    PlayAttackSFX(PeekSFXParam);
    View()->PlayAction(PeekActionName, 1);
    co_await Timer(GraceTime);

    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!party) co_return false;
    const int own = LaneOf(*party);
    std::vector<int> others;
    for (int lane = 0; lane < PlayerLaneCount(LaneMovement()); ++lane) {
        if (lane != own) others.push_back(lane);
    }
    _blow = Blow->StrikeLanes(others).Subscribe([](bool) {});

    const auto target = [&party] { return party->LaneMovement().CurrentCoord().x; };  // a step itself takes a moment
    const float before = target();
    for (float since = GraceTime; since < PeekTime; since += Time().delta) {
        co_await NextFrame();
        if (!party) co_return false;  // who leaves meanwhile is out of the game
        if (std::abs(target() - before) > LaneWidth / 2) co_return true;
    }
    co_return false;
}

}
