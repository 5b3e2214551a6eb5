#pragma once

#include <optional>

#include "engine/ui/label.h"
#include "game/characters/growth/growth_bulk_release_data.h"
#include "game/ui/dialog_base.h"

// Before panels are released the player sees what they give and what they cost.
namespace Orvane {

class GrowthCostList;
class GrowthNode;

class GrowthReleaseDialog : public DialogBase {
public:
    Stream<std::vector<std::string>> OnRelease() const { return _released; }  // with the panels' ids

protected:
    // Yields when the server has released them. After an error the button can be pressed again.
    Flow<Unit> Release(std::vector<std::string> panelIDs, std::string characterID);

    Property<bool> _canRelease{false};

private:
    Subject<std::vector<std::string>> _released;
};

class GrowthPanelDetailDialog : public GrowthReleaseDialog {
public:
    void SetData(const GrowthDetail& detail);

protected:
    void OnCreate() override;

private:
    Flow<Unit> ReleasePanel();
    void ShowCost(const GrowthDetail& detail);

    Ref<Button> CloseButton, ReleaseButton;
    Ref<Label> PanelLabel, DetailText, CautionMessage;
    Ref<GrowthNode> Node;
    Ref<GrowthCostList> Costs;
    Ref<Entity> ConditionView, ReleaseView;

    std::optional<GrowthDetail> _detail;
};

class GrowthPanelBulkReleaseConfirmDialog : public GrowthReleaseDialog {
public:
    using DialogBase::Open;
    Stream<Unit> Open(const GrowthBulkReleaseData& data);

protected:
    void OnCreate() override;

private:
    void SetData(const GrowthBulkReleaseData& data);

    Ref<Button> CloseButton, ReleaseButton, CloseNoneButton;
    Ref<Label> TitleText, CountText;
    Ref<GrowthCostList> Costs;
    Ref<Entity> ReleaseItemView, ReleaseNoneView;

    std::vector<std::string> _panelIDs;
    std::string _characterID;
};

}
