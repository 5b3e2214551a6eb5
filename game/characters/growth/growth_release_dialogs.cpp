/*
 * Shows what growth panels cost and releases them, one at a time or in bulk. Both dialogs fill
 * their views in SetData, which also sets _canRelease and with it the release button. A press goes
 * to the shared Release, which asks the server, stores the reply in gv, tells the listeners of
 * OnRelease and closes the dialog.
 */
#include "game/characters/growth/growth_release_dialogs.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/characters/growth/growth_need_material.h"
#include "game/characters/growth/growth_node.h"
#include "game/data/server/growth.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/sound/character_voice.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(GrowthReleaseDialog, BASE(DialogBase))
FIELDS(GrowthPanelDetailDialog, BASE(GrowthReleaseDialog), CloseButton, ReleaseButton, PanelLabel, DetailText,
       CautionMessage, Node, Costs, ConditionView, ReleaseView)
FIELDS(GrowthPanelBulkReleaseConfirmDialog, BASE(GrowthReleaseDialog), CloseButton, ReleaseButton, CloseNoneButton,
       TitleText, CountText, Costs, ReleaseItemView, ReleaseNoneView)

Flow<Unit> GrowthReleaseDialog::Release(std::vector<std::string> panelIDs, std::string characterID)
{
    co_await AskServer([panelIDs, characterID] {
        // The reply is stored within the request, so gv already holds the new state when the
        // listeners hear of the release.
        return ServerAPI::ReleasePanelAsObservable({characterID, panelIDs})
            .FlatMap([](const Server::ReleasePanelResponse& reply) { return gv::Instance().Store(reply); });
    });
    // Switched off before the dialog closes, so the same panels can't be sent a second time. The
    // next SetData decides anew.
    _canRelease.Set(false);
    _released.OnNext(panelIDs);
    co_await Close(Cause::Complete);
}

// ---- One panel

void GrowthPanelDetailDialog::OnCreate()
{
    GrowthReleaseDialog::OnCreate();
    BindClose(CloseButton, MenuButtonType::CloseWindow, Cause::Cancel);
    Bind(ReleaseButton, _canRelease, MenuButtonType::Common, [this] { return ReleasePanel(); });
}

Flow<Unit> GrowthPanelDetailDialog::ReleasePanel()
{
    // Kept in a local, because _detail may be given another panel by SetData while the release is
    // awaited.
    const auto panel = _detail->Master;
    co_await Release({panel->ID}, panel->CharacterID);
    // Release has closed the dialog by now, so the voice of an evolution is heard after it.
    if (panel->PanelType != Models::PanelType::Evolution) co_return;
    CharacterVoice(gv::Instance().GetUserCharacter(panel->CharacterID)->Character())
        .Play(&Models::CharacterVoiceNames::EvolveVoiceName);
}

void GrowthPanelDetailDialog::SetData(const GrowthDetail& detail)
{
    _detail = detail;
    _canRelease.Set(detail.Condition.CanRelease);
    PanelLabel->SetText(detail.Label());
    DetailText->SetText(detail.SkillDetail());
    Node->SetData(detail, true);
    ConditionView->SetActive(!detail.IsReleased());
    ReleaseView->SetActive(detail.IsReleased());
    CautionMessage->SetText(detail.Condition.GetReasonText());
    ShowCost(detail);
}

// Of burst items that are too few, the rest is asked of what stands in for them.
void GrowthPanelDetailDialog::ShowCost(const GrowthDetail& detail)
{
    Costs->Clear();
    Costs->AddOrbs(detail.Master->ConditionOrb);
    Costs->AddCoins(detail.Master->ConditionCoin);
    const BurstItems burst(detail.Master->CharacterID);
    for (const auto& need : detail.CostMaterials) {
        const auto& standIn = burst.StandInFor(need.ID);
        const int own = standIn.empty() ? need.NeedCount : std::min(HeldCount(need.ID), need.NeedCount);
        if (own > 0) Costs->AddMaterial(need.ID, own);
        if (own < need.NeedCount) Costs->AddMaterial(standIn, need.NeedCount - own);
    }
}

// ---- All at once

void GrowthPanelBulkReleaseConfirmDialog::OnCreate()
{
    GrowthReleaseDialog::OnCreate();
    BindClose(CloseButton, MenuButtonType::CloseWindow, Cause::Cancel);
    BindClose(CloseNoneButton);
    Bind(ReleaseButton, _canRelease, MenuButtonType::Common, [this] { return Release(_panelIDs, _characterID); });
}

Stream<Unit> GrowthPanelBulkReleaseConfirmDialog::Open(const GrowthBulkReleaseData& data)
{
    // The data has to be in place before the dialog appears, as the button and both views depend
    // on it.
    SetData(data);
    return DialogBase::Open();
}

void GrowthPanelBulkReleaseConfirmDialog::SetData(const GrowthBulkReleaseData& data)
{
    // The dialog is used again and again, so the ids of the last time must go first.
    _panelIDs.clear();
    for (const auto& panel : data.CanReleasePanel) {
        _panelIDs.push_back(panel.ID());
        // One id is kept for the whole request, so all panels of the data have to belong to the
        // same character.
        _characterID = panel.Master->CharacterID;
    }
    _canRelease.Set(data.CanBulkRelease());
    TitleText->SetText(data.CanBulkRelease() ? "まとめて解放" : "確認");
    CountText->SetText(Format("{0}枚のパネルを解放します。", _panelIDs.size()));
    // Exactly one of the two views is shown: the price with its release button state, or the
    // notice that there is nothing to release.
    ReleaseItemView->SetActive(data.CanBulkRelease());
    ReleaseNoneView->SetActive(!data.CanBulkRelease());
    Costs->Clear();
    Costs->AddCoins(data.NeedCoin);
    for (const auto& need : data.NeedMaterials) Costs->AddMaterial(need.ID, need.NeedCount);
}

}
