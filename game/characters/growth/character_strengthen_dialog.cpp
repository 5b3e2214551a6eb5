/*
 * Feeds experience items to a character for coins and shows beforehand what he would become. A
 * change in a row's count leads to ShowPreview, which works out the growth from the chosen items
 * and sets the figures, the price and the buttons that can be pressed. Strengthen sends the
 * counts, stores the reply and lets the character eat before it swaps in his new state and
 * celebrates. Until that swap _character is the old state, which the feeding and the comparison
 * need.
 */
#include "game/characters/growth/character_strengthen_dialog.h"

#include <algorithm>

#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "engine/ui/rectangle.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/alarm.h"
#include "game/characters/growth/character_strength_material_node.h"
#include "game/characters/growth/counting.h"
#include "game/characters/growth/growth_detail.h"
#include "game/characters/growth/strengthen_calculator.h"
#include "game/data/game_config.h"
#include "game/data/helpers/animations.h"
#include "game/data/helpers/texts.h"
#include "game/data/models/character.h"
#include "game/data/server/growth.h"
#include "game/quest/quest_helper.h"
#include "game/server/ask_server.h"
#include "game/server/error_messages.h"
#include "game/server/server_api.h"
#include "game/sound/character_voice.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/state/progress.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(CharacterStrengthenDialog, CharacterStrengthMaterialList, OkButton, AutoSelectButton, CloseButton, HomeButton,
       ResetButton, NameText, DefaultLevelText, LevelUpText, AfterGoldText, CostText, RestText, EXPText, DefalutHPText,
       HPUPText, DefalutATKText, ATKUPText, DefalutDEFText, DEFUPText, EXPSlider, CharacterFigure, LevelUpEffect,
       LevelMaxEffect, CanEvolveImage, NothingToEat, Flight, BiteTemplate)

// ---- Its life

void CharacterStrengthenDialog::OnCreate()
{
    ExclusiveButtonBlockUI::OnCreate();
    for (std::size_t i = 0; i < CharacterStrengthMaterialList.size(); ++i) {
        const auto& node = CharacterStrengthMaterialList[i];
        // Rows and item IDs are paired by position, so the configured list needs at least as many
        // IDs as there are rows.
        node->Initialize(GameConfig::Strengthen_Item_IDs[i]);
        node->OnChange().Subscribe([this](Unit) { ShowPreview(); }).AddTo(this);
    }
    Bind(OkButton, _canStrengthen, MenuButtonType::Ok, [this] { return Strengthen(); });
    Bind(AutoSelectButton, MenuButtonType::Common, [this] { ChooseItems(); });
    Bind(ResetButton, MenuButtonType::Common, [this] { ResetCounts(); });
    Bind(CloseButton, MenuButtonType::Return, [this] { Close(); });
    Bind(HomeButton, MenuButtonType::Common, [this] {
        Close();
        _homeEvent.OnNext();
    });
}

Stream<Unit> CharacterStrengthenDialog::Open(const std::string& characterID)
{
    return Defer([this, characterID] {
        const auto refuse = [](int code) { return MessageBox::Confirm("強化", ErrorMessages::Get(code).Message); };
        // Asked first, since the next check already reads the character.
        if (!gv::Instance().HasUserCharacter(characterID)) return refuse(24004);
        const auto character = gv::Instance().GetUserCharacter(characterID);
        // The limit is that of his present evolution, so a later one can open the dialog to him
        // again.
        if (character->LV >= character->GetMaxLV()) return refuse(24000);

        SetActive(true);  // which makes the rows at the first time
        // Set before the counts are touched below, because their changes draw the preview from it.
        _character = character;
        NameText->SetText(character->Character()->Name);
        CharacterFigure->SetFigure(characterID);
        CharacterFigure->Play("idle");
        LevelUpEffect->SetActive(false);
        LevelMaxEffect->SetActive(false);
        ShowOwned();
        ResetCounts();
        return ReturnUnit();
    });
}

void CharacterStrengthenDialog::Close()
{
    // Drops the choice, so that nothing stays picked while the dialog is closed.
    ResetCounts();
    SetActive(false);
}

// ---- What it would be

