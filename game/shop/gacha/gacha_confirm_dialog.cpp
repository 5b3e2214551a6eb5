/*
 * Asks the player to confirm a draw and reports the answer through streams; it doesn't draw by
 * itself. Initialize works out the offer once, fills either the free or the paid layout from it
 * and opens the dialog. A confirmation sends out the DrawStatus that Initialize was given, so it
 * must run before each question. _canDraw links the two: Initialize sets it from the offer and
 * Confirm takes it back.
 */
#include "game/shop/gacha/gacha_confirm_dialog.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/helpers/texts.h"
#include "game/shop/legal_notation_dialog.h"
#include "game/ui/common_item_icon.h"

namespace Orvane {

FIELDS(GachaUIConfirmDialog, BASE(DialogBase), GachaName, GachaCount, GachaDescription, NeededOrb, OwnedOrb,
       DrawAbleCount, PurchaseComfirmText, CostImage, CostItem, FreeSign, PaidOrbSign, LawButton, CancelButton,
       CloseButton, DrawButton, OrbShopButton, LegalNotation)

void GachaUIConfirmDialog::OnCreate()
{
    Bind(DrawButton, _canDraw, MenuButtonType::None, [this] { Confirm(); });
    Bind(LawButton, MenuButtonType::OpenWindow, [this] { return LegalNotation->Open(); });
    Bind(OrbShopButton, MenuButtonType::Common, [this] {
        // The wish goes out before the closing starts, so listeners hear of it while the dialog is
        // still open.
        _wantsOrbs.OnNext();
        return Close(Cause::Close);
    });
    BindClose(CancelButton);
    BindClose(CloseButton);
}

void GachaUIConfirmDialog::Initialize(const GachaData& gacha, DrawStatus status)
{
    // Kept for Confirm, which has nothing else to tell it which draw was asked about.
    _drawType = status;
    SetActive(true);
    const bool isFree = status.CostType == GachaCostType::Free;
    const auto offer = OfferOf(gacha, status);
    GachaName->SetText(gacha.GachaMaster->Name);
    GachaDescription->SetText(gacha.GachaMaster->Description);
    const char* times = status.DrawType == GachaDrawType::Ten ? "10回" : "1回";
    GachaCount->SetText(Format("{0}{1}ガチャ", isFree ? "無料" : "", times));
    CostItem->SetActive(!isFree);
    FreeSign->SetActive(isFree);
    PaidOrbSign->SetActive(gacha.GachaMaster->Type == Models::GachaType::PaidOrb);
    LawButton->Self().SetActive(!isFree);
    if (isFree) {
        ShowFree(offer);
    } else {
        ShowCost(offer);
    }
    _canDraw.Set(offer.CanDraw());
    // A used-up free draw is not a lack of orbs: its draw button stays in view with _canDraw
    // false. With a price that can't be paid, the orb shop's button takes the place of the draw
    // button.
    const bool lacksOrbs = !isFree && !offer.CanDraw();
    DrawButton->Self().SetActive(!lacksOrbs);
    OrbShopButton->Self().SetActive(lacksOrbs);
    DialogBase::Open().Subscribe().AddTo(this);
}

void GachaUIConfirmDialog::ShowFree(const GachaOffer& offer)
{
    // Unlimited is -1 and has to be caught before the formatting, or the label would count -1
    // draws. CanDraw accepts it too, since it tests for anything but 0.
    const bool isUnlimited = offer.Possible == GachaOffer::Unlimited;
    DrawAbleCount->SetText(isUnlimited ? "何回でも" : Format("{0:N0}回", offer.Possible));
    PurchaseComfirmText->SetText("※実行を押した後のキャンセルはできません。");
}

void GachaUIConfirmDialog::ShowCost(const GachaOffer& offer)
{
    // An empty ticket id means that orbs pay. Cost and Owned are then orbs, otherwise tickets, and
    // the same labels show both.
    const bool isTicket = !offer.Ticket.empty();
    CostImage->Initialize(offer.Ticket, isTicket ? ItemType::GachaTicket : ItemType::FreeOrb, CommonItemIcon::NoAmount,
                          true, true);
    NeededOrb->SetText(GetOrbCountText(offer.Cost));
    OwnedOrb->SetText(GetOrbCountText(offer.Owned));
    OwnedOrb->SetStyle(offer.CanDraw() ? "text-bold" : "number-short");
    DrawAbleCount->SetText(Format("{0:N0}回", offer.Possible));
    PurchaseComfirmText->SetText(offer.CanDraw() ? "※実行を押した後のキャンセルはできません。"
                                                 : "※オーブが不足しています。");
}

std::string GachaUIConfirmDialog::GetOrbCountText(int count) { return EtcHelper::CountText(count); }

// The dialog closes meanwhile. A second tap must not draw again.
void GachaUIConfirmDialog::Confirm()
{
    if (!_canDraw.Value()) return;
    _canDraw.Set(false);
    PlayMenuSFX(_drawType.DrawType == GachaDrawType::Ten ? MenuButtonType::Gacha_10 : MenuButtonType::Ok);
    // The dialog is hidden before listeners learn of the draw, so what they open in response
    // doesn't compete with it.
    SetActive(false);
    _confirmed.OnNext(_drawType);
}

}
