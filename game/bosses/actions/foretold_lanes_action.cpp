#include <algorithm>

#include "game/bosses/actions/lane_attack_action.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/ranges/enemy_attack_range.h"

namespace Orvane {

// What will come along the lanes is seen before the ground tells it: there is something for each lane that is struck,
// and perhaps something else for each that stays free.
class ForetoldLanesAction final : public StayLaneAttackAction {
private:
    Stream<bool> SkillAction(const ActionParam& bytes, const Models::SkillData& skill) override
    {
        const auto struck = bytes.Read<LaneAttackParam>().OffsetAndDelays;
        for (int i = 0; i < PlayerLaneCount(LaneMovement()); ++i) {
            const auto offset = LaneOffsetTo(i, LaneMovement());
            const bool isStruck =
                offset && std::ranges::find(struck, *offset, &OffsetAndDelay::LaneOffset) != struck.end();
            Show(Struck, i, isStruck);
            Show(Free, i, !isStruck);
        }
        return Foretell(StayLaneAttackAction::SkillAction(bytes, skill));
    }

    Flow<bool> Foretell(Stream<bool> strike)
    {
        const Scoped end(Subscription::Of([omen = Omen] {
            if (omen) omen->SetActive(false);
        }));
        Omen->SetActive(true);
        co_return co_await strike;
    }

    static void Show(const std::vector<Ref<Entity>>& all, int lane, bool isShown)
    {
        const auto place = static_cast<std::size_t>(lane);
        if (place < all.size()) all[place]->SetActive(isShown);
    }

    Ref<Entity> Omen;                       // seen as long as he is at it
    std::vector<Ref<Entity>> Struck, Free;  // parts of it, for each of the players' lanes
};

FIELDS(ForetoldLanesAction, BASE(StayLaneAttackAction), Omen, Struck, Free)

}
