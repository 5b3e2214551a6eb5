#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"
#include "engine/core/random.h"
#include "engine/rx/time.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// A child comes with its hands before its eyes, over one lane and another. Whoever stands before it when it looks makes
// it laugh, and gets something for that. If nobody is there it cries, and lightning strikes where somebody is instead,
// if there is any.
// In a team each party has its own child. It knows the game better each time, and runs on once more before it looks;
// an arrow calls only in the first two.
// Meanwhile the boss may count two lanes softly: in the first game he strikes them when the child looks, and never
// where it is. Later its own is among them, and it looks a moment after the blow: one steps out first, and then in.
class PeekabooAction final : public LineAttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override { return Play(skill); }
    Flow<bool> Play(Models::SkillData skill);
    Flow<Unit> Come(int lane);
    void Beat(int child, int party, bool isSpared);
    bool IsMet() const;
    void Float(float x);
    void ShowOnly(const Ref<Entity>& face) const;

    Ref<Entity> Child;
    Ref<Entity> Invitation;
    Ref<Entity> Spot;                               // shows where it will look
    Ref<Entity> Hidden, Peeping, Laughing, Crying;  // its faces
    Ref<EnemySkillAction> Thanks;
    Ref<LineAttackAction> Beats;  // strikes a second after its own times, if there is one
    int Times = 2;
    int MostWays = 1;         // until it looks: one more in each later game
    float ComeTime = 0.75f;   // from lane to lane
    float ListenTime = 1.4f;  // then, until it looks
    float StepTime = 1.3f;    // after a blow on its own lane
    float PeepTime = 0.4f;
    float RestTime = 0.9f;  // with its last face
    float Ahead = 5;        // of the party
    float _x = 0;
    SerialSubscription _thanks, _beats;
};

FIELDS(PeekabooAction, BASE(LineAttackAction), Child, Invitation, Spot, Hidden, Peeping, Laughing, Crying, Thanks,
       Beats, Times, MostWays, ComeTime, ListenTime, StepTime, PeepTime, RestTime, Ahead)

Flow<bool> PeekabooAction::Play(Models::SkillData skill)
{
    const Ref<PlayerController> party = RunCoordinator::Instance().MyPlayer();
    if (!party) co_return true;
    const Scoped end(Subscription::Of([this] { Child->SetActive(false); }));
    if (!ActionName.empty()) View()->PlayAction(ActionName, 1);
    Float(MiddleOfLane(party->CurrentLaneIndex()));
    if (Invitation) Invitation->SetActive(TimesDone() <= 2);
    Child->SetActive(true);
    const int ways = std::min(TimesDone(), MostWays);
    const bool isSpared = !IsOther(Beats) || TimesDone() == 1;
    for (int i = 0; i < Times && party; ++i) {
        PlayAttackSFX(ActionSFXParam);
        ShowOnly(Hidden);
        if (Spot) Spot->SetActive(isSpared);
        int lane = party->CurrentLaneIndex();
        for (int turn = 0; turn < ways; ++turn) {
            const int way = isSpared ? SharedRandom().Range(1, 3) : 1;
            lane += lane < 2 ? way : -way;
            co_await Come(lane);
        }
        if (party) Beat(lane, party->CurrentLaneIndex(), isSpared);
        co_await Timer(ListenTime);
        constexpr float struck = 0.3f;  // nobody is called onto ground that still hurts
        if (!isSpared) co_await Timer(struck);
        if (Spot) Spot->SetActive(true);
        if (!isSpared) co_await Timer(StepTime - struck);
        ShowOnly(Peeping);
        const bool isMet = IsMet();
        if (Spot) Spot->SetActive(isMet);  // nobody shall run there into his lightning
        co_await Timer(PeepTime);
        ShowOnly(isMet ? Laughing : Crying);
        const auto there = party ? LaneOffsetTo(party->CurrentLaneIndex(), LaneMovement()) : std::nullopt;
        if (isMet) {
            if (IsOther(Thanks)) _thanks = Thanks->Action(EnemySkillActionParam{}.Pack()).Subscribe();
        } else if (there && SpawnObject) {
            const EnemyAttackRange bolt{.LaneOffset = *there, .LineOffset = 1, .Depth = 3, .ActionIndex = 0};
            co_await LineAttackAction::SkillAction(CreateParam({bolt}), skill);
        }
        co_await Timer(RestTime);
    }
    co_return true;
}

Flow<Unit> PeekabooAction::Come(int lane)
{
    constexpr float rests = 0.25f;
    const float from = _x, to = MiddleOfLane(lane);
    for (float since = 0; since < ComeTime + rests; since += Time().delta) {
        Float(Lerp(from, to, since / ComeTime));
        co_await NextFrame();
    }
}

// Whoever stays where he is hears his own lane among them. Nothing sounds while it is on its way: one looks at one
// thing and then at the other.
void PeekabooAction::Beat(int child, int party, bool isSpared)
{
    if (!IsOther(Beats)) return;
    std::vector<int> lanes;
    for (int lane = 0; lane < PlayerLaneCount(LaneMovement()); ++lane) {
        if (lane != child && lane != party) lanes.push_back(lane);
    }
    SharedRandom().Shuffle(lanes);
    if (!isSpared) lanes.insert(lanes.begin(), child);
    if (party != child) lanes.insert(lanes.begin(), party);
    if (lanes.size() < 2) return;
    const auto first = LaneOffsetTo(lanes[0], LaneMovement()), second = LaneOffsetTo(lanes[1], LaneMovement());
    if (!first || !second) return;
    const auto beat = [](std::int16_t lane, std::int16_t index, float time) {
        return EnemyAttackRange{.LaneOffset = lane, .LineOffset = 1, .Depth = 3, .ActionIndex = index, .Time = time};
    };
    constexpr float loud = 0.7f;
    const auto param = Beats->CreateParam(
        {beat(*first, 0, -0.6f), beat(*second, 1, -0.2f), beat(*first, 3, loud), beat(*second, -1, loud)});
    _beats = Beats->Action(EnemySkillActionParam{.ActionParam = param}.Pack()).Subscribe();
}

bool PeekabooAction::IsMet() const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    return party && std::abs(party->Place().WorldPosition().x - _x) < LaneWidth / 2;
}

void PeekabooAction::Float(float x)
{
    _x = x;
    const auto ground = SpotBetween(LaneMovement(), RunCoordinator::Instance().BasePosition() + Ahead, 0);
    if (ground) Child->place.SetWorldPosition({_x, ground->y, ground->z});
}

void PeekabooAction::ShowOnly(const Ref<Entity>& face) const
{
    for (const auto& each : {Hidden, Peeping, Laughing, Crying}) {
        if (each) each->SetActive(each == face);
    }
}

}
