#pragma once

#include <string>
#include <vector>

#include "game/data/models/growth_board.h"
#include "game/data/user/user_character.h"
#include "game/data/user/user_growth.h"

// The panels of a character's growth board as the screens see them: made from the tables and from what the player has
// now, and made anew when that changes.
namespace Orvane {

// Why a panel can't be released, and what would be used in place of something else.
class GrowthDetailCondition {
public:
    enum class ReasonType {
        UnreleasedPrePanel,
        NotEnoughLevel,
        NotEnoughMaterials,
        NotEnoughCoin,
        NotCharacterBurst,  // another item stands in; alone it hinders nothing
    };
    struct Reason {
        ReasonType Type;
        std::string Message;
    };

    GrowthDetailCondition(const Models::PanelDetail& panel, const UserCharacterGrowthBoard* board);

    bool IsReleased = false;
    bool CanRelease = false;
    std::vector<Reason> Reasons;

    bool HasReason(ReasonType type) const;
    bool IsReachedLine() const { return !HasReason(ReasonType::UnreleasedPrePanel); }
    bool IsLocked() const { return HasReason(ReasonType::NotEnoughLevel); }
    std::string GetReasonText() const;  // the first hindrance on the way, or all that is missing

private:
    void Add(ReasonType type);
    void CheckMaterials(const Models::PanelDetail& panel);
};

struct GrowthDetail {
    static constexpr int ROW_MAX = 5;

    GrowthDetail(Models::PanelDetailPtr panel, const UserCharacterGrowthBoard* board);

    Models::PanelDetailPtr Master;
    GrowthDetailCondition Condition;
    std::vector<Models::GrowthConditionMaterial> CostMaterials;

    const std::string& ID() const { return Master->ID; }
    const std::string& Label() const { return Master->Label; }
    bool IsReleased() const { return Condition.IsReleased; }
    int PositionCol() const { return (Master->Position - 1) / ROW_MAX; }  // columns of five, from the top
    int PositionRow() const { return (Master->Position - 1) % ROW_MAX; }
    std::string SkillDetail() const;  // what its skill does afterwards; empty for other panels
};

struct GrowthBoradData {
    static GrowthBoradData Of(const std::string& characterID);

    std::vector<GrowthDetail> Details;

    const GrowthDetail* Find(const std::string& panelID) const;
};

// The item for a character's own burst and that for all of his rarity stand in for each other.
struct BurstItems {
    explicit BurstItems(const std::string& characterID);

    std::string Own;
    std::string Generic;

    const std::string& StandInFor(const std::string& item) const;  // empty: nothing does
};

int HeldCount(const std::string& materialID);

}
