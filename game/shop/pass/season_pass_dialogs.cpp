/*
 * Asks the player two yes-or-no questions about a pass and hands each answer back through a
 * coroutine. OnCreate ties the buttons to close causes; Ask fills in the texts, opens the dialog
 * and waits for it to close. Only Cause::Complete counts as yes.
 */
#include "game/shop/pass/season_pass_dialogs.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/state/gv.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

FIELDS(SeasonPassPurchaseDialog, BASE(DialogBase), CloseButton, TransitionButton, Banner, Caption)
FIELDS(SeasonPassRankSkipDialog, BASE(DialogBase), CancelButton, XButton, TierSkip, CostText, BeforeTier, AfterTier,
       OwnedText, OrbShopButton)

void SeasonPassPurchaseDialog::OnCreate()
{
    BindClose(CloseButton);
    BindClose(TransitionButton, MenuButtonType::Ok, Cause::Complete);
}

Flow<bool> SeasonPassPurchaseDialog::Ask(SeasonPassData pass)
{
    SetActive(true);
    const bool isEvent = pass.SeasonPassMaster->PassType == Models::SeasonPassType::Event;
    Caption->SetText(isEvent ? "イベントパス購入" : "パス購入");
    ImageAsset::LoadAndSet(Banner, pass.SeasonPassMaster->BannerName, SeasonPassAssetSetting);
    co_await Open();
    co_return co_await OnClose() == Cause::Complete;
}

void SeasonPassRankSkipDialog::OnCreate()
{
    Bind(TierSkip, _canPay, MenuButtonType::Ok, [this] { return Close(Cause::Complete); });
    BindClose(CancelButton, MenuButtonType::Cancel, Cause::Cancel);
    BindClose(XButton);
    Bind(OrbShopButton, MenuButtonType::Common, [this] {
        // Emitted before the close and apart from the answer: the cause isn't Complete here, so
        // Ask itself gives a plain no.
        _wantsOrbs.OnNext();
        return Close(Cause::Close);
    });
}

Flow<bool> SeasonPassRankSkipDialog::Ask(int tier, int cost)
{
    SetActive(true);
    const int owned = gv::Instance().CurrentUser.Orb.Total();
    BeforeTier->SetText(tier);
    AfterTier->SetText(tier + 1);
    CostText->SetText(Format("{0:N0}個", cost));
    OwnedText->SetText(Format("持っている数 {0:N0}個", owned));
    OwnedText->SetStyle(owned < cost ? "number-short" : "text");
    // Having exactly the cost is enough. With 250 orbs and a cost of 300 the number gets the short
    // style, TierSkip's condition is false and the orb shop button appears; with 300 it is the
    // other way round.
    _canPay.Set(owned >= cost);
    OrbShopButton->Self().SetActive(owned < cost);
    co_await Open();
    co_return co_await OnClose() == Cause::Complete;
}

}
