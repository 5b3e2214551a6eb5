#pragma once

#include "engine/ui/label.h"
#include "engine/ui/paper_figure.h"
#include "engine/ui/slider.h"
#include "game/data/user/user_character.h"
#include "game/rules/levels.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class CharacterStrengthMaterialNode;

// One of the player's characters eats items and rises in its level. What that will change and cost is shown before it
// is paid. The window stays open for the next helping.
class CharacterStrengthenDialog : public ExclusiveButtonBlockUI {
public:
    static constexpr int Character_Max_LV = Rules::MaxLevel(Rules::MaxEvolution);

    Stream<Unit> Open(const std::string& characterID);  // yields at once, or when the player has read why it can't
    void Close();
    Stream<std::string> OnUpdateCharacter() const { return _onUpdateCharacter; }
    Stream<Unit> HomeEvent() const { return _homeEvent; }

protected:
    void OnCreate() override;

private:
    const UserCharacter& Eater() const { return *_character; }
    int AddEXP() const;
    Rules::Growth GrownBy(int experience) const;  // and no further than he can now
    bool CanPay(int cost) const;

    void ShowOwned();
    void ShowPreview();
    void ShowExperience(const Rules::Growth& grown);
    void AllowMore(const Rules::Growth& grown);
    void ResetCounts();
    void ChooseItems();

    Flow<Unit> Strengthen();
    Flow<Unit> Feed();
    Flow<Unit> Celebrate(int level);
    void ShowGrowth(const UserCharacter& before);

    std::vector<Ref<CharacterStrengthMaterialNode>> CharacterStrengthMaterialList;
    Ref<Button> OkButton, AutoSelectButton, CloseButton, HomeButton, ResetButton;
    Ref<Label> NameText, DefaultLevelText, LevelUpText, AfterGoldText, CostText, RestText, EXPText;
    Ref<Label> DefalutHPText, HPUPText, DefalutATKText, ATKUPText, DefalutDEFText, DEFUPText;
    Ref<Slider> EXPSlider;
    Ref<PaperFigure> CharacterFigure;
    Ref<Entity> LevelUpEffect, LevelMaxEffect, CanEvolveImage, NothingToEat;
    Ref<Entity> Flight, BiteTemplate;  // what is on its way to his mouth

    OwnedCharacter _character;
    Property<bool> _canStrengthen{false};
    Subject<std::string> _onUpdateCharacter;
    Subject<Unit> _homeEvent;
};

}
