#include "game/ui/currency_bars.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/gv.h"
#include "game/ui/menu_transition_controller.h"

namespace Orvane {

FIELDS(PlayerGoldUI, ToShop, GoldCount)
FIELDS(PlayerOrbUI, OrbCount)
FIELDS(PlayerTokenUI, TokenCount, TokenRecoverCount, TokenRecoverObject)

void PlayerGoldUI::OnStart()
{
    auto& game = gv::Instance();
    ShowG(game.CurrentUser.Status.G);
    game.UpdateUserGoldAsObservable().Subscribe([this](int G) { ShowG(G); }).AddTo(this);
    if (!ToShop) return;
    Bind(ToShop, MenuTransitionController::MayLeaveHome(), MenuButtonType::Common,
         [] { return MenuTransitionController::Instance().Open("Shop"); });
}

void PlayerGoldUI::ShowG(int G) { GoldCount->SetText(FormatNumber(G, "N0")); }

void PlayerOrbUI::OnStart()
{
    const auto show = [this](int total) {
        constexpr int most = 99999;
        OrbCount->SetText(FormatNumber(std::min(total, most), "N0") + (total > most ? "+" : ""));
    };
    auto& game = gv::Instance();
    show(game.CurrentUser.Orb.Total());
    game.UpdateUserOrbCountAsObservable().Subscribe(show).AddTo(this);
}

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
    const char* format = count > gv::MaxToken ? "<color=#ffaa00>{0}</color>/{1}" : "{0}/{1}";
    TokenCount->SetText(Format(format, count, gv::MaxToken));
    TokenRecoverObject->SetActive(count < gv::MaxToken);
}

void PlayerTokenUI::ShowRecoverTime(int seconds)
{
    seconds = std::max(seconds, 0);
    TokenRecoverCount->SetText(Format("{0:D2}:{1:D2}", seconds / 60, seconds % 60));
}

}
