#include "engine/core/random.h"
#include "game/bosses/actions/perform.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/actions/attack_action.h"
#include "game/enemies/ai/customizable_behaviour.h"

namespace Orvane {

namespace {

struct InTurnParam {
    std::int16_t Round = 0;
};
void Write(net::Writer& writer, const InTurnParam& param) { writer.Int16(param.Round); }
void Read(net::Reader& reader, InTurnParam& param) { param.Round = reader.Int16(); }

}

// A boss plays others of his actions that choose no ground, one after another: each time the next round of them, and
// then any of the later half. So a game that everybody has understood goes on. Or, after the first, any of the others
// but the one before: whoever counts is wrong, and has to look. Whoever gets defenceless forgets about the rest.
class InTurnAction final : public AttackAction {
public:
    struct Round {
        std::vector<std::string> Actions;
        std::string Meanwhile;  // if there is one, it is done beside them
    };
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override
    {
        return [this] {
            const int last = static_cast<int>(Rounds.size()) - 1;
            _round = IsShuffled && TimesDone() > 0 && last > 1 ? DrawOther(last) : NextWay(last + 1);
            return ActionParam::Of(InTurnParam{static_cast<std::int16_t>(_round)});
        };
    }

private:
    Stream<bool> SkillAction(const ActionParam& bytes, const Models::SkillData&) override
    {
        const auto round = static_cast<std::size_t>(bytes.Read<InTurnParam>().Round);
        return round < Rounds.size() ? Stream<bool>(Play(Rounds[round])) : Return(false);
    }
    int DrawOther(int last) const
    {
        const int drawn = SharedRandom().Range(1, _round > 0 ? last : last + 1);
        return _round > 0 && drawn >= _round ? drawn + 1 : drawn;
    }
    Flow<bool> Play(Round round)
    {
        SerialSubscription meanwhile;
        if (!round.Meanwhile.empty()) meanwhile = PlayOne(round.Meanwhile).Subscribe([](bool) {});
        for (const auto& name : round.Actions) {
            const auto boss = GetInParent<BossCustomizableBehaviour>();
            if (boss && boss->Shields().AreDefenceless()) break;
            co_await PlayOne(name);
        }
        co_return true;
    }
    Stream<bool> PlayOne(const std::string& name) const
    {
        const auto action = GetInParent<CustomizableBehaviour>()->GetSkillAction(name);
        return action ? Perform(*action, ActionParam()) : Return(false);
    }

    std::vector<Round> Rounds;
    bool IsShuffled = false;
    int _round = 0;  // the last one
};

FIELDS(InTurnAction::Round, Actions, Meanwhile)
FIELDS(InTurnAction, BASE(AttackAction), Rounds, IsShuffled)

}
