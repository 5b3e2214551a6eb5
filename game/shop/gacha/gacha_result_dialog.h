#pragma once

#include "engine/rx/flow.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/shop/gacha/gacha_draws.h"
#include "game/shop/gacha/gacha_effect.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

namespace Models {
struct Character;
}

class GachaBallRarity;
class HeroWords;
class RewardCharacterNode;

// One who came. A bell hangs on the line until it opens and shows him: a new one says so, a known one brings his bell.
class GachaResultIcon : public UIBase {
public:
    void Initialize(const std::string& characterID, bool isDuplicated, const GachaResultHide& hide);

    Stream<Unit> Unmask();  // a bell that was painted
    Stream<Unit> Open();    // until he is to be seen
    void SkipAnimation();
    void ChangeRarity();  // the truth about the bell comes out

private:
    Ref<GachaBallRarity> BallRarity;
    Ref<RewardCharacterNode> CharacterNode;
    Ref<Entity> Glow;
    Ref<Entity> NewImage;
    Ref<Button> AwakeningStoneButton;
    Ref<Image> CharacterStoneImage;
    GachaResultHide _hide;
};

// Introduces somebody who is new.
class NewCharacterDialogDetail : public ExclusiveButtonBlockUI {
public:
    Flow<Unit> Introduce(std::string characterID);            // until the player goes on
    const Property<bool>& IsSeen() const { return _isSeen; }  // and may be left

protected:
    void OnCreate() override;

private:
    void Greet(const std::shared_ptr<const Models::Character>& character);
    void ShowFigure(const std::string& characterID);

    Ref<Button> EndButton;
    Ref<HeroWords> Greeting;
    Ref<Label> CharacterName;
    Ref<Image> AttributeImage, RarityImage;
    Ref<Entity> SSRParticles;
    Ref<Entity> SkeletalObjectParent;
    Ref<Entity> Fanfare;  // for the rarest
    Property<bool> _isSeen{true};
    SerialSubscription _figure;
};

// Who came: one after another, then all together.
class GachaResultDialog : public ExclusiveButtonBlockUI {
public:
    void Initialize(const DrawResultParameter& result, const GachaResults& hidden,
                    DrawStatus status);  // and shows itself

    Stream<DrawStatus> OnRollAgain() const { return _rollAgain; }
    Stream<Unit> CloseStream() const { return _closed; }

protected:
    void OnCreate() override;

private:
    void ShowPrice(const GachaOffer& offer);
    void Place(const DrawResultParameter& result, const GachaResults& hidden);
    Flow<Unit> ShowOneByOne();
    Flow<Unit> ShowRareOnes();  // that are still to come
    void ShowAll();
    void Close();

    Ref<Label> RibbonWords;
    std::vector<Ref<Entity>> Lines;
    Ref<Entity> AboutBells;  // what those get who are known
    Ref<Button> BackButton, RollAgain, ResultSkipButton;
    Ref<Label> RollWords, RollCost;
    Ref<Image> RollCostImage;
    Ref<NewCharacterDialogDetail> NewCharacterWindow;

    struct Arrival {
        Ref<GachaResultIcon> Icon;
        std::string CharacterID;
        bool IsNew;
    };
    std::vector<Arrival> _arrivals;
    std::size_t _next = 0;  // to be shown
    DrawStatus _latestDrawCount;
    bool _canRollAgain = false;
    SerialSubscription _sequence;
    Subject<DrawStatus> _rollAgain;
    Subject<Unit> _closed;
};

}
