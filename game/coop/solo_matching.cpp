#include "game/coop/solo_matching.h"

#include "engine/ui/button.h"
#include "game/data/gv.h"

namespace Orvane {

FIELDS(SoloMatching, MatchmakingStart, MatchingWindow)

void SoloMatching::Initialize(const std::shared_ptr<Matching>& matching)
{
    _matching = matching;
    MatchingWindow->Initialize(matching);
    matching->IsMatchmaking()
        .DistinctUntilChanged()
        .IsTrue()
        .Filter([this](bool) { return Self().IsActive(); })
        .FlatMap([this](bool) { return MatchingWindow->Open(); })
        .Subscribe()
        .AddTo(this);
}

void SoloMatching::OnEnable()
{
    const auto& quest = gv::Instance().SelectedQuest;
    if (quest && quest->IsMulti) {
        _matching->SetRandomMatch();
    } else {
        _matching->SetSoloMatch();
    }
    _matching->CurrentSession()
        .SwitchMap([](const SessionPtr& session) {
            return session ? session->OnReceiveEvent() : Never<Session::Event>();
        })
        .Filter([](const Session::Event& event) { return event.Code == Session::Event_Quest_Start; })
        .Subscribe([this](const Session::Event&) { _matching->ReceiveSendAPI(); })
        .AddTo(_whileEnabled);
}

void SoloMatching::OnStart()
{
    Bind(MatchmakingStart, CanStart, MenuButtonType::GameStart, [this] { return _matching->TokenLackCheck(); });
    MatchingWindow->OnStartQuest()
        .SwitchMap([this](Unit) -> Stream<bool> {
            const auto& session = _matching->CurrentSession().Value();
            return session ? session->IsHost().IsTrue().First() : Empty<bool>();
        })
        .Subscribe([this](bool) { _matching->StartQuest(); })
        .AddTo(this);
}

}
