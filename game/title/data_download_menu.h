#pragma once

#include <vector>

#include "game/title/data_download_scroll_view.h"
#include "game/ui/data_download_pager.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace engine {
class Slider;
}

namespace Orvane {

// Downloads what a label needs, counts the bytes, and shows tips meanwhile. A tap at the end closes it.
class DataDownloadMenu : public ExclusiveButtonBlockUI {
public:
    // Yields when the player has closed it. After a failure, which he has read, it is closed too.
    Stream<Unit> StartDownload(const std::string& addressOrLabel);

private:
    Flow<Unit> Run(std::string label);
    Flow<Unit> Download(std::string label);
    Flow<Unit> LoadTips();
    void SetIsDone(bool isDone);
    void ShowBytes(std::uint64_t done, std::uint64_t all);

    Ref<Button> CompleteButton;
    Ref<Slider> ProgressBar;
    Ref<Entity> ProgressText, DownloadingText, TapScreenText;
    Ref<Label> DownloadProgressSizeText;
    Ref<Button> NextButton, PreviousButton;
    Ref<DataDownloadScrollView> ScrollView;
    Ref<Entity> PagerTemplate;
    Ref<Entity> PagerParent;

    Life _buttons;  // of the present run
};

}
