/*
 * Shows a ranking in a dialog with two tabs. SetData takes the ranking that the menu shares and
 * starts LoadData, which writes both lists into it; ChangeMode then shows the list of the selected
 * tab and scrolls to the player's row. The reward button takes its picture from the same data, so
 * SetData has to come before any tap.
 */
#include "game/events/trialtower/trial_tower_ranking_dialog.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "engine/ui/rectangle.h"
#include "framework/rx/alarm.h"
#include "game/quest/view/tab_group.h"
#include "game/server/ask_server.h"
#include "game/state/gv.h"
#include "game/ui/character_node.h"
#include "game/ui/image_asset.h"

namespace Orvane {

FIELDS(TrialTowerRankingNode, Paper, RankText, ScoreText, UserName, RankIcon, Characters, RankImages)
FIELDS(TrialTowerRewardDialog, BASE(DialogBase), CloseButton, Image)
FIELDS(TrialTowerRankingDialog, BASE(DialogBase), CloseButton, RewardDialogButton, RewardDialog, Scroll, Content,
       ModeSelector, LoadingIcon, NoDataText)
FIELDS(TrialTowerScoreRankingDialog, BASE(TrialTowerRankingDialog))
FIELDS(TrialTowerDamageRankingDialog, BASE(TrialTowerRankingDialog))

void TrialTowerRankingNode::SetData(const TrialTowerRankData& data)
{
    Paper->SetStyle(data.UserID == gv::Instance().CurrentUser.UserID() ? "special" : "row");
    ScoreText->SetText(data.ScoreText());
    UserName->SetText(data.UserName);
    // The pictures set how many places get a crown: with three of them, rank 3 takes the one at
    // index 2 and rank 4 has none. Ranks are taken to start at 1.
    const bool hasCrown = data.Rank <= static_cast<int>(RankImages.size());
    RankIcon->Self().SetActive(hasCrown);
    if (hasCrown) RankIcon->SetPicture(RankImages[static_cast<std::size_t>(data.Rank - 1)]);
    RankText->SetText(data.RankText());
    // The row has a fixed set of character slots. Unused ones are hidden, and characters beyond
    // the last slot aren't shown.
    for (std::size_t i = 0; i < Characters.size(); ++i) {
        const bool isThere = i < data.Characters.size();
        Characters[i]->SetActive(isThere);
        if (isThere) Characters[i]->Initialize(data.Characters[i]);
    }
}

Stream<Unit> TrialTowerRewardDialog::Show(const std::string& picture)
{
    ImageAsset::LoadAndSet(Image, picture, LoadingSizeRate::Large);
    return Open();
}

void TrialTowerRankingDialog::OnCreate()
{
    BindClose(CloseButton, MenuButtonType::Cancel);
    Bind(RewardDialogButton, MenuButtonType::OpenWindow, [this] { return RewardDialog->Show(_data->RewardImage); });
    ModeSelector->Initialize(ButtonBlock(), false);
    ModeSelector->OnTap().Subscribe([this](int mode) { ChangeMode(mode); }).AddTo(this);
    ModeSelector->ForceTabChanged(MyRank, false);
}

void TrialTowerRankingDialog::SetData(const std::shared_ptr<TrialTowerRankingData>& data)
{
    SetActive(true);
    _data = data;
    // Hides both the old rows and the note about missing data, so that only the loading icon is
    // seen until the reply is in.
    Content->Self().SetActive(false);
    NoDataText->SetActive(false);
    // Assigning a new subscription ends the one before, so a load still running can't write over
    // this one. OnDisable uses the same means to stop loading when the dialog closes.
    _loading = LoadData().Subscribe();
}

Flow<Unit> TrialTowerRankingDialog::LoadData()
{
    LoadingIcon->SetActive(true);
    // Hides the icon however the coroutine ends, be it by finishing or by an exception. The icon
    // itself is captured and tested, as it may be gone by then.
    const Scoped spinner{Subscription::Of([icon = LoadingIcon] {
        if (icon) icon->SetActive(false);
    })};
    _data->TopRankList =
        co_await HandleExceptionNext(AsStream(TrialTowerRanking::LoadNamed(_type, Server::ListType::Top50)));
    // Goes through SetMyRankList so that MyRank is renewed along with the list.
    _data->SetMyRankList(
        co_await HandleExceptionNext(AsStream(TrialTowerRanking::LoadNamed(_type, Server::ListType::Range))));
    // Asks for the tab only now, since the player may have changed it during the load.
    ChangeMode(ModeSelector->SelectedKey());
}

void TrialTowerRankingDialog::ChangeMode(int mode)
{
    // OnCreate selects a tab without regard to SetData, so there may be no data yet.
    if (!_data) return;
    UpdateListView(mode == MyRank ? _data->MyRankList : _data->TopRankList);
    const auto own =
        std::ranges::find(_data->MyRankList, gv::Instance().CurrentUser.UserID(), &TrialTowerRankData::UserID);
    // If the player isn't in the list, this gives its size, say 20 for 20 rows, and AdjustScroll
    // then stays at the top.
    AdjustScroll(mode == MyRank ? static_cast<int>(own - _data->MyRankList.begin()) : 0);
}

void TrialTowerRankingDialog::UpdateListView(const TrialTowerRankingData::List& list)
{
    NoDataText->SetActive(list.empty());
    Content->Self().SetActive(!list.empty());
    Content->Show<TrialTowerRankingNode>(
        list, [](TrialTowerRankingNode& node, const TrialTowerRankData& data) { node.SetData(data); });
}

// With the row at the upper edge, unless the list ends before.
void TrialTowerRankingDialog::AdjustScroll(int row)
{
    Scroll->ScrollToTop();
    if (row == 0 || row >= Content->Count()) return;
    Alarm::Delay(2)  // the list has its length by then
        .Subscribe([this, row](Unit) {
            // Measured after the delay, and with the rows taken as equally high. For 20 rows in a
            // length of 2000 and a window of 500, room is 1500; row 6 has 600 above it, which
            // gives 0.4 and so the position 0.6.
            const float length = Content->Self().Get<Rectangle>()->Height();
            const float room = length - Scroll->Self().Get<Rectangle>()->Height();
            const float above = length * static_cast<float>(row) / static_cast<float>(std::max(Content->Count(), 1));
            // Position 1 is the top and 0 the bottom. Row 18 in that example would need 1.2 and is
            // held at 1, the end of the list. A list that fits the window has no room to scroll
            // and is left alone, which also avoids a division by zero.
            if (room > 0) Scroll->SetVerticalPosition(1 - std::min(above / room, 1.0f));
        })
        .AddTo(this);
}

}
