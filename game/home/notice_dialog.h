#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/state/title_data.h"
#include "game/ui/dialog_base.h"

namespace Orvane {

class LayoutViewer;
class Tab;

// A notice among those of a page.
class NoticeButton : public ScreenPart {
public:
    void Initialize(const NoticeData& notice, bool isNewest, Function<void()> open);
    void Select(bool isSelected) { SelectImage->SetActive(isSelected); }

protected:
    void OnStart() override;

private:
    Ref<engine::Button> Button;
    Ref<Label> Title, Genre, Date;
    Ref<Image> HeadLine;  // the kind's colour
    Ref<Entity> NewestIcon, SelectImage;

    Function<void()> _open;
};

// What the maker of the game has to say: the latest first, then each kind by itself. One of the notices stands open
// below its page.
class NoticeDialog : public DialogBase {
public:
    Stream<Unit> Open() override;

    static constexpr std::size_t Count_Per_Page = 5;

    // The latest, then a list for each kind. The latest are those of the newest day that their kind has.
    using Lists = std::vector<std::vector<NoticeData>>;
    static Lists Sorted(std::vector<NoticeData> notices, DateTime now);

protected:
    void OnCreate() override;

private:
    void ShowCategory(int category);
    void ShowPage(std::size_t page);
    void ShowNotice(std::size_t index);

    std::vector<Ref<Tab>> CategoryButtons;
    std::vector<Ref<NoticeButton>> Notices;
    Ref<Entity> Pages, Nothing, Body;
    Ref<Button> ToLeftButton, ToRightButton, CloseButton;
    Ref<Label> PageText, TitleText, DateText;
    Ref<ScrollView> ArticleScroll;
    Ref<LayoutViewer> Article;

    Lists _noticeDataLists;
    std::size_t _currentCategory = 0;
    std::size_t _currentPage = 0;
};

}
