/*
 * Turns an invitation link into a team code and keeps it until it is taken. In the scenes "Home"
 * and "Result" the player is asked at once and sent to the title if he agrees; elsewhere the code
 * waits for TakeInvitation, which asks if he hasn't agreed yet.
 */
#include "game/ui/deep_link_manager.h"

#include "engine/app/links.h"
#include "framework/app/scenes.h"
#include "game/data/team_code.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(DeepLinkManager)

void DeepLinkManager::OnCreate()
{
    // The code and the answer have to outlive the change of scene to the title.
    DontDestroy();
    auto& links = Own<Links>();
    links.opened.Subscribe([this](const std::string& link) { Open(link); }).AddTo(this);
    Open(links.launch);
}

void DeepLinkManager::Open(const std::string& link)
{
    constexpr std::string_view invitation = "skyvault://inviteteam?";
    const auto start = link.find(invitation);
    if (start == std::string::npos) return;
    const auto code = link.substr(start + invitation.size());
    if (!TeamCodeGenerator::IsCode(code)) return;
    InviterTeamCode = code;
    // An earlier yes was meant for an earlier invitation.
    _isAgreed = false;
    const auto& scene = World::Current().ActiveScene().Name();
    if (!_isAsking && (scene == "Home" || scene == "Result")) AskForTitle().Subscribe().AddTo(this);
}

// Teams are joined on the way from the title to home.
Flow<Unit> DeepLinkManager::AskForTitle()
{
    _isAsking = true;
    // The question may end without an answer, with the scene that it stands in.
    const auto answer =
        co_await MessageBox::Choice("チームへの招待", "招待されたチームに参加しますか？\n一度タイトルに戻ります。")
            .Finally([this] { _isAsking = false; });
    if (answer == MessageBoxReason::Yes) {
        _isAgreed = true;
        co_await SceneTransitionController::Transition("Title");
    } else {
        InviterTeamCode.clear();
    }
}

Flow<std::string> DeepLinkManager::TakeInvitation()
{
    // Emptied before the question, so an invitation is taken once, whatever the answer.
    const auto code = std::exchange(InviterTeamCode, {});
    if (code.empty()) co_await Empty<Unit>();  // nobody invites him
    if (!_isAgreed) co_await MessageBox::Consent("チームへの招待", "招待されたチームに参加しますか？");
    co_return code;
}

}
