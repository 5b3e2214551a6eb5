#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/shop/gacha/gacha_draws.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class RewardCharacterNode;

// One who came: a new one says so, a known one brings a bell.
class GachaResultIcon : public UIBase {
public:
    void Initialize(const std::string& characterID, bool isDuplicated);

private:
    Ref<RewardCharacterNode> CharacterNode;
    Ref<Entity> Glow;
    Ref<Entity> NewImage;
    Ref<Button> AwakeningStoneButton;
    Ref<Image> CharacterStoneImage;
};

// Introduces somebody who is new.
class NewCharacterDialogDetail : public ExclusiveButtonBlockUI {
public:
    Stream<Unit> Introduce(const std::string& characterID);  // until the player goes on

private:
    void ShowFigure(const std::string& characterID);

    Ref<Button> EndButton;
    Ref<Label> CharacterName;
    Ref<Image> AttributeImage, RarityImage;
    Ref<Entity> SSRParticles;
    Ref<Entity> SkeletalObjectParent;
    SerialSubscription _figure;
};

// Who came: one after another, then all together.
class GachaResultDialog : public ExclusiveButtonBlockUI {
public:
    void Initialize(const DrawResultParameter& result, DrawStatus status);  // and shows itself

    Stream<DrawStatus> OnRollAgain() const { return _rollAgain; }
    Stream<Unit> CloseStream() const { return _closed; }

protected:
    void OnCreate() override;

private:
    void Place(const DrawResultParameter& result);
    Flow<Unit> ShowOneByOne();
    void ShowAll();
    void Close();

    Ref<Label> RibbonWords;
    std::vector<Ref<Entity>> Lines;
    Ref<Button> BackButton, RollAgain, ResultSkipButton;
    Ref<Label> RollWords;
    Ref<NewCharacterDialogDetail> NewCharacterWindow;

    struct Arrival {
        Ref<Entity> Icon;
        std::string CharacterID;
        bool IsNew;
    };
    std::vector<Arrival> _arrivals;
    DrawStatus _latestDrawCount;
    bool _canOneMore = false;
    SerialSubscription _sequence;
    Subject<DrawStatus> _rollAgain;
    Subject<Unit> _closed;
};

}
