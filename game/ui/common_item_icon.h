#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/item.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

namespace Models {
enum class SeasonPassType : std::int32_t;
}

// Puts the icon of an item into an image. What has none leaves it as it is.
void ShowItemIcon(const Ref<Image>& image, const std::string& itemID, ItemType type);

std::string NameOfItem(const std::string& itemID, ItemType type);  // empty for what has none

// An item with its amount, wherever one is shown. A tap, or a long press instead, explains it. Cells show one item
// after another with the same icon.
class CommonItemIcon : public ExclusiveButtonBlockUI {
public:
    static constexpr int NoAmount = -1;

    // The id counts only for what has a row in the item table.
    void Initialize(const std::string& itemID, ItemType type, int amount, bool canShowDialog, bool canLongTap);
    void Initialize(Models::SeasonPassType passType, int amount, bool canShowDialog = true);  // points of a pass

private:
    void ShowAmount(int amount);

    Ref<Label> ItemAmountText;
    Ref<Image> ItemIcon;
    Ref<Button> ItemButton;
    Life _disposables;  // of what is shown now
};

// "オーブ x300"
class CommonItemText : public UIBase {
public:
    void ShowItem(const std::string& itemID, ItemType type, int amount, bool showAmount);
    void Show(const std::string& name, int amount, bool showAmount);

private:
    Ref<Label> ItemText;
};

}
