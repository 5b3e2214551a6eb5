#pragma once

#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "game/data/game_config.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

struct UserCharacter;

// Which characters a list shows. The toggles themselves are what was chosen; a group without any lets all through.
struct CharacterFilter {
    std::vector<Ref<Toggle>> AttributeToggle;  // by the attribute's number
    std::vector<Ref<Toggle>> RarityToggle;     // from R on
    std::vector<Ref<Toggle>> EvolutionToggle;  // from none on

    bool IsSelectedCharacter(const UserCharacter& character) const;
    bool IsSelectedFilter() const;  // it leaves somebody out, or could
    void Reset() const;
};

// A button of which one in a row is chosen. It answers as soon as the finger comes down.
class SelectSortButton : public UIBase {
public:
    Stream<Unit> OnClickEvent() const { return _clicked; }
    void SetSelect(bool isSelected) const;
    void SetText(const std::string& text) const;

protected:
    void OnStart() override;

private:
    Ref<Button> SelfButton;
    Ref<engine::Label> ButtonText;
    Subject<Unit> _clicked;
};

// Sorts at once, and filters when the player confirms.
class CharacterFilterDialog : public DialogBase {
public:
    const CharacterFilter& CurrentFilter() const { return _filter; }
    Stream<Unit> OnSet() const { return _set; }
    Stream<GameConfig::SortType> OnSort() const { return _sort; }
    void ShowSort(GameConfig::SortType type) const;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    std::vector<Ref<Toggle>> AttributeToggle, RarityToggle, EvolutionToggle;
    std::vector<Ref<SelectSortButton>> SortButtons;
    std::vector<GameConfig::SortType> SortTypes{GameConfig::SortType::LV,  GameConfig::SortType::Rarity,
                                                GameConfig::SortType::CP,  GameConfig::SortType::HP,
                                                GameConfig::SortType::ATK, GameConfig::SortType::DEF};
    Ref<Button> CloseButton, CancelButton, Set;

    CharacterFilter _filter;
    Subject<GameConfig::SortType> _sort;
    Subject<Unit> _set;
};

}
