#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/list_view.h"
#include "engine/ui/scroll_view.h"
#include "game/events/leaderboard.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

namespace Models {
struct GameEvent;
}

// A row of a leaderboard. The first three have a crown of their own.
class LeaderboardScoreNode : public UIBase {
public:
    void Initialize(const LeaderboardInfo& info);

private:
    Ref<Label> Position, Name, Score;
    Ref<Image> Icon;
    std::vector<Ref<Entity>> CrownImage;  // of the first, the second and the third
};

// Who stands where in an event: the player himself, and the best 100 or the 100 around him.
class LeaderboardWindow : public DialogBase {
public:
    using DialogBase::Open;
    Stream<Unit> Open(const Models::GameEvent& event);

protected:
    void OnStart() override;
    void OnDisable() override { _opening = Subscription(); }

private:
    Flow<Unit> Fill();
    Flow<Unit> ShowTop();
    Flow<Unit> ShowMine();
    void Select(const Ref<Button>& shown);
    void UpdateList(LeaderboardUtil::List list);

    Ref<ListView> ScoreList;
    Ref<ScrollView> Scroll;
    Ref<Button> TopRankingButton, MyRankingButton, CloseButton;
    Ref<Label> EventEndDateText, MyPosition, MyScore, PlayerName;
    Ref<Image> PlayerIcon, Banner;
    Ref<Entity> NoData;

    std::string _leaderboardName;
    SerialSubscription _opening;
};

}
