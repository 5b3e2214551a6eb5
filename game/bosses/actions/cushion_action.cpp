#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/numbers.h"
#include "engine/physics/collider.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_sprite.h"
#include "game/bosses/actions/steps.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/bosses/bounce.h"
#include "game/bosses/pounce_shadow.h"
#include "game/bosses/weakness_point.h"
#include "game/data/models/enemy.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/ranges/range_settings.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_actions.h"
#include "game/player/player_controller.h"
#include "game/player/player_movement.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

class CushionAction;

// Falls on a piece of ground, and its shadow is as wide as that from the first moment. A soft one throws up whoever
// waits below it, as a bed does, and he is the fresher for it. Any other hurts only whom it falls on; once it lies
// there nobody gets in.
class Cushion final : public LineAttackObject {
public:
    void Soften(Ref<CushionAction> owner, bool isTold, bool invitesAtOnce);
    void Shade(float seconds, float redTime);  // until it falls
    void HangHigh() { _isHigh = true; }        // shields below it stay in sight
    void OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other) override;

private:
    void OnUpdate() override;
    bool OnStrike(float seconds) override;
    bool PushesBack() const;

    Ref<PounceShadow> Shadow;  // perhaps
    std::string WidePicture;   // of one that falls on several lanes: it is no higher for that
    Ref<Entity> Lure;          // of a soft one: people see from afar that it does good
    Ref<Entity> Told;          // what it shows only until everybody has learned to look
    Ref<Entity> Thanks;        // when somebody has been thrown up
    float Charge = 0;          // the share of a skill's rest that is over at once
    Ref<CushionAction> _owner;
    bool _isSoft = false, _isUsed = false, _isHigh = false;
    bool _lies = false;                // and is hard
    bool _isOver = false;              // where it was is nothing any more
    bool _invitesInTime = false;       // only while it is there
    float _seconds = 0, _redTime = 0;  // from when it is seen until it has fallen, and how long its ground is red
    double _falls = 0;                 // on the game's clock, since it was seen
};

FIELDS(Cushion, BASE(LineAttackObject), Shadow, WidePicture, Lure, Told, Thanks, Charge)

// Cushions seek their places above the lanes, and then they fall: one sees sooner where than the ground tells it. The
// soft ones are the boss's own: he looks at where they will fall, and minds who uses them. An arrow tells them only
// until everybody has learned to watch his eyes. Where several ways to choose the ground lie below the one that a skill
// names, each time comes the next of them, and then the last: he gets better at it.
class CushionAction final : public LineAttackAction {
public:
    void OnUsed(float charge)
    {
        _isUsed = true;
        Bounce(*this, charge);
    }

private:
    ParamCreator CreateParamCreator(const Models::EnemySkillData* skill) override
    {
        const auto steps = StepsOf<LineAttackRangeSettingProvider>(Self(), skill);
        if (steps.empty()) return LineAttackAction::CreateParamCreator(skill);
        return [this, steps] { return CreateParam(Step(steps, _step).Create(LaneMovement())); };
    }
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override
    {
        _isUsed = _hasLooked = false;
        auto ranges = param.Read<LineAttackParam>().Ranges;
        std::erase_if(ranges, [this](const auto& range) { return !IsSoft(range); });
        if (!ActionName.empty()) View()->PlayAction(ActionName, 1);  // until he looks at one
        std::vector<Stream<Unit>> parts{LineAttackAction::SkillAction(param, skill).ToUnit()};
        for (const auto& range : ranges) parts.push_back(LookAt(range));
        return Mind(Together(std::move(parts)));
    }
    void OnSent(LineAttackObject& sent, const EnemyAttackRange& range) override
    {
        auto& cushion = dynamic_cast<Cushion&>(sent);
        const auto& times = Times();
        cushion.Shade(times.StartHitTime, times.StartHitTime - MarkAfter(times.StartAoETime, times.StartHitTime));
        const bool isTold = _rounds < ToldRounds && !(HopsOn && range.Time > 0);
        if (IsSoft(range)) cushion.Soften(this, isTold, !HopsOn);
        if (std::ranges::any_of(Enemy().Self().GetAllInChildren<WeaknessPoint>(), &WeaknessPoint::IsShown)) {
            cushion.HangHigh();
        }
    }
    bool IsSoft(const EnemyAttackRange& range) const { return SoftIndex >= 0 && range.ActionIndex >= SoftIndex; }
    void BringShield(const EnemyAttackRange& range)
    {
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        for (int lane = 0; boss && lane < PlayerLaneCount(LaneMovement()); ++lane) {
            if (LaneOffsetTo(lane, LaneMovement()) != range.LaneOffset) continue;
            boss->Shields().DropGuard();
            boss->Shields().ComeTo(lane);
        }
    }
    Flow<Unit> LookAt(EnemyAttackRange range)
    {
        if (range.Time > 0) co_await Timer(range.Time);
        if (!std::exchange(_hasLooked, true)) ++_rounds;  // a stun may have come before
        _isUsed = _isUsed && !HopsOn;
        if (HasShield) BringShield(range);
        for (int lane = 0; lane < static_cast<int>(LookActionNames.size()); ++lane) {
            if (LaneOffsetTo(lane, LaneMovement()) != range.LaneOffset) continue;
            View()->PlayAction(LookActionNames[static_cast<std::size_t>(lane)], 1);
        }
    }
    Flow<bool> Mind(Stream<bool> falling)
    {
        const bool isDone = co_await falling;
        if (_isUsed && !UsedActionNames.empty()) {
            const auto last = UsedActionNames.size() - 1;
            View()->PlayAction(UsedActionNames[std::min(_uses++, last)], 1);
            co_await Savour();
            if (const auto boss = GetInParent<BossCustomizableBehaviour>())
                boss->Shields().DropGuard();  // while he talks
            constexpr float said = 0.35f;     // he goes on complaining while the next comes
            co_await Timer(said);
        }
        co_return isDone;
    }
    // All look at that, and no rush hides it.
    Flow<Unit> Savour()
    {
        const auto boss = GetInParent<BossCustomizableBehaviour>();
        if (SavourTime <= 0 || !boss) co_return;
        auto& shields = boss->Shields();
        const Scoped spared = shields.SpareLast(), rest = shields.Rest(), stay = shields.StayPut();
        co_await Timer(SavourTime);
    }

