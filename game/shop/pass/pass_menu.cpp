/*
 * Drives the screen of a pass: the strip of tiers, the runner on it and the taking of rewards.
 * OnEnable and each taken reward lead to UpdateMenu, which fetches _pass anew from gv, redraws the
 * strip and lets the derived class show its own part through ShowPass. The three Receive methods
 * ask the server and end in Arrive, which shows the gifts, stores the reply and updates the menu.
 * The gifts are worked out here from _pass rather than read from the reply, so they must be
 * gathered before Arrive renews it.
 */
#include "game/shop/pass/pass_menu.h"

#include <algorithm>

#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "engine/ui/display.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "framework/prefs/player_prefs.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/helpers/texts.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/quest/quest_helper.h"
#include "game/rules/pass_tiers.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/shop/pass/season_pass_dialogs.h"
#include "game/shop/shop_helper.h"
#include "game/state/gv.h"
#include "game/ui/common_item_icon.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/message_box.h"
#include "game/ui/received_dialog.h"

namespace Orvane {

FIELDS(PassMenu, Season, Nothing, Remain, RemainTimeText, ScrollRect, TierParent, TierOriginal, Runner, SpaceValue,
       Padding, PickupedReward, PickupButton, PickupIcon, PickupWords, RepeatRewardParent, RepeatRewardIcon,
       RepeatButton, RepeatWords, AllRewardButton, WaitingCount, RewardDialog, BuyPassDialog)

namespace {

constexpr float secondsToRun = 0.8f;

Gift GiftOf(const Models::SeasonPassReward& reward, int times)
{
    return {.Type = reward.RewardItemType, .ID = reward.ItemID, .Count = reward.ItemCount * times};
}

std::string NameOf(const Models::SeasonPassReward& reward)
{
    // Characters have their names in their own master. One that isn't found there gets an empty
    // name.
    if (reward.RewardItemType != ItemType::Character) return NameOfItem(reward.ItemID, reward.RewardItemType);
    const auto character = MasterLoader::GetMaster<Models::Character>(reward.ItemID);
    return character ? character->Name : "";
}

}

// ---- Its life

Stream<ILoadableMenu::LoadList> PassMenu::GetPreLoaders()
{
    LoadList loads;
    const auto add = [&](ItemType type, const std::string& id) {
        // Only the square icons of characters are loaded ahead, for the repeated reward as well as
        // for the tiers. Without a pass the list stays empty.
        if (type != ItemType::Character) return;
        const CharacterIconSettings icon(id, CharacterAssetType::SquareIcon);
        loads.push_back(CharacterAssetLoader::LoadSprite(icon).ToUnit());
    };
    if (const auto pass = gv::Instance().GetSeasonPassByType(Type())) {
        add(pass->SeasonPassMaster->ItemType, pass->SeasonPassMaster->ItemID);
        for (const auto& tier : pass->SeasonPassMaster->Details) {
            for (const auto& reward : tier.Rewards) add(reward.RewardItemType, reward.ItemID);
        }
    }
    return Return(loads);
}

void PassMenu::OnCreate()
{
    Bind(AllRewardButton, _canReceive, MenuButtonType::OpenWindow, [this] { return ReceiveAll(); });
    Bind(RepeatButton, _canReceiveRepeatReward, MenuButtonType::Common, [this] { return ReceiveRepeat(); });
    Bind(PickupButton, MenuButtonType::Common, [this] { GoPickupPoint(); });
    ScrollRect->OnScroll().Subscribe([this](Vector2) { UpdatePickupRewardView(); }).AddTo(this);
    // OnCreate is final, so this is where a derived class binds its own buttons.
    OnPrepare();
}

void PassMenu::OnEnable()
{
    ReachTheEdge();
    UpdateMenu();
    _scroll = NextFrame().Subscribe([this](Unit) {  // before, the strip has no length
        if (_pass) ScrollRect->SetHorizontalPosition(PositionOf(_pass->UserSeasonPass.CurrentTierPosition));
        UpdatePickupRewardView();
    });
}

void PassMenu::UpdateMenu()
{
    _pass = gv::Instance().GetSeasonPassByType(Type());
    for (const auto& part : Season) part->SetActive(_pass != nullptr);
    Nothing->SetActive(!_pass);
    // All that follows reads the pass, and so does ShowPass, which therefore never runs without
    // one.
    if (!_pass) return;
    const auto& user = _pass->UserSeasonPass;
    const auto& master = *_pass->SeasonPassMaster;
    Remain->SetActive(EtcHelper::EndsSoon(master.EndDate));
    RemainTimeText->SetText(EtcHelper::UIDisplayTimespan(OrvaneDateTime::Now() - master.EndDate));

    const int repeats = Rules::RepeatsToTake(master.Tiers, user);
    // The number on the button counts each repeat singly: three open rewards and two repeats show
    // 5.
    const auto waiting =
        Rules::RewardsToTake(user, user.CurrentTierPosition).size() + static_cast<std::size_t>(repeats);
    _canReceive.Set(waiting > 0);
    WaitingCount->Self().SetActive(waiting > 0);
    WaitingCount->SetText(static_cast<int>(waiting));
    RepeatRewardParent->SetActive(master.ItemType != ItemType::NoneItem);
    RepeatRewardIcon->Show({.Type = master.ItemType, .ID = master.ItemID, .Count = master.ItemCount});
    _canReceiveRepeatReward.Set(repeats > 0);
    RepeatWords->SetText(Format("そのあとは\n{0}ごと", master.RepeatPoint));

    UpdateStrip();
    ShowPass(*_pass);
}

// ---- The strip

// The template is as wide as the narrowest screen. On a wider one the strip goes on to the right edge.
void PassMenu::ReachTheEdge()
{
    constexpr float narrowest = 750;
    auto& strip = *ScrollRect->Get<engine::Rectangle>();
    const float beyond = (Display::Current().Size().x - narrowest) / 2;
    // Only the difference from the last call is added, so enabling the menu again on the same
    // screen changes nothing. A width of 950 gives 100 the first time and 0 the second.
    const float more = beyond - std::exchange(_beyond, beyond);
    const auto size = strip.SizeOffset(), at = strip.AnchoredPosition();
    strip.SetSizeOffset({size.x + more, size.y});
    // Growing happens around the pivot. Moving by the pivot's share of the growth keeps the left
    // edge in place.
    strip.SetAnchoredPosition({at.x + more * strip.Pivot().x, at.y});
}

void PassMenu::CreateTiers()
{
    DestroyChildren(*TierParent);
    _tiers.clear();
    for (const auto& detail : _pass->SeasonPassMaster->Details) {
        const auto tier = TemplateFactory::Clone<SeasonPassTier>(*TierOriginal, {.parent = TierParent.Get()});
        // Tiers are numbered from 1: the list is still empty when the first is made. Tap and the
        // requests to the server use the same numbers.
        tier->Initialize(detail, static_cast<int>(_tiers.size()) + 1,
                         [this](SeasonPassTier::GetRewardParameter tapped) { Tap(tapped); });
        _tiers.push_back(tier);
    }
    _shownPass = _pass->SeasonPassMaster->ID;
}

void PassMenu::UpdateStrip()
{
    // Cloning is done only for another pass. For the same one the tiers on the strip just get
    // their new status.
    if (_shownPass != _pass->SeasonPassMaster->ID) CreateTiers();
    const auto& user = _pass->UserSeasonPass;
    // 0 stands for no such reward, and UpdatePickupRewardView hides the hint then.
    _pickupTier = 0;
    for (std::size_t i = 0; i < _tiers.size(); ++i) {
        _tiers[i]->UpdateStatus(user);
        // The first tier that names a node wins, but the loop goes on, as the later tiers need
        // their status too.
        const auto* pickup = _pickupTier == 0 ? _tiers[i]->GetPickupedNode() : nullptr;
        if (!pickup) continue;
        _pickupTier = static_cast<int>(i) + 1;
        PickupIcon->Show(GiftOf(pickup->Detail(), 1));
        PickupWords->SetText(Format("{0}までいくと、\n{1}。", _pickupTier, NameOf(pickup->Detail())));
    }
    RunTo(user);
}

// From where the player has last seen him.
void PassMenu::RunTo(const UserPass& user)
{
    // The smaller of the two, so that he never starts ahead of the tier reached. Seen at 3 and now
    // at 7, he runs from 3 to 7.
    const int seen = std::min(PlayerPrefsStaticInstance::GetInt(user.ID), user.CurrentTierPosition);
    const auto run =
        Count<float>(this, CalculateTierCenterPosition(seen), CalculateTierCenterPosition(user.CurrentTierPosition),
                     secondsToRun, [this](float x) { Runner->SetAnchoredPosition({x, Runner->AnchoredPosition().y}); });
    // Set before the run can end, as its end clears it. The callback is hung on before Complete is
    // called below for the same reason.
    _isRunning = true;
    run->OnComplete([this] {
        _isRunning = false;
        UpdatePickupRewardView();
    });
    // Nothing new was reached, so he stands there at once without a run.
    if (seen == user.CurrentTierPosition) run->Complete();
    // Stored at the start of the run, so leaving the screen halfway doesn't bring the same run
    // again.
    PlayerPrefsStaticInstance::SetInt(user.ID, user.CurrentTierPosition);
}

float PassMenu::TierWidth() const
{
    // One step on the strip, the gap included. It takes the first tier as the measure, so all must
    // be equally wide.
    return _tiers.empty() ? 0 : _tiers.front()->Get<engine::Rectangle>()->Width() + SpaceValue;
}

// From the left end of the strip. Who has reached none yet stands at the first.
float PassMenu::CalculateTierCenterPosition(int tier) const
{
    // With tiers 100 wide, a gap of 14 and a padding of 10, tier 1 gives 10 + 114 - 64 = 60, its
    // middle, and tier 2 gives 174.
    return Padding + TierWidth() * static_cast<float>(std::max(tier, 1)) - (TierWidth() + SpaceValue) * 0.5f;
}

// Of the scroll view, when this tier is the third in sight.
float PassMenu::PositionOf(int tier) const
{
    const float hidden = ScrollRect->Content->Width() - ScrollRect->Get<engine::Rectangle>()->Width();
    // The part that can be scrolled counts as 1. With steps of 114 and 912 hidden, tier 5 gives
    // 228 / 912 = 0.25. Tiers up to 3 stay at the left end, and a strip that fits entirely gives 0
    // without a division.
    return hidden <= 0 ? 0 : std::clamp(TierWidth() * static_cast<float>(tier - 3) / hidden, 0.0f, 1.0f);
}

void PassMenu::UpdatePickupRewardView()
{
    const auto at = PickupedReward->AnchoredPosition();  // the runner has the room at the first tier
    const bool isAtStart = _pass && _pass->UserSeasonPass.CurrentTierPosition < 2;
    PickupedReward->SetAnchoredPosition({isAtStart ? 402.0f : 0.0f, at.y});
    // Seen only while the strip stands left of the place where the tier before the praised one is
    // third in sight. GoPickupPoint scrolls at least that far, so the hint goes away on arrival.
    PickupedReward->Self().SetActive(!_isRunning && _pickupTier > 0 &&
                                     PositionOf(_pickupTier - 1) > ScrollRect->HorizontalPosition());
}

void PassMenu::GoTo(int tier)
{
    // Ends the view's own movement, which would otherwise pull against the motion started next.
    ScrollRect->StopMovement();
    const auto motion = Count<float>(this, ScrollRect->HorizontalPosition(), PositionOf(tier), secondsToRun,
                                     [this](float position) { ScrollRect->SetHorizontalPosition(position); });
    motion->SetEase(Ease::InOutCubic);
    // Shares its subscription with the wait in OnEnable, so a jump replaces a first positioning
    // that is still pending.
    _scroll = WaitForCompleted(motion).Subscribe();
}

// ---- Rewards

std::vector<Gift> PassMenu::GetAvailableRewards(int tier) const
{
    if (!_pass) return {};
    const auto& master = *_pass->SeasonPassMaster;
    std::vector<Gift> gifts;
    for (const auto& [at, track] : Rules::RewardsToTake(_pass->UserSeasonPass, tier)) {
        // Tiers count from 1 and tracks from 0: tier 3 on track 1 is Details[2].Rewards[1].
        const auto& reward = master.Details[static_cast<std::size_t>(at - 1)].Rewards[static_cast<std::size_t>(track)];
        if (reward.RewardItemType == ItemType::NoneItem) continue;
        const bool isBoosted = reward.Boostable && _pass->UserSeasonPass.Boostable;
        // Needs both a reward that can be boosted and a player who has the boost. At a rate of 2,
        // 50 pieces become 100, and a rate below 1 counts as 1.
        gifts.push_back(GiftOf(reward, isBoosted ? std::max(master.BoostRate, 1) : 1));
    }
    return gifts;
}

std::vector<Gift> PassMenu::GetRepeatReward() const
{
    if (!_pass) return {};
    const auto& master = *_pass->SeasonPassMaster;
    const int times = Rules::RepeatsToTake(master.Tiers, _pass->UserSeasonPass);
    if (times == 0) return {};
    // Several repeats become one gift: three times 20 pieces is a single entry of 60.
    return {{.Type = master.ItemType, .ID = master.ItemID, .Count = master.ItemCount * times}};
}

// What is taken already, or not yet reached, does nothing, nor does an item on a track that the player lacks. A hero
// there leads to the shop.
void PassMenu::Tap(SeasonPassTier::GetRewardParameter tapped)
{
    const auto& user = _pass->UserSeasonPass;
    const auto waiting = Rules::RewardsToTake(user, tapped.Tier);
    const auto isIt = [&](const Rules::PassPlace& place) {
        return place.Tier == tapped.Tier && place.Track == tapped.Track;
    };
    const auto& tier = _pass->SeasonPassMaster->Details[static_cast<std::size_t>(tapped.Tier - 1)];
    const auto& reward = tier.Rewards[static_cast<std::size_t>(tapped.Track)];
    // Compares the track's number with that of the rank, so ranks and tracks must be numbered
    // alike. It is asked first, so a tap on a track the player lacks never reaches the server.
    if (tapped.Track > static_cast<int>(Rules::HighestRank(user.Rank))) {
        if (reward.RewardItemType == ItemType::Character) GoShop().Subscribe().AddTo(this);
    } else if (std::ranges::any_of(waiting, isIt)) {
        ReceiveReward(tapped.Tier).Subscribe().AddTo(this);
    }
}

Flow<Unit> PassMenu::ReceiveReward(int tier)
{
    const Server::ReceivePassRewardRequest request{_pass->SeasonPassMaster->ID, tier};
    const auto reply = co_await AskServer([request] { return ServerAPI::ReceivePassRewardAsObservable(request); });
    // Gathered after the reply, so a request that fails shows no gifts, and before Arrive, while
    // _pass still has them as waiting.
    co_await Arrive(reply, GetAvailableRewards(tier));
}

Flow<Unit> PassMenu::ReceiveRepeat()
{
    const int reached = _pass->UserSeasonPass.CurrentTierPosition;
    // The repeated reward is asked for as the tier after the one reached: at tier 30 the request
    // names 31.
    const Server::ReceivePassRewardRequest request{_pass->SeasonPassMaster->ID, reached + 1};
    const auto reply = co_await AskServer([request] { return ServerAPI::ReceivePassRewardAsObservable(request); });
    auto gifts = GetRepeatReward();
    // For the normal pass the rewards still waiting on the tiers are shown along with the repeated
    // one, for other passes the repeated one alone.
    if (Type() == Models::SeasonPassType::Normal)
        std::ranges::copy(GetAvailableRewards(reached), std::back_inserter(gifts));
    co_await Arrive(reply, std::move(gifts));
}

Flow<Unit> PassMenu::ReceiveAll()
{
    const Server::ReceivePassRewardAllRequest request{_pass->SeasonPassMaster->ID};
    const auto reply = co_await AskServer([request] { return ServerAPI::ReceivePassRewardAllAsObservable(request); });
    // The same two sources that UpdateMenu counts for the number on the button, joined into one
    // list.
    auto gifts = GetAvailableRewards(_pass->UserSeasonPass.CurrentTierPosition);
    std::ranges::copy(GetRepeatReward(), std::back_inserter(gifts));
    co_await Arrive(reply, std::move(gifts));
}

Flow<Unit> PassMenu::Arrive(Server::ReceivePassRewardResponse reply, std::vector<Gift> gifts)
{
    RewardDialog->Show(std::move(gifts), reply.AnyOverLimitItem ? "持ちきれない分は、お預かりしています。" : "");
    // Has to come before UpdateMenu, which takes the pass from gv again. The gifts were handed
    // over by value, so the change doesn't touch them.
    co_await gv::Instance().Store(reply);
    UpdateMenu();
    // The menu is up to date behind the dialog by now. The notice about the mailbox waits until
    // the player has closed it, so the two don't overlap.
    co_await RewardDialog->OnClose();
    if (reply.AnyOverLimitItem) {
        co_await MessageBox::Confirm("確認", "所持上限の為、メールボックスに送付しました");
    }
    co_await OrvaneLoading::OrvaneWaitForCompleted([] { return QuestHelper::SelectNewQuest(); });
}

// ---- To the shop

Flow<Unit> PassMenu::GoShop()
{
    // The shop opens only on a yes. The dialog gets the pass itself, so there must be one.
    if (co_await BuyPassDialog->Ask(*_pass)) co_await ShopHelper::Open(Models::ShopType::SeasonPass);
}

}
