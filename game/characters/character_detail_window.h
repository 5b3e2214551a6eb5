#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "game/data/server/growth.h"
#include "game/data/user/user_character.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class GrowthBoardProgressView;
class HeroWords;
class SkillInformation;
class SpecialSkillCell;

// One of the player's characters in full: the figure, all values and skills, and the ways in which it can grow. What
// those do belongs to others, who listen here and tell with UpdateUI when something has changed.
class CharacterUIDetailWindow : public ExclusiveButtonBlockUI {
public:
    Stream<Unit> Open(const std::string& characterID);  // yields at once
    void UpdateUI(const std::string& characterID);
    void Close();
    void SetFigureVisible(bool isVisible) { SkeletalPosition->SetActive(isVisible); }  // when he stands elsewhere

    Stream<Unit> BackEvent() const { return _backEvent; }
    Stream<Unit> HomeEvent() const { return _homeEvent; }
    Stream<std::string> OnLevelUp() const { return _levelUp; }  // with the character's id, as below
    Stream<std::string> OnGrowthBoard() const { return _growthBoard; }

    struct Skill {
        std::string CharacterID;
        Server::StrengthenSkillType Type;
    };
    Stream<Skill> OnSkill() const { return _skill; }  // tapped, where the template lets it be

protected:
    void OnStart() override;

private:
    void BindSkill(const Ref<SkillInformation>& cell, Server::StrengthenSkillType type);
    void ShowValues(const UserCharacter& shown);
    void ShowExperience(const UserCharacter& shown);
    void ShowSkills(const UserCharacter& shown);
    void ShowFigure();

    Ref<Button> LevelUpButton, BackButton, HomeButton, VoicePlayButton, GrowthBoardButton;
    Ref<Label> NameText, LevelText, MaxLevelText, CPText, HPText, ATKText, DEFText, PlayerChangeCoolTimeText, EXPText,
        NextLevelEXPText;
    Ref<Slider> EXPSlider;
    Ref<Image> RankImage, AttributeIcon, CharacterNameBG, SkeletalCharacterEffect;
    std::vector<Ref<Entity>> EvolutionIcon;
    Ref<HeroWords> OwnWords;
    Ref<Entity> SkeletalPosition, LvUpBadge, GrowthBoardBadge;
    Ref<Orvane::GrowthBoardProgressView> GrowthBoardProgressView;
    Ref<SkillInformation> ActionSkillInformation;
    std::vector<Ref<SkillInformation>> PassiveSkillInformation;
    Ref<SpecialSkillCell> SpecialSkillInformation;

    std::string _characterId;
    Subject<Unit> _backEvent, _homeEvent;
    Subject<std::string> _levelUp, _growthBoard;
    Subject<Skill> _skill;
    Life _figure;
};

}
