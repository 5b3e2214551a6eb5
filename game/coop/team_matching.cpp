/*
 * Follows the team's session with the ready button and takes the player home when that session is
 * destroyed. Each new session passes through Follow(), which combines three states into the
 * button's text. A tap goes through GetReady(), which waits for an expected member, to Ring(),
 * which wants company before the token check.
 */
#include "game/coop/team_matching.h"

#include "engine/ui/button.h"
#include "game/home/home_transitions.h"
#include "game/state/gv.h"
#include "game/ui/menu_transition_controller.h"
#include "game/ui/message_box.h"
#include "game/ui/resource_load_view.h"

namespace Orvane {

FIELDS(TeamMatching, MatchmakingStart, MatchingWindow, ReadyText)

void TeamMatching::Initialize(const std::shared_ptr<Matching>& matching,
                              const std::shared_ptr<MultiTeamInformation>& teamInformation)
{
    MatchingScreen::Initialize(matching, teamInformation);
    matching->CurrentSession().Subscribe([this](const SessionPtr& session) { Follow(session); }).AddTo(this);
}

void TeamMatching::Follow(const SessionPtr& session)
{
    // Drops the former session's states first, so they can't change the button any more.
    _onJoinDisposable.Clear();
    if (!session || !session->IsTeamSession()) return ChangeButtonAppearance(ButtonState::NotReady);
    // Switches to the new member's ready state whenever the session's own member changes.
    const auto ownState = session->LocalMember().SwitchMap(
        [](const SessionMemberPtr& own) { return Stream<SessionMember::ReadyState>(own->CurrentReadyState()); });
    // The order of the three streams must match the parameters of GetTeamMatchButtonState(), as
    // std::apply hands them over by position.
    CombineLatest(ownState, Stream<bool>(session->IsAllReadied()), Stream<bool>(CurrentMatching().WasMatched()))
        .Subscribe([this](const auto& state) {
            ChangeButtonAppearance(std::apply(&TeamMatching::GetTeamMatchButtonState, state));
        })
        .AddTo(_onJoinDisposable);
    // Bound to this object and not to _onJoinDisposable, so the way home isn't cut off when the
    // next session, or none, clears that.
    session->OnDestroySession().FlatMap([this](auto) { return TransitionToHome(); }).Subscribe().AddTo(this);
}

TeamMatching::ButtonState TeamMatching::GetTeamMatchButtonState(SessionMember::ReadyState readyState, bool isAllReadied,
                                                                bool wasMatched)
{
    // One of the three is enough: a member who is NotReady in a team that was matched still gives
    // Ready.
    const bool isReady = isAllReadied || wasMatched || readyState != SessionMember::ReadyState::NotReady;
    return isReady ? ButtonState::Ready : ButtonState::NotReady;
}

void TeamMatching::ChangeButtonAppearance(ButtonState state)
{
    switch (state) {
        case ButtonState::NotReady:
            return ReadyText->SetText("準備OK");
        case ButtonState::Ready:
            return ReadyText->SetText("準備中");
    }
    throw ArgumentException("ButtonStateの指定範囲外:" + std::to_string(static_cast<int>(state)));
}

void TeamMatching::OnFirstShown()
{
    const auto hasQuest = gv::Instance().SelectedQuestProperty.Map([](const auto& quest) { return quest != nullptr; });
    Bind(MatchmakingStart, hasQuest, MenuButtonType::Common, [this] { return GetReady(); });
}

Stream<Unit> TeamMatching::GetReady()
{
    // While somebody is expected his name is set, and the tap waits until it is empty. First()
    // then lets it ring once, however often the name changes later.
    const auto isComplete = CurrentMatching().Expected.IsTrue([](const std::string& name) { return name.empty(); });
    return isComplete.First().FlatMap([this](const std::string&) { return Ring(); });
}

Stream<Unit> TeamMatching::Ring()
{
    // The count is read after that wait, so a member who has just arrived is included. Alone, the
    // player gets an error instead of a start.
    if (CurrentMatching().TeamMatchMemberCount().Value() > 1) return CurrentMatching().TokenLackCheck();
    return MessageBox::Error("マルチクエストでは、チームの２人以上が準備完了に\nならない限りクエストを開始できません。",
                             "エラー");
}

Flow<Unit> TeamMatching::TransitionToHome()
{
    auto& menus = MenuTransitionController::Instance();
    // With the home course in place the menu change is enough, and the rest is skipped.
    if (IsHomeCourseThere()) co_return co_await menus.Transition("Home");
    ResourceLoadView::Instance().SetLoadList({ShowHomeCourse()});  // who comes from a run has none yet
    co_await menus.Transition("Home", ResourceLoadView::AsTransition());
    if (CurrentMatching().IsTeamMatch()) co_await menus.Transition("TeamDetailInformation");  // he has found another
}

}
