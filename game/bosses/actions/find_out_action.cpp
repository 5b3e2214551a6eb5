#include <cmath>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/enemy_controller.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

// On the inner lane of the other half: before the party nobody would see his face.
float Opposite(const PlayerController& party) { return -std::copysign(LaneWidth / 2, party.Place().WorldPosition().x); }

}

// Somebody tiptoes towards the party with his hands before his eyes. Then he looks: who moves is found, and struck
// where he is; who stands still isn't. Meanwhile something good comes along the next lane: who wants it goes there in
// time. In a team each party has its own before it.
class FindOutAction final : public LineAttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override { return FindOut(skill); }
    Flow<bool> FindOut(Models::SkillData skill);
    Flow<bool> Look();  // true: somebody has moved
    void ComeTo(float ahead);
    void ShowOnly(const Ref<Entity>& face) const;

    Ref<Entity> Seeker;
    Ref<Entity> Blind, Awake, Found, Fooled;  // his faces
    Ref<EnemySkillAction> Lure;
    int Looks = 2;
    float TiptoeTime = 1.4f;
    float NoticeTime = 0.4f;  // before he sees anything: nobody stops at once
    float LookTime = 1;
    float LeaveTime = 0.9f;     // with his last face
    float From = 9, To = 3.5f;  // ahead of the party
    float _x = 0;
    SerialSubscription _lure;
};

FIELDS(FindOutAction, BASE(LineAttackAction), Seeker, Blind, Awake, Found, Fooled, Lure, Looks, TiptoeTime, NoticeTime,
       LookTime, LeaveTime, From, To)

Flow<bool> FindOutAction::FindOut(Models::SkillData skill)
{
    const Ref<PlayerController> party = RunCoordinator::Instance().MyPlayer();
    if (!party) co_return true;
    const Scoped end(Subscription::Of([this] { Seeker->SetActive(false); }));
    View()->PlayAction(ActionName, 1);
    _x = Opposite(*party);
    ComeTo(From);
    Seeker->SetActive(true);
    bool isFound = false;
    for (int i = 0; i < Looks && !isFound; ++i) {
        PlayAttackSFX(ActionSFXParam);
        ShowOnly(Blind);
        if (Lure && Lure.Get() != this) _lure = Lure->Action(EnemySkillActionParam{}.Pack()).Subscribe();
        const float step = (From - To) / static_cast<float>(Looks), start = From - step * static_cast<float>(i);
        for (float since = 0; since < TiptoeTime; since += Time().delta) {
            ComeTo(start - step * since / TiptoeTime);
            co_await NextFrame();
        }
        ShowOnly(Awake);
        isFound = co_await Look();
    }
    ShowOnly(isFound ? Found : Fooled);
    if (isFound && party) {
        const auto lane = LaneOffsetTo(party->CurrentLaneIndex(), LaneMovement());
        if (lane) {
            const EnemyAttackRange there{.LaneOffset = *lane, .LineOffset = 1, .Depth = 3, .ActionIndex = 0};
            co_await LineAttackAction::SkillAction(CreateParam({there}), skill);
        }
    }
    co_await Timer(LeaveTime);
    co_return true;
}

Flow<bool> FindOutAction::Look()
{
    constexpr float barely = 0.35f;
    co_await Timer(NoticeTime);
    const Ref<PlayerController> party = RunCoordinator::Instance().MyPlayer();
    if (!party) co_return false;
    const float stood = party->Place().WorldPosition().x;
    for (float since = 0; party && since < LookTime; since += Time().delta) {
        if (std::abs(party->Place().WorldPosition().x - stood) > barely || !party->IsGrounded()) co_return true;
        co_await NextFrame();
    }
    co_return false;
}

// He hears where somebody runs, and comes along slowly.
void FindOutAction::ComeTo(float ahead)
{
    constexpr float pace = 3;
    const auto& run = RunCoordinator::Instance();
    if (const auto party = run.MyPlayer()) {
        const float way = pace * Time().delta;
        _x += Clamp(Opposite(*party) - _x, -way, way);
    }
    const auto ground = SpotBetween(LaneMovement(), run.BasePosition() + ahead, 0);
    if (ground) Seeker->place.SetWorldPosition({_x, ground->y, ground->z});
}

void FindOutAction::ShowOnly(const Ref<Entity>& face) const
{
    for (const auto& each : {Blind, Awake, Found, Fooled}) {
        if (each) each->SetActive(each == face);
    }
}

}
