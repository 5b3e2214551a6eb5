#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/data/user/user_character.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class HeroWords;
class SkillInformation;
class SpecialSkillCell;

ENUM(CharacterDetailStatus, Lv1 = 0, Max = 1, HasCharacter = 2)

// The character as it is when it is new, fully grown, or as the player has it.
UserCharacter CharacterInStatus(const std::shared_ptr<const Models::Character>& character,
                                CharacterDetailStatus status);

// Shows a character as a card: its figure, its values and its skills. It goes when the player closes it.
class CharacterDetailDialog : public DialogBase {
public:
    static Stream<Unit> ShowCharacter(const std::string& characterID,
                                      CharacterDetailStatus status);  // when it is there

protected:
    void OnEnable() override { OpenAnimation(); }

private:
    void Fill(const UserCharacter& shown, bool isFullyGrown);
    void ShowSkills(const UserCharacter& shown);
    void ShowFigure(const std::string& characterID);
    void PlayAnimation();

    Ref<Entity> SkeletalPosition;
    Ref<HeroWords> OwnWords;
    Ref<Image> RarityImage;
    Ref<Image> AttributeImage;
    Ref<Label> CharacterNameText;
    Ref<Label> CPText;
    Ref<Label> HPText;
    Ref<Label> ATKText;
    Ref<Label> DEFText;
    Ref<SkillInformation> ActionSkill;
    std::vector<Ref<SkillInformation>> PassiveSkill;
    Ref<SpecialSkillCell> SpecialSkillInformation;
    Ref<Entity> RootSpecialSkill;
    Ref<Entity> MaxStatusText;
    Ref<Image> SkeletalCharacterEffect;
    Ref<Image> CharacterNameBG;
    Ref<Button> Close;
    Ref<Button> VoicePlayButton;
    Ref<Button> AnimationButton;

    Ref<Entity> SpawnedSkeletal;
    bool _playingAnimation = false;
};

}
