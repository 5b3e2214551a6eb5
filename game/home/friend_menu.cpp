/*
 * Runs the friend screen: three lists and a search by id, chosen by tabs. Load fetches the
 * relations, which the lists then read from FriendInvitationHelper, while names come later, row by
 * row, into _profiles. A tap on a row or on the player found goes through Act to Follow or
 * UnFollow, and both end in ReloadFriendData, so the screen shows the new relations.
 */
#include "game/home/friend_menu.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/helpers/texts.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/state/gv.h"
#include "game/state/progress.h"
#include "game/ui/message_box.h"
#include "game/ui/tab.h"

namespace Orvane {

FIELDS(Friend_Menu, Tabs, ListPage, SearchPage, FriendScroll, FriendNodeParent, NoFriendText, NoFriendWords,
       FriendCountText, UserID, CopyUserIDButton, SearchIDButton, SearchIDInputField, FoundPlayer, NobodyFound)

namespace {

// What a tab lists, and why there may be nothing yet.
struct View {
    std::vector<FriendAPIData> (*List)();
    FriendNodeType Type;
    const char* Empty;
};

// The search tab would fall through to the friends, but RefreshList is not called while it is
// open.
const View& ViewOf(Friend_Menu::CurrentTab tab)
{
    using Tab = Friend_Menu::CurrentTab;
    static const View friends{&FriendInvitationHelper::GetFriends, FriendNodeType::Friend,
                              "フォローし合うと、\nここに並びます。"};
    static const View followers{&FriendInvitationHelper::GetFollowers, FriendNodeType::Follower,
                                "いっしょに走った人が、\nフォローしてくれるかも。"};
    static const View follows{&FriendInvitationHelper::GetFollows, FriendNodeType::Follow,
                              "「さがす」から、\nだれかをフォローできます。"};
    return tab == Tab::Follower ? followers : tab == Tab::Follow ? follows : friends;
}

// Works from the player's side: whoever he does not follow is Search, even a follower, so that the
// button offers to follow. Friend needs the id in both lists.
FriendNodeType TypeOf(const std::string& id)
{
    const auto isIn = [&](const std::vector<std::string>& ids) { return std::ranges::count(ids, id) > 0; };
    if (!isIn(FriendInvitationHelper::GetFollowsID())) return FriendNodeType::Search;
    return isIn(FriendInvitationHelper::GetFollowersID()) ? FriendNodeType::Friend : FriendNodeType::Follow;
}

Stream<Unit> Tell(const char* title, int code)
{
    return MessageBox::Confirm(title, ErrorMessages::Get(code).Message, MenuButtonType::Ok);
}

}

// ---- Its life

Stream<Unit> Friend_Menu::Load()
{
    // Forgetting the profiles makes the names be asked for again after each load.
    _profiles.clear();
    return FriendInvitationHelper::LoadFriend();
}

void Friend_Menu::OnCreate()
{
    for (std::size_t i = 0; i < Tabs.size(); ++i) {
        // The index becomes the key of the tab and is cast to CurrentTab on a tap, so the order of
        // Tabs must match the values of the enum.
        Tabs[i]->Initialize(static_cast<int>(i));
        Tabs[i]->SubscribeClickButton(ButtonBlock(), MenuButtonType::Tab);
        Tabs[i]->OnTap().Subscribe([this](int tab) { ChangeTab(static_cast<CurrentTab>(tab)); }).AddTo(this);
    }
    SearchIDInputField->SetFilter(&EtcHelper::OnValidateInput);
    Bind(SearchIDButton, MenuButtonType::Common, [this] { return SearchPlayer(SearchIDInputField->Text()); });
    Bind(CopyUserIDButton, MenuButtonType::Common, [] {
        EtcHelper::CopyToClipboard(gv::Instance().CurrentUser.UserID());
        return MessageBox::Confirm("コピー成功", "プレイヤーIDをコピーしました。", MenuButtonType::CloseWindow);
    });
}

void Friend_Menu::OnEnable() { ChangeTab(CurrentTab::FriendList); }

void Friend_Menu::ChangeTab(CurrentTab tab)
{
    _tab = tab;
    const bool isSearch = tab == CurrentTab::AddFollow;
    for (const auto& one : Tabs) one->ChangeSelected(one->Key() == static_cast<int>(tab));
    ListPage->SetActive(!isSearch);
    SearchPage->SetActive(isSearch);
    SearchIDButton->Self().SetActive(isSearch);
    if (isSearch) {
        // The search page starts afresh each time: the input is emptied and the last result
        // hidden.
        UserID->SetText(gv::Instance().CurrentUser.UserID());
        SearchIDInputField->SetText("");
        FoundPlayer->SetActive(false);
        NobodyFound->SetActive(false);
    } else {
        RefreshList();
        FriendScroll->ScrollToTop();
    }
}

// ---- The lists

void Friend_Menu::RefreshList()
{
    const auto& view = ViewOf(_tab);
    auto all = view.List();
    // The count is of those whom the player follows, whichever list is open, since the limit
    // applies to them.
    FriendCountText->SetText(Format("{0}/{1}", gv::Instance().FollowsData.size(), Most_Follows));
    NoFriendText->SetActive(all.empty());
    NoFriendWords->SetText(view.Empty);
    // Type and time are captured once, so all rows of a list are measured against the same moment,
    // even when a name arrives later and they are drawn again.
    FriendNodeParent->Show<FriendListNode>(
        std::move(all), [this, type = view.Type, now = OrvaneDateTime::Now()](auto& node, const FriendAPIData& one) {
            node.Initialize(ProfileOf(one), type, now, [this, id = one.ID, type] { return Act(id, type); });
        });
}

// The account service knows the names. It is asked for those alone whom the player gets to see, and their rows stand
// meanwhile.
const FriendNodeData& Friend_Menu::ProfileOf(const FriendAPIData& one)
{
    // Only the first sight of an id sends a request. The entry is made before the reply, so
    // drawing the row again meanwhile finds it and does not ask twice. A std::map keeps its
    // elements in place, so the returned reference outlasts later insertions, though not the clear
    // in Load.
    const auto [known, isNew] = _profiles.try_emplace(one.ID);
    if (isNew) {
        known->second = {.ID = one.ID, .AssistCharacters = one.AssistCharacters, .LastLoginDate = one.LastUpdateTime};
        FriendInvitationHelper::GetFriendProfile(one)
            .Subscribe([this](const FriendNodeData& named) {
                auto& profile = _profiles[named.ID] = named;
                if (profile.Name.empty()) profile.Name = "名のらない人";  // the service refuses to tell
                // The row was drawn without a name, so the list has to be drawn again.
                FriendNodeParent->Refresh();
            })
            .AddTo(this);
    }
    return known->second;
}

// ---- What the player does

Flow<Unit> Friend_Menu::SearchPlayer(std::string id)
{
    // The player's own id is turned away before anything is hidden or asked. The id is taken by
    // value because the flow still needs it after its waits.
    if (id == gv::Instance().CurrentUser.UserID()) co_return co_await Tell("プレイヤー検索", 28000);
    FoundPlayer->SetActive(false);
    NobodyFound->SetActive(false);
    // As a list, a search without a result is simply empty instead of a stream that ends without a
    // value.
    const auto found = co_await FriendInvitationHelper::SearchPlayer(id).ToList();
    FoundPlayer->SetActive(!found.empty());
    NobodyFound->SetActive(found.empty());
    if (found.empty()) co_return;
    // The relation is worked out again at the tap, as it may have changed since the search.
    FoundPlayer->Initialize(found[0], TypeOf(id), OrvaneDateTime::Now(), [this, id] { return Act(id, TypeOf(id)); });
}

Stream<Unit> Friend_Menu::Act(const std::string& id, FriendNodeType type)
{
    // For those already followed the same tap means the opposite, and the limit does not matter.
    if (type == FriendNodeType::Follow || type == FriendNodeType::Friend) return AsStream(UnFollow(id));
    // With 99 follows one more is possible; with 100 the player is told so and no request is sent.
    const bool isFull = gv::Instance().FollowsData.size() >= Most_Follows;
    if (type == FriendNodeType::Search && isFull) return Tell("フォロー", 28002);
    return AsStream(Follow(id));
}

Flow<Unit> Friend_Menu::Follow(std::string id)
{
    const auto reply = co_await AskServer([id] { return ServerAPI::FollowAsObservable({.Follow = id}); });
    // Following may advance missions, so those in the reply replace the known ones.
    if (reply.Missions) EtcHelper::OverwriteNewMission(*reply.Missions);
    co_await ReloadFriendData("フォロー", "フォローしました！");
}

Flow<Unit> Friend_Menu::UnFollow(std::string id)
{
    co_await MessageBox::Consent("フォロー解除", "フォローを解除してもよろしいですか？");
    co_await AskServer([id] { return FriendInvitationHelper::UnFollow(id); });
    co_await ReloadFriendData("フォロー解除", "フォローを解除しました。");
}

Flow<Unit> Friend_Menu::ReloadFriendData(std::string title, std::string message)
{
    // The relations must be loaded before RefreshList, which reads them. The player found is
    // hidden because his button still shows the old relation, and the message comes last, over a
    // list that is up to date.
    co_await FriendInvitationHelper::LoadFriend();
    FoundPlayer->SetActive(false);
    if (_tab != CurrentTab::AddFollow) RefreshList();
    co_await MessageBox::Confirm(title, message, MenuButtonType::Ok);
}

}
