#include <algorithm>

#include "engine/rx/time.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/bosses/actions/steps.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/ranges/enemy_attack_range.h"

namespace Orvane {

// What will come along the lanes is seen before the ground tells it: there is something for each lane that is struck,
// and perhaps something else for each that stays free. When he has done it a few times, he gets it wrong at first, now
// and then. Lanes with a delay are those that stayed free: he turns it over, and one is safe where the first lie.
class ForetoldLanesAction final : public StayLaneAttackAction {
private:
    ParamCreator CreateParamCreator(const Models::EnemySkillData* skill) override
    {
        const auto steps = StepsOf<LaneAttackRangeSettingProvider>(Self(), skill);
        if (steps.empty()) return StayLaneAttackAction::CreateParamCreator(skill);
        return [this, steps] { return CreateParam(Step(steps, _step).Create(LaneMovement())); };
    }
    Stream<bool> SkillAction(const ActionParam& bytes, const Models::SkillData& skill) override
    {
        const auto struck = bytes.Read<LaneAttackParam>().OffsetAndDelays;
        std::vector<bool> lanes;
        for (int i = 0; i < PlayerLaneCount(LaneMovement()); ++i) {
            const auto offset = LaneOffsetTo(i, LaneMovement());
            lanes.push_back(offset && std::ranges::any_of(struck, [&](const OffsetAndDelay& one) {
                                return one.LaneOffset == *offset && one.LaneDelay <= 0;
                            }));
        }
        float turned = 0;
        for (const auto& one : struck) turned = std::max(turned, one.LaneDelay);
        return Foretell(StayLaneAttackAction::SkillAction(bytes, skill), std::move(lanes), turned);
    }

    Flow<bool> Foretell(Stream<bool> strike, std::vector<bool> lanes, float turned)
    {
        const Scoped end(Subscription::Of([all = std::vector{Omen, Mistake, Turned}] {
            for (const auto& one : all) {
                if (one) one->SetActive(false);
            }
        }));
        const int since = _times++ - Practice;
        const bool isWrong = Mistake && turned <= 0 && since >= 0 && since % 2 == 0;
        auto seen = lanes;
        if (isWrong) std::rotate(seen.begin(), seen.begin() + 1, seen.end());
        Show(seen);
        Omen->SetActive(true);
        const auto correction = After(isWrong ? CorrectionTime : 0, [this, lanes, isWrong] {
            Show(lanes);
            if (isWrong) Mistake->SetActive(true);
        });
        const auto turn = After(turned, [this, turned] {
            if (Turned) Turned->SetActive(turned > 0);
        });
        co_await WaitAll(strike.ToUnit(), correction, turn);
        co_await Timer(turned);  // until nothing lies there that would be taken for what comes next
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
    Ref<Entity> Turned;                     // from when on he is about to turn it over
    int Practice = 2;                       // so often he gets it right at once
    float CorrectionTime = 1.05f;
    int _times = 0;
    std::size_t _step = 0;
};

FIELDS(ForetoldLanesAction, BASE(StayLaneAttackAction), Omen, Struck, Free, Mistake, Turned, Practice, CorrectionTime)

}
