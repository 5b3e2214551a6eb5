#include <algorithm>

#include "engine/physics/collider.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_actions.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

class CushionAction;

// Falls on a piece of ground. A soft one throws up whoever waits below it, as a bed does, and he is the fresher for it.
class Cushion final : public LineAttackObject {
public:
    void Soften(Ref<CushionAction> owner);
    void OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other) override;

private:
    Ref<Entity> Lure;    // of a soft one: people see from afar that it does good
    Ref<Entity> Thanks;  // when somebody has been thrown up
    float Charge = 0;    // the share of a skill's rest that is over at once
    Ref<CushionAction> _owner;
    bool _isSoft = false, _isUsed = false;
};

FIELDS(Cushion, BASE(LineAttackObject), Lure, Thanks, Charge)

// Cushions seek their places above the lanes, and then they fall: one sees sooner where than the ground tells it. The
// soft ones are his own, and he minds who uses them.
class CushionAction final : public LineAttackAction {
public:
    void OnUsed() { _isUsed = true; }

private:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override
    {
        _isUsed = false;
        if (!ActionName.empty()) View()->PlayAction(ActionName, 1);
        return Mind(LineAttackAction::SkillAction(param, skill));
    }
    void OnSent(LineAttackObject& sent, const EnemyAttackRange& range) override
    {
        if (SoftIndex >= 0 && range.ActionIndex >= SoftIndex) dynamic_cast<Cushion&>(sent).Soften(this);
    }
    Flow<bool> Mind(Stream<bool> falling)
    {
        const bool isDone = co_await falling;
        if (_isUsed && !UsedActionNames.empty()) {
            const auto last = UsedActionNames.size() - 1;
            co_await PlayAndWait(UsedActionNames[std::min(_uses++, last)], 1);
        }
        co_return isDone;
    }

    int SoftIndex = -1;                        // from this ActionIndex on they are soft
    std::vector<std::string> UsedActionNames;  // each time the next, and then the last
    bool _isUsed = false;
    std::size_t _uses = 0;
};

FIELDS(CushionAction, BASE(LineAttackAction), SoftIndex, UsedActionNames)

void Cushion::Soften(Ref<CushionAction> owner)
{
    _owner = owner;
    _isSoft = true;
    AoEObj->Self().Destroy();
    AoEObj = {};
    Collider->Self().tag = "Treat";
    Lure->SetActive(true);
}

void Cushion::OnHit(const Ref<engine::Collider>& collider, const Ref<Entity>& other)
{
    if (!_isSoft) return LineAttackObject::OnHit(collider, other);
    if (_isUsed || &*collider != &*Collider) return;  // it hasn't fallen yet
    _isUsed = true;
    if (_owner) _owner->OnUsed();
    Lure->SetActive(false);
    Thanks->SetActive(true);
    const auto party = RunCoordinator::Instance().MyPlayer();
    party->Actions().ForceJump();
    for (int i = 0; i < static_cast<int>(party->AllCharacter().size()); ++i) party->AdjustActionSkillTime(-Charge, i);
}

}
