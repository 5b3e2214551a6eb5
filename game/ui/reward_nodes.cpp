/*
 * Fills the cells of rewards and turns touches on them into events or dialogs. Initialize may run
 * again on the same cell: it first clears the subscriptions of the former content, so that a tap
 * reports just the present id. A tap goes out through _tapEvent to the listeners of OnTap, while a
 * long press opens the detail dialog directly from here.
 */
#include "game/ui/reward_nodes.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/helpers/texts.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/ui/character_detail_dialog.h"
#include "game/ui/character_face.h"
#include "game/ui/common_item_icon.h"
#include "game/ui/item_detail_dialog.h"

namespace Orvane {

FIELDS(RewardCharacterNode, RewardButton, Face)
FIELDS(RewardItemNode, RewardButton, ItemIcon, Count)

void RewardCharacterNode::Initialize(const std::string& characterID, bool isFromGacha)
{
    _disposable.Clear();
    Face->Show(MasterLoader::GetMaster<Models::Character>(characterID), 1, 0);
    BindToOnClick(RewardButton, ButtonBlock(), MenuButtonType::Common, [this, characterID] {
        _tapEvent.OnNext(characterID);
    }).AddTo(_disposable);
    const auto status = isFromGacha ? CharacterDetailStatus::Lv1 : CharacterDetailStatus::Max;
    OnLongTapAsObservable(RewardButton, 1)
        .Subscribe([this, characterID, status](Unit) {
            CharacterDetailDialog::ShowCharacter(characterID, status).Subscribe().AddTo(this);
        })
        .AddTo(_disposable);
}

void RewardItemNode::Initialize(const std::string& itemID, ItemType type, int count, bool isRewardDialog)
{
    _disposable.Clear();
    const bool isExplained = EtcHelper::CanShowItemDialog(type);
    // A type without an item dialog gets no icon here and no long press below. Its count is still
    // written, and its tap is still bound outside a reward dialog.
    if (isExplained) ShowItemIcon(ItemIcon, itemID, type);
    Count->SetText(Format("x{0}", count));
    if (!isRewardDialog) {
        BindToOnClick(RewardButton, ButtonBlock(), MenuButtonType::Common, [this, itemID] {
            _tapEvent.OnNext(itemID);
        }).AddTo(_disposable);
    }
    if (!isExplained) return;
    OnLongTapAsObservable(RewardButton, 1)
        .Subscribe([this, itemID, type](Unit) { ItemDetailDialog::ShowItem(itemID, type).Subscribe().AddTo(this); })
        .AddTo(_disposable);
}

void RewardItemNode::OnBGColorWhite() { RewardButton->SetEnabled(false); }

}
