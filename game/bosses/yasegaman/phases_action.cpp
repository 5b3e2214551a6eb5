#include <algorithm>
#include <cmath>

#include "engine/core/random.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_text.h"
#include "game/bosses/actions/lane_attack_action.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

namespace {

struct NightParam {
    std::int16_t Night = 0;
    bool IsMirrored = false;
};
void Write(net::Writer& writer, const NightParam& param)
{
    writer.Int16(param.Night);
    writer.Bool(param.IsMirrored);
}
void Read(net::Reader& reader, NightParam& param)
{
    param.Night = reader.Int16();
    param.IsMirrored = reader.Bool();
}

}

// As broad as the road ヤセガマン, the moon, hangs over it, and where he shines it burns: the dark is for whoever can
// read him. Each time he has another night, of one phase after another, and it begins to burn where the party is:
// nobody sleeps through it.
class PhasesAction final : public AttackAction {
public:
    struct Phase {
        std::string Lit;  // of players' lanes, each a digit
        std::string Says;
        bool IsDoubted = false;  // he thinks better of it, and it never burns
        bool IsGreedy = false;   // a mouthful
    };
    struct Night {
        std::vector<Phase> Phases;
    };
    ParamCreator CreateParamCreator(const Models::EnemySkillData*) override;

private:
    Stream<bool> SkillAction(const ActionParam& param, const Models::SkillData& skill) override;
    void Begin();
    NightParam NextNight();
    Flow<bool> Shine(std::vector<Phase> phases, bool isMirrored);
    bool HasHit();
    float TellsLonger(const std::vector<int>& lit);
    void Show(const std::vector<int>& lit, const std::string& words) const;
    void RaiseShields() const;

    std::vector<Night> Nights;
    std::vector<std::int16_t> _coming;  // all of them: the next one first, what has just been at the end
    std::string EndActionName;
    Ref<Entity> Moon;               // of which a part is dark
    std::vector<Ref<Entity>> Dark;  // for each of players' lanes
    Ref<WorldText> Words;
    Ref<LaneAttackAction> Blow;
    Ref<LaneAttackAction> Feast;  // instead of that when he is greedy, and at the end of his last nights
    float DoubtTime = 1.1f;
    float FirstTime = 0;     // that a way out of one lane is told longer when it is new
    bool _hasBurnt = false;  // the party, in this fight
    int _narrow = 0;         // ways out that he has left
};

FIELDS(PhasesAction::Phase, Lit, Says, IsDoubted, IsGreedy)
FIELDS(PhasesAction::Night, Phases)
FIELDS(PhasesAction, BASE(AttackAction), Nights, EndActionName, Moon, Dark, Words, Blow, Feast, DoubtTime, FirstTime)

namespace {

constexpr int Lane_Count = 4;  // of players

// Who stands there when it first burns has to go, and a step is enough.
bool Chases(const PhasesAction::Night& night, int lane)
{
    const auto first = std::ranges::find_if_not(night.Phases, &PhasesAction::Phase::IsDoubted);
    if (first == night.Phases.end()) return false;
    const auto isDark = [&first](int at) {
        return at >= 0 && at < Lane_Count && std::ranges::count(first->Lit, static_cast<char>('0' + at)) == 0;
    };
    return !isDark(lane) && (isDark(lane - 1) || isDark(lane + 1));
}

}

ParamCreator PhasesAction::CreateParamCreator(const Models::EnemySkillData*)
{
    return [this] { return ActionParam::Of(NextNight()); };
}

// The first one teaches him, and after it nobody can count on the next.
void PhasesAction::Begin()
{
    std::vector<std::int16_t> later;
    for (std::size_t i = 1; i < Nights.size(); ++i) later.push_back(static_cast<std::int16_t>(i));
    SharedRandom().Shuffle(later);
    _coming = {0};
    _coming.insert(_coming.end(), later.begin(), later.end());
}

