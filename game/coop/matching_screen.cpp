/*
 * Joins a screen to the matchmaking that it is given. Initialize must come before the screen is
 * enabled, because OnEnable uses _matching; it also has the window open when all in the room
 * agree, though only on an active screen. When the window reports the start, the host calls
 * StartQuest, and the message that follows leads an enabled screen to ReceiveSendAPI.
 */
#include "game/coop/matching_screen.h"

#include "game/session/messages.h"

namespace Orvane {

void MatchingScreen::Initialize(const std::shared_ptr<Matching>& matching,
                                const std::shared_ptr<MultiTeamInformation>& teamInformation)
{
    _matching = matching;
    MatchingWindow->Initialize(matching, teamInformation);
    matching->IsMatchmaking()
        .DistinctUntilChanged()
        .IsTrue()
        .Filter([this](bool) { return Self().IsActive(); })
        .FlatMap([this](bool) { return MatchingWindow->Open(); })
        .Subscribe()
        .AddTo(this);
}

void MatchingScreen::OnEnable()
{
    SetMatch();
    _matching->CurrentSession()
        .SwitchMap(
            [](const SessionPtr& session) { return session ? session->OnReceiveEvent() : Never<Session::Event>(); })
        .Filter([](const Session::Event& event) { return event.Code == Messages::QuestStart::Code; })
        .Subscribe([this](const Session::Event&) { _matching->ReceiveSendAPI(); })
        .AddTo(_whileEnabled);
}

void MatchingScreen::OnStart()
{
    OnFirstShown();
    MatchingWindow->OnStartQuest()
        .SwitchMap([this](Unit) -> Stream<bool> {
            const auto& session = _matching->CurrentSession().Value();
            // A guest waits here too, and gives the start if he becomes host meanwhile.
            return session ? session->IsHost().IsTrue().First() : Empty<bool>();
        })
        .Subscribe([this](bool) { _matching->StartQuest(); })
        .AddTo(this);
}

}
