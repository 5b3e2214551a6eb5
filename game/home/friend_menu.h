#pragma once

#include <map>

#include "engine/ui/input_field.h"
#include "engine/ui/list_view.h"
#include "engine/ui/scroll_view.h"
#include "game/home/friend_list_node.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class Tab;

// Whom the player follows, who follows him, and a way to find others by their ids.
class Friend_Menu : public ExclusiveButtonBlockUI, public ILoadableMenu {
public:
    enum class CurrentTab { FriendList = 0, AddFollow = 1, Follower = 2, Follow = 3 };  // as the tabs stand

    Stream<Unit> Load() override;

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    static constexpr std::size_t Most_Follows = 100;

    void ChangeTab(CurrentTab tab);
    void RefreshList();
    const FriendNodeData& ProfileOf(const FriendAPIData& one);

    Flow<Unit> SearchPlayer(std::string id);
    Stream<Unit> Act(const std::string& id, FriendNodeType type);
    Flow<Unit> Follow(std::string id);
    Flow<Unit> UnFollow(std::string id);
    Flow<Unit> ReloadFriendData(std::string title, std::string message);

    std::vector<Ref<Tab>> Tabs;
    Ref<Entity> ListPage, SearchPage;
    Ref<ScrollView> FriendScroll;
    Ref<ListView> FriendNodeParent;
    Ref<Entity> NoFriendText;
    Ref<Label> NoFriendWords, FriendCountText;

    Ref<Label> UserID;
    Ref<Button> CopyUserIDButton, SearchIDButton;
    Ref<InputField> SearchIDInputField;
    Ref<FriendListNode> FoundPlayer;
    Ref<Entity> NobodyFound;

    CurrentTab _tab = CurrentTab::FriendList;
    std::map<std::string, FriendNodeData> _profiles;  // of those who came into view, by their ids
};

}
