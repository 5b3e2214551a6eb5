/*
 * Fills a window with one button per character ID and with steppers for six levels, which the
 * getters in the header read out. A click runs through SetID, which first hands the window's
 * present character to a linked window that holds the wanted one, then takes the wanted one itself
 * through Show. CreateSelection makes the buttons and writes every label, so it has to run before
 * the window is of use; links may be added before or after it.
 */
#include "tools/scenes/character_select_window.h"

#include "engine/core/text.h"
#include "framework/assets/template_factory.h"

namespace Orvane {

FIELDS(CharacterSelectNode, SelectButton, BackImage, CharacterID, SelectedColor, DefaultColor)
FIELDS(CharacterSelectWindow, CharacterSelect, Parent, CharacterText, LVText, ActionLVText, Passive1LVText,
       Passive2LVText, Passive3LVText, EvolutionCountText, LVup, LVdown, ActionSkillLVup, ActionSkillLVdown,
       PassiveSkill1LVup, PassiveSkill1LVdown, PassiveSkill2LVup, PassiveSkill2LVdown, PassiveSkill3LVup,
       PassiveSkill3LVdown, EvolutionCountup, EvolutionCountdown)

namespace {

struct Range {
    const char* text;
    int least;
    int most;
};
// In the order of _levels, as BindLevel uses one place for both. The starting values in the header
// are the least ones: 1 for the levels, 0 for the evolution count.
constexpr Range ranges[] = {{"キャラ LV : {0}", 1, 30},    {"アクション LV : {0}", 1, 7}, {"パッシブ 1 LV : {0}", 1, 7},
                            {"パッシブ 2 LV : {0}", 1, 7}, {"パッシブ 3 LV : {0}", 1, 7}, {"進化回数 : {0}", 0, 2}};

}

void CharacterSelectWindow::CreateSelection(const std::vector<std::string>& ids, const std::string& filstID)
{
    for (const auto& id : ids) {
        const auto node = TemplateFactory::Clone<CharacterSelectNode>(*CharacterSelect, {.parent = Parent.Get()});
        node->SetCharacter(id);
        node->OnClickAsObservable().Subscribe([this](const std::string& clicked) { SetID(clicked); }).AddTo(this);
        _characterSelects[id] = node;
    }
    // Show and not SetID: the first character is set without a swap, even between windows that are
    // linked already.
    Show(filstID);
    BindLevel(0, LVText, LVup, LVdown);
    BindLevel(1, ActionLVText, ActionSkillLVup, ActionSkillLVdown);
    BindLevel(2, Passive1LVText, PassiveSkill1LVup, PassiveSkill1LVdown);
    BindLevel(3, Passive2LVText, PassiveSkill2LVup, PassiveSkill2LVdown);
    BindLevel(4, Passive3LVText, PassiveSkill3LVup, PassiveSkill3LVdown);
    BindLevel(5, EvolutionCountText, EvolutionCountup, EvolutionCountdown);
}

void CharacterSelectWindow::BindLevel(std::size_t place, const Ref<engine::Label>& text, const Ref<engine::Button>& up,
                                      const Ref<engine::Button>& down)
{
    // Both handlers keep a copy, as they outlive this call. At LV 30 a step of 1 gives 31, which
    // clamp takes back to 30.
    const auto step = [this, place, text](int by) {
        const auto& range = ranges[place];
        _levels[place] = std::clamp(_levels[place] + by, range.least, range.most);
        text->SetText(engine::Format(range.text, _levels[place]));
    };
    // A step of nothing, only to write the label at the start.
    step(0);
    up->OnClick().Subscribe([step](engine::Unit) { step(1); }).AddTo(this);
    down->OnClick().Subscribe([step](engine::Unit) { step(-1); }).AddTo(this);
}

void CharacterSelectWindow::LinkOtherSelections(const std::vector<Ref<CharacterSelectWindow>>& others)
{
    _others.insert(_others.end(), others.begin(), others.end());
}

void CharacterSelectWindow::SetID(const std::string& nextID)
{
    // Has to come before Show(nextID), which overwrites the ID that is given away. With A here and
    // B there, picking B leaves B here and A there.
    for (const auto& other : _others) {
        if (other->_currentCharacterID == nextID) other->Show(_currentCharacterID);
    }
    Show(nextID);
}

void CharacterSelectWindow::Show(const std::string& characterID)
{
    const auto nodeOf = [this](const std::string& id) {
        const auto found = _characterSelects.find(id);
        return found == _characterSelects.end() ? Ref<CharacterSelectNode>() : found->second;
    };
    // Deselect comes first, so that picking the present character again leaves it marked. An ID
    // without a button marks nothing, but is still taken over and written.
    if (const auto before = nodeOf(_currentCharacterID)) before->Deselect();
    if (const auto now = nodeOf(characterID)) now->Select();
    _currentCharacterID = characterID;
    CharacterText->SetText("キャラ ID : " + characterID);
}

}
