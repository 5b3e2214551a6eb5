/*
 * Lists the player's friends and lets him invite those who are online. Open first runs
 * ListFriends, which loads friends and profiles, sorts them by status and clones a row for each,
 * and only then shows the window; Close destroys the rows, so the next opening builds them anew. A
 * row is an InvitationNode, whose button leads to Invite, and that needs a session before it can
 * ask the server. One nowTime serves the whole list, so status and login text agree within it.
 */
#include "game/coop/invitation_dialog.h"

#include <algorithm>

#include "engine/rx/combine.h"
#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/helpers/texts.h"
#include "game/rules/game_time.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/state/gv.h"
#include "game/ui/character_node.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(InvitationNode, InviteButton, Assist1Character, Assist2Character, Name, UserLoginTime, OnlineStatusImage,
       OfflineStatusImage, InQuestImage, LockObject)
FIELDS(InvitationDialog, BASE(DialogBase), Window, CloseButton, FollowEmptyText, FriendListParent, FriendListTemplate,
       FriendListScrollRect)

// ---- A friend

InvitationNode::PlayerStatus InvitationNode::GetPlayerStatus(const FriendAPIData& data, DateTime nowTime)
{
    // nowTime must be in the same reckoning as ToFakeJST yields, or the difference is off. A last
    // update later than nowTime gives negative minutes and counts as recent.
    const double minutes = (nowTime - Rules::ToFakeJST(data.LastUpdateTime)).TotalMinutes();
    // Past this limit a friend with a quest is not offline yet: the normal limit below still
    // decides. Both comparisons are strict, so whoever has just reached Normal_Offline_Minutes is
    // offline.
    if (!data.EntryQuestID.empty() && minutes < InQuest_Offline_Minutes) return PlayerStatus::InQuest;
    return minutes < Normal_Offline_Minutes ? PlayerStatus::Online : PlayerStatus::Offline;
}

void InvitationNode::Initialize(const FriendAPIData& data, PlayerStatus status, const std::string& playerName,
                                const std::shared_ptr<Matching>& matching, Orvane::ButtonBlock& buttonBlock,
                                DateTime nowTime)
{
    // The condition is a single fixed value, so a row keeps its state until the list is built
    // again. The action holds copies of the matching and the ID and calls a static method, so it
    // does not need the row itself.
    BindToOnClick(InviteButton, buttonBlock, Return(status == PlayerStatus::Online), MenuButtonType::Common,
                  [matching, id = data.ID] { return Invite(matching, id); })
        .AddTo(this);
    ChangePlayerStatus(status);
    Name->SetText(playerName);
    UserLoginTime->SetText(EtcHelper::GetLastLoginTimeText(Rules::ToFakeJST(data.LastUpdateTime), nowTime));
    const std::pair<Ref<CharacterNode>, OwnedCharacter> assists[] = {{Assist1Character, data.Assist1Character()},
                                                                     {Assist2Character, data.Assist2Character()}};
    for (const auto& [node, character] : assists) {
        // A friend may have set fewer than two characters; the node is then hidden and not
        // initialized with null.
        node->SetActive(character != nullptr);
        if (character) node->Initialize(character);
    }
}

void InvitationNode::ChangePlayerStatus(PlayerStatus status)
{
    OnlineStatusImage->SetActive(status == PlayerStatus::Online);
    OfflineStatusImage->SetActive(status == PlayerStatus::Offline);
    InQuestImage->SetActive(status == PlayerStatus::InQuest);
    LockObject->SetActive(status != PlayerStatus::Online);
    UserLoginTime->Self().SetActive(status == PlayerStatus::Offline);  // of the others it says nothing new
}

Flow<Unit> InvitationNode::Invite(std::shared_ptr<Matching> matching, std::string friendID)
{
    // Comes first because the request below carries the team code, which is read only after this
    // wait and so belongs to the session just found or made.
    const auto session = co_await matching->GetOrCreateFriendSession();
    // Whoever is already in the room is not asked again; the flow ends before anything is sent.
    if (session->Has(friendID)) co_return co_await MessageBox::Error(ErrorMessages::Get(26006).Message, "エラー");
    const auto& state = gv::Instance();
    const Server::RequestInviteTeamRequest request{state.CurrentUser.UserID(), friendID, state.TeamCode()};
    co_await AskServer([request] { return ServerAPI::RequestInviteTeamAsObservable(request); });
    // Reached only if the server took the request, since an exception from AskServer ends the flow
    // before.
    co_await MessageBox::Confirm("フレンド招待", "フレンド招待しました。");
}

// ---- All of them

namespace {

float HeightFor(std::size_t rows)
{
    constexpr float around = 152, row = 160;
    constexpr std::size_t most = 6;  // more are scrolled
    // An empty list gets the height of three rows, 152 + 160 * 3 = 632, which leaves room for the
    // text shown instead. Two rows give 472, and eight are cut to six, 1112.
    return around + row * static_cast<float>(rows ? std::min(rows, most) : 3);
}

}

Stream<Unit> InvitationDialog::Open()
{
    // The window opens only after the rows are there. If loading fails, it is not opened.
    return Defer([this] { return ListFriends(); }).FlatMap([this](Unit) {
        return DialogBase::Open().Do([this](Unit) { FriendListScrollRect->ScrollToTop(); });
    });
}

Stream<Unit> InvitationDialog::Close(Cause cause)
{
    return DialogBase::Close(cause).Do([this](Unit) {
        // Done after the base has closed, so the rows do not vanish while the window can still be
        // seen.
        for (const auto& row : FriendListParent->ChildList()) row->Destroy();
    });
}

Flow<Unit> InvitationDialog::ListFriends()
{
    co_await FriendInvitationHelper::LoadFriend();
    // Reads what LoadFriend has fetched, so it must come after it.
    const auto friends = FriendInvitationHelper::GetFollowAndFollowers();
    std::vector<Stream<FriendNodeData>> questions;
    for (const auto& one : friends) questions.push_back(FriendInvitationHelper::GetFriendProfile(one));
    // The profiles are asked for together, and WhenAll returns them in the order of the questions.
    // The loop below relies on that: profiles[i] belongs to friends[i].
    const auto profiles = co_await OrvaneLoading::OrvaneWaitForCompleted([questions] { return WhenAll(questions); });

    const auto nowTime = OrvaneDateTime::Now();
    std::vector<FriendData> rows;
    for (std::size_t i = 0; i < friends.size(); ++i) {
        rows.push_back({friends[i], profiles[i], InvitationNode::GetPlayerStatus(friends[i], nowTime)});
    }
    // The order of the enumerators in PlayerStatus decides who stands on top, so moving them
    // reorders the list. Being stable, the sort keeps friends of equal status in the order they
    // came in.
    std::ranges::stable_sort(rows, {}, &FriendData::Status);
    FollowEmptyText->SetActive(rows.empty());
    for (const auto& row : rows) Add(row, nowTime);
    Window->SetHeight(HeightFor(rows.size()));
}

void InvitationDialog::Add(const FriendData& data, DateTime nowTime)
{
    TemplateFactory::Clone<InvitationNode>(*FriendListTemplate, {.parent = FriendListParent.Get()})
        ->Initialize(data.ApiData, data.Status, data.Profile.Name, _matching, ButtonBlock(), nowTime);
}

}
