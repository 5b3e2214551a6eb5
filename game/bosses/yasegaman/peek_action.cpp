#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "engine/rx/time.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/yasegaman/rolling_treat.h"
#include "game/data/helpers/texts.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/attacks/attack_object.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// A children's game. While ヤセガマン counts with his eyes covered each blow on his shields counts more, and with each
// line they are elsewhere. When he looks up all keep still: heroes strike nothing by themselves, no button turns the
// party or fires its skill, and whoever still steps to another lane is seen, and it gets hot there. Who isn't seen is a
// statue, and gets what statues get. The game changes each time that he plays it, and each member plays it for himself.
class PeekAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override
    {
        return Play(Game(), skill);
    }
    std::vector<std::string> Game() const;
    Flow<bool> Play(std::vector<std::string> motions, Models::SkillData skill);
    Flow<Unit> Count(std::string motion);
    Flow<bool> Look();  // whether he has seen somebody
    Flow<bool> Praise(Models::SkillData skill);
    void Offer(const Models::SkillData& skill);

    // Each a row of motions, with commas between. The last one is played from then on.
    std::vector<std::string> Games;
    std::string PeekActionName, SeenActionName;   // of them the one in which he looks, and what follows
    std::string CalmActionName, TakenActionName;  // nobody is there, the first time and later
    Ref<Entity> SpawnPoint;
    Ref<Entity> Honour;  // is given to whom he hasn't seen
    Ref<LaneAttackAction> Blow;
    SFXParam PeekSFXParam, SeenSFXParam;
    float BlindBlows = 2;                            // how often a blow counts that he can't see
    float FirstBlinkTime = 0.8f, BlinkTime = 0.25f;  // whoever moves no later he can't have seen
    float PeekTime = 1.6f;
    SerialSubscription _blow;
    bool _hasLooked = false;
};

FIELDS(PeekAction, BASE(AttackAction), Games, PeekActionName, SeenActionName, CalmActionName, TakenActionName,
       SpawnPoint, Honour, Blow, PeekSFXParam, SeenSFXParam, BlindBlows, FirstBlinkTime, BlinkTime, PeekTime)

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
        _blow = Subscription();
        Honour->SetActive(false);
    }));
    for (const auto& motion : motions) {
        if (motion != PeekActionName) {
            co_await Count(motion);
            continue;
        }
        if (!co_await Look()) continue;
        PlayAttackSFX(SeenSFXParam);
        co_await PlayAndWait(SeenActionName, 1);
        co_return true;
    }
    co_return co_await Praise(skill);
}

Flow<Unit> PeekAction::Count(std::string motion)
{
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    Scoped blind;
    if (boss) {
        boss->Shields().DropGuard();
        boss->Shields().Shuffle();
        blind = boss->Shields().BeOffBalance(BlindBlows);
    }
    co_await PlayAndWait(motion, 1);
}

Flow<bool> PeekAction::Look()
{
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    const Ref<PlayerController> party = RunCoordinator::Instance().MyPlayer();
    if (!boss || !party) co_return false;
    PlayAttackSFX(PeekSFXParam);
    View()->PlayAction(PeekActionName, 1);
    const Scoped rest = boss->Shields().Rest();
    party->IsCharacterChangeAllowed = false;
    const Scoped end(Subscription::Of([party] {
        if (party) party->IsCharacterChangeAllowed = true;
    }));
    const float blink = std::exchange(_hasLooked, true) ? BlinkTime : FirstBlinkTime;  // nobody knows it yet
    co_await Timer(blink);
    bool isSeen = false;
    const Scoped eyes(
        party->OnAction().Subscribe([&isSeen](ActionType action) { isSeen |= action == ActionType::LaneChange; }));
    for (float since = blink; since < PeekTime && party; since += Time().delta) {
        if (isSeen) {
            _blow = Blow->StrikeLanes({LaneOf(*party)}).Subscribe([](bool) {});
            co_return true;
        }
        co_await NextFrame();
    }
    co_return false;
}

// The first time he takes him for a statue.
Flow<bool> PeekAction::Praise(Models::SkillData skill)
{
    Honour->SetActive(true);
    Offer(skill);
    co_await PlayAndWait(TimesDone() == 1 ? CalmActionName : TakenActionName, 1);
    co_return true;
}

void PeekAction::Offer(const Models::SkillData& skill)
{
    constexpr float hop = 0.5f, lies = 2.5f;
    const auto party = RunCoordinator::Instance().MyPlayer();
    const auto lane = party ? LaneOffsetTo(LaneOf(*party), LaneMovement()) : std::nullopt;
    const auto spot =
        lane ? MiddleOf(party->LaneMovement().Position(), LaneIndex(LaneMovement()) + *lane, 1) : std::nullopt;
    if (!spot) return;
    auto& treat = SpawnAttack<RollingTreat>(SpawnObject, skill, Enemy());
    EndWithFight(treat);
    treat.Roll({SpawnPoint->place.WorldPosition(), *spot}, hop);
    treat.Destroy(lies);
}

}
