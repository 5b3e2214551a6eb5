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

// A children's game. He counts with his eyes covered, then he looks up: all the road shines but where one stands, and
// right beside it something good has rolled. Who keeps still gets it; if anybody moves, he eats it himself. The game
// changes each time that he plays it, and each member plays it for himself.
class PeekAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override
    {
        return Play(Game(), skill);
    }
    std::vector<std::string> Game() const;
    Flow<bool> Play(std::vector<std::string> motions, Models::SkillData skill);
    Flow<bool> Look(Models::SkillData skill);  // whether he has seen somebody
    Flow<Unit> Present(Vector3 at, float seconds);
    RollingTreat& Drop(const Models::SkillData& skill);
    std::optional<Vector3> Spot(int lane, float ahead) const;  // of the party

    // Each a row of motions, with commas between. The last one is played from then on.
    std::vector<std::string> Games;
    std::string PeekActionName, SeenActionName;   // of them the one in which he looks, and what follows
    std::string CalmActionName, TakenActionName;  // nobody has moved; and it has been eaten
    Ref<Entity> SpawnPoint, Mouth;
    Ref<Entity> Offer;   // shows where it waits for who has kept still
    Ref<Entity> Refuge;  // the first time, from when he begins to count: it is cool where one stands
    Ref<Entity> Honour;  // is given to who has kept still
    Ref<LaneAttackAction> Blow;
    SFXParam PeekSFXParam, SeenSFXParam;
    float GraceTime = 0.45f;  // in which a last step still counts as before
    float PeekTime = 1.9f;
    Ref<RollingTreat> _bait;
    SerialSubscription _blow;
    SerialSubscription _offer;  // while he covers his eyes again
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
    constexpr float hop = 0.7f, shyness = 0.8f;  // before it comes by itself
    constexpr float patience = 2.5f;             // with somebody who is busy with his skill
    const Scoped end(Subscription::Of([this] {
        if (_bait && !_bait->IsTaken()) _bait->Destroy();
        _bait = {};
        _offer = Subscription();
        for (const auto& shown : {Offer, Refuge, Honour}) shown->SetActive(false);
    }));
    Refuge->SetActive(TimesDone() == 1);
    bool isSeen = false;
    for (const auto& motion : motions) {
        if (motion != PeekActionName) {
            if (_bait && !_bait->IsTaken()) _offer = Present(_bait->Place().WorldPosition(), PeekTime).Subscribe();
            co_await PlayAndWait(motion, 1);
            continue;
        }
        _offer = Subscription();
        Offer->SetActive(false);
        isSeen = co_await Look(skill);
        if (isSeen) break;
    }
    Refuge->SetActive(false);
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!party || !_bait) co_return true;
    const Vector3 lies = _bait->Place().WorldPosition();
    if (isSeen) {
        PlayAttackSFX(SeenSFXParam);
        if (!_bait->IsTaken()) _bait->Roll({lies, Mouth->place.WorldPosition()}, hop);
        const auto motion = PlayAndWait(SeenActionName, 1);
        co_await Timer(hop);
        if (_bait && !_bait->IsTaken()) _bait->Destroy();
        co_await motion;
        co_return true;
    }
    View()->PlayAction(CalmActionName, 1);
    Honour->SetActive(true);
    co_await Present(lies, shyness);
    const auto feet = party ? Spot(LaneOf(*party), 0) : std::nullopt;
    if (_bait && !_bait->IsTaken() && feet) {
        _bait->Roll({lies, *feet}, hop);
        co_await Present(*feet, patience);
    }
    if (!_bait || _bait->IsTaken()) co_await PlayAndWait(TakenActionName, 1);
    co_return true;
}

// Until it is taken.
Flow<Unit> PeekAction::Present(Vector3 at, float seconds)
{
    Offer->place.SetWorldPosition(at);
    Offer->SetActive(true);
    for (float since = 0; since < seconds && _bait && !_bait->IsTaken(); since += Time().delta) co_await NextFrame();
    Offer->SetActive(false);
}

// Past one's nose, and to one's side.
RollingTreat& PeekAction::Drop(const Models::SkillData& skill)
{
    constexpr float past = 5, rest = 0.5f, hop = 0.35f;
    auto& bait = SpawnAttack<RollingTreat>(SpawnObject, skill, Enemy());
    EndWithFight(bait);
    std::vector<Vector3> way{SpawnPoint->place.WorldPosition()};
    if (const auto party = RunCoordinator::Instance().MyPlayer()) {
        const int lane = LaneOf(*party), beside = lane < 2 ? lane + 1 : lane - 1;
        for (const auto& spot : {Spot(lane, past), Spot(beside, rest)}) {
            if (spot) way.push_back(*spot);
        }
    }
    bait.Roll(std::move(way), hop);
    return bait;
}

std::optional<Vector3> PeekAction::Spot(int lane, float ahead) const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    const auto offset = party ? LaneOffsetTo(lane, LaneMovement()) : std::nullopt;
    if (!offset) return std::nullopt;
    return MiddleOf(party->LaneMovement().Position() + ahead, LaneIndex(LaneMovement()) + *offset, 1);
}

Flow<bool> PeekAction::Look(Models::SkillData skill)
{
    PlayAttackSFX(PeekSFXParam);
    View()->PlayAction(PeekActionName, 1);
    co_await Timer(GraceTime);

    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!party) co_return false;
    if (!_bait) _bait = &Drop(skill);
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
