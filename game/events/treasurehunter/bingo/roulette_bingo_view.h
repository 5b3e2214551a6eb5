#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/events/treasurehunter/bingo/roulette_data.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

class BingoAnimationView;
class BingoSectionCell;
class BingoView;
class ReceivedDialog;
class RouletteBingoRewardListDialog;
class RouletteView;

// The roulette bingo of a treasure hunt, before the backdrop of the hunt's own menu. The server decides a draw and
// gives everything at once. What the player then watches only tells of it, so he may skip it at any moment, and the
// card on the screen is ahead of the stamps.
class RouletteBingoView : public ExclusiveButtonBlockUI {
public:
    Stream<Unit> LoadData();  // before it is shown
    Stream<Unit> OnBack() const { return _onBack; }

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;

private:
    bool HasNextSheet() const;
    void ShowSheet();
    void ShowMedals();
    void ShowSheetProgress();
    void ResetRouletteButton();

    Flow<Unit> DrawRoulette();
    Flow<Unit> RecoverFromFailure();
    void Present(Flow<Unit> presentation);
    Flow<Unit> PlayRoulette();
    Flow<Unit> PlayRouletteSkip();
    Flow<Unit> SkipRoulette();
    Flow<Unit> ShowRewards(std::vector<Gift> gifts);

    Ref<Button> BackButton, HomeButton, RouletteStartButton, RouletteSkipButton, RewardListButton;
    std::vector<Ref<Image>> RouletteItemImages;
    Ref<Label> RequireRouletteItemCount, HaveRouletteItemCount, SheetName, PlayCount, RemainCellCount, RemainTime;
    Ref<Entity> NotEnough;  // says where medals come from
    Ref<Orvane::RouletteView> RouletteView;
    Ref<Orvane::BingoView> BingoView;
    Ref<BingoSectionCell> CompleteRewardIcon;
    Ref<BingoAnimationView> RouletteAnimationView, LineAnimationView, CompleteAnimationView;
    Ref<ReceivedDialog> EarnRewardDialog;
    Ref<RouletteBingoRewardListDialog> RewardListDialog;

    std::shared_ptr<const Models::RouletteBingo> _bingo;
    UserRouletteBingo _userRouletteBingo;  // as the server last told of it
    std::optional<BingoSheet> _sheet;      // on the screen, with its card
    BingoCard _card;

    RouletteResultData _result;    // of the draw that is shown,
    std::size_t _playedCount = 0;  // and how many of its turns the player has seen to their end
    SerialSubscription _presentation;
    Subject<Unit> _onRouletteComplete;

    Property<bool> _canDraw;
    Orvane::ButtonBlock _rouletteSkipButtonBlock;
    SerialSubscription _timer;
    Subject<Unit> _onBack;
};

}