NightParam PhasesAction::NextNight()
{
    if (Nights.empty()) return {};
    if (_coming.empty()) Begin();
    const auto party = RunCoordinator::Instance().MyPlayer();
    const int lane = party ? party->CurrentLaneIndex() : 0, mirrored = PlayerLaneCount(LaneMovement()) - 1 - lane;
    const auto chases = [&](std::int16_t night, int at) { return Chases(Nights[static_cast<std::size_t>(night)], at); };
    auto next = std::ranges::find_if(_coming, [&](auto one) { return chases(one, lane) || chases(one, mirrored); });
    if (next == _coming.end()) next = _coming.begin();
    const NightParam param{*next, !chases(*next, lane)};
    std::rotate(next, next + 1, _coming.end());
    return param;
}

Stream<bool> PhasesAction::SkillAction(const ActionParam& bytes, const Models::SkillData&)
{
    const auto param = bytes.Read<NightParam>();
    const auto night = static_cast<std::size_t>(param.Night);
    if (night >= Nights.size()) return Return(false);
    return Shine(Nights[night].Phases, param.IsMirrored);
}

Flow<bool> PhasesAction::Shine(std::vector<Phase> phases, bool isMirrored)
{
    const auto boss = GetInParent<BossCustomizableBehaviour>();
    const Scoped end(Subscription::Of([moon = Moon] {
        if (moon) moon->SetActive(false);
    }));
    // Nobody shall be drawn a step further into his light.
    const Scoped stay = boss ? boss->Shields().StayPut() : Scoped();
    View()->PlayAction(ActionName, 1);
    const int last = PlayerLaneCount(LaneMovement()) - 1;
    const bool isHungry = boss && boss->IsInsanity();
    for (const auto& phase : phases) {
        if (const auto party = RunCoordinator::Instance().MyPlayer(); party && _hasBurnt) party->Hits().Unsettle();
        std::vector<int> lit;
        for (const char digit : phase.Lit) lit.push_back(isMirrored ? last - (digit - '0') : digit - '0');
        PlayAttackSFX(ActionSFXParam);
        Show(lit, phase.Says);
        if (&phase != &phases.front()) RaiseShields();
        if (phase.IsDoubted) {
            co_await Timer(DoubtTime);  // only his face tells of it: red ground is meant
        } else {
            const bool isFeast = Feast && (phase.IsGreedy || (isHungry && &phase == &phases.back()));
            co_await (isFeast ? Feast : Blow)->StrikeLanes(lit, TellsLonger(lit));
            if (HasHit()) break;
        }
    }
    Moon->SetActive(false);
    co_await PlayAndWait(EndActionName, 1);
    co_return true;
}

// Whoever has just been burnt would only be burnt again. Nor has he learned to read him yet: in later nights the ground
// tells him in good time.
bool PhasesAction::HasHit()
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    const bool isHurt = party && party->Hits().IsHurt();
    _hasBurnt |= isHurt;
    return isHurt;
}

// Where only one lane is left, the ground says so in good time the first time, and then ever later.
float PhasesAction::TellsLonger(const std::vector<int>& lit)
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (static_cast<int>(lit.size()) < Lane_Count - 1) return 0;
    if (_narrow == 0 && party) party->Hits().Unsettle();
    return FirstTime / std::pow(3.0f, static_cast<float>(_narrow++));
}

// Who has seen one phase may strike him during the next.
void PhasesAction::RaiseShields() const
{
    if (const auto boss = GetInParent<BossCustomizableBehaviour>()) boss->Shields().DropGuard();
}

void PhasesAction::Show(const std::vector<int>& lit, const std::string& words) const
{
    for (std::size_t i = 0; i < Dark.size(); ++i) Dark[i]->SetActive(std::ranges::count(lit, static_cast<int>(i)) == 0);
    Words->Text = words;
    Moon->SetActive(false);  // each phase begins anew
    Moon->SetActive(true);
}

}
