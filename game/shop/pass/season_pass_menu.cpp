/*
 * Shows the player's season pass: which tracks he owns, what the others cost and how far he is in
 * the current tier. OnPrepare binds the buttons, and ShowPass sets the tracks, the skip condition
 * and the gauge from the pass it is given. SkipTier asks the player, has the server skip one tier,
 * stores the reply and updates the menu.
 */
#include "game/shop/pass/season_pass_menu.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/master_loader.h"
#include "game/quest/quest_helper.h"
#include "game/rules/pass_tiers.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/shop/pass/season_pass_dialogs.h"
#include "game/shop/shop_helper.h"
#include "game/state/gv.h"
#include "game/state/progress.h"
#include "game/ui/tips_ui.h"

namespace Orvane {

FIELDS(SeasonPassMenu, BASE(PassMenu), ActiveSilver, ActiveGold, SilverPrice, GoldPrice, SilverOwned, GoldOwned,
       TierText, PointText, NeedPointText, Progress, RankSkipButton, TierSkipDialog)

void SeasonPassMenu::OnPrepare()
{
    Bind(ActiveSilver, MenuButtonType::OpenWindow, [this] { return GoShop(); });
    Bind(ActiveGold, MenuButtonType::OpenWindow, [this] { return GoShop(); });
    Bind(RankSkipButton, _canRankSkip, MenuButtonType::Common, [this] { return SkipTier(); });
    // When the dialog emits this, its Ask answers no and SkipTier ends there, so the orb shop is
    // opened from here.
    TierSkipDialog->OnWantsOrbs()
        .FlatMap([](Unit) { return ShopHelper::Open(Models::ShopType::PaidOrb); })
        .Subscribe()
        .AddTo(this);
    TipsUI::ShowTipsAtFirstVisit(Models::TipsSceneID::SeasonPass).Subscribe().AddTo(this);
}

void SeasonPassMenu::ShowPass(const SeasonPassData& pass)
{
    const auto& user = pass.UserSeasonPass;
    const auto rank = Rules::HighestRank(user.Rank);
    const auto show = [](const Ref<Button>& button, const Ref<Entity>& owned, const Ref<Label>& price, bool isOwned,
                         ItemType item) {
        button->Self().SetActive(!isOwned);
        owned->SetActive(isOwned);
        price->SetText(ShopHelper::PriceOf(item));
    };
    const bool isGold = rank == PassRank::Gold;
    // A Normal player sees both buttons, the second at the PassBlack price. A Gold player sees
    // only the second, at the PassBlackOnly price. For Black both give way to the owned marks.
    show(ActiveSilver, SilverOwned, SilverPrice, rank != PassRank::Normal, ItemType::PassGold);
    show(ActiveGold, GoldOwned, GoldPrice, rank == PassRank::Black,
         isGold ? ItemType::PassBlackOnly : ItemType::PassBlack);
    // With 50 tiers in the table a skip is offered up to position 49; at 50 there is no next one.
    _canRankSkip.Set(pass.SeasonPassMaster->Skipable &&
                     user.CurrentTierPosition < static_cast<int>(pass.SeasonPassMaster->Details.size()));
    UpdatePointGauge(pass);
}

void SeasonPassMenu::UpdatePointGauge(const SeasonPassData& pass)
{
    const int owned = EtcHelper::GetCurrentTierOwnedPoint(pass);
    const int needed = EtcHelper::GetCurrentTierNeededPoint(pass);
    TierText->SetText(pass.UserSeasonPass.CurrentTierPosition);
    PointText->SetText(FormatNumber(owned, "N0"));
    NeedPointText->SetText(FormatNumber(needed, "N0"));
    // A tier that needs no points shows a full bar instead of dividing by zero. The casts keep the
    // fraction: 30 of 40 gives 0.75, where integers would give 0.
    Progress->SetValue(needed > 0 ? static_cast<float>(owned) / static_cast<float>(needed) : 1);
}

Flow<Unit> SeasonPassMenu::SkipTier()
{
    const auto pass = Pass();
    if (!co_await TierSkipDialog->Ask(pass->UserSeasonPass.CurrentTierPosition, gv::Tier_Skip_Cost)) co_return;
    const Server::SkipPassTierRequest request{pass->SeasonPassMaster->ID};
    const auto reply = co_await AskServer([request] { return ServerAPI::SkipPassTierAsObservable(request); });
    // The reply has to be stored before the menu is updated. Pass() is then asked again, since the
    // one fetched above dates from before the skip, and there may be none now.
    co_await gv::Instance().Store(reply);
    UpdateMenu();
    if (Pass()) GoTo(Pass()->UserSeasonPass.CurrentTierPosition);
    co_await OrvaneLoading::OrvaneWaitForCompleted([] { return QuestHelper::SelectNewQuest(); });
}

}
