/*
 * Runs the mailbox: lists the letters, opens them, takes their gifts and deletes them. Each action
 * asks the server, stores the reply in gv and calls Refresh, which rebuilds the screen from there.
 * Taking one letter and taking all of them meet in Arrive, which shows the gifts. When an action
 * has gone through, the quests are renewed as its last step.
 */
#include "game/home/mail_menu.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/home/mail_dialog.h"
#include "game/home/mail_node.h"
#include "game/quest/quest_helper.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/state/gv.h"
#include "game/ui/message_box.h"
#include "game/ui/received_dialog.h"

namespace Orvane {

FIELDS(MailMenu, MailScroll, MailNodeParent, NoMailText, AllOpenButton, DeleteAllReaded, MailDialog, RewardDialog)

namespace {

std::vector<UserMail> AvailableMails() { return gv::Instance().CurrentUser.GetAvailableMails(OrvaneDateTime::Now()); }

Stream<Unit> RenewQuest()
{
    return OrvaneLoading::OrvaneWaitForCompleted([] { return QuestHelper::SelectNewQuest(); });
}

}

void MailMenu::OnEnable()
{
    Refresh();
    MailScroll->ScrollToTop();
}

void MailMenu::OnStart()
{
    Bind(AllOpenButton, _canReceive, MenuButtonType::Common, [this] { return ReceiveAll(); });
    Bind(DeleteAllReaded, _canDelete, MenuButtonType::Common, [this] { return DeleteAll(); });
}

// Reads only what gv holds, so after a server call it has to come behind Store or it shows the old
// state.
void MailMenu::Refresh()
{
    auto mails = AvailableMails();
    std::ranges::stable_sort(mails, std::greater(), &UserMail::ParsedDeliveryDate);
    // An empty list counts as all received, which turns the button off.
    _canReceive.Set(!std::ranges::all_of(mails, &UserMail::IsReceived));
    _canDelete.Set(std::ranges::any_of(mails, &UserMail::IsRead));
    NoMailText->SetActive(mails.empty());
    AllOpenButton->Self().SetActive(!mails.empty());
    DeleteAllReaded->Self().SetActive(!mails.empty());
    MailNodeParent->Show<MailNode>(mails, [this](MailNode& node, const UserMail& mail) {
        // The letter is captured by value, because the sorted list is gone by the time of a tap.
        node.Initialize(mail, [this, mail] { return AsStream(OpenMail(mail)); });
    });
}

Flow<Unit> MailMenu::OpenMail(UserMail mail)
{
    const auto reply = co_await AskServer([id = mail.ID] { return ServerAPI::ReadMailAsObservable({.MailID = id}); });
    co_await gv::Instance().Store(reply);
    Refresh();
    // The dialog is not waited for; the quests are renewed while the letter is being read.
    MailDialog->Show(mail, [this, id = mail.ID] { return AsStream(ReceiveOne(id)); });
    co_await RenewQuest();
}

Flow<Unit> MailMenu::DeleteAll()
{
    const auto reply = co_await AskServer([] { return ServerAPI::DeleteMailAllAsObservable(); });
    co_await gv::Instance().Store(reply);
    Refresh();
    // What is read, still holds something and has outlasted the deletion is worth a word to the
    // player.
    const auto isKept = [](const UserMail& mail) { return mail.IsRead() && !mail.IsReceived(); };
    if (std::ranges::any_of(AvailableMails(), isKept)) {
        co_await MessageBox::Confirm("確認", "受け取っていないものがあるメールは、\n残しておきました。");
    }
    co_await RenewQuest();
}

Flow<Unit> MailMenu::ReceiveAll()
{
    IDs asked;
    // The IDs are noted before asking, so that Arrive can tell the letters of this request from
    // others in the reply.
    for (const auto& mail : AvailableMails()) {
        if (!mail.IsReceived()) asked.push_back(mail.ID);
    }
    if (asked.empty()) {  // the last one has expired meanwhile
        co_await MessageBox::Confirm("受け取り失敗", "受け取れるメールがありません");
        co_return;
    }
    const auto reply = co_await AskServer([] { return ServerAPI::ReceiveMailAttachmentAllAsObservable(); });
    co_await Arrive(reply, asked);
}

Flow<Unit> MailMenu::ReceiveOne(std::string id)
{
    const auto reply =
        co_await AskServer([id] { return ServerAPI::ReceiveMailAttachmentAsObservable({.MailIDs = {id}}); });
    MailDialog->Close(DialogCause::Close).Subscribe().AddTo(this);
    co_await Arrive(reply, {id});
}

// Counts the gifts of those letters that were asked for and are now received. If a and b were
// asked for and the reply has a received, b not received and c received, only a's gifts are shown.
Flow<Unit> MailMenu::Arrive(Server::ReceiveMailAttachmentResponse reply, IDs asked)
{
    std::vector<Gift> gifts;
    for (const auto& mail : reply.Mails.value_or(std::vector<UserMail>())) {
        if (!mail.IsReceived() || std::ranges::count(asked, mail.ID) == 0) continue;
        for (const auto& item : mail.Attachments) gifts.push_back(Gift::Of(*item));
    }
    // Over the limit there are two cases: nothing could be taken, or only a part.
    const char* note = !reply.AnyOverLimitItem ? ""
                       : gifts.empty()         ? "もう持ちきれないので、お預かりしています。"
                                               : "持ちきれない分は、お預かりしています。";
    // The note has to be settled by now, as the gifts are moved away here.
    RewardDialog->Show(std::move(gifts), note);
    co_await gv::Instance().Store(reply);
    Refresh();
    co_await RewardDialog->OnClose().First();
    co_await RenewQuest();
}

}
