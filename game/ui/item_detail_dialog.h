#pragma once

#include "engine/ui/label.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class CommonItemIcon;
enum class ItemType : std::int32_t;

namespace Models {
enum class SeasonPassType : std::int32_t;
}

// Explains an item in a small window, which goes when the player closes it. The streams yield when it is there.
class ItemDetailDialog : public DialogBase {
public:
    static Stream<Unit> ShowItem(const std::string& itemID, ItemType type);
    static Stream<Unit> ShowItem(Models::SeasonPassType passType);  // the points of a pass

protected:
    void OnEnable() override { OpenAnimation(); }

private:
    struct Content {
        std::string Name;
        std::string Description;
        Function<void(CommonItemIcon&)> ShowIcon;
    };
    static Stream<Unit> Show(Content content);
    void Fill(const Content& content);

    Ref<CommonItemIcon> ItemIcon;
    Ref<Label> ItemName;
    Ref<Label> ItemDescription;
    Ref<Button> CloseButton;
    Ref<Button> Close;  // all around the window
};

}
