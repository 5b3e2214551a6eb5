/*
 * Switches four effects on a party's leader on or off by the states he has. Changes of debuffs, of
 * the leader and of whether effects may be seen just set a flag, and the next update works all
 * four out afresh, so several changes in one frame cost one pass.
 */
#include "game/ingame/state_effects.h"

#include <algorithm>
#include <utility>

#include "game/combat/state_manager.h"
#include "game/player/player_controller.h"
#include "game/player/status_notification_manager.h"

namespace Orvane {

FIELDS(PlayerUIStateEffectController, NebanebaEffect, VortexEffect, RustEffect, DizzyEffect)

void PlayerUIStateEffectController::OnStart()
{
    BrindleBehaviour::OnStart();
    _party = Get<PlayerController>();
    const auto debuffs = Get<StatusNotificationManager>();
    const auto change = [this](const auto&) { _hasChanged = true; };
    debuffs->AddDebuffSubject.Subscribe(change).AddTo(this);
    debuffs->RemoveDebuffSubject.Subscribe(change).AddTo(this);
    _party->CurrentStatus().Subscribe(change).AddTo(this);
    _party->OnChangeBuffEffectActive
        .Subscribe([this](bool isShown) {
            // Kept for later passes too: a debuff that comes while effects are hidden must not
            // bring them back.
            _isShown = isShown;
            _hasChanged = true;
        })
        .AddTo(this);
}

void PlayerUIStateEffectController::OnUpdate()
{
    if (std::exchange(_hasChanged, false)) Show();
}

// One of two equal hindrances may end before the other, and one hero may have what the next one hasn't.
void PlayerUIStateEffectController::Show() const
{
    const auto leader = _party->CurrentStatus().Value();
    // Without a leader, or while effects are hidden, the list is empty and all four go off.
    const auto states =
        leader && _isShown ? _party->GetStateManager().GetValidStates(*leader, false) : std::vector<StatePtr>();
    const auto has = [&states](StateType type, auto which) {
        // A state may still be listed when it is over, so that is asked as well.
        return std::ranges::any_of(
            states, [&](const StatePtr& one) { return !one->IsOver() && one->Is(type, static_cast<int>(which)); });
    };
    NebanebaEffect->SetActive(has(StateType::BadStatus, BadStatusType::SpiderWeb));
    VortexEffect->SetActive(has(StateType::BadStatus, BadStatusType::Vortex));
    DizzyEffect->SetActive(has(StateType::BadStatus, BadStatusType::Confusion));
    RustEffect->SetActive(has(StateType::Debuff, ParamType::ATK));
}

}
