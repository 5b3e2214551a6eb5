/*
 * Lets the player pay for new tokens with orbs or an item, then goes on to the quest that was
 * waiting. Open keeps the start of the quest as a callback, and Heal and Cancel both take it out
 * of the field, so it runs at most once for each opening. Select sets the means of payment and,
 * through _canHeal, whether the heal button can be used.
 */
#include "game/home/recover_token_confirm_dialog.h"

#include "engine/ui/button.h"
#include "game/data/models/quest.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/shop/legal_notation_dialog.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(RecoverTokenItemIcon, SelectButton, ItemIcon, SelectedObject)
FIELDS(RecoverTokenConfirmDialog, BASE(DialogBase), TokenRecoverItemIcon, OrbIcon, NeededOrb, BossQuestCaution,
       ScoreCaution, LawButton, CloseButton, CancelButton, HealButton, LegalNotationDialog)

void RecoverTokenItemIcon::Initialize(ItemType type, int owned) { ItemIcon->Initialize("", type, owned, false, false); }

void RecoverTokenConfirmDialog::OnCreate()
{
    // Heal subscribes on its own and returns at once, so the dialog closes while the server is
    // still being asked.
    Bind(HealButton, _canHeal, MenuButtonType::Ok, [this] {
        Heal();
        return Close(Cause::Close);
    });
    Bind(CancelButton, MenuButtonType::CloseWindow, [this] { return Cancel(); });
    BindClose(CloseButton);
    Bind(LawButton, MenuButtonType::OpenWindow, [this] { return LegalNotationDialog->Open(); });
    Bind(OrbIcon->SelectButton, MenuButtonType::Common, [this] { Select(true); });
    Bind(TokenRecoverItemIcon->SelectButton, MenuButtonType::Common, [this] { Select(false); });
}

Stream<Unit> RecoverTokenConfirmDialog::Open(Function<Stream<Unit>()> questStart)
{
    // Deferred, so the balances and the selected quest are read when someone subscribes, not when
    // the stream is made.
    return Defer([this, questStart] {
        _questStart = questStart;
        SoundPlayer::Instance().PlaySFX("se_menu_window_open");
        SetActive(true);
        Initialize();
        return DialogBase::Open();
    });
}

void RecoverTokenConfirmDialog::Initialize()
{
    const auto& state = gv::Instance();
    const auto quest = state.SelectedQuest ? state.SelectedQuest->Type : Models::QuestType::None;
    BossQuestCaution->SetActive(quest == Models::QuestType::Boss);
    ScoreCaution->SetActive(quest == Models::QuestType::TrialTower);
    TokenRecoverItemIcon->Initialize(ItemType::TokenRecoverItem, CostOf(false).Owned);
    OrbIcon->Initialize(ItemType::FreeOrb, CostOf(true).Owned);
    // Orbs are chosen at every opening, even if he has too few; the heal button then stays off
    // until he picks something he can pay.
    Select(true);
}

RecoverTokenConfirmDialog::Cost RecoverTokenConfirmDialog::CostOf(bool isOrb) const
{
    const auto& player = gv::Instance().CurrentUser;
    return isOrb ? Cost{player.Orb.Total(), gv::Token_Heal_Cost} : Cost{player.TokenRecover.Total(), 1};
}

void RecoverTokenConfirmDialog::Select(bool isOrb)
{
    _isSelectedOrb = isOrb;
    OrbIcon->SetActiveSelected(isOrb);
    TokenRecoverItemIcon->SetActiveSelected(!isOrb);
    LawButton->Self().SetActive(isOrb);
    const auto [owned, needed] = CostOf(isOrb);
    NeededOrb->SetText(needed);
    // With no item left this is 0 >= 1, so the button is off; a single item is enough.
    _canHeal.Set(owned >= needed);
}

// The dialog closes meanwhile. A second tap on it must neither pay nor start again.
void RecoverTokenConfirmDialog::Heal()
{
    // Taken out, not copied: a second call finds nothing here and returns before anything is paid.
    const auto questStart = std::exchange(_questStart, {});
    if (!questStart) return;
    // Read now and captured by value, so a later Select doesn't change what is paid.
    const auto type = _isSelectedOrb ? Server::TokenRecoverType::Orb : Server::TokenRecoverType::TokenRecoverItem;
    AskServer([type] {
        return ServerAPI::RecoverTokenAsObservable({.TokenRecoverType = type}).FlatMap([](const auto& reply) {
            return gv::Instance().Store(reply);
        });
    })
        .FlatMap([questStart](const auto&) { return OrvaneLoading::OrvaneWaitForCompleted(questStart); })
        .Subscribe()
        .AddTo(this);
}

Stream<Unit> RecoverTokenConfirmDialog::Cancel()
{
    // The start is taken at once but runs only after Close has emitted. If none is left, the
    // stream just completes.
    return Close(Cause::Close).FlatMap([questStart = std::exchange(_questStart, {})](Unit) {
        return questStart ? questStart() : ReturnUnit();
    });
}

}
