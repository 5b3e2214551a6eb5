/*
 * Fills the cell of a notice and loads its banner. Initialize sets the text at once and hides the
 * banner, which appears only when GetBannerImageFromURL has the picture, either kept from before
 * under its URL or fetched from the net.
 */
#include "game/home/notice_list_cell.h"

#include "engine/core/log.h"
#include "engine/render/pictures.h"
#include "engine/ui/button.h"
#include "engine/web/http.h"
#include "game/home/seen_notices.h"

namespace Orvane {

FIELDS(NoticeHead, TypeText, TypeBackGroundImage, StartDate)
FIELDS(NoticeListCell, Title, Banner, Head, NewLogo, Button)

std::string DateOfNotice(DateTime date) { return date == DateTime::MinValue ? "" : date.ToString("yyyy/MM/dd HH:mm"); }

void NoticeHead::Show(InformationType type, DateTime start) const
{
    TypeText->SetText(ConvertToCategoryName(type));
    TypeBackGroundImage->SetColor(Color::Parse(ConvertToColor(type), Color::White));
    StartDate->SetText(DateOfNotice(start));
}

void NoticeListCell::Initialize(const Server::InformationTitleData& info, bool isNew,
                                Function<void(const std::string&)> open)
{
    Title->SetText(info.Title);
    Head.Show(info.InformationType, info.StartDate);
    NewLogo->SetActive(isNew);
    ShowBanner(false);
    if (!info.ImageURL.empty()) GetBannerImageFromURL(info.ImageURL).Subscribe().AddTo(this);
    // The ID and the function are copied, since the tap may come when info is long gone. The
    // notice is marked as opened before open runs, whatever comes of that.
    Bind(Button, MenuButtonType::Common, [this, id = info.ID, open] {
        NewLogo->SetActive(false);
        SeenNotices::SetOpened(id);
        open(id);
    });
}

void NoticeListCell::ShowBanner(bool hasBanner) { Banner->Self().SetActive(hasBanner); }

// Without its picture a notice still has its title.
Flow<Unit> NoticeListCell::GetBannerImageFromURL(std::string url)
{
    if (!HasPicture(url)) {
        const auto reply = co_await net::Send({.Address = url, .Timeout = 30});
        // A failed request passes on an empty text instead of its body, so one check of the pixels
        // covers both a failed load and a body that is no picture.
        auto picture = DecodePicture(reply.Outcome == net::HttpOutcome::Success ? reply.Body : "");
        if (picture.pixels.empty()) {
            LogWarning("no picture: " + url);
            co_return;
        }
        AddPicture(url, std::move(picture));
    }
    Banner->SetPicture(url);
    ShowBanner(true);
}

}
