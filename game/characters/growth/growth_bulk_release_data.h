#pragma once

#include "game/characters/growth/growth_detail.h"

namespace Orvane {

// All panels that the player can release at once with what he has: first the way to the next evolution, then the rest.
// What costs orbs or burst items is left to him.
class GrowthBulkReleaseData {
public:
    explicit GrowthBulkReleaseData(const GrowthBoradData& board);

    std::vector<GrowthDetail> CanReleasePanel;  // in the order in which they are released
    int NeedCoin = 0;
    std::vector<Models::GrowthConditionMaterial> NeedMaterials;  // one entry for each kind

    bool CanBulkRelease() const { return !CanReleasePanel.empty(); }

private:
    void ChooseEvolutions(const GrowthBoradData& board);
    bool IsChosen(const GrowthDetail& panel) const;
    bool CanTake(const GrowthBoradData& board, const GrowthDetail& panel) const;
    void Take(const GrowthDetail& panel);
    int Needed(const std::string& materialID) const;
};

}
