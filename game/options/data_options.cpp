/*
 * Finds out how much there is to download, asks the player, and leaves the download itself to the
 * title scene, to which it goes back with a note in gv.
 */
#include "game/options/data_options.h"

#include "engine/ui/button.h"
#include "game/data/helpers/texts.h"
#include "game/server/error_handler.h"
#include "game/server/orvane_assets_downloader.h"
#include "game/state/gv.h"
#include "game/ui/fade_controller.h"
#include "game/ui/message_box.h"
#include "game/ui/orvane_loading.h"

namespace Orvane {

FIELDS(DataOptions, DownloadButton)

void DataOptions::OnStart()
{
    Bind(DownloadButton, MenuButtonType::Common, [this] { return Download(); });
}

Flow<Unit> DataOptions::Download()
{
    // The catalogs are brought up to date first, and Last waits for the end of that, so that the
    // size is worked out from the new ones.
    const auto size = co_await HandleExceptionNext(OrvaneLoading::OrvaneWaitForCompleted([] {
        return OrvaneAssetsDownloader::UpdateCatalogs().Last().FlatMap(
            [](Unit) { return OrvaneAssetsDownloader::GetDownloadSize(DownloadSettings::GetBatchDownloadLabel()); });
    }));
    // Past this check the size is at least 1, so the cast to unsigned below can't wrap.
    if (size < 1) {
        co_await MessageBox::Confirm("まとめてダウンロード", "ダウンロードするデータはありません。");
        co_return;
    }
    co_await MessageBox::Consent("まとめてダウンロード",
                                 "すべてのデータをダウンロードしますか？\n(" +
                                     EtcHelper::ByteToDataSizeString(static_cast<std::uint64_t>(size)) +
                                     ")\n\nタイトルに戻って始めます。");
    // Stored before the transition, so that it is there when the title starts.
    gv::Instance().TitleTransitionOption = TitleTransitionOption{TitleRoll::BatchDownload};
    co_await SceneTransitionController::Transition("Title", std::make_shared<FadeColorTransitionController>());
}

}