int CharacterStrengthenDialog::AddEXP() const
{
    int sum = 0;
    for (const auto& node : CharacterStrengthMaterialList) sum += node->AddEXP();
    return sum;
}

// Gives the level, experience and cost that he would reach with this much more experience, with
// his present maximum level as the limit. The preview, the Increment buttons and the automatic
// choice share it, so they agree on the price.
Rules::Growth CharacterStrengthenDialog::GrownBy(int experience) const
{
    return Rules::Grow(Eater().Character()->Growth, Eater().EXP, experience, Eater().GetMaxLV());
}

bool CharacterStrengthenDialog::CanPay(int cost) const { return cost <= gv::Instance().CurrentUser.Status.G; }

void CharacterStrengthenDialog::ShowOwned()
{
    bool hasAny = false;
    for (const auto& node : CharacterStrengthMaterialList) {
        node->SetItemCount(HeldCount(node->Item()->ID));
        hasAny = hasAny || node->Count() > 0;
    }
    NothingToEat->SetActive(!hasAny);
}

void CharacterStrengthenDialog::ShowPreview()
{
    // A row may report before the first Open has chosen a character; there is nothing to compare
    // then.
    if (!_character) return;
    const auto grown = GrownBy(AddEXP());
    const auto& levels = Eater().Character()->Growth;
    // The list starts with level 1 at index 0, so level 12 is found at 11.
    const auto& before = levels[static_cast<std::size_t>(Eater().LV) - 1];
    const auto& after = levels[static_cast<std::size_t>(grown.LV) - 1];
    DefaultLevelText->SetText(Eater().LV);
    LevelUpText->SetText(after.LV);
    // What stays as it is needs no second number.
    const auto showChange = [](const Ref<Label>& then, bool isMore) {
        then->Self().SetActive(isMore);
        then->Self().Parent()->Find("Arrow")->SetActive(isMore);
    };
    showChange(LevelUpText, after.LV > Eater().LV);
    // Adds the gain from the level table to the present total, so whatever else is in the total
    // stays as it is. With a total of 1,200 and table values of 900 and 960 the second number is
    // 1,260.
    const auto compare = [&](const Ref<Label>& now, int value, const Ref<Label>& then, int more) {
        now->SetText(FormatNumber(value, "N0"));
        then->SetText(FormatNumber(value + more, "N0"));
        showChange(then, more > 0);
    };
    compare(DefalutHPText, Eater().ModifiedTotalHP(), HPUPText, after.HP - before.HP);
    compare(DefalutATKText, Eater().ModifiedTotalATK(), ATKUPText, after.ATK - before.ATK);
    compare(DefalutDEFText, Eater().ModifiedTotalDEF(), DEFUPText, after.DEF - before.DEF);

    // May fall below 0. The number then gets its own style, and OK stays shut.
    const int left = gv::Instance().CurrentUser.Status.G - grown.Cost;
    AfterGoldText->SetText(FormatNumber(left, "N0"));
    AfterGoldText->SetStyle(left < 0 ? "number-short" : "number");
    CostText->SetText(FormatNumber(grown.Cost, "N0"));
    ShowExperience(grown);
    AllowMore(grown);
    // Both are needed: without a chosen item there is no experience to give, however many coins he
    // has.
    _canStrengthen.Set(AddEXP() > 0 && left >= 0);
}

// The way from the level that is shown to the next. At the highest level there is none.
void CharacterStrengthenDialog::ShowExperience(const Rules::Growth& grown)
{
    const auto& growth = Eater().Character()->Growth;
    const auto startOf = [&](int level) {
        // Levels above the limit are read as the limit. At level 40 of 40 the start and the next
        // are therefore the same, which is how the highest level is recognised.
        return growth[static_cast<std::size_t>(std::min(level, Eater().GetMaxLV())) - 1].EXP;
    };
    const int start = startOf(grown.LV);
    const int next = startOf(grown.LV + 1);
    const bool isHighest = next <= start;
    RestText->SetText(isHighest ? "いまは、ここまで。"
                                : Format("レベル{0}まで、あと{1:N0}", grown.LV + 1, next - grown.EXP));
    EXPText->SetText(EtcHelper::ProgressText(grown.EXP, next));
    // With a start of 1000, the next level at 1500 and 1200 reached, 300 are missing and the bar
    // stands at 0.4. The highest level gets a full bar, as the division would be by 0.
    EXPSlider->SetValue(isHighest ? 1 : static_cast<float>(grown.EXP - start) / static_cast<float>(next - start));
}

