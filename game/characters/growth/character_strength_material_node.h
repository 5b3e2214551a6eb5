#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/models/item_catalogue.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// How many of an item are to be used: never fewer than none, never more than there are.
class MaterialItemConsumeCount {
public:
    MaterialItemConsumeCount(int value, int maxValue);

    const Property<int>& Value() const { return _value; }
    int Max() const { return _max; }
    void Add(int value);
    void Sub(int value);
    void SetMax(int maxValue);
    void Clear() { _value.Set(0); }

private:
    Property<int> _value{0};
    int _max = 0;
};

// One kind of item that gives experience, and how many of it the character gets.
class CharacterStrengthMaterialNode : public ScreenPart {
public:
    void Initialize(const std::string& itemID);
    void SetItemCount(int count);  // that the player has
    void SetItemConsumeCount(int count);
    void ResetConsumeCount() { _count.Clear(); }
    void SetEnableIncrement(bool isEnable) { _canIncrement.Set(isEnable); }

    const Models::MaterialItemPtr& Item() const { return _item; }
    int Count() const { return _count.Max(); }
    int ConsumeCount() const { return _count.Value().Value(); }
    int AddEXP() const { return _item ? ConsumeCount() * _item->Value : 0; }
    Stream<Unit> OnChange() const { return _count.Value().ToUnit(); }

    static std::string GetMaterialCountText(int count);

protected:
    void OnCreate() override;

private:
    Ref<Label> CountText, ConsumeCountText;
    Ref<Image> Card, MaterialImage;
    Ref<Button> Increment, Decrement;

    Models::MaterialItemPtr _item;
    MaterialItemConsumeCount _count{0, 0};
    Property<bool> _canIncrement{false};
};

}
