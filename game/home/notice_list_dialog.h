#pragma once

#include "engine/ui/scroll_view.h"
#include "game/home/seen_notices.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class DetailNotice;
class NoticeDialog;
class NoticeListCell;
class Tab;

// The notices of the server, under tabs for all, events and faults. Further pages come as the player scrolls down. A
// notice opens inside the dialog.
class NoticeListDialog : public DialogBase {
public:
    Stream<Unit> Open() override;
    Stream<Unit> Close(Cause cause) override;

protected:
    void OnCreate() override;

private:
    static constexpr int NOTICE_LIST_LOADING_INTERVAL_FRAME = 15;

    Flow<Unit> LoadNoticeList();
    bool IsAtBottom() const;
    void OnUpdateTabChange(int index);
    void AddCells(std::size_t from);
    Flow<Unit> OpenDetail(std::string noticeID);
    void ShowDetail(bool isShown);

    Ref<Button> CloseButton, MoreButton;
    std::vector<Ref<Tab>> TypeTabGroup;
    Ref<Entity> NoticeListCellParent;
    Ref<Entity> NoticeListCellTemplate;
    Ref<ScrollView> NoticeScroll;
    Ref<Orvane::DetailNotice> DetailNotice;
    Ref<Entity> ListObject;
    Ref<Orvane::NoticeDialog> NoticeDialog;

    SeenNotices::Notices _noticeListData;
    std::size_t _firstPageLength = 0;  // only its notices are marked as new
    InformationType _type = {};        // the kind that shows; Information stands for all
    Life _opened;
};

}
