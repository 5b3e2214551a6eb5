#pragma once

#include "engine/ui/label.h"
#include "engine/ui/list_view.h"
#include "engine/ui/scroll_view.h"
#include "game/characters/character_sort_bar.h"
#include "game/characters/event_bonus.h"

namespace Orvane {

class CharacterNode;
class SkillInformation;
class SpecialSkillCell;

// Exchanges one member of the current party: who stands there now, who would come, and all who could. Whoever stands at
// another place already changes places. The screen that opens it saves the party.
class PartyEdit : public ExclusiveButtonBlockUI {
public:
    using PartyMemberPosition = GameConfig::PartyMemberPosition;

    void SetVisible(bool isVisible, PartyMemberPosition position = {});

    // What a long press on somebody opens; without one it only tells about him. Whoever changes him there refreshes.
    void SetDetail(Function<Stream<Unit>(const std::string& characterID)> open) { _openDetail = std::move(open); }
    void Refresh();
    void SetBonus(BonusEvent bonus) { _bonus = bonus; }
    Stream<Unit> BackEvent() const { return _backEvent; }  // it has closed
    Stream<Unit> OnTappedHomeButton() const { return _tappedHomeButton; }

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void BindDetails();
    OwnedCharacter Present() const;  // none at a free place
    bool IsChange() const;           // somebody else is chosen
    void ShowPresent();
    Stream<Unit> OpenDetail(const std::string& characterID) const;
    void ShowList();
    void Adopt(const Ref<CharacterNode>& node);
    void Choose(const std::string& id);
    void ShowChoice();
    void ShowPower(const OwnedCharacter& present, const OwnedCharacter& chosen);
    void ShowSkills(const OwnedCharacter& character);
    Stream<Unit> Apply();

    Ref<CharacterSortBar> SortBar;
    Ref<ScrollView> Scroll;
    Ref<ListView> Content;
    Ref<CharacterNode> BeforeEditCharacter, AfterEditCharacter;
    Ref<Label> BeforeCPText, AfterCPText;
    Ref<Label> SkillTitleText, SpecialSkillTitleText;
    Ref<Entity> WalletInfomation;
    Ref<Button> BackButton, HomeButton, OkButton, CancelButton, AfterEditCharacterButton;
    Ref<SkillInformation> ActionSkillInformation;
    std::vector<Ref<SkillInformation>> PassiveSkillInformation;
    Ref<Orvane::SpecialSkillCell> SpecialSkillCell;

    PartyMemberPosition _partyMemberPosition = PartyMemberPosition::Main;
    std::string _chosen;
    BonusEvent _bonus = BonusEvent::Selected;
    Function<Stream<Unit>(const std::string&)> _openDetail;
    std::vector<Ref<CharacterNode>> _characterNodes;  // which are lent from one character to the next
    Subject<Unit> _backEvent;
    Subject<Unit> _tappedHomeButton;
};

}
