#pragma once

#include "game/ui/exclusive_button_block_ui.h"

namespace Orvane {

// Fetches everything that can be downloaded in one go.
class DataOptions : public ScreenPart {
protected:
    void OnStart() override;

private:
    Flow<Unit> Download();

    Ref<Button> DownloadButton;
};

}
