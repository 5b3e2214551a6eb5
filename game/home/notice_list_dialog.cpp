/*
 * Lists the server's notices and loads further pages while it is open. LoadNoticeList appends
 * pages to _noticeListData, and AddCells turns them into cells for the current tab; a tab change
 * rebuilds the cells from the same data without asking the server. A tap on a cell fetches the
 * detail, which takes the place of the list. Loading and detail requests hang on _opened, which
 * Close clears.
 */
#include "game/home/notice_list_dialog.h"

#include "engine/ui/button.h"
#include "engine/ui/rectangle.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/alarm.h"
#include "game/home/detail_notice.h"
#include "game/home/notice_dialog.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/ui/tab.h"

namespace Orvane {

FIELDS(NoticeListDialog, BASE(DialogBase), CloseButton, MoreButton, TypeTabGroup, NoticeListCellParent,
       NoticeListCellTemplate, NoticeScroll, DetailNotice, ListObject, NoticeDialog)

void NoticeListDialog::OnCreate()
{
    BindClose(CloseButton);
    Bind(MoreButton, MenuButtonType::OpenWindow, [this] { return NoticeDialog->Open(); });
    for (std::size_t i = 0; i < TypeTabGroup.size(); ++i) {
        const auto& tab = TypeTabGroup[i];
        tab->Initialize(static_cast<int>(i));
        tab->SubscribeClickButton(ButtonBlock(), MenuButtonType::Tab);
        tab->OnTap()
            .Subscribe([this, tab](int index) {
                if (!tab->IsSelected()) OnUpdateTabChange(index);
            })
            .AddTo(this);
    }
    DetailNotice->OnBack().Subscribe([this](Unit) { ShowDetail(false); }).AddTo(this);
    // Tied to the dialog and not to _opened, since Close clears _opened and would cut itself off.
    DetailNotice->OnLeave().Subscribe([this](Unit) { Close(Cause::Close).Subscribe().AddTo(this); }).AddTo(this);
}

Stream<Unit> NoticeListDialog::Open()
{
    return Defer([this] {
        // Close leaves the first page in the list, so it is emptied before the tab change below
        // would build cells from it.
        _noticeListData.clear();
        SetActive(true);
        ShowDetail(false);
        OnUpdateTabChange(0);
        LoadNoticeList().Subscribe().AddTo(_opened);
        return DialogBase::Open();
    });
}

// Page after page until one is empty. A failure, which the player has read, ends it for this time.
Flow<Unit> NoticeListDialog::LoadNoticeList()
{
    for (std::string last;; last = _noticeListData.back().ID) {
        const auto ask = [last] { return ServerAPI::GetInformationListAsObservable({.InformationID = last}); };
        // Only the first page is worth waiting for. The others must not take a tap from what is there.
        const auto reply = co_await (last.empty() ? AskServer(ask) : HandleExceptionNext(ask()));
        const auto& page = reply.InformationTitles;
        if (page.empty()) break;
        // The old length is where the new notices begin: after a first page of 20, the second gets
        // its cells from index 20 on. _firstPageLength is set before AddCells, which reads it.
        const std::size_t known = _noticeListData.size();
        if (known == 0) _firstPageLength = page.size();
        _noticeListData.insert(_noticeListData.end(), page.begin(), page.end());
        AddCells(known);
        // One delay passes before the position is looked at, so requests do not follow each other
        // directly. If the tab filters out so much that nothing scrolls, the next page is asked
        // for without any scrolling.
        do {
            co_await Alarm::Delay(NOTICE_LIST_LOADING_INTERVAL_FRAME);
        } while (!IsAtBottom());
    }
    if (_noticeListData.empty()) Close(Cause::Close).Subscribe().AddTo(this);  // which ends this flow
}

// There may be so few that there is nothing to scroll.
bool NoticeListDialog::IsAtBottom() const
{
    return NoticeScroll->VerticalPosition() <= 0 || NoticeScroll->Content->Height() <= NoticeScroll->Frame().Height();
}

void NoticeListDialog::OnUpdateTabChange(int index)
{
    constexpr InformationType types[] = {InformationType::Information, InformationType::Event, InformationType::Bug};
    if (index < 0 || index >= static_cast<int>(std::size(types))) return;
    for (const auto& tab : TypeTabGroup) tab->ChangeSelected(tab->Key() == index);
    _type = types[index];
    DestroyChildren(*NoticeListCellParent);
    AddCells(0);
    NoticeScroll->ScrollToTop();
}

void NoticeListDialog::AddCells(std::size_t from)
{
    for (std::size_t i = from; i < _noticeListData.size(); ++i) {
        const auto& notice = _noticeListData[i];
        // Information lets all kinds through, so a Bug notice stands under the first and the third
        // tab, but an Information notice under the first only.
        if (_type != InformationType::Information && notice.InformationType != _type) continue;
        const bool isNew = i < _firstPageLength && !SeenNotices::IsOpened(notice.ID);
        TemplateFactory::Clone<NoticeListCell>(*NoticeListCellTemplate, {.parent = NoticeListCellParent.Get()})
            ->Initialize(notice, isNew, [this](const std::string& id) { OpenDetail(id).Subscribe().AddTo(_opened); });
    }
}

Flow<Unit> NoticeListDialog::OpenDetail(std::string noticeID)
{
    const auto notice = co_await AskServer(
        [noticeID] { return ServerAPI::GetInformationDetailAsObservable({.InformationID = noticeID}); });
    // The list gives way only once the reply is there; until then it stays.
    ShowDetail(true);
    DetailNotice->Initialize(notice);
}

void NoticeListDialog::ShowDetail(bool isShown)
{
    ListObject->SetActive(!isShown);
    DetailNotice->SetActive(isShown);
}

Stream<Unit> NoticeListDialog::Close(Cause cause)
{
    // The smaller length is taken because the first page may not have come yet: with 0 notices
    // loaded and a _firstPageLength of 20 from last time, resize would otherwise add 20 blank
    // ones.
    return Defer([this, cause] {
        // The badge of home looks at the first page alone, so only that counts as seen.
        _noticeListData.resize(std::min(_noticeListData.size(), _firstPageLength));
        SeenNotices::SaveLatest(_noticeListData);
        // Stops loading and detail requests, so a late reply cannot add cells or switch the view
        // after closing.
        _opened.Clear();
        return DialogBase::Close(cause);
    });
}

}
