/*
 * Plays out draws of a roulette bingo whose outcome the server has already decided. LoadData must
 * have finished before the view is enabled, since OnEnable reads _bingo and the player's standing.
 * DrawRoulette keeps the reply, turns it into _result, marks _card, starts PlayRoulette through
 * Present and then waits for _onRouletteComplete. SkipRoulette swaps the running presentation for
 * PlayRouletteSkip, and OnDisable drops it; both ways lead to the same signal, so the waiting draw
 * gets on. _playedCount carries over from the one presentation to the other, so turns seen to
 * their end aren't told again.
 */
#include "game/events/treasurehunter/bingo/roulette_bingo_view.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "framework/core/exceptions.h"
#include "framework/rx/alarm.h"
#include "game/data/master_helper.h"
#include "game/data/models/event.h"
#include "game/data/tables/roulette_tables.h"
#include "game/events/current_event.h"
#include "game/events/treasurehunter/bingo/bingo_view.h"
#include "game/events/treasurehunter/bingo/reward_list_dialog.h"
#include "game/events/treasurehunter/bingo/roulette_view.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"
#include "game/state/progress.h"
#include "game/ui/currency_bars.h"
#include "game/ui/image_asset.h"
#include "game/ui/menu_transition_controller.h"
#include "game/ui/message_box.h"
#include "game/ui/picture_loads.h"
#include "game/ui/received_dialog.h"

