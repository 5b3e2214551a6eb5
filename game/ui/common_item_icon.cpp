/*
 * Shows items by picture, amount and name. Picture and name are both chosen by type first, and
 * looked up in the item table by ID only for types without a case of their own. An icon also
 * decides how a touch explains the item: Initialize drops the binding of the item shown before and
 * makes at most one new one, for a tap or for a long press.
 */
#include "game/ui/common_item_icon.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/helpers/texts.h"
#include "game/data/models/item_catalogue.h"
#include "game/data/special_item_detail.h"
#include "game/ui/common_sprite.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/item_detail_dialog.h"

namespace Orvane {

FIELDS(CommonItemIcon, ItemAmountText, ItemIcon, ItemButton)
FIELDS(CommonItemText, ItemText)

namespace {

// Of what is counted without a row in the item table.
Sprite SpriteOf(ItemType type)
{
    // Free and paid orbs look alike, as do the two event passes. The empty sprite of the default
    // sends ShowItemIcon on to the item table.
    switch (type) {
        case ItemType::FreeOrb:
        case ItemType::PaidOrb:
            return CommonSprite::GetorbIcon();
        case ItemType::G:
            return CommonSprite::GetGoldIcon();
        case ItemType::LimitPoint:
            return CommonSprite::LimitPointIconSprite();
        case ItemType::TokenRecoverItem:
            return CommonSprite::TokenRecoverItemSprite();
        case ItemType::PassGold:
            return CommonSprite::GoldRankPassSprite();
        case ItemType::PassBlack:
            return CommonSprite::BlackAndGoldRankPassSprite();
        case ItemType::PassBlackOnly:
            return CommonSprite::BlackRankPassSprite();
        case ItemType::PassEvent:
        case ItemType::PassEventBoost:
            return CommonSprite::GetPassPointIcon(Models::SeasonPassType::Event);
        default:
            return {};
    }
}

}

void ShowItemIcon(const Ref<Image>& image, const std::string& itemID, ItemType type)
{
    if (const auto sprite = SpriteOf(type)) return ImageAsset::Set(image, sprite);
    ItemAssetLoader::LoadAndSetIcon(Models::FindItem(itemID), image);
}

void CommonItemIcon::ShowAmount(int amount)
{
    // Only -1 leaves the label empty: 0 is written as "x0" and 3 as "x3".
    ItemAmountText->SetText(amount == NoAmount ? "" : Format("x{0}", amount));
}

void CommonItemIcon::Initialize(const std::string& itemID, ItemType type, int amount, bool canShowDialog,
                                bool canLongTap)
{
    ShowAmount(amount);
    ShowItemIcon(ItemIcon, itemID, type);
    // This comes before the early return, or a cell whose new item has no dialog would still
    // explain the former one.
    _disposables.Clear();
    if (!canShowDialog || !EtcHelper::CanShowItemDialog(type)) return;
    // Holds copies of the ID and the type, as the tap comes long after this call. The dialog is
    // tied to the icon and not to _disposables, so showing another item in the cell doesn't cut it
    // off.
    const auto explain = [this, itemID, type] { ItemDetailDialog::ShowItem(itemID, type).Subscribe().AddTo(this); };
    if (canLongTap) {
        OnLongTapAsObservable(ItemButton, 1).Subscribe([explain](Unit) { explain(); }).AddTo(_disposables);
    } else {
        BindToOnClick(ItemButton, ButtonBlock(), MenuButtonType::None, explain).AddTo(_disposables);
    }
}

void CommonItemIcon::Initialize(Models::SeasonPassType passType, int amount, bool canShowDialog)
{
    ShowAmount(amount);
    _disposables.Clear();
    const auto explain = [this, passType](Unit) { ItemDetailDialog::ShowItem(passType).Subscribe().AddTo(this); };
    // A pass is explained by a long press alone, and CanShowItemDialog isn't asked.
    if (canShowDialog) OnLongTapAsObservable(ItemButton, 1).Subscribe(explain).AddTo(_disposables);
    ImageAsset::Set(ItemIcon, CommonSprite::GetPassPointIcon(passType));
}

std::string NameOfItem(const std::string& itemID, ItemType type)
{
    switch (type) {
        case ItemType::FreeOrb:
        case ItemType::PaidOrb:
            return SpecialItemDetail::OrbName();
        case ItemType::TokenRecoverItem:
            return SpecialItemDetail::TokenRecoverName();
        case ItemType::G:
            return SpecialItemDetail::GoldName();
        case ItemType::LimitPoint:
            return "鐘の音ポイント";
        default:
            // Passes have no case above, so their names too depend on a row in the table.
            const auto item = Models::FindItem(itemID);
            return item ? item->Name : "";
    }
}

void CommonItemText::ShowItem(const std::string& itemID, ItemType type, int amount, bool showAmount)
{
    Show(NameOfItem(itemID, type), amount, showAmount);
}

void CommonItemText::Show(const std::string& name, int amount, bool showAmount)
{
    // NoAmount means nothing special here and would come out as "x-1", so showAmount has to be
    // false for it.
    ItemText->SetText(showAmount ? Format("{0} x{1}", name, amount) : name);
}

}
