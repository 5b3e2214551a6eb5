/*
 * Raises one skill by a level at a time, from the offer to the result and on to the next offer.
 * Open turns the player away with a message if Hindrance finds a reason; otherwise ShowSkill puts
 * up the present and the next level with the price, which also decides whether OK can be pressed.
 * Strengthen sends the request, plays the celebration, waits for the player to confirm the result
 * and then offers the next level or closes. The steps read the character from gv anew, so they see
 * what the reply has stored there.
 */
#include "game/characters/growth/character_skill_reinforcement_dialog.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "game/characters/growth/growth_detail.h"
#include "game/characters/growth/growth_need_material.h"
#include "game/data/helpers/animations.h"
#include "game/data/models/character.h"
#include "game/quest/quest_helper.h"
#include "game/rules/skill_limits.h"
#include "game/server/ask_server.h"
#include "game/server/error_messages.h"
#include "game/server/server_api.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/state/progress.h"
#include "game/ui/message_box.h"
#include "game/ui/skill_cells.h"
#include "game/ui/tips_ui.h"

namespace Orvane {

FIELDS(CharacterSkillReinforcementDialog, BASE(DialogBase), OKButton, CancelButton, CloseButton, SkipButton,
       ConfirmButton, Asking, Result, Shortage, BeforeSkill, AfterSkill, Costs, CharacterFigure, SkillEnhanceEffect)

namespace {

using Server::StrengthenSkillType;

int LevelOf(const UserCharacter& owned, StrengthenSkillType type)
{
    if (type == StrengthenSkillType::Action) return owned.ActionLV;
    if (type == StrengthenSkillType::Special) return owned.BossLV;
    // The number of a passive kind less one is what PassiveLevel takes: kind number 2 asks for 1.
    // The order of the enum therefore matters.
    return owned.PassiveLevel(static_cast<int>(type) - 1);
}

// The evolution with which he learns it.
int LearnedWith(StrengthenSkillType type)
{
    return type == StrengthenSkillType::Passive2 ? 1 : type == StrengthenSkillType::Passive3 ? 2 : 0;
}

}

void CharacterSkillReinforcementDialog::OnCreate()
{
    DialogBase::OnCreate();
    Bind(OKButton, _canReinforcement, MenuButtonType::Ok, [this] { return Strengthen(); });
    BindClose(CancelButton, MenuButtonType::Cancel, Cause::Cancel);
    BindClose(CloseButton);
    SkipButton->OnClick()
        .Subscribe([this](Unit) {
            // _jingle is read at the click, so it names the cue of the celebration that is
            // running.
            SkillEnhanceEffect->SetActive(false);
            SoundPlayer::Instance().StopBGM(_jingle);
        })
        .AddTo(this);
}

Stream<Unit> CharacterSkillReinforcementDialog::Open(const std::string& characterID, StrengthenSkillType type)
{
    return Defer([this, characterID, type] {
        _characterID = characterID;
        _strengthenSkillType = type;
        // Hindrance reads the two members set just above. Any code but 0 gives the message box in
        // place of this dialog.
        if (const int code = Hindrance()) {
            return MessageBox::Confirm("スキル強化", ErrorMessages::Get(code).Message);
        }
        TipsUI::ShowTipsAtFirstVisit(Models::TipsSceneID::CharacterSkill).Subscribe().AddTo(this);
        SkillEnhanceEffect->SetActive(false);
        CharacterFigure->SetFigure(characterID);
        CharacterFigure->Play("idle");
        ShowSkill();
        return DialogBase::Open();
    });
}

int CharacterSkillReinforcementDialog::Hindrance() const
{
    const auto owned = gv::Instance().GetUserCharacter(_characterID);
    const int level = LevelOf(*owned, _strengthenSkillType);
    if (owned->Evolution < LearnedWith(_strengthenSkillType)) return 24002;
    // Asked before the evolution, so that a finished skill gets its own message. Passing this
    // check also means that there is a level above, which ShowSkill relies on.
    if (level >= Rules::MaxSkillLevel) return 24003;
    // Up to MaxSkillLevelBeforeEvolution a skill rises freely; beyond it the character needs his
    // last evolution.
    if (level >= Rules::MaxSkillLevelBeforeEvolution && owned->Evolution < Rules::MaxEvolution) return 24006;
    return 0;
}

void CharacterSkillReinforcementDialog::ShowSkill()
{
    const auto owned = gv::Instance().GetUserCharacter(_characterID);
    const int level = LevelOf(*owned, _strengthenSkillType);
    // Dereferenced below, so Hindrance must have returned 0 before this method is called.
    const auto after = owned->Character()->GetSkillData(_strengthenSkillType, level + 1);
    const float coolTime = owned->ModifiedActionSkillCT();
    BeforeSkill->Show(owned->Character()->GetSkillData(_strengthenSkillType, level), coolTime);
    AfterSkill->Show(after, coolTime);

    Costs->Clear();
    const auto& price = after->GrowthItemGroup;
    // Needs a price, the coins and enough of each material. With 3 needed, 3 held will do and 2
    // will not; a price without materials depends on the coins alone.
    _canReinforcement.Set(price && gv::Instance().CurrentUser.Status.G >= price->Cost &&
                          std::ranges::all_of(price->Parameters, [](const auto& need) {
                              return HeldCount(need.MaterialID()) >= need.MaterialValue;
                          }));
    Shortage->SetActive(!_canReinforcement.Value());
    if (!price) return;
    Costs->AddCoins(price->Cost);
    for (const auto& need : price->Parameters) Costs->AddMaterial(need.MaterialID(), need.MaterialValue);
}

Flow<Unit> CharacterSkillReinforcementDialog::Strengthen()
{
    const Server::StrengthenForSkillRequest request{_characterID, _strengthenSkillType};
    const auto reply = co_await AskServer([request] {
        // The reply is passed on after Store, so that everything below finds the new level in gv.
        return ServerAPI::StrengthenForSkillAsObservable(request).FlatMap(
            [](const Server::StrengthenForSkillResponse& answer) { return gv::Instance().Store(answer); });
    });
    if (reply.Missions) EtcHelper::OverwriteNewMission(*reply.Missions);
    // Listeners hear of it before the staging, so what they show needn't wait for the player's
    // confirmation.
    _onUpdateCharacter.OnNext(_characterID);
    co_await Celebrate(LevelOf(*gv::Instance().GetUserCharacter(_characterID), _strengthenSkillType));
    // The cells are still filled as before the request, so the result shows what the skill was and
    // what it is now. That is why ShowSkill has to wait until it has been confirmed.
    co_await ShowResult();
    co_await OrvaneLoading::OrvaneWaitForCompleted([] { return QuestHelper::SelectNewQuest(); });
    // Asked again for the new level: the skill may now be at its top, or need an evolution to go
    // further.
    if (Hindrance()) {
        co_await Close(Cause::Complete);
    } else {
        ShowSkill();
    }
}

// The two highest levels are a feast of their own.
Flow<Unit> CharacterSkillReinforcementDialog::Celebrate(int level)
{
    const bool isSuper = level > Rules::MaxSkillLevelBeforeEvolution;
    CharacterFigure->Play("win");
    // Set before the effect appears, as SkipButton stops the cue by this name.
    _jingle = isSuper ? "jingle_character_strengthen2" : "jingle_character_strengthen";
    SoundPlayer::Instance().PlayStrengthenJingle(_jingle);
    SkillEnhanceEffect->SetActive(true);
    co_await EtcHelper::PlayOneShot(SkillEnhanceEffect->Get<Animator>(),
                                    isSuper ? "Enhance_LevelMax" : "Enhance_LevelUp", 0, true);
    SoundPlayer::Instance().ChangeBackVolumeAfterStrenghten();
    CharacterFigure->Play("idle");
}

Flow<Unit> CharacterSkillReinforcementDialog::ShowResult()
{
    const auto show = [this](bool isResult) {
        for (const auto& part : Asking) part->SetActive(!isResult);
        Result->SetActive(isResult);
    };
    show(true);
    co_await ConfirmButton->OnClick().First();
    // Puts the question back in place, ready for the next level.
    show(false);
}
}