// One more of each kind, while he has it, can pay for it and his character still grows.
void CharacterStrengthenDialog::AllowMore(const Rules::Growth& grown)
{
    for (const auto& node : CharacterStrengthMaterialList) {
        const bool isLeft = node->Count() > node->ConsumeCount();
        // Prices the whole choice with one more of this kind, not the extra item by itself. This
        // runs again after a change, since an item chosen in one row can make those of another too
        // dear.
        node->SetEnableIncrement(isLeft && grown.LV < Eater().GetMaxLV() &&
                                 CanPay(GrownBy(AddEXP() + node->Item()->Value).Cost));
    }
}

void CharacterStrengthenDialog::ResetCounts()
{
    for (const auto& node : CharacterStrengthMaterialList) node->ResetConsumeCount();
    // Called outright, so the preview is also redrawn for a new character when the counts were 0
    // before.
    ShowPreview();
}

// For the highest level that the player can pay.
void CharacterStrengthenDialog::ChooseItems()
{
    CharacterStrengthCalculator::MaterialMasters masters;
    for (const auto& node : CharacterStrengthMaterialList) masters.push_back(node->Item());
    // Goes down from the limit and takes the first level that can be paid: at level 37 of 40 it
    // tries 40, 39 and 38. If none can be paid, the counts stay as the player left them.
    for (int level = Eater().GetMaxLV(); level > Eater().LV; --level) {
        const auto counts = CharacterStrengthCalculator::CalcAutoConsumeItems(
            masters, gv::Instance().GetUserMaterials(), Eater().GetTotalNeedEXP(level));
        int experience = 0;
        // at() throws for a missing ID, so the calculator has to return a count for each master, 0
        // included.
        for (const auto& master : masters) experience += counts.at(master->ID) * master->Value;
        // The price follows from what the picked items give and not from the need: if they give
        // 300 for a need of 250, he pays for 300.
        if (!CanPay(GrownBy(experience).Cost)) continue;
        for (const auto& node : CharacterStrengthMaterialList) node->SetItemConsumeCount(counts.at(node->Item()->ID));
        return;
    }
}

// ---- The step itself

Flow<Unit> CharacterStrengthenDialog::Strengthen()
{
    Server::StrengthenRequest request{.CharacterID = Eater().ID};
    for (const auto& node : CharacterStrengthMaterialList) {
        // Rows with nothing chosen are left out of the request.
        if (node->ConsumeCount() > 0) request.ConsumeItems.push_back({node->Item()->ID, node->ConsumeCount()});
    }
    const auto reply = co_await AskServer([request] {
        return ServerAPI::StrengthenAsObservable(request).FlatMap(
            [](const Server::StrengthenResponse& answer) { return gv::Instance().Store(answer); });
    });
    if (reply.Missions) EtcHelper::OverwriteNewMission(*reply.Missions);

    // Has to come before ResetCounts, as the number of flying fruits is read from the rows'
    // counts.
    co_await Feed();
    const auto before = std::exchange(_character, gv::Instance().GetUserCharacter(request.CharacterID));
    _onUpdateCharacter.OnNext(request.CharacterID);
    ShowOwned();
    ResetCounts();
    // Comes after ResetCounts, whose preview writes the new values into these same labels; the
    // counting then starts there from the old ones.
    ShowGrowth(*before);
    // Experience that doesn't reach the next level gets no celebration, though the voice is still
    // heard.
    if (Eater().LV > before->LV) co_await Celebrate(Eater().LV);
    CharacterVoice(Eater().Character()).Play(&Models::CharacterVoiceNames::LevelUpVoiceName);
    co_await OrvaneLoading::OrvaneWaitForCompleted([] { return QuestHelper::SelectNewQuest(); });
}

