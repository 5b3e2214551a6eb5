/*
 * Takes a typed team code through to joining that team. Ask checks the code and sends the request,
 * then starts Join, which waits for the host in AwaitAnswer and goes on to Enter only after a yes.
 * The boxes shown during the two waits are tied to an AtEnd local to the waiting coroutine.
 * Initialize must have supplied the matching before Enter is reached.
 */
#include "game/coop/enter_team_code_dialog.h"

#include "engine/ui/button.h"
#include "game/coop/invitation/join_accept_notification.h"
#include "game/data/helpers/texts.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/state/gv.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(EnterTeamCodeDialog, BASE(DialogBase), CloseButton, JoinByCodeButton, InputCodeField)

namespace {

// Closes a box that nobody answers, however the flow ends that has opened it.
class AtEnd {
public:
    AtEnd() = default;
    // A copy would send the signal when it dies and close the box too early.
    AtEnd(const AtEnd&) = delete;
    ~AtEnd() { _signal->OnNext({}); }
    Stream<Unit> Signal() const { return *_signal; }

private:
    std::shared_ptr<ResultSubject<Unit>> _signal = std::make_shared<ResultSubject<Unit>>();
};

}

void EnterTeamCodeDialog::OnStart()
{
    InputCodeField->SetFilter(&EtcHelper::OnValidateInput);
    BindClose(CloseButton);
    Bind(JoinByCodeButton, MenuButtonType::Common, [this] { return Ask(InputCodeField->Text()); });
}

// The field is emptied whatever the cause of closing, so the next opening does not show an old
// code.
Stream<Unit> EnterTeamCodeDialog::Close(Cause cause)
{
    return DialogBase::Close(cause).Do([this](Unit) { InputCodeField->SetText(""); });
}

// The code is taken by value, because the coroutine goes on after the caller's string may be gone.
Flow<Unit> EnterTeamCodeDialog::Ask(std::string teamCode)
{
    if (teamCode.empty()) {
        co_return co_await MessageBox::Confirm("チームコード未入力", "チームコードを入力してください。");
    }
    if (teamCode == gv::Instance().TeamCode()) {
        co_return co_await MessageBox::Confirm("チームコードエラー", "現在のチームと同じチームコードです。");
    }
    const Server::RequestRequest request{gv::Instance().CurrentUser.UserID(), teamCode};
    try {
        co_await AskServer([request] { return ServerAPI::RequestAsObservable(request); });
    } catch (const std::exception&) {
        co_return;  // he has read what is wrong, and may correct it
    }
    // Join is not awaited: Ask ends here, and the button's action with it, while the host may take
    // his time. Storing the subscription drops an earlier Join that still waits.
    _cancleJoining = Join(teamCode).Subscribe();
}

Flow<Unit> EnterTeamCodeDialog::Join(std::string teamCode)
{
    switch (co_await AwaitAnswer(teamCode)) {
        case Answer::Withdrawn:
            // The player has cancelled by himself and needs no message.
            co_return;
        case Answer::No:
            co_return co_await MessageBox::Confirm("参加申請", ErrorMessages::Get(Server::Refusal::NobodyAsks).Message);
        case Answer::Silence:
            co_return co_await MessageBox::Error(ErrorMessages::Get(26005).Message, "エラー");
        case Answer::Yes:
            break;
    }
    co_await HandleExceptionComplete(Stream<Unit>(Enter(_matching, teamCode)));
}

Flow<EnterTeamCodeDialog::Answer> EnterTeamCodeDialog::AwaitAnswer(std::string teamCode)
{
    const AtEnd end;
    const auto answer = JoinAcceptNotification::WaitForAccept(teamCode).Map(
        [](bool isAccepted) { return isAccepted ? Answer::Yes : Answer::No; });
    const auto withdrawn = MessageBox::Cancel("申請待ち", "参加許可待ち...", end.Signal()).To(Answer::Withdrawn);
    try {
        // Whichever comes first wins. On leaving, the destructor of end closes the waiting box if
        // the host was faster.
        co_return co_await Race<Answer>({answer, withdrawn});
    } catch (const TimeoutException&) {
        // Only the timeout becomes an answer; other exceptions pass on to Join.
        co_return Answer::Silence;
    }
}

// Static, with its own share of the matching, so that it does not depend on the dialog while it
// joins.
Flow<Unit> EnterTeamCodeDialog::Enter(std::shared_ptr<Matching> matching, std::string teamCode)
{
    const AtEnd end;
    // Detached, since this box has no button: waiting for it before joining would never end.
    MessageBox::NoButton("参加待機", "参加中...", end.Signal()).Subscribe().Detach();
    co_await matching->JoinFriendSession(teamCode);
}

}
