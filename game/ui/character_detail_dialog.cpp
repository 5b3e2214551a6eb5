/*
 * Loads a character's data, works out its values for the wanted status and puts them on a card
 * cloned from a template. ShowCharacter yields once the card is filled, not when it closes. The
 * figure is loaded separately and may appear later, so whatever uses it has to check that it is
 * there.
 */
#include "game/ui/character_detail_dialog.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "game/data/helpers/streams.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/data/models/growth_board.h"
#include "game/motions/skeleton_graphic_animation_controller.h"
#include "game/sound/character_voice.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/ui/common_sprite.h"
#include "game/ui/hero_words.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/skill_cells.h"

namespace Orvane {

FIELDS(CharacterDetailDialog, BASE(DialogBase), SkeletalPosition, OwnWords, RarityImage, AttributeImage,
       CharacterNameText, CPText, HPText, ATKText, DEFText, ActionSkill, PassiveSkill, SpecialSkillInformation,
       RootSpecialSkill, MaxStatusText, SkeletalCharacterEffect, CharacterNameBG, Close, VoicePlayButton,
       AnimationButton)

namespace {

UserCharacter FullyGrown(const std::shared_ptr<const Models::Character>& character)
{
    constexpr int maxSkillLV = 7;
    UserCharacter grown(character);
    grown.Evolution = gv::Max_Evolve;
    // Asked after Evolution is set, so that GetMaxLV sees the final stage.
    grown.LV = grown.GetMaxLV();
    grown.ActionLV = maxSkillLV;
    grown.PassiveLV.assign(3, maxSkillLV);
    // The highest level is the number of skills in the first entry, so five skills give level 5.
    // The list must have at least one entry.
    grown.BossLV = static_cast<int>(character->effectiveSkillData[0].Skills.size());
    grown.ActionSkillCT = character->ActionCT;
    // Both the skills and the board panels shorten the wait. From 10, two skills with 1 each and a
    // panel with 3 leave 5.
    for (const auto& skill : character->SkillActionData) grown.ActionSkillCT -= skill->CoolTime;

    const auto boards = MasterLoader::GetMaster<Models::CharacterGrowthBoard>("CGBCatalogue");
    for (const auto& panel :
         boards ? boards->GetCharacterPanel(character->ID) : std::vector<Models::PanelDetailPtr>()) {
        // Without a catalogue the list is empty and the bonuses stay as they were. Rewards of
        // other types don't touch the values.
        for (const auto& reward : panel->GetRewards()) {
            using Type = Models::GrowthBoardRewardType;
            if (reward.Type == Type::HpUp) grown.BonusHP += reward.Value;
            if (reward.Type == Type::AttackUp) grown.BonusATK += reward.Value;
            if (reward.Type == Type::DefenseUp) grown.BonusDEF += reward.Value;
            if (reward.Type == Type::ActionSkillCTDown) grown.ActionSkillCT -= reward.Value;
        }
    }
    // The reductions together may exceed the character's own time, and a wait can't be negative.
    grown.ActionSkillCT = std::max(grown.ActionSkillCT, 0);
    return grown;
}

}

UserCharacter CharacterInStatus(const std::shared_ptr<const Models::Character>& character, CharacterDetailStatus status)
{
    // The player must own the character, as the result is dereferenced unchecked. The caller gets
    // a copy and can't change the player's own through it.
    if (status == CharacterDetailStatus::HasCharacter) return *gv::Instance().GetUserCharacter(character->ID);
    if (status == CharacterDetailStatus::Max) return FullyGrown(character);
    UserCharacter fresh(character);
    fresh.ActionSkillCT = character->ActionCT;
    return fresh;
}

Stream<Unit> CharacterDetailDialog::ShowCharacter(const std::string& characterID, CharacterDetailStatus status)
{
    // The lookup waits for a subscriber and is done anew for each.
    return engine::Defer([=] {
        const auto character = MasterLoader::GetMaster<Models::Character>(characterID);
        if (!character) throw KeyNotFoundException("there is no character \"" + characterID + "\" to show");
        // Taken before the template loads, so the card shows the values of this moment.
        const auto shown = CharacterInStatus(character, status);
        return TemplateFactory::CloneAsync<CharacterDetailDialog>("Templates/UI/CharacterDetails")
            .Map([=](const Ref<CharacterDetailDialog>& dialog) {
                SoundPlayer::Instance().PlaySFX("se_menu_window_open");
                dialog->Fill(shown, status == CharacterDetailStatus::Max);
            });
    });
}

void CharacterDetailDialog::Fill(const UserCharacter& shown, bool isFullyGrown)
{
    const auto character = shown.Character();
    MaxStatusText->SetActive(isFullyGrown);
    CharacterNameText->SetText(character->Name);
    CPText->SetText(FormatNumber(shown.CP(), "N0"));
    HPText->SetText(FormatNumber(shown.ModifiedTotalHP(), "N0"));
    ATKText->SetText(FormatNumber(shown.ModifiedTotalATK(), "N0"));
    DEFText->SetText(FormatNumber(shown.ModifiedTotalDEF(), "N0"));
    ShowSkills(shown);

    CharacterNameBG->SetPicture(CommonSprite::GetCharacterNameBG(character->Attributes));
    // Rarity counts from 1 and the icons from 0, so rarity 5 takes icon 4.
    RarityImage->SetPicture(CommonSprite::GetRarityIcon(character->Rarity - 1));
    AttributeImage->SetPicture(CommonSprite::GetAttributeIcon(character->Attributes));
    const auto effect =
        CommonSprite::GetCharacterEffectBG(static_cast<Rarity>(character->Rarity), character->Attributes);
    SkeletalCharacterEffect->SetPicture(effect);
    // Some characters may have no effect picture, and then its object is hidden.
    SkeletalCharacterEffect->Self().SetActive(bool(effect));
    ShowFigure(character->ID);

    const CharacterVoice voice(character);
    VoicePlayButton->Self().SetActive(voice.ExistsCharacterTapVoice());
    // No menu sound here, as it would play over the voice. The lambda keeps its own copies of the
    // voice and the ID, since Fill has returned by the time of a click.
    Bind(VoicePlayButton, MenuButtonType::None, [this, voice, id = character->ID] {
        voice.PlayTapCharacterVoice();
        OwnWords->SayBriefly(id);
    });
    Bind(Close, MenuButtonType::CloseWindow, [this] { Destroy(); });
    // Doesn't go through Bind: PlayAnimation turns away repeated clicks by its own flag.
    AnimationButton->OnClick().Subscribe([this](Unit) { PlayAnimation(); }).AddTo(this);
}

void CharacterDetailDialog::ShowSkills(const UserCharacter& shown)
{
    ActionSkill->Show(shown.SkillAction(), shown.ModifiedActionSkillCT());
    const auto& passive = shown.Character()->SkillPassive;
    // The shorter list sets the limit: with three cells and two passive skills the third cell
    // isn't touched. An empty ID within the limit is passed on as no skill.
    for (int i = 0; i < static_cast<int>(std::min(PassiveSkill.size(), passive.size())); ++i) {
        PassiveSkill[i]->Show(passive[i].empty() ? nullptr : shown.GetPassiveSkill(i), 0);
    }
    SpecialSkillInformation->Show(shown.SpecialSkill());
    RootSpecialSkill->SetActive(shown.SpecialSkill() != nullptr);
}

void CharacterDetailDialog::ShowFigure(const std::string& characterID)
{
    CharacterAssetLoader::LoadUITemplate(characterID)
        .Subscribe([this](const Asset<Entity>& figure) {
            // Until this has run SpawnedSkeletal is null, and PlayAnimation does nothing.
            SpawnedSkeletal = &TemplateFactory::Clone(*figure, {.parent = SkeletalPosition.Get()});
            SpawnedSkeletal->place.scale = {0.35f, 0.35f, 1};
            SpawnedSkeletal->Get<SkeletonGraphicAnimationController>()->ForcePlayAction("launch_home", 0);
        })
        .AddTo(this);
}

void CharacterDetailDialog::PlayAnimation()
{
    if (_playingAnimation || !SpawnedSkeletal) return;
    const auto action = SpawnedSkeletal->Get<SkeletonGraphicAnimationController>()->ForcePlayAction("ResultUI_Win", 0);
    // The flag may be raised only once an action is running. Otherwise nothing would lower it, and
    // the button would stay dead.
    if (!action) return;
    _playingAnimation = true;
    EtcHelper::Flagged(action->IsCompleted).Subscribe([this](Unit) { _playingAnimation = false; }).AddTo(this);
}

}