// The fruits fly to him, a few of each kind, and he swallows.
Flow<Unit> CharacterStrengthenDialog::Feed()
{
    constexpr int mostOfAKind = 3;
    constexpr float seconds = 0.36f, apart = 0.06f;
    const auto air = Flight->Get<Rectangle>();
    const auto toAir = [air](const Component& what) {
        // The fruits are children of Flight, so positions on the screen are turned into its own
        // coordinates.
        const Vector2 at = air->ToLocal(what.Get<Rectangle>()->ScreenArea().Center());
        return Vector3{at.x, at.y, 0};
    };
    std::vector<Ref<Entity>> bites;
    for (const auto& node : CharacterStrengthMaterialList) {
        // Ten chosen of a kind send 3 fruits, two chosen send 2.
        for (int i = std::min(node->ConsumeCount(), mostOfAKind); i > 0; --i) {
            auto& bite = TemplateFactory::Clone(*BiteTemplate, {.parent = Flight.Get()});
            ItemAssetLoader::LoadAndSetIcon(node->Item(), bite.Get<Image>());
            bite.place.position = toAir(*node);
            // Read before the fruit is added to the list, so the first starts at once, the second
            // after 0.06 seconds and the third after 0.12, across the kinds.
            const float delay = apart * static_cast<float>(bites.size());
            MoveTo(bite, toAir(*CharacterFigure), seconds)->SetEase(Ease::InOutCubic)->SetDelay(delay);
            ScaleTo(bite, {0.4f, 0.4f, 1}, seconds)->SetEase(Ease::InOutCubic)->SetDelay(delay);
            bites.emplace_back(&bite);
        }
    }
    // Lasts until the last has landed. With 5 fruits it waits 0.66 seconds; the fifth starts at
    // 0.24 and arrives at 0.6.
    co_await Alarm::Timer(seconds + apart * static_cast<float>(bites.size()));
    for (const auto& bite : bites) bite->Destroy();
    // Not awaited: he swallows while the new values are already being put up.
    const auto swallow = Sequence::Make(this);
    swallow->Append(ScaleTo(CharacterFigure->Self(), {1.08f, 0.92f, 1}, 0.07f));
    const auto back = ScaleTo(CharacterFigure->Self(), {1, 1, 1}, 0.2f);
    back->SetEase(Ease::OutBack);
    swallow->Append(back);
}

void CharacterStrengthenDialog::ShowGrowth(const UserCharacter& before)
{
    const auto count = [](const Ref<Label>& label, int from, int to) {
        CountUp(label, static_cast<float>(from), static_cast<float>(to), "N0");
    };
    count(DefaultLevelText, before.LV, Eater().LV);
    count(DefalutHPText, before.ModifiedTotalHP(), Eater().ModifiedTotalHP());
    count(DefalutATKText, before.ModifiedTotalATK(), Eater().ModifiedTotalATK());
    count(DefalutDEFText, before.ModifiedTotalDEF(), Eater().ModifiedTotalDEF());
}

// He jumps for joy while the music steps back. The highest level for now is a feast of its own.
Flow<Unit> CharacterStrengthenDialog::Celebrate(int level)
{
    const bool isHighest = level >= Eater().GetMaxLV();
    const std::string cue = isHighest ? "se_gacha_SSR_definition_from_normal" : "se_gacha_SSR_definition";
    const auto& effect = isHighest ? LevelMaxEffect : LevelUpEffect;
    // Under Character_Max_LV his limit can still rise, so the picture is left out only at the very
    // end.
    CanEvolveImage->SetActive(level < Character_Max_LV);
    CharacterFigure->Play("win");
    SoundPlayer::Instance().PlayLevelStrengthenJingle(cue, 0.25f);
    effect->SetActive(true);
    co_await EtcHelper::PlayOneShot(effect->Get<Animator>(), isHighest ? "Enhance_LevelMax" : "Enhance_LevelUp", 0,
                                    true);
    // The cue is stopped once the animation is through, even if it would sound longer.
    SoundPlayer::Instance().StopSFX(cue);
    SoundPlayer::Instance().ChangeBackVolumeAfterStrenghten();
    CharacterFigure->Play("idle");
}

}
