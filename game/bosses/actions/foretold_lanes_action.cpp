#include <algorithm>

#include "engine/object/world.h"
#include "engine/rx/time.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/actions/steps.h"
#include "game/enemies/actions/line_attack_action.h"
#include "game/enemies/attack_record.h"
#include "game/enemies/attacks/beam_attack.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// What will come along the lanes is seen before the ground tells it: there is something for each lane that is struck,
// and perhaps something else for each that stays free. When a boss has done it a few times, he gets it wrong at first,
// now and then. Lanes with a delay are those that stayed free: he turns it over, and one is safe where the first lie.
// Lanes with a longer one are struck when he turns it back. Something good may come afterwards, where he has struck:
// who has just left is called back.
class ForetoldLanesAction final : public StayLaneAttackAction {
private:
    using Row = std::vector<bool>;  // of players' lanes: is it struck?

    ParamCreator CreateParamCreator(const Models::EnemySkillData* skill) override
    {
        const auto steps = StepsOf<LaneAttackRangeSettingProvider>(Self(), skill);
        const auto rows = FindSetting<LaneAttackRangeSettingProvider>(skill);
        if (steps.empty() && AimsAtParty && rows) return [this, rows] { return CreateParam(Aim(*rows)); };
        if (steps.empty()) return StayLaneAttackAction::CreateParamCreator(skill);
        return [this, steps] {
            const auto next = static_cast<std::size_t>(NextWay(static_cast<int>(steps.size())));
            return CreateParam(Aim(*steps[next]));
        };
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
        if (place < Afterwards.size() && IsOther(Afterwards[place])) {
            StrikeBeside(param.OffsetAndDelays);
            co_await Perform(*Afterwards[place]);
        }
        co_return isDone;
    }
    // Whoever isn't called back has to leave his lane all the same.
    void StrikeBeside(const std::vector<OffsetAndDelay>& struck)
    {
        const auto party = RunCoordinator::Instance().MyPlayer();
        if (!Beside || !party) return;
        std::optional<std::int16_t> there;
        for (int lane = 0; lane < PlayerLaneCount(LaneMovement()); ++lane) {
            const auto offset = LaneOffsetTo(lane, LaneMovement());
            if (!offset || std::ranges::count(struck, *offset, &OffsetAndDelay::LaneOffset) > 0) continue;
            if (!there || lane == party->CurrentLaneIndex()) there = offset;
        }
        if (!there) return;
        const EnemyAttackRange range{.LaneOffset = *there, .LineOffset = 1, .Depth = 3, .ActionIndex = 0};
        _beside = Perform(*Beside, Beside->CreateParam({range})).Subscribe([](bool) {});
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
        auto param = bytes.Read<LaneAttackParam>();
        const auto& struck = param.OffsetAndDelays;
        _turns = {0};
        for (const auto& one : struck) _turns.push_back(std::max(0.0f, one.LaneDelay));
        std::ranges::sort(_turns);
        _turns.erase(std::ranges::unique(_turns).begin(), _turns.end());
        std::vector<Row> rows;
        for (const float turn : _turns) rows.push_back(StruckAt(turn, struck));
        if (IsWrong()) {
            constexpr float again = 0.55f;  // the ground doesn't tell before he has noticed
            param.StartAoETime += again;
            param.PreActionTime += again;
        }
        const auto tale = Tell(std::move(rows), param.StartActionTime + param.PreActionTime);
        return Foretell(Together({StayLaneAttackAction::SkillAction(ActionParam::Of(param), skill).ToUnit(), tale}));
    }

    Row StruckAt(float turn, const std::vector<OffsetAndDelay>& struck) const
    {
        Row lanes;
        for (int i = 0; i < PlayerLaneCount(LaneMovement()); ++i) {
            const auto offset = LaneOffsetTo(i, LaneMovement());
            lanes.push_back(offset && std::ranges::any_of(struck, [&](const OffsetAndDelay& one) {
                                return one.LaneOffset == *offset && std::max(0.0f, one.LaneDelay) == turn;
                            }));
        }
        return lanes;
    }

    // It lies there until the next have come. But when he says that he turns back it is gone: nobody shall take it for
    // safe then.
    float StaysLonger(const OffsetAndDelay& lane) const override
    {
        constexpr float sooner = 0.8f;
        const auto next = std::ranges::upper_bound(_turns, lane.LaneDelay);
        if (next == _turns.end()) return 0;
        const bool turnsBack = std::next(next) != _turns.end();
        return *next - lane.LaneDelay - (turnsBack ? sooner : 0);
    }

    Flow<bool> Foretell(Stream<bool> all)
    {
        const Scoped end(Subscription::Of([shown = std::vector{Omen, Mistake, Turned, TurnedBack}] {
            for (const auto& one : shown) {
                if (one) one->SetActive(false);
            }
        }));
        co_return co_await all;
    }

