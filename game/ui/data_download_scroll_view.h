#pragma once

#include "engine/ui/cell_view.h"
#include "engine/ui/scroller.h"
#include "game/ui/tips_details_ui.h"

namespace Orvane {

// Tips one after another, which turn by themselves while nobody touches them.
class DataDownloadScrollView : public CellView<Models::TipsData, TipsContext> {
public:
    void UpdateData(const std::vector<Models::TipsData>& tips);
    void UpdateSelection(int index);
    void OnNext() { TurnTo(SharedContext().SelectedIndex + 1); }
    void OnPrev() { TurnTo(SharedContext().SelectedIndex - 1); }

    Function<void(int)> OnSeleted;  // the tip to which it is on its way

private:
    Ref<Entity> CellTemplate() override { return OriginalTemplate; }
    void Initialize() override;
    void OnUpdate() override;
    void TurnTo(int index);

    Ref<engine::Scroller> Scroller;
    Ref<Entity> OriginalTemplate;
    float ChangePageTime = 10;
    float _secondUntilNextBanner = 0;
};

}
