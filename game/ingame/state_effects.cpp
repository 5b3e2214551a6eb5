#include "game/ingame/state_effects.h"

#include "game/player/player_controller.h"
#include "game/player/status_notification_manager.h"

namespace Orvane {

FIELDS(PlayerUIStateEffectController, NebanebaEffect, VortexEffect, RustEffect, DizzyEffect)

void PlayerUIStateEffectController::OnStart()
{
    BrindleBehaviour::OnStart();
    const auto debuffs = Get<StatusNotificationManager>();
    debuffs->AddDebuffSubject.Subscribe([this](const StatePtr& state) { Show(*state, true); }).AddTo(this);
    debuffs->RemoveDebuffSubject.Subscribe([this](const StatePtr& state) { Show(*state, false); }).AddTo(this);
    Get<PlayerController>()
        ->OnChangeBuffEffectActive
        .Subscribe([this](bool isShown) {
            for (const auto& effect : {NebanebaEffect, VortexEffect, RustEffect, DizzyEffect})
                effect->SetActive(isShown && effect->IsActive());
        })
        .AddTo(this);
}

void PlayerUIStateEffectController::Show(const State& state, bool isThere) const
{
    if (state.StatusType() == BadStatusType::SpiderWeb) NebanebaEffect->SetActive(isThere);
    if (state.StatusType() == BadStatusType::Vortex) VortexEffect->SetActive(isThere);
    if (state.StatusType() == BadStatusType::Confusion) DizzyEffect->SetActive(isThere);
    if (state.Is(StateType::Debuff, static_cast<int>(ParamType::ATK))) RustEffect->SetActive(isThere);
}

}