    // What is turned over is read row by row: only the very first one the ground tells early, and those after a hit.
    bool IsKnown() const override { return !Turned && StayLaneAttackAction::IsKnown(); }
    float KeepsBack(const OffsetAndDelay& lane, float untilBlow) const override
    {
        const auto party = RunCoordinator::Instance().MyPlayer();
        const bool isRead = Turned && (lane.LaneDelay > 0 || StayLaneAttackAction::IsKnown());
        return isRead && !(party && party->Hits().IsUnsettled()) ? std::max(0.0f, untilBlow - KnownTime) : 0;
    }

    int TimesSincePractice() const { return TimesDone() - 1 - Practice; }
    bool IsWrong() const
    {
        const int since = TimesSincePractice();
        return Mistake && _turns.size() <= 2 && since >= 0 && since % 2 == 0;
    }

    Flow<Unit> Tell(std::vector<Row> rows, float sent)
    {
        const auto turns = _turns;
        const auto begun = Time().game;
        const bool isWrong = IsWrong();
        auto seen = rows[0];
        if (isWrong) std::rotate(seen.begin(), seen.begin() + 1, seen.end());
        Show(seen);
        Omen->SetActive(true);
        if (isWrong) {
            constexpr float sooner = 0.3f;  // whoever hasn't seen him do it needs a moment
            co_await Timer(CorrectionTime - (TimesSincePractice() == 0 ? sooner : 0));
            Show(rows[0]);
            Mistake->SetActive(true);
            co_await SlideOver();
            constexpr float readTime = 0.45f;  // then the pieces come down
            co_await Timer(readTime);
            Mistake->SetActive(false);
        }
        if (turns.size() == 1) co_return;
        co_await Timer(sent - static_cast<float>(Time().game - begun));
        for (std::size_t i = 1; i < turns.size(); ++i) {
            constexpr float passes = 0.45f;
            co_await Timer(passes);
            TurnOver(rows[i], i % 2 == 0);
            co_await Timer(turns[i] - turns[i - 1] - passes);
            Omen->SetActive(false);
        }
        constexpr float lies = 1.3f;  // until nothing is left that would be taken for what comes next
        co_await Timer(lies);
    }

    void TurnOver(const Row& lanes, bool isBack)
    {
        Show(lanes);
        Omen->SetActive(false);  // it begins anew
        Omen->SetActive(true);
        if (Turned) Turned->SetActive(!isBack);
        if (TurnedBack) TurnedBack->SetActive(isBack);
        View()->PlayAction(ActionName, 1);
        PlayAttackSFX(ActionSFXParam);
    }

    // All that hangs there was a lane too far to the left.
    Flow<Unit> SlideOver()
    {
        if (Struck.size() < 2 || Struck.size() != Free.size()) co_return;
        constexpr float takes = 0.35f;
        const float apart = Struck[1]->place.position.x - Struck[0]->place.position.x;
        const float first = Struck[0]->place.position.x, all = apart * static_cast<float>(Struck.size());
        const auto place = [=, this](float left) {
            for (std::size_t i = 0; i < Struck.size(); ++i) {
                const float from = i == 0 ? all - apart : -apart, x = first + apart * static_cast<float>(i);
                Struck[i]->place.position.x = Free[i]->place.position.x = x + from * left;
            }
        };
        const Scoped end(Subscription::Of([place] { place(0); }));
        for (float since = 0; since < takes; since += Time().delta) {
            const float left = 1 - since / takes;
            place(left * left);
            co_await NextFrame();
        }
    }

    void Show(const Row& struck) const
    {
        for (std::size_t i = 0; i < struck.size(); ++i) {
            if (i < Struck.size()) Struck[i]->SetActive(struck[i]);
            if (i < Free.size()) Free[i]->SetActive(!struck[i]);
        }
    }

    Ref<Entity> Omen;                       // seen as long as he is at it
    std::vector<Ref<Entity>> Struck, Free;  // parts of it, for each of the players' lanes
    Ref<Entity> Mistake;                    // he has noticed it; none: he makes none
    Ref<Entity> Turned;                     // the others come now,
    Ref<Entity> TurnedBack;                 // and now the first again
    int Practice = 2;                       // so often he gets it right at once
    float CorrectionTime = 1.05f;
    bool SparesHurt = false;                        // he waits for them
    bool AimsAtParty = false;                       // also when he doesn't get better at it
    std::vector<Ref<EnemySkillAction>> Afterwards;  // by the first lane that he has struck
    Ref<LineAttackAction> Beside;                   // meanwhile, where he hasn't struck
    SerialSubscription _beside;
    std::vector<float> _turns;  // seconds after the first, which is one of them
};

FIELDS(ForetoldLanesAction, BASE(StayLaneAttackAction), Omen, Struck, Free, Mistake, Turned, TurnedBack, Practice,
       CorrectionTime, SparesHurt, AimsAtParty, Afterwards, Beside)

}
