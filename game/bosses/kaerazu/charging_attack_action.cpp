/*
 * Lets an enemy charge down chosen lanes and leap back to where he stood. The lanes are picked
 * when the param is created, travel in it as offsets, and are read again by SkillAction, which
 * starts Charge. Charge arms the attack, lays out the warning strips and runs Rush beside the
 * flash; Rush moves figure and colliders together through Travel, then calls Leap for the way
 * home. Only the view moves, never the enemy's own place, so all distances are measured from where
 * he stands.
 */
#include "game/bosses/kaerazu/charging_attack_action.h"

#include <algorithm>

#include "engine/core/numbers.h"
#include "engine/rx/combine.h"
#include "engine/rx/time.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/ai/move_actions.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/ranges/range_settings.h"
#include "game/motions/motion_controller_base.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(ChargingAttackAction, BASE(AttackAction), AoEObjects, Colliders, Attackable, StartPosition, TargetPosition,
       JumpCurve, JumpTime, ChargingTime, JumpActionName, FallActionName, ChargingActionName, ChargingActionLoopName,
       IsSpecialAttack, IsFlash, FlashStartTime, FlashFadeInTime, FlashFadeOutTime)

namespace {

// What is sent of the attack: lanes relative to his own, one for each strip and collider that is
// to be used.
struct ChargingAttackParam {
    std::vector<std::int16_t> LaneOffsets;
};
void Write(net::Writer& writer, const ChargingAttackParam& param)
{
    // The count goes first, as Read needs it to know where the list ends: offsets -1 and 1 become
    // 2, -1, 1. Both functions have to change together.
    writer.Int16(static_cast<std::int16_t>(param.LaneOffsets.size()));
    for (const auto offset : param.LaneOffsets) writer.Int16(offset);
}
void Read(net::Reader& reader, ChargingAttackParam& param)
{
    const auto count = reader.Int16();
    if (count < 0) throw FormatException("fewer than none");
    for (int i = 0; i < count; ++i) param.LaneOffsets.push_back(reader.Int16());
}

}

ActionParam ChargingAttackAction::CreateParam(const std::vector<std::int16_t>& playerLanes) const
{
    ChargingAttackParam param;
    for (const auto lane : playerLanes) {
        // Lanes for which there is no offset are dropped, so the list may be shorter than the one
        // that came in.
        if (const auto offset = LaneOffsetTo(lane, LaneMovement())) param.LaneOffsets.push_back(*offset);
    }
    return ActionParam::Of(param);
}

ParamCreator ChargingAttackAction::CreateParamCreator(const Models::EnemySkillData* skill)
{
    // The setting is looked up once, but the lanes are chosen anew at each call. Without a setting
    // the list is empty, and he charges with no strip or collider placed.
    return [this, setting = FindSetting<ChargingAttackRangeSettingProvider>(skill)] {
        return CreateParam(setting ? setting->Create(LaneMovement()) : std::vector<std::int16_t>());
    };
}

Stream<bool> ChargingAttackAction::SkillAction(const ActionParam& param, const Models::SkillData& skill)
{
    auto lanes = param.Read<ChargingAttackParam>().LaneOffsets;
    // Later loops use the lane's index for strips and colliders alike, so there may be no more
    // lanes than either has. Three lanes with two strips and three colliders become two.
    lanes.resize(std::min({lanes.size(), AoEObjects.size(), Colliders.size()}));
    return Charge(std::move(lanes), skill);
}

float ChargingAttackAction::FrontDistance() const { return LaneMovement().Position() + StartPosition; }

// Where the charge ends, on the same scale as FrontDistance, which is where it begins. It hangs on
// the run's backward limit and not on where he stands.
float ChargingAttackAction::FarDistance() const
{
    const auto& run = RunCoordinator::Instance();
    return run.BasePosition() - run.MoveLimitBackward() + TargetPosition;
}

// Takes its arguments by value, since it goes on after SkillAction has returned and the lanes and
// skill there may be gone.
Flow<bool> ChargingAttackAction::Charge(std::vector<std::int16_t> laneOffsets, Models::SkillData skill)
{
    // Stands before the first wait, so that figure, strips and attack are put back however the
    // flow ends, also when it is broken off halfway.
    const Scoped end(Subscription::Of([this, figure = View()] {  // also when he himself is gone
        if (figure) figure->Place().position = {};
        ResetAttack();
    }));
    // Only in an amphitheater does he leap to his starting point. Elsewhere the first step of the
    // charge puts him there.
    const bool leapsFirst = dynamic_cast<IAmphitheater*>(&Parent());
    // Armed already, but it can't hit yet: Rush switches its object on when he sets off.
    Attackable->Arm(skill, Enemy().Self());
    PlaceStrips(laneOffsets);
    if (leapsFirst) {
        co_await Leap({}, Vector3::Forward * StartPosition);
    }
    for (std::size_t i = 0; i < laneOffsets.size(); ++i) {
        AoEObjects[i]->Blinks = IsSpecialAttack;
        AoEObjects[i]->IsStruck = false;
        AoEObjects[i]->Self().SetActive(true);
    }
    // Both clocks start here, so FlashStartTime counts from the moment the strips appear and not
    // from the start of the charge.
    co_await WaitAll(
        Stream<Unit>(Rush(laneOffsets)), After(FlashStartTime, [this] {
            if (!IsFlash) return;
            RunCoordinator::Instance().Events.Flash.OnNext(
                {.FadeColor = Color::White, .FadeInTime = FlashFadeInTime, .FadeOutTime = FlashFadeOutTime});
        }));
    co_return true;
}

