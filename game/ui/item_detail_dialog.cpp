#include "game/ui/item_detail_dialog.h"

#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "game/data/master_types.h"
#include "game/data/models/item_catalogue.h"
#include "game/data/special_item_detail.h"
#include "game/sound/sound_player.h"
#include "game/ui/common_item_icon.h"
#include "game/ui/orvane_loading.h"

namespace Orvane {

FIELDS(ItemDetailDialog, BASE(DialogBase), ItemIcon, ItemName, ItemDescription, CloseButton, Close)

Stream<Unit> ItemDetailDialog::ShowItem(const std::string& itemID, ItemType type)
{
    SoundPlayer::Instance().PlaySFX("se_menu_window_open");
    const auto special = [type](const std::string& name, const std::string& description) {
        return Show({name, description, [type](CommonItemIcon& icon) {
                         icon.Initialize("", type, CommonItemIcon::NoAmount, false, true);
                     }});
    };
    using Texts = SpecialItemDetail;
    switch (type) {
        case ItemType::FreeOrb:
        case ItemType::PaidOrb:
            return special(Texts::OrbName(), Texts::OrbDesctiptions());
        case ItemType::TokenRecoverItem:
            return special(Texts::TokenRecoverName(), Texts::TokenRecoverDescription());
        case ItemType::G:
            return special(Texts::GoldName(), Texts::GDescription());
        default:
            break;
    }
    const auto item = Models::FindItem(itemID);
    if (!item) return Throw<Unit>(KeyNotFoundException("there is no item \"" + itemID + "\" to explain"));
    return Show({item->Name, item->Discription, [item](CommonItemIcon& icon) {
                     icon.Initialize(item->ID, item->Type, CommonItemIcon::NoAmount, false, true);
                 }});
}

Stream<Unit> ItemDetailDialog::ShowItem(Models::SeasonPassType passType)
{
    return OrvaneLoading::OrvaneWaitForCompleted([passType] {
        return Show({SpecialItemDetail::GetPassPointName(), SpecialItemDetail::GetPassPointDesscription(),
                     [passType](CommonItemIcon& icon) { icon.Initialize(passType, CommonItemIcon::NoAmount, false); }});
    });
}

Stream<Unit> ItemDetailDialog::Show(Content content)
{
    return TemplateFactory::CloneAsync<ItemDetailDialog>("Templates/UI/ItemDetails")
        .Map([content](const Ref<ItemDetailDialog>& dialog) { dialog->Fill(content); });
}

void ItemDetailDialog::Fill(const Content& content)
{
    content.ShowIcon(*ItemIcon);
    ItemName->SetText(content.Name);
    ItemDescription->SetText(content.Description);
    for (const auto& button : {CloseButton, Close}) {
        Bind(button, MenuButtonType::CloseWindow, [this] { Destroy(); });
    }
}

}
