#include <algorithm>
#include <cmath>

#include "engine/rx/time.h"
#include "game/bosses/actions/great_wave.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/actions/attack_action.h"
#include "game/enemies/attacks/marked_attack.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/run/lane_movement.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

namespace {

// The share of its way after which it stops for the first time, the second and so on.
float HaltsAfter(int halted) { return 0.4f + 0.25f * static_cast<float>(halted); }

}

// What follows a boss's great wave: one more row runs over the lanes, or over some of them. It may also come home to
// him, from behind the party. Some don't know their own mind: the row stops on its way, the next time once more, and
// runs on. If he gets defenceless before it has arrived, it goes no further and hurts nobody.
class RowAction final : public AttackAction {
private:
    Stream<bool> SkillAction(const ActionParam&, const Models::SkillData& skill) override { return Send(skill); }
    bool IsKnown() const override { return KnownTime > 0 && TimesDone() + (Twin ? Twin->TimesDone() : 0) > KnownAfter; }
    Flow<bool> Send(Models::SkillData skill);
    float ToldFor(int halts, float strike) const;
    Flow<Unit> Halt(bool isLast);
    bool IsCalledOff() const;
    Flow<Unit> GoHome(Vector3 from, float way, float speed);

    Ref<Orvane::WarningArea> AoEObj;
    Ref<GreatWave> Attackable;
    std::int16_t Lane = 0, Width = 4;  // of players' lanes
    bool ComesHome = false;
    float StrikeTime = 1.6f;                 // until it is at the party's feet
    float MarkTime = 0;                      // until one sees where, as long as nobody can read him
    float RunTime = WarningArea::Deep_Time;  // of it, on its way. Whatever needs longer only gathers speed
    float FrontPosition = -2;                // from the boss
    float Beyond = 7;                        // how far behind the party it begins or ends
    int MostHalts = 0;
    float HaltTime = 1.3f;  // of each
    float GoTime = 0.45f;   // of it, from when he sends them on
    std::string HaltActionName, GoActionName;
    Ref<Entity> Walking, Halted;  // what one sees of those who run, and of those who wait
    Ref<RowAction> Twin;          // on the other half of the road: who can read one of them reads both
    SerialSubscription _home;
};

FIELDS(RowAction, BASE(AttackAction), AoEObj, Attackable, Lane, Width, ComesHome, StrikeTime, MarkTime, RunTime,
       FrontPosition, Beyond, MostHalts, HaltTime, GoTime, HaltActionName, GoActionName, Walking, Halted, Twin)

Flow<bool> RowAction::Send(Models::SkillData skill)
{
    _home.Clear();
    bool goHome = false;
    const Scoped end(Subscription::Of([this, &goHome] {
        if (AoEObj) AoEObj->Self().SetActive(false);
        if (!Attackable) return;
        Attackable->Self().SetActive(goHome);
        Attackable->Disarm();
    }));
    const float feet = RunCoordinator::Instance().BasePosition();
    const float depth = LaneMovement().Position() + FrontPosition - feet + Beyond;
    const auto offset = LaneOffsetTo(Lane, LaneMovement());
    const auto rear = offset ? MiddleOf(feet - Beyond, LaneIndex(LaneMovement()) + *offset, Width) : std::nullopt;
    if (!rear || depth <= Beyond) co_return true;

    const auto markRest = [&](float gone) {
        const float left = depth - gone, near = ComesHome ? gone : 0;
        Mark(*AoEObj, {*rear + Vector3::Forward * (near + left / 2), LaneWidth * static_cast<float>(Width), left});
    };
    const int halts = std::min(MostHalts, TimesDone());
    const float strike = StrikeTime + HaltTime * static_cast<float>(halts), told = ToldFor(halts, strike);
    Attackable->Arm(skill, Enemy().Self());
    AoEObj->Blinks = true;
    AoEObj->StrikesAfter = told;
    markRest(0);
    ShowWeight(AoEObj->Self(), skill, Enemy());
    PlayAttackSFX(ActionSFXParam);
    if (!ActionName.empty()) View()->PlayAction(ActionName, 1);

    SerialSubscription warning;  // perhaps only when they have halted
    if (halts == 0) warning = Timer(strike - told).Subscribe([this](std::int64_t) { AoEObj->Self().SetActive(true); });
    for (const double runs = Time().game + StrikeTime - RunTime; Time().game < runs;) {
        if (IsCalledOff()) co_return true;
        co_await NextFrame();
    }
    const float way = ComesHome ? Beyond : depth - Beyond, fullSpeed = way / WarningArea::Deep_Time;
    float speed = 2 * way / RunTime - fullSpeed;
    const float gain = (fullSpeed - speed) / RunTime * physicsStep;
    const auto at = [&](float gone) { return *rear + Vector3::Forward * (ComesHome ? gone : depth - gone); };
    // Whoever has to leap counts on the sign for it, however far ahead he runs.
    const auto party = RunCoordinator::Instance().MyPlayer();
    const float ahead = party ? party->LaneMovement().Position() - RunCoordinator::Instance().BasePosition() : 0;
    const bool isLeaptOver = Width >= PlayerLaneCount(LaneMovement());
    if (isLeaptOver && !ComesHome) co_await Timer(std::max(0.0f, ahead / fullSpeed));
    Attackable->Begin(at(0), AoEObj->Width);
    int halted = 0;
    for (float gone = 0; gone < depth; gone += speed * physicsStep) {
        if (IsCalledOff()) {
            constexpr float lost = 0.5f;  // they stand there in the dark
            Attackable->Disarm();
            AoEObj->Self().SetActive(false);
            co_await Timer(lost);
            break;
        }
        speed = std::min(fullSpeed, speed + gain);
        if (ComesHome && gone > Beyond + 1) {
            goHome = true;
            _home = GoHome(at(gone), depth - gone, 2.5f * speed).Subscribe([](Unit) {});
            break;
        }
        if (halted < halts && gone >= (depth - Beyond) * HaltsAfter(halted)) {
            ++halted;
            co_await Halt(halted == halts);
        }
        Attackable->MoveTo(at(gone));
        markRest(gone);
        co_await EveryPhysicsStep();
    }
    co_return true;
}

// Before it strikes. Nobody has anything to fear from those who wait: the ground tells when he sends them on at last.
float RowAction::ToldFor(int halts, float strike) const
{
    if (halts == 0) return strike - MarkAfter(MarkTime, strike);
    return GoTime + (1 - HaltsAfter(halts - 1)) * WarningArea::Deep_Time;
}

bool RowAction::IsCalledOff() const
{
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    return boss && boss->Shields().AreDefenceless();
}

// Past the party it hurries, and hurts nobody: home at last. He has something else in mind already.
Flow<Unit> RowAction::GoHome(Vector3 from, float way, float speed)
{
    const Scoped end(Subscription::Of([this] { Attackable->Self().SetActive(false); }));
    for (float gone = 0; gone < way; gone += speed * physicsStep) {
        Attackable->MoveTo(from + Vector3::Forward * gone);
        co_await EveryPhysicsStep();
    }
}

Flow<Unit> RowAction::Halt(bool isLast)
{
    const Scoped end(Subscription::Of([this] {
        if (Halted) Halted->SetActive(false);
        if (Walking) Walking->SetActive(true);
    }));
    if (Halted) Halted->SetActive(true);
    if (Walking) Walking->SetActive(false);
    View()->PlayAction(HaltActionName, 1);
    co_await Timer(HaltTime - GoTime);
    View()->PlayAction(GoActionName, 1);
    if (isLast) AoEObj->Self().SetActive(true);
    co_await Timer(GoTime);
}

}
