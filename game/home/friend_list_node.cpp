/*
 * Shows another player as a row, with a button to follow or to unfollow. What a tap does comes
 * from the caller through Initialize, so the row itself knows nothing of the server.
 */
#include "game/home/friend_list_node.h"

#include "engine/ui/button.h"
#include "game/data/helpers/texts.h"
#include "game/rules/game_time.h"
#include "game/ui/character_node.h"

namespace Orvane {

FIELDS(FriendListNode, UserName, UserLoginTime, Assist1Character, Assist2Character, OfflineImage, OnlineImage,
       RequestButton, DeleteButton)

void FriendListNode::OnStart()
{
    // Both buttons may share one action because Initialize shows just one of them. It is looked up
    // at the tap, so a row filled anew runs its latest action.
    for (const auto& button : {RequestButton, DeleteButton}) {
        Bind(button, MenuButtonType::Common, [this] { return _act(); });
    }
}

void FriendListNode::Initialize(const FriendNodeData& user, FriendNodeType type, DateTime nowTime,
                                Function<Stream<Unit>()> act)
{
    _act = std::move(act);
    UserName->SetText(user.Name);
    // Without a login date the earliest possible time stands in, and the player counts as offline.
    const auto lastSeen = Rules::ToFakeJST(user.LastLoginDate.value_or(DateTime::MinValue));
    UserLoginTime->SetText(EtcHelper::GetLastLoginTimeText(lastSeen, nowTime));
    // Exactly five minutes is already offline; 4.9 is still online.
    const bool isOffline = (nowTime - lastSeen).TotalMinutes() >= Offline_Minutes;
    OfflineImage->SetActive(isOffline);
    OnlineImage->SetActive(!isOffline);
    // The list must have two places, but either may be empty, and its node is then hidden.
    for (const auto& [node, character] : {std::pair(Assist1Character, user.AssistCharacters.at(0)),
                                          std::pair(Assist2Character, user.AssistCharacters.at(1))}) {
        node->SetActive(character && character->Character());
        if (character && character->Character()) node->Initialize(character);
    }
    const bool isFollowed = type == FriendNodeType::Follow || type == FriendNodeType::Friend;
    RequestButton->Self().SetActive(!isFollowed);
    DeleteButton->Self().SetActive(isFollowed);
}

}
