/*
 * Shows how a room fills and how much time remains, and signals through OnStartQuest when the
 * quest may begin. Initialize must come before Open, because the streams here hang on _matching.
 * Initialize starts the subscription that leads to the signal; Open starts those that redraw the
 * text, play the jingle and close the window. The two groups have separate lifetimes, so opening
 * again doesn't disturb a pending start.
 */
#include "game/coop/matching_window.h"

#include "engine/core/text.h"
#include "engine/rx/combine.h"
#include "engine/rx/time.h"
#include "framework/rx/alarm.h"
#include "game/sound/sound_player.h"
#include "game/state/gv.h"

namespace Orvane {

FIELDS(MatchingWindow, BASE(DialogBase), Window, Message, RemainingTime, BonusTextParentObject, BonusText, CloseButton)

// The window closes by itself once the room is left.
void MatchingWindow::OnStart()
{
    DialogBase::OnStart();
    Bind(CloseButton, MenuButtonType::CloseWindow, [this] { return _matching->GiveUpSearch(); });
}

void MatchingWindow::Initialize(const std::shared_ptr<Matching>& matching,
                                const std::shared_ptr<MultiTeamInformation>& teamInformation)
{
    _matching = matching;
    _teamInformation = teamInformation;
    // Without this a second call would leave the former room's timer running, and _onStart could
    // fire for the wrong room.
    _initializeSubscriptions.Clear();
    matching->WasMatched()
        .DistinctUntilChanged()
        .SwitchMap([](bool wasMatched) {
            // Switching to Never drops a running timer: a match lost after 0.5 of the 1 second
            // gives no start.
            if (!wasMatched) return Never<std::int64_t>();
            return Alarm::Timer(Matchmake_Complete_After_Wait_Time);
        })
        .Subscribe([this](std::int64_t) { _onStart.OnNext(); })
        .AddTo(_initializeSubscriptions);
}

Stream<Unit> MatchingWindow::Open()
{
    return Defer([this] {
        // Must precede FitWindow, which reads whether the bonus text is active to choose the
        // height.
        UpdateBonus();
        FitWindow();
        _openSubscriptions.Clear();
        Merge(_matching->RemainingTime.ToUnit(), _matching->WasMatched().ToUnit())
            .Subscribe([this](Unit) { ShowMembers(); })
            .AddTo(_openSubscriptions);
        MayLeave().Subscribe([this](bool may) { CloseButton->Self().SetActive(may); }).AddTo(_openSubscriptions);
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

// Once all are there they set out, unless their host doesn't.
Stream<bool> MatchingWindow::MayLeave() const
{
    // On a match the button goes at once. The session is asked 3 seconds later, well after the 1
    // second of the start signal, and the button returns if the quest hasn't begun.
    constexpr double longestStart = 3;  // seconds
    if (!IsSearching() || _matching->IsTeamMatch()) return Return(false);
    return _matching->WasMatched().DistinctUntilChanged().SwitchMap([this](bool wasMatched) -> Stream<bool> {
        if (!wasMatched) return Return(true);
        return Timer(longestStart).Map([this](std::int64_t) { return !HasStarted(); }).StartWith(false);
    });
}

bool MatchingWindow::HasStarted() const
{
    const auto& session = _matching->CurrentSession().Value();
    return session && session->IsQuestStart().Value();
}

void MatchingWindow::ShowMembers()
{
    // A match ends the search here but not in IsSearching(), which looks only at the settings. So
    // the words change and the time vanishes, while the member count stays.
    const bool isSearching = IsSearching() && !_matching->WasMatched().Value();
    const std::string words = isSearching ? "いっしょに走る人を、さがしています。" : "鐘が鳴ったら、出発。";
    const auto members = Format("\n{0}/{1}人", _matching->SessionMemberCount().Value(), Session::Max_Member_Count);
    Message->SetText(IsSearching() ? words + members : words);  // alone there is nobody to wait for
    RemainingTime->SetText(isSearching ? Format("あと{0}秒", _matching->RemainingTime.Value()) : "");
}

void MatchingWindow::FitWindow()
{
    // A searching window without a bonus is 388 + 40 = 428 high, a team's with a bonus 388 + 96 =
    // 484.
    constexpr float alone = 388, time = 40, bonus = 96;
    Window->SetHeight(alone + (IsSearching() ? time : 0) + (BonusTextParentObject->IsActiveSelf() ? bonus : 0));
}

void MatchingWindow::UpdateBonus()
{
    // The null test comes first because Initialize may be given no team information.
    const bool hasBonus =
        _teamInformation && _matching->IsTeamMatch() && _teamInformation->GetMultiMatchingBonus().HasBonus();
    BonusTextParentObject->SetActive(hasBonus);
    BonusText->SetText(gv::Instance().IsSelectedEvent() ? "戦力に差があるため、イベントポイントに補正がかかります。"
                                                        : "戦力に差があるため、獲得アイテムに補正がかかります。");
}

}