    int SoftIndex = -1;                        // from this ActionIndex on they are soft
    std::vector<std::string> LookActionNames;  // by the lane of a soft one
    std::vector<std::string> UsedActionNames;  // each time the next, and then the last
    int ToldRounds = 0;                        // of a fight: so often an arrow shows the soft ones
    bool HasShield = false;                    // behind a soft one: who is safe can strike him
    bool HopsOn = false;                       // the soft one: whoever has used it has to find it anew
    float SavourTime = 0;                      // seconds after one was used in which nobody rushes at him
    int _rounds = 0;                           // in which one has hung
    bool _isUsed = false, _hasLooked = false;
    std::size_t _uses = 0, _step = 0;
};

FIELDS(CushionAction, BASE(LineAttackAction), SoftIndex, LookActionNames, UsedActionNames, ToldRounds, HasShield,
       HopsOn, SavourTime)

void Cushion::Soften(Ref<CushionAction> owner, bool isTold, bool invitesAtOnce)
{
    _owner = owner;
    _isSoft = true;
    _invitesInTime = !invitesAtOnce;
    Lure->SetActive(invitesAtOnce);
    AoEObj->Self().Destroy();
    AoEObj = {};
    Collider->Self().tag = "Treat";
    if (Shadow) Shadow->Invite();
    if (Told) Told->SetActive(isTold);
    for (const auto& effect : AttackEffects) {
        if (const auto arrow = effect->Find("Arrow")) arrow->SetActive(isTold);
    }
}

void Cushion::Shade(float seconds, float redTime)
{
    _seconds = seconds;
    _redTime = redTime;
}

// Its shadow goes where it goes.
void Cushion::OnUpdate()
{
    if (_lies) Collider->SetEnabled(true);  // until it is gone
    const auto hanging = std::ranges::find_if(AttackEffects, &Entity::IsActive);
    if (hanging == AttackEffects.end()) return;
    if (_invitesInTime) Lure->SetActive(!_isUsed && !_isOver);
    if (!Shadow) return;
    if (_falls == 0) {
        constexpr float apart = 0.92f;  // two beside each other are two
        _falls = Time().game + _seconds;
        Shadow->Grow(Place().WorldPosition(), apart * Collider->size.x, _seconds, _isSoft ? 0 : _redTime);
        const auto drawing = (*hanging)->Get<WorldSprite>();
        if (drawing && !WidePicture.empty() && Collider->size.x > LaneWidth) drawing->Picture = WidePicture;
    }
    if (_isHigh) {
        constexpr float high = 1, fall = 0.5f;
        const auto left = static_cast<float>(_falls - Time().game);
        (*hanging)->Parent()->place.position.y = high * Clamp01(left / fall);
    }
    Shadow->Place().position.x = (*hanging)->place.position.x;
    if (Time().game >= _falls) Shadow->Self().SetActive(false);
}

bool Cushion::OnStrike(float seconds)
{
    constexpr float moment = 0.04f;
    _lies = _lies || (!_isSoft && seconds >= moment);
    _isOver = !LineAttackObject::OnStrike(seconds);
    return !_isOver;
}

// Only who is still on his way in from beside it: he wasn't below it.
bool Cushion::PushesBack() const
{
    using enum LaneGroupAnchor::Direction;
    constexpr float inside = 0.7f, slow = 1;  // who stands in the lane at its edge is further in, and still
    const auto party = RunCoordinator::Instance().MyPlayer();
    const float aside = party->Place().WorldPosition().x - Place().WorldPosition().x;
    const float inwards = party->Movement().Velocity().x * (aside < 0 ? 1.0f : -1.0f);
    if (inwards < slow || std::abs(aside) < Collider->size.x / 2 - inside) return false;
    party->Actions().ForceLaneMove(aside < 0 ? Left : Right);
    return true;
}

void Cushion::OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other)
{
    if (!_isSoft) {
        _lies = PushesBack() || _lies;
        if (!_lies) LineAttackObject::OnHit(collider, other);
        return;
    }
    if (_isUsed || &*collider != &*Collider) return;  // it hasn't fallen yet
    _isUsed = true;
    if (_owner) _owner->OnUsed(Charge);
    Lure->SetActive(false);
    Thanks->SetActive(true);
}

}
