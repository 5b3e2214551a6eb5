/*
 * Lets the player choose how many of one item to use. The counter keeps the choice between none
 * and the number held, and its changes drive the row's look and the Decrement button, while the
 * owner of the row decides whether Increment works. The number held must be set before a choice
 * is, since the choice is capped by it.
 */
#include "game/characters/growth/character_strength_material_node.h"

#include <algorithm>

#include "engine/core/exception.h"
#include "engine/ui/button.h"
#include "game/data/helpers/texts.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/item_detail_dialog.h"

namespace Orvane {

FIELDS(CharacterStrengthMaterialNode, Card, CountText, ConsumeCountText, MaterialImage, Increment, Decrement)

MaterialItemConsumeCount::MaterialItemConsumeCount(int value, int maxValue)
{
    if (maxValue < value) throw ArgumentException("MaxよりValueが大きい");
    SetMax(maxValue);
    _value.Set(value);
}

void MaterialItemConsumeCount::Add(int value)
{
    if (value < 0) throw ArgumentException("加算値がマイナス");
    // Compares with the room that is left and not with the sum, which could overflow. With 8 of 10
    // chosen, adding 5 exceeds the room of 2 and gives 10.
    _value.Set(value > _max - _value.Value() ? _max : _value.Value() + value);
}

void MaterialItemConsumeCount::Sub(int value)
{
    if (value < 0) throw ArgumentException("減算値がマイナス");
    // Taking 5 from 3 leaves 0.
    _value.Set(std::max(_value.Value() - value, 0));
}

void MaterialItemConsumeCount::SetMax(int maxValue)
{
    if (maxValue < 0) throw ArgumentException("最大値がマイナス");
    _max = maxValue;
    // A lower maximum pulls the choice down with it: 7 chosen with a new maximum of 4 become 4.
    _value.Set(std::min(_value.Value(), maxValue));
}

void CharacterStrengthMaterialNode::OnCreate()
{
    Bind(Increment, _canIncrement, MenuButtonType::Common, [this] { _count.Add(1); });
    const auto isAnyChosen = _count.Value().Map([](int count) { return count > 0; });
    Bind(Decrement, isAnyChosen, MenuButtonType::Return, [this] { _count.Sub(1); });
    OnLongTapAsObservable(Increment, 1)
        .FlatMap([this](Unit) { return ItemDetailDialog::ShowItem(_item->ID, _item->Type); })
        .Subscribe()
        .AddTo(this);
    _count.Value()
        .Subscribe([this](int count) {
            Card->SetStyle(count > 0 ? "special" : "row");
            ConsumeCountText->SetText(count);
            ConsumeCountText->Self().SetActive(count > 0);
        })
        .AddTo(this);
}

void CharacterStrengthMaterialNode::Initialize(const std::string& itemID)
{
    _item = Models::FindItem(itemID);
    ItemAssetLoader::LoadAndSetIcon(_item, MaterialImage);
}

void CharacterStrengthMaterialNode::SetItemCount(int count)
{
    _count.SetMax(count);
    CountText->SetText("手もち" + GetMaterialCountText(count));
    // With none in hand there is nothing to choose, so both buttons go.
    for (const auto& button : {Increment, Decrement}) button->Self().SetActive(count > 0);
}

void CharacterStrengthMaterialNode::SetItemConsumeCount(int count)
{
    // Clearing first makes this a new choice and not an addition; Add then caps it at the number
    // held.
    _count.Clear();
    _count.Add(count);
}

std::string CharacterStrengthMaterialNode::GetMaterialCountText(int count) { return EtcHelper::CountText(count); }

}
