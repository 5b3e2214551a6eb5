/*
 * Keeps gold, orbs and tokens on display. Each bar writes the current value when it starts and
 * then follows a stream of changes. Gold and orbs go through Purse, which keeps the latest count
 * apart from the one on the label: after Hold the label stays behind until Arrive counts it up or
 * OnDisable sets it.
 */
#include "game/ui/currency_bars.h"

#include <algorithm>

#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/helpers/texts.h"
#include "game/state/gv.h"
#include "game/ui/menu_transition_controller.h"

namespace Orvane {

FIELDS(PlayerGoldUI, ToShop, GoldCount)
FIELDS(PlayerOrbUI, OrbCount)
FIELDS(PlayerTokenUI, TokenCount, TokenRecoverCount, TokenRecoverObject)

void Purse::Show(int count)
{
    _count = count;
    if (!_isHeld) Write(_written = count);
}

// If the label says 100, Hold and then Show(400) leave it at 100, and this counts from 100 to 400.
void Purse::Arrive()
{
    if (!std::exchange(_isHeld, false) || _written == _count) return;
    engine::Count(this, _written, _count, 0.4f, [this](int count) { Write(count); })->OnComplete([this] {
        // Reads _count anew, so a value shown while the numbers run is the one that stays.
        Write(_written = _count);
    });
}

void Purse::OnDisable()
{
    // An Arrive that comes later finds no hold and does nothing.
    if (std::exchange(_isHeld, false)) Write(_written = _count);
}

void PlayerGoldUI::OnStart()
{
    auto& game = gv::Instance();
    ShowG(game.CurrentUser.Status.G);
    game.UpdateUserGoldAsObservable().Subscribe([this](int G) { ShowG(G); }).AddTo(this);
    if (!ToShop) return;
    Bind(ToShop, MenuTransitionController::MayLeaveHome(), MenuButtonType::Common,
         [] { return MenuTransitionController::Instance().Open("Shop"); });
}

void PlayerGoldUI::Write(int count) { GoldCount->SetText(FormatNumber(count, "N0")); }

void PlayerOrbUI::OnStart()
{
    auto& game = gv::Instance();
    Show(game.CurrentUser.Orb.Total());
    game.UpdateUserOrbCountAsObservable().Subscribe([this](int total) { Show(total); }).AddTo(this);
}

void PlayerOrbUI::Write(int count) { OrbCount->SetText(EtcHelper::CountText(count)); }

void PlayerTokenUI::OnStart()
{
    auto& game = gv::Instance();
    ShowCount(game.StaminaView.Token());
    ShowRecoverTime(game.StaminaView.TokenRecoverTime());
    game.UpdateViewTokenCountAsObservable().Subscribe([this](int count) { ShowCount(count); }).AddTo(this);
    game.UpdateUserTokenRecoverTimeAsObservable()
        .Subscribe([this](int seconds) { ShowRecoverTime(seconds); })
        .AddTo(this);
}

void PlayerTokenUI::ShowCount(int count)
{
    // Exactly at the maximum the count is still plain, but the recovery timer is already hidden.
    const char* format = count > gv::MaxToken ? "<color=#ffaa00>{0}</color>/{1}" : "{0}/{1}";
    TokenCount->SetText(Format(format, count, gv::MaxToken));
    TokenRecoverObject->SetActive(count < gv::MaxToken);
}

void PlayerTokenUI::ShowRecoverTime(int seconds)
{
    // 125 becomes "02:05" and 3725 becomes "62:05", as there are no hours.
    seconds = std::max(seconds, 0);
    TokenRecoverCount->SetText(Format("{0:D2}:{1:D2}", seconds / 60, seconds % 60));
}

}
