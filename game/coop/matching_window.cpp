#include "game/coop/matching_window.h"

#include "engine/core/text.h"
#include "engine/rx/combine.h"
#include "framework/rx/alarm.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(MatchingWindow, BASE(DialogBase), Window, Message, RemainingTime, BonusTextParentObject, BonusText, CloseButton)

// The window closes by itself once the room is left.
void MatchingWindow::OnStart()
{
    DialogBase::OnStart();
    Bind(CloseButton, MenuButtonType::CloseWindow, [this] { return _matching->LeaveFriendSession(); });
}

void MatchingWindow::Initialize(const std::shared_ptr<Matching>& matching,
                                const std::shared_ptr<MultiTeamInformation>& teamInformation)
{
    _matching = matching;
    _teamInformation = teamInformation;
    _initializeSubscriptions.Clear();
    matching->WasMatched()
        .DistinctUntilChanged()
        .SwitchMap([](bool wasMatched) {
            if (!wasMatched) return Never<std::int64_t>();
            return Alarm::Timer(Matchmake_Complete_After_Wait_Time);
        })
        .Subscribe([this](std::int64_t) { _onStart.OnNext(); })
        .AddTo(_initializeSubscriptions);
}

Stream<Unit> MatchingWindow::Open()
{
    return Defer([this] {
        UpdateBonus();
        FitWindow();
        _openSubscriptions.Clear();
        Merge(_matching->RemainingTime.ToUnit(), _matching->WasMatched().ToUnit())
            .Subscribe([this](Unit) { ShowMembers(); })
            .AddTo(_openSubscriptions);
        // Here, not above: the quest's dialog and the team's menu have a window each, and one is open.
        _matching->WasMatched()
            .IsTrue()
            .First()
            .Subscribe([](bool) { SoundPlayer::Instance().PlayBGM("jingle_matching", 1, 0, 1, false, true); })
            .AddTo(_openSubscriptions);
        _matching->IsMatchmaking()
            .DistinctUntilChanged()
            .IsFalse()
            .FlatMap([this](bool) { return Close(Cause::Error); })
            .Subscribe()
            .AddTo(_openSubscriptions);
        return DialogBase::Open();
    });
}

// Alone there is nobody to wait for.
void MatchingWindow::ShowMembers()
{
    const bool isSearching = _matching->MatchmakeSettings.Value().IsMatching;
    Message->SetText(isSearching ? Format("いっしょに走る人を、さがしています。\n{0}/{1}人",
                                          _matching->SessionMemberCount().Value(), Session::Max_Member_Count)
                                 : "鐘が鳴ったら、出発。");
    CloseButton->Self().SetActive(isSearching && !_matching->IsTeamMatch() && !_matching->WasMatched().Value());
    RemainingTime->SetText(isSearching ? Format("あと{0}秒", _matching->RemainingTime.Value()) : "");
}

void MatchingWindow::FitWindow()
{
    constexpr float alone = 388, time = 40, bonus = 96;
    Window->SetHeight(alone + (_matching->MatchmakeSettings.Value().IsMatching ? time : 0) +
                      (BonusTextParentObject->IsActiveSelf() ? bonus : 0));
}

void MatchingWindow::UpdateBonus()
{
    const bool hasBonus =
        _teamInformation && _matching->IsTeamMatch() && _teamInformation->GetMultiMatchingBonus().HasBonus();
    BonusTextParentObject->SetActive(hasBonus);
    BonusText->SetText(gv::Instance().IsSelectedEvent() ? "戦力に差があるため、イベントポイントに補正がかかります。"
                                                        : "戦力に差があるため、獲得アイテムに補正がかかります。");
}

}
