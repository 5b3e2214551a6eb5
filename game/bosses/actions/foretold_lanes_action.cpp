#include <algorithm>

#include "engine/object/world.h"
#include "engine/rx/time.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/actions/steps.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/attacks/beam_attack.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// What will come along the lanes is seen before the ground tells it: there is something for each lane that is struck,
// and perhaps something else for each that stays free. When he has done it a few times, he gets it wrong at first, now
// and then. Lanes with a delay are those that stayed free: he turns it over, and one is safe where the first lie.
// Something good may come afterwards, where he has struck: who has just left is called back.
class ForetoldLanesAction final : public StayLaneAttackAction {
private:
    ParamCreator CreateParamCreator(const Models::EnemySkillData* skill) override
    {
        const auto steps = StepsOf<LaneAttackRangeSettingProvider>(Self(), skill);
        if (!steps.empty()) return [this, steps] { return CreateParam(Aim(Step(steps, _step))); };
        const auto rows = FindSetting<LaneAttackRangeSettingProvider>(skill);
        if (!AimsAtParty || !rows) return StayLaneAttackAction::CreateParamCreator(skill);
        return [this, rows] { return CreateParam(Aim(*rows)); };
    }
    // Whoever runs here has to do with it: one who is struck last isn't left to look on.
    std::vector<OffsetAndDelay> Aim(const LaneAttackRangeSettingProvider& rows) const
    {
        const auto party = RunCoordinator::Instance().MyPlayer();
        const auto own = party ? LaneOffsetTo(party->CurrentLaneIndex(), LaneMovement()) : std::nullopt;
        auto drawn = rows.Create(LaneMovement());
        for (int tries = 0; tries < 12; ++tries) {
            if (!own || std::ranges::any_of(
                            drawn, [&](const auto& one) { return one.LaneOffset == *own && one.LaneDelay <= 0; }))
                break;
            drawn = rows.Create(LaneMovement());
        }
        return drawn;
    }
    Stream<bool> SkillAction(const ActionParam& bytes, const Models::SkillData& skill) override
    {
        const auto sent = SparesHurt ? Stream<bool>(SendLater(bytes, skill)) : Send(bytes, skill);
        return Afterwards.empty() ? sent : CallBack(sent, bytes.Read<LaneAttackParam>());
    }
    Flow<bool> CallBack(Stream<bool> sent, LaneAttackParam param)
    {
        const bool isDone = co_await sent;
        int first = static_cast<int>(Afterwards.size());
        for (int lane = first - 1; lane >= 0; --lane) {
            const auto offset = LaneOffsetTo(lane, LaneMovement());
            const auto& struck = param.OffsetAndDelays;
            if (std::ranges::find(struck, offset, &OffsetAndDelay::LaneOffset) != struck.end()) first = lane;
        }
        const auto place = static_cast<std::size_t>(first);
        if (place < Afterwards.size() && IsOther(Afterwards[place])) co_await Perform(*Afterwards[place]);
        co_return isDone;
    }
    // Whoever still blinks finds his feet first. What came before may hurt somebody until it is gone.
    Flow<bool> SendLater(ActionParam bytes, Models::SkillData skill)
    {
        const auto isHurt = [](const auto& party) { return party->Hits().IsHurt(); };
        while (!World::Current().FindAll<StayLaneAttackObject>(false).empty() ||
               std::ranges::any_of(RunCoordinator::Instance().Players(), isHurt)) {
            co_await NextFrame();
        }
        co_return co_await Send(bytes, skill);
    }
    Stream<bool> Send(const ActionParam& bytes, const Models::SkillData& skill)
    {
        const auto param = bytes.Read<LaneAttackParam>();
        const auto& struck = param.OffsetAndDelays;
        std::vector<bool> lanes;
        for (int i = 0; i < PlayerLaneCount(LaneMovement()); ++i) {
            const auto offset = LaneOffsetTo(i, LaneMovement());
            lanes.push_back(offset && std::ranges::any_of(struck, [&](const OffsetAndDelay& one) {
                                return one.LaneOffset == *offset && one.LaneDelay <= 0;
                            }));
        }
        _turned = 0;
        for (const auto& one : struck) _turned = std::max(_turned, one.LaneDelay);
        const auto tale = Tell(std::move(lanes), param.StartActionTime + param.PreActionTime, _turned);
        return Foretell(Together({StayLaneAttackAction::SkillAction(bytes, skill).ToUnit(), tale}));
    }

    float StaysLonger(const OffsetAndDelay& lane) const override { return _turned - lane.LaneDelay; }

    Flow<bool> Foretell(Stream<bool> all)
    {
        const Scoped end(Subscription::Of([shown = std::vector{Omen, Mistake, Turned}] {
            for (const auto& one : shown) {
                if (one) one->SetActive(false);
            }
        }));
        co_return co_await all;
    }

    Flow<Unit> Tell(std::vector<bool> lanes, float sent, float turned)
    {
        const int since = TimesDone() - 1 - Practice;
        const bool isWrong = Mistake && turned <= 0 && since >= 0 && since % 2 == 0;
        auto seen = lanes;
        if (isWrong) std::rotate(seen.begin(), seen.begin() + 1, seen.end());
        Show(seen);
        Omen->SetActive(true);
        if (isWrong) {
            co_await Timer(CorrectionTime);
            Show(lanes);
            Mistake->SetActive(true);
        }
        if (turned <= 0) co_return;
        constexpr float passes = 0.45f;
        co_await Timer(sent + passes);
        lanes.flip();
        Show(lanes);
        Omen->SetActive(false);  // it begins anew
        Omen->SetActive(true);
        if (Turned) Turned->SetActive(true);
        View()->PlayAction(ActionName, 1);
        PlayAttackSFX(ActionSFXParam);
        co_await Timer(turned - passes);
        Omen->SetActive(false);
        constexpr float lies = 1.3f;  // until nothing is left that would be taken for what comes next
        co_await Timer(lies);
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
    Ref<Entity> Turned;                     // the others come now
    int Practice = 2;                       // so often he gets it right at once
    float CorrectionTime = 1.05f;
    bool SparesHurt = false;                        // he waits for them
    bool AimsAtParty = false;                       // also when he doesn't get better at it
    std::vector<Ref<EnemySkillAction>> Afterwards;  // by the first lane that he has struck
    std::size_t _step = 0;
    float _turned = 0;  // seconds after the first
};

FIELDS(ForetoldLanesAction, BASE(StayLaneAttackAction), Omen, Struck, Free, Mistake, Turned, Practice, CorrectionTime,
       SparesHurt, AimsAtParty, Afterwards)

}
