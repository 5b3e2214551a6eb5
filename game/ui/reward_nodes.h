#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class CharacterFace;
enum class ItemType : std::int32_t;

// A character as a reward. A long press shows it in full: from a gacha as it comes, from elsewhere as it can become.
class RewardCharacterNode : public ExclusiveButtonBlockUI {
public:
    void Initialize(const std::string& characterID, bool isFromGacha);
    Stream<std::string> OnTap() const { return _tapEvent; }  // with the character's id

private:
    Ref<Button> RewardButton;
    Ref<CharacterFace> Face;
    Subject<std::string> _tapEvent;
    Life _disposable;  // of what is shown now
};

// An item as a reward. A long press explains it.
class RewardItemNode : public ExclusiveButtonBlockUI {
public:
    void Initialize(const std::string& itemID, ItemType type, int count,
                    bool isRewardDialog);                    // there a tap does nothing
    Stream<std::string> OnTap() const { return _tapEvent; }  // with the item's id
    void OnBGColorWhite();                                   // it is no button any more; called by nobody yet

private:
    Ref<Button> RewardButton;
    Ref<Image> ItemIcon;
    Ref<Label> Count;
    Subject<std::string> _tapEvent;
    Life _disposable;  // of what is shown now
};

}
