#pragma once

#include "game/ui/tips_details_ui.h"
#include "game/ui/turning_view.h"

namespace Orvane {

// Tips one after another, beginning with the first.
class DataDownloadScrollView : public TurningView<Models::TipsData, TipsContext> {
public:
    void UpdateData(const std::vector<Models::TipsData>& tips)
    {
        TurningView::UpdateData(tips);
        Scroller->JumpTo(0);
    }
};

}