Flow<Unit> ChargingAttackAction::Rush(std::vector<std::int16_t> laneOffsets)
{
    const Vector3 front = Vector3::Forward * StartPosition;
    const Vector3 far = Vector3::Forward * (FarDistance() - LaneMovement().Position());
    co_await Timer(StartActionTime);
    co_await PlayAndWait(ChargingActionName, 0);
    // The warning is over: from here on the strips count as struck. Charge sets this back before
    // it shows them again.
    for (const auto& strip : AoEObjects) strip->IsStruck = true;

    Attackable->Self().SetActive(true);
    PlayAttackSFX(ActionSFXParam);
    View()->PlayAction(ChargingActionLoopName, 1);
    // One share moves both, so the colliders stay with the figure all the way.
    co_await Travel(ChargingTime, [=, this](float share) {
        PlaceFigure(front, far, share, false);
        PlaceColliders(laneOffsets, Lerp(FrontDistance(), FarDistance(), share));
    });
    // Off before he leaps, so the way home hurts nobody.
    Attackable->Self().SetActive(false);
    for (const auto& strip : AoEObjects) strip->Self().SetActive(false);
    co_await Leap(far, {});
}

// He comes down in another motion. It also lets him gather himself at once where he lands.
Flow<Unit> ChargingAttackAction::Leap(Vector3 from, Vector3 to)
{
    View()->PlayAction(JumpActionName, 1);
    // Each half has its own Travel, so the share is split: this one goes from 0 to 0.5, the next
    // from 0.5 to 1, along one and the same curve.
    co_await Travel(JumpTime / 2, [=, this](float share) { PlaceFigure(from, to, share / 2, true); });
    View()->PlayAction(FallActionName, -1);
    co_await Travel(JumpTime / 2, [=, this](float share) { PlaceFigure(from, to, (1 + share) / 2, true); });
}

// Who is stunned on the way hangs in the air until he comes to.
Flow<Unit> ChargingAttackAction::Travel(float seconds, Function<void(float)> place)
{
    for (float elapsed = 0; elapsed < seconds;) {
        co_await EveryPhysicsStep();
        if (Parent().CurrentState().Value() == BehaviourState::Stun) continue;
        elapsed += physicsStep;
        // The last step may overshoot, and the clamp makes it end at exactly 1: 0.05 seconds in
        // steps of 0.02 give 0.4, 0.8 and 1. With 0 seconds place is never called.
        place(Clamp01(elapsed / seconds));
    }
}

void ChargingAttackAction::PlaceFigure(const Vector3& from, const Vector3& to, float share, bool isLeap) const
{
    // The share is stretched over the curve's whole length, so JumpTime alone says how long a leap
    // takes, whatever the curve's own span.
    const float height = isLeap ? JumpCurve.Evaluate(share * JumpCurve.Length()) : 0;
    View()->Place().position = from + (to - from) * share + Vector3::Up * height;
}

void ChargingAttackAction::PlaceStrips(const std::vector<std::int16_t>& laneOffsets) const
{
    for (std::size_t i = 0; i < laneOffsets.size(); ++i) {
        const EnemyAttackRange lane{.LaneOffset = laneOffsets[i]};
        const auto area = AreaOf(lane, LaneMovement());
        if (!area) continue;
        // He runs from the greater distance to the smaller. Standing at 20 with StartPosition -2
        // and a far end of 5, the length is 13, and the strip is placed 15 before him, where the
        // charge ends.
        const float length = FrontDistance() - FarDistance();
        AoEObjects[i]->Length = length;
        AoEObjects[i]->Place().SetWorldPosition(
            {area->center.x, area->center.y, Enemy().Place().WorldPosition().z + StartPosition - length});
    }
}

void ChargingAttackAction::PlaceColliders(const std::vector<std::int16_t>& laneOffsets, float distance) const
{
    for (std::size_t i = 0; i < laneOffsets.size(); ++i) {
        const auto area = AreaOf({.LaneOffset = laneOffsets[i]}, LaneMovement());
        if (!area) continue;
        // From a distance along the run to one from himself: standing at 20, 18 becomes -2 and 5
        // becomes -15, the same ends as the figure's.
        const float ahead = distance - LaneMovement().Position();
        Colliders[i]->Place().SetWorldPosition(
            {area->center.x, area->center.y, Enemy().Place().WorldPosition().z + ahead});
    }
}

void ChargingAttackAction::ResetAttack() const
{
    // Goes over all strips, not just those of this charge, and does no harm after Rush has already
    // switched them off.
    for (const auto& strip : AoEObjects) strip->Self().SetActive(false);
    Attackable->Self().SetActive(false);
    Attackable->Disarm();
}

}
