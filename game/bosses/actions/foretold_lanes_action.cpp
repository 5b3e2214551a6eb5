#include <algorithm>

#include "game/bosses/actions/lane_attack_action.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/ranges/enemy_attack_range.h"

namespace Orvane {

// What will come along the lanes is seen before the ground tells it: there is something for each lane that is struck,
// and perhaps something else for each that stays free. When he has done it a few times, he gets it wrong at first, now
// and then.
class ForetoldLanesAction final : public StayLaneAttackAction {
private:
    Stream<bool> SkillAction(const ActionParam& bytes, const Models::SkillData& skill) override
    {
        const auto struck = bytes.Read<LaneAttackParam>().OffsetAndDelays;
        std::vector<bool> lanes;
        for (int i = 0; i < PlayerLaneCount(LaneMovement()); ++i) {
            const auto offset = LaneOffsetTo(i, LaneMovement());
            lanes.push_back(offset && std::ranges::find(struck, *offset, &OffsetAndDelay::LaneOffset) != struck.end());
        }
        return Foretell(StayLaneAttackAction::SkillAction(bytes, skill), std::move(lanes));
    }

    Flow<bool> Foretell(Stream<bool> strike, std::vector<bool> lanes)
    {
        const Scoped end(Subscription::Of([omen = Omen, mistake = Mistake] {
            if (omen) omen->SetActive(false);
            if (mistake) mistake->SetActive(false);
        }));
        const int since = _times++ - Practice;
        const bool isWrong = Mistake && since >= 0 && since % 2 == 0;
        auto seen = lanes;
        if (isWrong) std::rotate(seen.begin(), seen.begin() + 1, seen.end());
        Show(seen);
        Omen->SetActive(true);
        const auto correction = After(isWrong ? CorrectionTime : 0, [this, lanes, isWrong] {
            Show(lanes);
            if (isWrong) Mistake->SetActive(true);
        });
        co_await WaitAll(strike.ToUnit(), correction);
        co_return true;
    }

    void Show(const std::vector<bool>& struck) const
    {
        for (std::size_t i = 0; i < struck.size(); ++i) {
            if (i < Struck.size()) Struck[i]->SetActive(struck[i]);
            if (i < Free.size()) Free[i]->SetActive(!struck[i]);
        }
    }

    Ref<Entity> Omen;                       // seen as long as he is at it
    std::vector<Ref<Entity>> Struck, Free;  // parts of it, for each of the players' lanes
    Ref<Entity> Mistake;                    // he has noticed it; none: he makes none
    int Practice = 2;                       // so often he gets it right at once
    float CorrectionTime = 0.8f;
    int _times = 0;
};

FIELDS(ForetoldLanesAction, BASE(StayLaneAttackAction), Omen, Struck, Free, Mistake, Practice, CorrectionTime)

}
