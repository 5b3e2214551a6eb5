/*
 * Shows notices from the title data in pages, with one article open. Open fetches the JSON, and
 * Sorted splits it into lists whose index equals the key of a tab. ShowCategory, ShowPage and
 * ShowNotice then each set their own part and call the next with 0. The lists must be filled
 * before the first ShowCategory, since ShowPage looks up the current one in them.
 */
#include "game/home/notice_dialog.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/home/notice_list_cell.h"
#include "game/server/ask_server.h"
#include "game/ui/layout_viewer.h"
#include "game/ui/navigation.h"
#include "game/ui/tab.h"

namespace Orvane {

FIELDS(NoticeButton, Button, Title, Genre, Date, HeadLine, NewestIcon, SelectImage)
FIELDS(NoticeDialog, BASE(DialogBase), CategoryButtons, Notices, Pages, Nothing, Body, ToLeftButton, ToRightButton,
       CloseButton, PageText, TitleText, DateText, ArticleScroll, Article)

namespace {

constexpr std::size_t CategoryCount = 1 + 3;  // the latest, and each of NoticeCategory

const char* ColorOf(NoticeCategory category)
{
    static constexpr const char* colors[] = {"#2F8FE0", "#E8483F", "#35C98A"};
    return colors[std::clamp(static_cast<int>(category), 0, 2)];
}

}

// ---- One of them

void NoticeButton::OnStart()
{
    // _open is read at the tap, so the button follows whatever notice Initialize gave it last.
    Bind(Button, MenuButtonType::Common, [this] { _open(); });
}

void NoticeButton::Initialize(const NoticeData& notice, bool isNewest, Function<void()> open)
{
    _open = std::move(open);
    Title->SetText(notice.Title);
    Genre->SetText(notice.Target);
    Date->SetText(DateOfNotice(notice.DateTime));
    HeadLine->SetColor(Color::Parse(ColorOf(notice.Category), Color::White));
    NewestIcon->SetActive(isNewest);
}

// ---- All of them

NoticeDialog::Lists NoticeDialog::Sorted(std::vector<NoticeData> notices, DateTime now)
{
    std::erase_if(notices, [now](const NoticeData& notice) { return notice.DateTime > now; });
    // Newest first, and notices of the same time keep the order they came in. The loop below
    // relies on this: the front of a kind's list is the newest of that kind.
    std::ranges::stable_sort(notices, std::greater(), &NoticeData::DateTime);
    Lists lists(CategoryCount);
    for (const auto& notice : notices) {
        const auto category = static_cast<std::size_t>(notice.Category) + 1;
        if (category >= CategoryCount) continue;  // of a newer version
        auto& own = lists[category];
        // Added before the comparison, so that front() exists even for the first. If a kind has
        // notices of today 10:00, today 8:00 and yesterday, the first two also go to lists[0].
        own.push_back(notice);
        if (notice.DateTime.Date() == own.front().DateTime.Date()) lists[0].push_back(notice);
    }
    return lists;
}

void NoticeDialog::OnCreate()
{
    BindClose(CloseButton);
    // The page is unsigned, so going left from 0 would wrap; ShowPage hides this button there.
    Bind(ToLeftButton, MenuButtonType::Common, [this] { ShowPage(_currentPage - 1); });
    Bind(ToRightButton, MenuButtonType::Common, [this] { ShowPage(_currentPage + 1); });
    for (std::size_t i = 0; i < CategoryButtons.size(); ++i) {
        CategoryButtons[i]->Initialize(static_cast<int>(i));
        CategoryButtons[i]->SubscribeClickButton(ButtonBlock(), MenuButtonType::Common);
        CategoryButtons[i]->OnTap().Subscribe([this](int category) { ShowCategory(category); }).AddTo(this);
    }
}

Stream<Unit> NoticeDialog::Open()
{
    return AskServer([] { return EtcHelper::GetTitleDataJSON("NOTICE_JSON"); })
        .FlatMap([this](const std::string& json) {
            _noticeDataLists = Sorted(AllTitleDataBase::GetDataByJson<NoticeData>(json), OrvaneDateTime::Now());
            SetActive(true);
            ShowCategory(0);
            return DialogBase::Open();
        });
}

void NoticeDialog::ShowCategory(int category)
{
    _currentCategory = static_cast<std::size_t>(category);
    for (const auto& tab : CategoryButtons) tab->ChangeSelected(tab->Key() == category);
    ShowPage(0);
}

void NoticeDialog::ShowPage(std::size_t page)
{
    const auto& list = _noticeDataLists.at(_currentCategory);
    // Rounded up: 11 notices make (11 + 4) / 5 = 3 pages, and page 2 starts at 10 with a single
    // notice. An empty list has 0 pages, which hides the page display and the right arrow.
    const std::size_t from = page * Count_Per_Page, count = (list.size() + Count_Per_Page - 1) / Count_Per_Page;
    _currentPage = page;
    Pages->SetActive(count > 1);
    PageText->SetText(Format("{0}/{1}", page + 1, count));
    ToLeftButton->Self().SetActive(page > 0);
    ToRightButton->Self().SetActive(page + 1 < count);
    // The start of a page moves by Count_Per_Page but the loop runs over the buttons, so the two
    // numbers must agree, or notices would be skipped or shown on two pages.
    for (std::size_t i = 0; i < Notices.size(); ++i) {
        const bool isThere = from + i < list.size();
        Notices[i]->SetActive(isThere);
        if (!isThere) continue;
        const auto& notice = list[from + i];
        const bool isNewest = std::ranges::count(_noticeDataLists[0], notice.UniqueID, &NoticeData::UniqueID) > 0;
        Notices[i]->Initialize(notice, isNewest, [this, i] { ShowNotice(i); });
    }
    Nothing->SetActive(list.empty());
    Body->SetActive(!list.empty());
    if (!list.empty()) ShowNotice(0);
}

void NoticeDialog::ShowNotice(std::size_t index)
{
    // The index counts within the page: on page 2, index 0 is notice 10 of the list. at() throws
    // when it points past the end.
    const auto& notice = _noticeDataLists[_currentCategory].at(_currentPage * Count_Per_Page + index);
    for (std::size_t i = 0; i < Notices.size(); ++i) Notices[i]->Select(i == index);
    TitleText->SetText(notice.Title);
    DateText->SetText(DateOfNotice(notice.DateTime));
    Article->CreateLayout(notice.Article).Subscribe().AddTo(this);
    ArticleScroll->ScrollToTop();
}

}
