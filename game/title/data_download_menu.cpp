/*
 * Shows tips and a progress bar while content is downloaded, then waits for a tap to close.
 * StartDownload resets the screen and hands over to Run, which awaits Download and switches the
 * screen to its finished state. Download first loads the tips and the sizes under an overlay, then
 * feeds the progress to ShowBytes. An error hides the menu and reaches the caller.
 */
#include "game/title/data_download_menu.h"

#include <algorithm>

#include "engine/ui/button.h"
#include "engine/ui/slider.h"
#include "game/data/helpers/texts.h"
#include "game/data/models/event.h"
#include "game/server/error_handler.h"
#include "game/server/orvane_assets_downloader.h"
#include "game/state/gv.h"
#include "game/ui/orvane_loading.h"

namespace Orvane {

FIELDS(DataDownloadMenu, CompleteButton, ProgressBar, ProgressText, TapScreenText, DownloadingText,
       DownloadProgressSizeText, NextButton, PreviousButton, ScrollView, PagerTemplate, PagerParent)

namespace {

bool IsForThisScreen(const Models::TipsData& tip)
{
    if (tip.IsHideDLView) return false;
    if (tip.EventType == Models::TipsEventType::None) return true;
    const auto& event = gv::Instance().CurrentEvent;
    // A tip tied to an event is shown only while an event of the same type is current.
    return event && event->EventType == Models::ToGameEventType(tip.EventType);
}

}

Stream<Unit> DataDownloadMenu::StartDownload(const std::string& addressOrLabel)
{
    // Drops the bindings of an earlier download; otherwise one tap would turn several pages.
    _buttons.Clear();
    SetIsDone(false);
    ProgressBar->SetRange(0, 1);
    ProgressBar->SetValue(0);
    DownloadProgressSizeText->SetText("0 / 0");
    BindToOnClick(NextButton, ButtonBlock(), MenuButtonType::Common, [this] { ScrollView->OnNext(); }).AddTo(_buttons);
    BindToOnClick(PreviousButton, ButtonBlock(), MenuButtonType::Common, [this] {
        ScrollView->OnPrev();
    }).AddTo(_buttons);
    return Run(addressOrLabel);
}

void DataDownloadMenu::SetIsDone(bool isDone)
{
    CompleteButton->Self().SetActive(isDone);
    TapScreenText->SetActive(isDone);
    ProgressBar->Self().SetActive(!isDone);
    ProgressText->SetActive(!isDone);
    DownloadingText->SetActive(!isDone);
    DownloadProgressSizeText->Self().SetActive(!isDone);
}

void DataDownloadMenu::ShowBytes(std::uint64_t done, std::uint64_t all)
{
    // With nothing to download the range is 0 to 1 and not 0 to 0, so the bar keeps a valid
    // length.
    ProgressBar->SetRange(0, static_cast<float>(std::max<std::uint64_t>(all, 1)));
    ProgressBar->SetValue(static_cast<float>(done));
    DownloadProgressSizeText->SetText(EtcHelper::ByteToDataSizeString(done) + " / " +
                                      EtcHelper::ByteToDataSizeString(all));
}

// The label is taken by value, since a coroutine can outlive the string its caller passed in.
Flow<Unit> DataDownloadMenu::Run(std::string label)
{
    try {
        co_await HandleExceptionNext(Download(label));
    } catch (...) {
        SetActive(false);
        throw;
    }
    SetIsDone(true);
    Subject<Unit> closed;
    // Declared after closed, so it is destroyed first and the button can't call a subject that is
    // gone.
    const Scoped button{
        BindToOnClick(CompleteButton, ButtonBlock(), MenuButtonType::GameStart, [&closed] { closed.OnNext(); })};
    co_await closed;
    SetActive(false);
}

Flow<Unit> DataDownloadMenu::Download(std::string label)
{
    std::uint64_t all = 0;
    std::vector<ContentStore::Location> locations;
    {
        // The inner block ends the overlay before the download starts, so that tips and progress
        // can be seen and used.
        const Scoped overlay{OrvaneLoading::Show()};
        co_await LoadTips();
        locations = co_await OrvaneAssetsDownloader::GetDownloadCount(label);
        all = static_cast<std::uint64_t>(co_await OrvaneAssetsDownloader::GetDownloadSize(label));
    }
    ShowBytes(0, all);
    // Subscribed before the download begins, to miss no progress, and released when this coroutine
    // ends, also on an error.
    const Scoped counter{OrvaneAssetsDownloader::OnGroupByDownloadProgress().Subscribe(
        [this, all](const auto& progress) { ShowBytes(progress.CurrentBytes, all); })};
    // With no locations there is nothing to await, and the menu goes straight to its finished
    // state. Last waits for the end of the download, not for its first report.
    if (!locations.empty()) co_await OrvaneAssetsDownloader::DownloadAsObservable(locations).Last();
}

Flow<Unit> DataDownloadMenu::LoadTips()
{
    const auto master = co_await Models::Tips::GetModel();
    std::vector<Models::TipsData> tips;
    std::ranges::copy_if(master->Tip, std::back_inserter(tips), &IsForThisScreen);
    // Highest priority first; tips of equal priority keep the order of the master data.
    std::ranges::stable_sort(tips, std::ranges::greater(), &Models::TipsData::Priority);

    ScrollView->OnSeleted = ShowPagers(PagerTemplate, PagerParent, tips.size());
    // Called by hand to mark the first page before any paging has taken place.
    ScrollView->OnSeleted(0);
    ScrollView->UpdateData(tips);
}

}