namespace Orvane {

FIELDS(RouletteBingoView, BackButton, HomeButton, RouletteStartButton, RouletteSkipButton, RewardListButton,
       RouletteItemImages, RequireRouletteItemCount, HaveRouletteItemCount, SheetName, PlayCount, RemainCellCount,
       RemainTime, NotEnough, RouletteView, BingoView, CompleteRewardIcon, RouletteAnimationView, LineAnimationView,
       CompleteAnimationView, EarnRewardDialog, RewardListDialog)

namespace {

// Named once because the sound is stopped by its name, and that happens in three places: after a
// turn, on a skip and when the view goes away.
constexpr const char* rollSound = "SE_Roulette_Roll_Retake01";

void Play(const char* sound) { SoundPlayer::Instance().PlaySFX(sound); }

}

// ---- Its life

Stream<Unit> RouletteBingoView::LoadData()
{
    return Defer([this] {
        const auto& event = *gv::Instance().CurrentEvent;
        const auto all = MasterHelper::GetMaster<Models::RouletteBingoCatalogue>("RLBCatalogue");
        // The pointer to the row shares ownership of the whole catalogue, so the row lives as long
        // as _bingo does. If the event has no row, the pointer is null although the catalogue is
        // there, and the test below catches it.
        _bingo = {all, all->GetByEventID(event.EventID)};
        if (!_bingo) throw KeyNotFoundException(event.EventID + " has no roulette bingo");
        std::vector<std::string> pictures;
        for (int rank = 1; rank <= RouletteView::SectionCount; ++rank) {
            pictures.push_back(
                Format("treasureHunt_img_roulette_rank_re_{0}_{1}.png", rank, event.TreasureHunterEvent.UIResourceID));
        }
        return ServerAPI::GetRouletteBingoAsObservable({_bingo->ID})
            .Do([this](const Server::GetRouletteBingoResponse& reply) { _userRouletteBingo = reply.RouletteBingo; })
            .FlatMap([pictures](const auto&) { return Pictures(pictures); });
    });
}

void RouletteBingoView::OnEnable()
{
    for (const auto& image : RouletteItemImages) {
        ImageAsset::LoadAndSet(image, _bingo->RouletteItemID + "_icon.png", LoadingSizeRate::Small);
    }
    RequireRouletteItemCount->SetText(FormatNumber(_bingo->RouletteItemCount, "#,0"));
    ShowSheet();
    ShowMedals();
    ResetRouletteButton();
    _timer = Alarm::Snooze(0, 10).Subscribe(
        [this](std::int64_t) { RemainTime->SetText(TimeUntilItsGone(*gv::Instance().CurrentEvent)); });
}

void RouletteBingoView::OnStart()
{
    Bind(BackButton, MenuButtonType::Return, [this] {
        SetActive(false);
        _onBack.OnNext();
    });
    Bind(HomeButton, MenuButtonType::Common, [] { return MenuTransitionController::Instance().Transition("Home"); });
    Bind(RouletteStartButton, _canDraw, MenuButtonType::None, [this] { return DrawRoulette(); });
    // Skipping has a block of its own, because DrawRoulette, started by the other button, is still
    // running whenever this one can be pressed.
    BindToOnClick(RouletteSkipButton, _rouletteSkipButtonBlock, MenuButtonType::Common, [this] {
        return SkipRoulette();
    }).AddTo(this);
    Bind(RewardListButton, MenuButtonType::Common, [this] {
        RewardListDialog->Initialize(*_bingo, _sheet->SheetNo, _card);
        return RewardListDialog->Open();
    });
}

// Who is called away while the wheel turns has his prizes already.
void RouletteBingoView::OnDisable()
{
    _timer = Subscription();
    _presentation = Subscription();
    if (const auto sound = SoundPlayer::TryInstance()) sound->StopSFX(rollSound);
    // DrawRoulette may still wait for this, and so may SkipRoulette. The presentation that would
    // have sent it was dropped above. DrawRoulette then stops at its check of IsActive.
    _onRouletteComplete.OnNext();
    for (const auto& view : {RouletteAnimationView, LineAnimationView, CompleteAnimationView}) view->SetActive(false);
}

// ---- What there is to see

bool RouletteBingoView::HasNextSheet() const { return _sheet->SheetNo < _bingo->SheetCount; }

void RouletteBingoView::ShowSheet()
{
    _sheet.emplace(*_bingo, _userRouletteBingo.SheetCount);
    _card = BingoCard(RouletteBingoExtensions::CellsOf(_userRouletteBingo.OpenedPanelPositions));
    const auto& resource = gv::Instance().CurrentEvent->TreasureHunterEvent.UIResourceID;
    RouletteView->InitializeUI(_sheet->Items, resource);
    BingoView->InitializeUI(_sheet->Items, _card);
    // The last line reward is the one for the full sheet, so the sheet must have at least one line
    // reward.
    CompleteRewardIcon->SetData(_sheet->LineRewards.back(), _card.CloseCellCount() == 0);
    SheetName->SetText(_sheet->SheetName());
    ShowSheetProgress();
}

void RouletteBingoView::ShowSheetProgress()
{
    // During a draw the card already has the cells of all its turns open, so this tells what
    // remains after the draw, even while the wheel is still turning.
    const int closed = _card.CloseCellCount();
    RemainCellCount->SetText(closed > 0 ? Format("あと{0}マス", closed) : "コンプリート！");
    PlayCount->SetText(Format("{0:#,0}回目", _userRouletteBingo.DrawCount));
}

void RouletteBingoView::ShowMedals()
{
    HaveRouletteItemCount->SetText(FormatNumber(EtcHelper::GetCurrentTreasureMedalCount(), "#,0"));
}

// Reads _card, so a new sheet must be in place before. With a price of 10, a player with 9 medals
// sees NotEnough and can't draw, and one with 10 can. On a full card neither holds: no drawing,
// and no hint about medals.
void RouletteBingoView::ResetRouletteButton()
{
    RouletteStartButton->Self().SetActive(true);
    RouletteSkipButton->Self().SetActive(false);
    const bool isFull = _card.CloseCellCount() == 0;  // the last sheet: there is nothing left to win
    const bool isEnough = EtcHelper::GetCurrentTreasureMedalCount() >= _bingo->RouletteItemCount;
    NotEnough->SetActive(!isFull && !isEnough);
    _canDraw.Set(!isFull && isEnough);
}

// ---- A draw

Flow<Unit> RouletteBingoView::DrawRoulette()
{
    Play("SE_Roulette_Start");
    // C++ allows no co_await inside a catch block. The handler therefore just leaves this empty,
    // and the recovery is awaited after it.
    std::optional<Server::DrawRouletteResponse> reply;
    try {
        reply = co_await AskServer([id = _bingo->ID] { return ServerAPI::DrawRouletteAsObservable({id}); });
    } catch (const std::exception&) {  // the player has read what it was
    }
    if (!reply) co_return co_await RecoverFromFailure();

    for (const auto& purse : Self().Root().GetAllInChildren<Purse>()) purse->Hold();  // or they would tell the prize
    co_await gv::Instance().Store(*reply);
    // Create needs the card as it was before the draw, to count its full lines, and then opens the
    // new cells on it. _sheet stays the old one until the presentation is over, even if the reply
    // already names the next sheet.
    _result = RouletteResultData::Create(*reply, *_sheet, _card);
    _playedCount = 0;
    _userRouletteBingo = reply->RouletteBingo;
    ShowMedals();
    ShowSheetProgress();
    RouletteStartButton->Self().SetActive(false);
    RouletteSkipButton->Self().SetActive(true);
    Present(PlayRoulette());
    // Waits for the signal and not for PlayRoulette itself, since a skip may have ended that flow
    // and put another in its place.
    co_await _onRouletteComplete.First();
    if (!Self().IsActive()) co_return;  // when it shows again, it shows what counts then

    // On the last sheet the full card stays, and ResetRouletteButton below recognises by it that
    // there is nothing more to draw. Otherwise ShowSheet takes the sheet and the open cells from
    // the reply kept above.
    if (_result.IsCompleteBingoSheet && HasNextSheet()) {
        ShowSheet();
        Play("SE_Bingo_Sheet_Change");
    }
    if (_result.AnyOverLimitItem) {
        MessageBox::Confirm("確認", "所持上限の為、メールボックスに送付しました").Subscribe().AddTo(this);
    }
    ResetRouletteButton();
}

// The draw may have happened though its answer is lost: what the server says now counts.
Flow<Unit> RouletteBingoView::RecoverFromFailure()
{
    // LoadData replaces _userRouletteBingo, so the sheet is built after it, and the button is set
    // last because it looks at the new card.
    co_await HandleExceptionNext(LoadData());
    ShowSheet();
    ShowMedals();
    ResetRouletteButton();
}

// However it ends, the player gets his buttons back.
void RouletteBingoView::Present(Flow<Unit> presentation)
{
    // The old presentation has to end first. In the next statement the new one is subscribed
    // before the assignment lets go of the old, so both would run for a moment.
    _presentation = Subscription();
    _presentation = presentation.Subscribe({}, [this](const std::exception_ptr& error) {
        LogError("the roulette", error);
        _onRouletteComplete.OnNext();
    });
}

Flow<Unit> RouletteBingoView::PlayRoulette()
{
    // The count is a member and goes up after the player has closed the rewards of a turn. If he
    // skips during the second of three turns it is still 1, and RewardsFrom(1) tells of the second
    // and third.
    for (; _playedCount < _result.Spins.size(); ++_playedCount) {
        const auto spin = _result.Spins[_playedCount];
        std::vector<Gift> gifts{spin.Prize};
        Play(rollSound);
        RouletteView->StartRoulette(spin.PositionNo);
        co_await RouletteView->OnCompleted().First();
        SoundPlayer::Instance().StopSFX(rollSound);

        Play("SE_Roulette_Election");
        co_await RouletteAnimationView->PlayAnimation(gifts);
        if (spin.IsCellOpen) {
            Play("SE_Roulette_Election");
            co_await BingoView->StartOpenCell(spin.PositionNo);
        }
        // The number of lines is passed beside the rewards because they can differ: the line that
        // fills the sheet has no reward in BingoRewards, it is paid as CompleteReward.
        if (!spin.NewBingoLines.empty()) {
            Play("SE_Bingo_Sheet_Finish_Complete");
            co_await LineAnimationView->PlayAnimation(spin.BingoRewards, static_cast<int>(spin.NewBingoLines.size()));
            gifts.insert(gifts.end(), spin.BingoRewards.begin(), spin.BingoRewards.end());
        }
        // The sheet's own reward belongs to the draw and not to a turn, so it waits for the last
        // one.
        if (_result.CompleteReward && _playedCount + 1 == _result.Spins.size()) {
            CompleteRewardIcon->SetOpenCell(true);
            Play("SE_Bingo_Sheet_Finish_Complete");
            std::vector<Gift> complete{*_result.CompleteReward};
            co_await CompleteAnimationView->PlayAnimation(complete);
            gifts.push_back(*_result.CompleteReward);
        }
        co_await ShowRewards(gifts);
    }
    _onRouletteComplete.OnNext();
}

Flow<Unit> RouletteBingoView::SkipRoulette()
{
    // Must come before the wheel is skipped. The wheel reports its end at once, and PlayRoulette
    // would take that for the end of its turn and go on with the prize.
    _presentation = Subscription();
    for (const auto& view : {RouletteAnimationView, LineAnimationView, CompleteAnimationView}) view->SetActive(false);
    RouletteView->SkipRoulette();
    SoundPlayer::Instance().StopSFX(rollSound);
    Present(PlayRouletteSkip());
    co_await _onRouletteComplete.First();
}

Flow<Unit> RouletteBingoView::PlayRouletteSkip()
{
    // Stamps the cells of all turns, also of those already seen, since a stamp may have been cut
    // off halfway. The rewards below start at the turn that was interrupted.
    for (const auto& spin : _result.Spins) BingoView->SetOpenCell(spin.PositionNo);
    if (_result.IsCompleteBingoSheet) CompleteRewardIcon->SetOpenCell(true);
    co_await ShowRewards(_result.RewardsFrom(_playedCount));
    _onRouletteComplete.OnNext();
}

Flow<Unit> RouletteBingoView::ShowRewards(std::vector<Gift> gifts)
{
    EarnRewardDialog->Show(std::move(gifts));
    co_await EarnRewardDialog->OnClose().First();
}

}
