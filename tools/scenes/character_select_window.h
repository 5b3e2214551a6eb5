#pragma once

#include <map>

#include "tools/scenes/character_select_node.h"

namespace Orvane {

// One of a party's three: who it is, and how strong. Windows that are linked never hold the same character: whoever
// picks another's gives his own for it.
class CharacterSelectWindow : public BrindleBehaviour {
public:
    void CreateSelection(const std::vector<std::string>& ids, const std::string& filstID);
    void LinkOtherSelections(const std::vector<Ref<CharacterSelectWindow>>& others);
    void SetID(const std::string& nextID);

    const std::string& CurrentCharacterID() const { return _currentCharacterID; }
    int CurrentLV() const { return _levels[0]; }
    int CurrentActionLV() const { return _levels[1]; }
    int CurrentPassive1LV() const { return _levels[2]; }
    int CurrentPassive2LV() const { return _levels[3]; }
    int CurrentPassive3LV() const { return _levels[4]; }
    int CurrentEvolutionCount() const { return _levels[5]; }

private:
    void Show(const std::string& characterID);
    void BindLevel(std::size_t place, const Ref<engine::Label>& text, const Ref<engine::Button>& up,
                   const Ref<engine::Button>& down);

    Ref<Entity> CharacterSelect;  // the template of a button
    Ref<Entity> Parent;
    Ref<engine::Label> CharacterText, LVText, ActionLVText, Passive1LVText, Passive2LVText, Passive3LVText,
        EvolutionCountText;
    Ref<engine::Button> LVup, LVdown, ActionSkillLVup, ActionSkillLVdown, PassiveSkill1LVup, PassiveSkill1LVdown,
        PassiveSkill2LVup, PassiveSkill2LVdown, PassiveSkill3LVup, PassiveSkill3LVdown, EvolutionCountup,
        EvolutionCountdown;

    std::string _currentCharacterID;
    int _levels[6] = {1, 1, 1, 1, 1, 0};
    std::map<std::string, Ref<CharacterSelectNode>> _characterSelects;
    std::vector<Ref<CharacterSelectWindow>> _others;
};

}
