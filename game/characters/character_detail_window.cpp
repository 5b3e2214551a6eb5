/*
 * Fills and runs the window that shows one owned character. Open asks for a first-visit tip,
 * passes the id to UpdateUI, builds the figure and only then activates the window. UpdateUI on its
 * own refreshes values, skills and badges but leaves the figure standing, so it suits a change in
 * growth rather than a change of character. The handlers bound in OnStart read _characterId when
 * tapped, and the growth and skill buttons merely pass that id on to listeners.
 */
#include "game/characters/character_detail_window.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "game/characters/growth/growth_views.h"
#include "game/data/models/character.h"
#include "game/motions/skeleton_graphic_animation_controller.h"
#include "game/rules/limits.h"
#include "game/sound/character_voice.h"
#include "game/state/gv.h"
#include "game/ui/common_sprite.h"
#include "game/ui/hero_words.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/skill_cells.h"
#include "game/ui/tips_ui.h"

namespace Orvane {

FIELDS(CharacterUIDetailWindow, LevelUpButton, BackButton, HomeButton, VoicePlayButton, GrowthBoardButton, NameText,
       LevelText, MaxLevelText, CPText, HPText, ATKText, DEFText, PlayerChangeCoolTimeText, EXPText, NextLevelEXPText,
       EXPSlider, RankImage, AttributeIcon, CharacterNameBG, SkeletalCharacterEffect, EvolutionIcon, OwnWords,
       SkeletalPosition, LvUpBadge, GrowthBoardBadge, GrowthBoardProgressView, ActionSkillInformation,
       PassiveSkillInformation, SpecialSkillInformation)

void CharacterUIDetailWindow::OnStart()
{
    // The window closes before listeners hear of it, so one that opens it again in answer is not
    // undone by this Close.
    Bind(BackButton, MenuButtonType::Return, [this] {
        Close();
        _backEvent.OnNext();
    });
    Bind(HomeButton, MenuButtonType::Common, [this] { _homeEvent.OnNext(); });
    Bind(LevelUpButton, MenuButtonType::OpenWindow, [this] { _levelUp.OnNext(_characterId); });
    Bind(GrowthBoardButton, MenuButtonType::OpenWindow, [this] { _growthBoard.OnNext(_characterId); });
    Bind(VoicePlayButton, MenuButtonType::None, [this] {
        CharacterVoice(gv::Instance().GetUserCharacter(_characterId)->Character()).PlayTapCharacterVoice();
        OwnWords->SayBriefly(_characterId);
    });
    BindSkill(ActionSkillInformation, Server::StrengthenSkillType::Action);
    // The place in the list plus one is taken as the skill type: cell 0 sends the type with value
    // 1, cell 1 the one with value 2. The order of the cells in the template therefore has to
    // follow the enum.
    for (std::size_t i = 0; i < PassiveSkillInformation.size(); ++i) {
        BindSkill(PassiveSkillInformation[i], static_cast<Server::StrengthenSkillType>(i + 1));
    }
}

void CharacterUIDetailWindow::BindSkill(const Ref<SkillInformation>& cell, Server::StrengthenSkillType type)
{
    // A cell whose template carries no Button gets no handler and simply shows its skill.
    const auto button = cell->Get<Button>();
    if (button) Bind(button, MenuButtonType::OpenWindow, [this, type] { _skill.OnNext({_characterId, type}); });
}

Stream<Unit> CharacterUIDetailWindow::Open(const std::string& characterID)
{
    // Nothing runs until somebody subscribes, and each subscription goes through the whole opening
    // again.
    return Defer([this, characterID] {
        TipsUI::ShowTipsAtFirstVisit(Models::TipsSceneID::CharacterScene).Subscribe().AddTo(this);
        // UpdateUI has to come before ShowFigure, which takes no id of its own and reads the
        // _characterId set here.
        UpdateUI(characterID);
        ShowFigure();
        SetActive(true);
        return ReturnUnit();
    });
}

void CharacterUIDetailWindow::UpdateUI(const std::string& characterID)
{
    _characterId = characterID;
    // The id has to name a character the player owns, because the result is dereferenced for all
    // that follows.
    const auto shown = gv::Instance().GetUserCharacter(characterID);
    ShowValues(*shown);
    ShowExperience(*shown);
    ShowSkills(*shown);
    // Measured against the level limit of the highest evolution, not the present one. Someone at
    // the limit of an early evolution therefore keeps the main style. Only the look changes; the
    // button stays bound.
    const bool isGrown = shown->LV >= Rules::MaxLevel(Rules::MaxEvolution);  // coral calls only for who can grow
    LevelUpButton->Get<Image>()->SetStyle(isGrown ? "button-quiet" : "button-main");
    const auto& badge = gv::Instance().CurrentUser.Badge;
    const auto has = [&](const std::vector<std::string>& ids) { return std::ranges::count(ids, characterID) > 0; };
    LvUpBadge->SetActive(has(badge.CanStrengthCharacterIDs));
    GrowthBoardBadge->SetActive(has(badge.CanReleasePanelCharacterIDs));
    GrowthBoardProgressView->UpdateView(characterID);
}

void CharacterUIDetailWindow::ShowValues(const UserCharacter& shown)
{
    const auto& master = *shown.Character();
    const auto rarity = static_cast<Rarity>(master.Rarity);
    NameText->SetText(master.Name);
    LevelText->SetText(shown.LV);
    MaxLevelText->SetText(shown.GetMaxLV());
    CPText->SetText(FormatNumber(shown.CP(), "N0"));
    HPText->SetText(FormatNumber(shown.ModifiedTotalHP(), "N0"));
    ATKText->SetText(FormatNumber(shown.ModifiedTotalATK(), "N0"));
    DEFText->SetText(FormatNumber(shown.ModifiedTotalDEF(), "N0"));
    PlayerChangeCoolTimeText->SetText(FormatNumber(shown.ModifiedPlayerChangeCT(), "0.#"));
    RankImage->SetPicture(CommonSprite::GetRaritySprite(rarity));
    AttributeIcon->SetPicture(CommonSprite::GetAttributeIcon(master.Attributes));
    CharacterNameBG->SetPicture(CommonSprite::GetCharacterNameBG(master.Attributes));
    // The effect belongs to rarities from 2 up; for rarity 1 it is switched off, though its
    // picture is still set.
    SkeletalCharacterEffect->Self().SetActive(master.Rarity > 1);
    SkeletalCharacterEffect->SetPicture(CommonSprite::GetCharacterEffectBG(rarity, master.Attributes));
    // Lights as many icons as there are evolutions: with Evolution 2, icons 0 and 1 are on and the
    // rest off.
    for (std::size_t i = 0; i < EvolutionIcon.size(); ++i) {
        EvolutionIcon[i]->SetActive(static_cast<int>(i) < shown.Evolution);
    }
}

// At the highest level for now there is nothing to wait for.
void CharacterUIDetailWindow::ShowExperience(const UserCharacter& shown)
{
    const auto& growth = shown.Character()->Growth;
    const int last = static_cast<int>(growth.size()) - 1;
    // The entry at level - 1 holds the total experience at which that level begins, so level 5
    // reads entry 4. Levels beyond the table fall back to its last entry, and an empty table gives
    // 0.
    const auto startOf = [&](int level) {
        return last < 0 ? 0 : growth[static_cast<std::size_t>(std::clamp(level - 1, 0, last))].EXP;
    };
    const int start = startOf(shown.LV);
    // At the level limit this is the same entry as start, so the text shows the threshold already
    // reached.
    const int next = startOf(std::min(shown.GetMaxLV(), shown.LV + 1));
    EXPText->SetText(FormatNumber(shown.EXP, "N0"));
    NextLevelEXPText->SetText(FormatNumber(next, "N0"));
    // The second test also covers a table that ends before the limit, where both thresholds are
    // the same entry and the division would be by zero. Otherwise the bar shows the share of the
    // present level: from 100 to 300 with 150 experience it stands at 0.25.
    const bool isFull = shown.LV >= shown.GetMaxLV() || next <= start;
    EXPSlider->SetValue(isFull ? 1 : static_cast<float>(shown.EXP - start) / static_cast<float>(next - start));
}

void CharacterUIDetailWindow::ShowSkills(const UserCharacter& shown)
{
    ActionSkillInformation->Show(shown.SkillAction(), shown.ModifiedActionSkillCT());
    SpecialSkillInformation->Show(shown.SpecialSkill());
    const auto& passive = shown.Character()->SkillPassive;
    for (std::size_t i = 0; i < std::min(PassiveSkillInformation.size(), passive.size()); ++i) {
        const int place = static_cast<int>(i);
        const auto& cell = PassiveSkillInformation[i];
        // An empty id means the character has no passive skill in this place, so the cell is
        // hidden and not filled.
        cell->SetActive(!passive[i].empty());
        if (passive[i].empty()) continue;
        cell->Show(shown.GetPassiveSkill(place), 0);
        // The skill in place n opens at evolution n. With Evolution 1, places 0 and 1 are open,
        // while place 2 is shown but locked.
        if (shown.Evolution < place) cell->Lock(place);
    }
}

void CharacterUIDetailWindow::ShowFigure()
{
    OwnWords->SetActive(false);
    // Drops a load still under way before the stand is emptied. In the other order, a late answer
    // for the previous character could put a second figure beside the new one.
    _figure.Clear();
    DestroyChildren(*SkeletalPosition);
    const CharacterVoice voice(gv::Instance().GetUserCharacter(_characterId)->Character());
    VoicePlayButton->Self().SetActive(voice.ExistsCharacterTapVoice());
    // The subscription lives in _figure rather than in the window, so that Close or the next
    // ShowFigure can end it alone.
    CharacterAssetLoader::LoadUITemplate(_characterId)
        .Subscribe([this](const Asset<Entity>& figure) {
            auto& made = TemplateFactory::Clone(*figure, {.parent = SkeletalPosition.Get()});
            made.place.scale = {0.5f, 0.5f, 1};
            made.Get<SkeletonGraphicAnimationController>()->PlayAction("stand", 0);
        })
        .AddTo(_figure);
}

void CharacterUIDetailWindow::Close()
{
    // The same order as in ShowFigure: end the load first, so no figure arrives on a stand just
    // emptied.
    _figure.Clear();
    DestroyChildren(*SkeletalPosition);
    SetActive(false);
}

}
