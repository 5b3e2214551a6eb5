/*
 * Asks the player for his age group and has the server record it. Where the chosen group has a
 * monthly limit, a second dialog first shows the limit and what was charged so far, and wants his
 * consent. Choose runs this path from a button tap, while Ask waits for the close and gives true
 * only for Cause::Complete.
 */
#include "game/shop/purchase/age_select_dialog.h"

#include "engine/ui/button.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/rules/shop.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/shop/shop_helper.h"
#include "game/state/gv.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(AgeSelectConfirmDialog, BASE(DialogBase), AgreeButton, DisagreeButton, XButton, MonthPurchaseValueText,
       LimitPurchaseValueText)
FIELDS(AgeSelectDialog, BASE(DialogBase), U15, U19, O20, CloseButton, ConfirmDialog)

void AgeSelectConfirmDialog::OnCreate()
{
    BindClose(AgreeButton, MenuButtonType::Ok, Cause::Complete);
    BindClose(DisagreeButton, MenuButtonType::Cancel, Cause::Cancel);
    BindClose(XButton);
}

Flow<DialogCause> AgeSelectConfirmDialog::Ask(int limit, int amountCharged)
{
    SetActive(true);
    LimitPurchaseValueText->SetText(ShopHelper::MoneyText(limit));
    MonthPurchaseValueText->SetText(ShopHelper::MoneyText(amountCharged));
    co_await Open();
    co_return co_await OnClose();
}

bool AgeSelectDialog::IsNeeded()
{
    // The setting is due again once the stored date lies in the past.
    return gv::Instance().CurrentUser.Status.ParseCanBeSettingDateTime() < OrvaneDateTime::Now();
}

void AgeSelectDialog::OnCreate()
{
    // Each handler keeps its own copy of the zone, since the list is gone by the time a button is
    // tapped.
    for (const auto& [button, zone] : {std::pair{U15, AgeZone::U15}, {U19, AgeZone::U19}, {O20, AgeZone::O20}}) {
        Bind(button, MenuButtonType::Ok, [this, zone = zone] { return Choose(zone); });
    }
    BindClose(CloseButton);
}

Flow<bool> AgeSelectDialog::Ask()
{
    co_await Open();
    co_return co_await OnClose() == Cause::Complete;
}

Flow<Unit> AgeSelectDialog::Choose(AgeZone zone)
{
    if (const auto limit = Rules::MonthlyLimit(zone)) {
        const int charged = gv::Instance().CurrentUser.Status.AmountCharged;
        // Any cause but Complete is a refusal, the X button's included. The dialog then closes as
        // cancelled, and nothing is sent to the server.
        if (co_await ConfirmDialog->Ask(*limit, charged) != Cause::Complete) {
            co_await Close(Cause::Cancel);
            co_await MessageBox::Confirm("未成年の方へ", "未成年の方は保護者の同意をもらってください",
                                         MenuButtonType::CloseWindow);
            co_return;
        }
    }
    co_await SetAgeVerification(zone);
}

Flow<Unit> AgeSelectDialog::SetAgeVerification(AgeZone zone)
{
    const auto reply = co_await AskServer([zone] { return ServerAPI::SetAgeZoneAsObservable({.Age = zone}); });
    co_await gv::Instance().Store(reply);
    co_await MessageBox::Confirm("年齢設定", "年齢設定が完了しました");
    // Closing comes last, so that whoever gets true from Ask finds the new status already stored.
    co_await Close(Cause::Complete);
}

}
