/*
 * Opens a ranking window for one event and fills it once the dialog is open. Fill first awaits the
 * player's own place for the header, then ShowTop loads the list; the two tabs later switch
 * between ShowTop and ShowMine. The name that Open stores decides which board these reads ask for,
 * and the rows go through UpdateList.
 */
#include "game/events/leaderboard_window.h"

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/models/event.h"
#include "game/events/current_event.h"
#include "game/events/event_asset_loader.h"
#include "game/server/backend_auth_service.h"
#include "game/ui/image_asset.h"

namespace Orvane {

FIELDS(LeaderboardScoreNode, Position, Name, Score, Icon, CrownImage)
FIELDS(LeaderboardWindow, BASE(DialogBase), ScoreList, Scroll, TopRankingButton, MyRankingButton, CloseButton,
       EventEndDateText, MyPosition, MyScore, PlayerName, PlayerIcon, Banner, NoData)

namespace {

constexpr int listed = 100;

}

void LeaderboardScoreNode::Initialize(const LeaderboardInfo& info)
{
    // Place 2 lights only CrownImage[1]; place 0 and places beyond the row of crowns light none.
    for (std::size_t i = 0; i < CrownImage.size(); ++i) {
        CrownImage[i]->SetActive(info.Position == static_cast<int>(i) + 1);
    }
    Position->SetText(FormatNumber(info.Position, "#,0"));
    Name->SetText(info.UserName);
    Score->SetText(FormatNumber(info.Score, "#,0"));
    ImageAsset::LoadAndSet(Icon, info.IconAsset, LoadingSizeRate::Small);
}

void LeaderboardWindow::OnStart()
{
    BindClose(CloseButton);
    Bind(TopRankingButton, MenuButtonType::Tab, [this] { return ShowTop(); });
    Bind(MyRankingButton, MenuButtonType::Tab, [this] { return ShowMine(); });
}

// The window stands at once; what it tells comes in.
Stream<Unit> LeaderboardWindow::Open(const Models::GameEvent& event)
{
    _leaderboardName = event.EventID;
    EventEndDateText->SetText(EndOf(event));
    EventAssetLoader::LoadAndSetEventBanner(event, Banner);
    // Takes away the rows of the event shown before. UpdateList turns NoData on for an empty list,
    // so it has to be turned off after this, or it would claim no data while the read still runs.
    UpdateList({});
    NoData->SetActive(false);
    const auto open = DialogBase::Open();
    // Held in _opening, so that OnDisable can end a fill that is still waiting.
    return open.Do([this](Unit) { _opening = Fill().Subscribe(); });
}

Flow<Unit> LeaderboardWindow::Fill()
{
    const auto own = co_await LeaderboardUtil::ReadPlayer(_leaderboardName, BackendAuthService::Instance().BackendID());
    PlayerName->SetText(own.UserName);
    MyScore->SetText(FormatNumber(own.Score, "#,0"));
    // Place 0 shows as "--", place 1234 as "1,234位".
    MyPosition->SetText(own.Position > 0 ? FormatNumber(own.Position, "#,0") + "位" : "--");
    ImageAsset::LoadAndSet(PlayerIcon, own.IconAsset, LoadingSizeRate::Small);
    co_await ShowTop();
}

Flow<Unit> LeaderboardWindow::ShowTop()
{
    UpdateList(co_await LeaderboardUtil::Read(_leaderboardName, 0, listed));
    // The tab is marked only after its rows have come in, so mark and list agree.
    Select(TopRankingButton);
}

Flow<Unit> LeaderboardWindow::ShowMine()
{
    const auto around =
        co_await LeaderboardUtil::ReadAround(_leaderboardName, BackendAuthService::Instance().BackendID(), listed);
    if (around.empty()) co_return;  // who isn't there yet keeps seeing the best
    UpdateList(around);
    Select(MyRankingButton);
}

void LeaderboardWindow::Select(const Ref<Button>& shown)
{
    for (const auto& button : {TopRankingButton, MyRankingButton}) button->SetSelected(button == shown);
}

void LeaderboardWindow::UpdateList(LeaderboardUtil::List list)
{
    NoData->SetActive(list.empty());
    ScoreList->Show<LeaderboardScoreNode>(
        std::move(list), [](LeaderboardScoreNode& node, const LeaderboardInfo& info) { node.Initialize(info); });
    Scroll->ScrollToTop();
}

}
