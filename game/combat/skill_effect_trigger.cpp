/*
 * Decides when a skill's effect is applied and when it is taken away. The constructor turns the
 * table's trigger into an Occasion, which is either a stream of moments or a condition that can
 * begin and end. Moments go to ApplyWhen, which applies the effect at each one that wins its
 * lottery; conditions go to ApplyUntil, which applies it when they begin to hold. A hit that lasts
 * until the attack ends has a path of its own, ApplyUntilExit. Streams are built only when _begin
 * runs, so a restart begins its counts afresh.
 */
#include "game/combat/skill_effect_trigger.h"

#include <cmath>
#include <set>

#include "engine/app/engine.h"
#include "engine/physics/layers.h"
#include "engine/rx/combine.h"
#include "engine/rx/time.h"
#include "game/combat/battlefield.h"
#include "game/combat/effect_values.h"
#include "game/combat/lottery.h"
#include "game/combat/state_manager.h"
#include "game/data/helpers/streams.h"
#include "game/data/skill_effect_types.h"

namespace Orvane {

namespace {

using SkillEffectFactory::TriggerType;
using Behaviour = std::shared_ptr<const SkillEffectBehaviour>;
using Moments = Stream<Ref<Entity>>;  // whom it happened to
using Condition = Stream<bool>;

Battlefield& Field() { return Own<Battlefield>(); }

// Subscribes to the stream only when Flagged reports WasRunning, so what the stream sends before
// that is not seen.
template<class T> Stream<T> SinceRun(const Stream<T>& stream)
{
    return EtcHelper::Flagged(Field().WasRunning).FlatMap([stream](Unit) { return stream; });
}

bool Contains(RoleType role, CharacterMode mode)
{
    switch (role) {
        case RoleType::Main:
            return mode == CharacterMode::Main;
        case RoleType::Assist:
            return mode == CharacterMode::Assist;
        case RoleType::All:
            // A character with no mode is in no role, not even in All.
            return mode != CharacterMode::None;
    }
    return false;
}

Condition InRole(const Ref<Status>& owner, RoleType role)
{
    const auto character = owner->Self().Get<ICharacter>();
    if (!character) return {};
    return character->CurrentMode().Map([role](CharacterMode mode) { return Contains(role, mode); });
}

// And the member's main character is of a kind.
Condition InRoleWhile(const Ref<Status>& owner, RoleType role, const Function<bool(const Status& main)>& isKind)
{
    const auto party = Field().MyParty;
    if (!party) return {};
    const auto fits = party->CurrentStatus().Map([isKind](const Ref<Status>& main) { return main && isKind(*main); });
    // CombineLatest sends nothing until both sides have a value, and then again when either
    // changes, so a new main character is checked as well as a new role of the owner.
    return SinceRun(CombineLatest(InRole(owner, role), fits).Map([](const std::tuple<bool, bool>& both) {
        return std::get<0>(both) && std::get<1>(both);
    }));
}

// Compares the share of life left with the rate, the limit itself included both ways: at 500 of
// 1000 a rate of 0.5 fits for more and for less. A greatest life of 0 never fits and so isn't
// divided by.
Condition LifeIs(const Ref<Status>& owner, float rate, bool isMore)
{
    return owner->GetHP().Map([owner, rate, isMore](std::int32_t hp) {
        if (!owner || owner->GetMaxHP() <= 0) return false;
        const float share = static_cast<float>(hp) / static_cast<float>(owner->GetMaxHP());
        return isMore ? share >= rate : share <= rate;
    });
}

// True from the count of defeats on that was reached since the party was last hurt.
Condition DefeatsWithoutDamage(const Ref<Status>& owner, int count)
{
    const auto character = owner->Self().Get<ICharacter>();
    if (!character) return {};
    const Ref<IParty> party = &character->GetParty();
    return Defer([party, count] {
        const auto restart = Field().DamageEvent.Filter([party](const Ref<IParty>& hurt) { return hurt == party; });
        // A defeat sends 1 and a hurt party 0, which sets the count back. For a count of 2, two
        // defeats, a hurt and another defeat give 1, 2, 0, 1, so the condition is true after the
        // second defeat only. StartWith makes a condition of 0 defeats true at once.
        return Merge(Field().DefeatEnemyEvent.To(1), restart.To(0))
            .Scan<int>(0, [](int defeats, int step) { return step ? defeats + 1 : 0; })
            .StartWith(0)
            .Map([count](int defeats) { return defeats >= count; });
    });
}

// An empty kind fits any boss. Otherwise the first seven characters of the boss's id must equal
// it, so a longer kind never fits.
Condition InBossBattle(const std::string& kind)
{
    constexpr std::size_t kindLength = 7;  // of an enemy's id
    return CombineLatest(Field().IsBossBattle, Field().BossID).Map([kind](const std::tuple<bool, std::string>& battle) {
        const auto& [isBossBattle, boss] = battle;
        return isBossBattle && (kind.empty() || boss.substr(0, kindLength) == kind);
    });
}

Moments Rising(const Condition& condition, const Ref<Status>& owner)
{
    // Only changes to true pass. The first value counts as a change, so a condition that is true
    // from the start fires too.
    return condition.DistinctUntilChanged().IsTrue().To(Ref<Entity>(&owner->Self()));
}

// Once for each step of the course, also if the party is thrown back and runs it again.
Stream<Unit> EverySteps(float metres)
{
    if (!(metres > 0)) return {};
    return Defer([metres] {
        // Remembers the steps already reached, and is made inside Defer so that each start has a
        // fresh set. With steps of 100 metres, 250 is step 2. A party thrown back from there to
        // 150 and returning finds step 2 in the set, and nothing is sent.
        const auto seen = std::make_shared<std::set<int>>();
        return Field()
            .BasePosition.Map([metres](float position) { return static_cast<int>(std::floor(position / metres)); })
            .DistinctUntilChanged()
            .Filter([seen](int step) { return seen->insert(step).second; })
            .ToUnit();
    });
}

Stream<Unit> Defeats(int count)
{
    // With no defeats to wait for, the moment is now. With a count of 3, two defeats are skipped
    // and the third fires, once per start.
    if (count <= 0) return ReturnUnit();
    return Field().DefeatEnemyEvent.Skip(count - 1).First();
}

Moments Hits(const HitTrigger* hits, const std::string& layer, bool isVulnerableOnly)
{
    return hits ? hits->HitAsObservable(LayerMask({layer}), isVulnerableOnly) : Moments();
}

// ---- Which trigger is which ----

struct Occasion {
    // Just one of when and until is set, and the constructor tells the two families apart by
    // asking for when.
    Function<Moments()> when;
    Function<Condition()> until;
    bool isChance = true;  // each time, for the first family
    bool isLocal = true;   // rests on copies of other members' combatants
    bool isForGood = false;
};

Occasion When(Function<Moments()> make, bool isChance = true, bool isLocal = true)
{
    return {.when = std::move(make), .isChance = isChance, .isLocal = isLocal};
}
Occasion Until(Function<Condition()> make) { return {.until = std::move(make)}; }
Occasion Once(Function<Condition()> make) { return {.until = std::move(make), .isForGood = true}; }

// Values are read here, streams are made at each start, so that all counts begin again.
std::optional<Occasion> ReadMoment(TriggerType type, const EffectValues& values, const Ref<Status>& owner,
                                   const HitTrigger* hits)
{
    const Ref<Entity> self = &owner->Self();
    const auto toSelf = [self](const auto& stream) { return stream.To(self); };
    const auto character = self->Get<ICharacter>();
    // Called while reading, so such a trigger on anyone else fails at creation, and SkillEffect
    // logs the effect and leaves it out.
    const auto needCharacter = [&] {
        if (!character) throw FormatException("only a character has such an occasion");
    };

    switch (type) {
        case TriggerType::Instant:
            return When([self] { return Return(self); });
        case TriggerType::WhenHit:
        case TriggerType::WhenHitNoInvincibility: {
            const bool isVulnerableOnly = type == TriggerType::WhenHit;
            return When(
                [hits, layer = values.Text(1), isVulnerableOnly] { return Hits(hits, layer, isVulnerableOnly); }, true,
                false);
        }
        case TriggerType::Snooze:
            return When([toSelf, seconds = values.Seconds(1)] { return toSelf(SinceRun(Interval(seconds, seconds))); });
        case TriggerType::AddState:
            return When([owner, toSelf, bad = values.Kind<BadStatusType>(1)] {
                return toSelf(owner->GetStateManager().OnAddState(*owner, true).Filter([bad](const StatePtr& state) {
                    return state->Is(StateType::BadStatus, static_cast<int>(bad));
                }));
            });
        case TriggerType::WhenDealDamage:
            return When([owner, toSelf] { return toSelf(owner->OnDealDamage()); }, true, false);
        case TriggerType::WhenTakeDamage:
            return When(
                [owner, toSelf, sources = SkillEffectFactory::ConvertDamageType(values.Int(1))] {
                    return toSelf(owner->OnTakeDamage().Filter([sources](const DamageEvent& event) {
                        return std::ranges::any_of(
                            event.Infos, [&](const DamageInfo& info) { return LiesIn(info.SourceType, sources); });
                    }));
                },
                true, false);
        case TriggerType::WhenHPRateMore:
        case TriggerType::WhenHPRateLess:
            // Fires when the limit is reached and not again while life stays beyond it; the range
            // has to be left and entered anew.
            return When(
                [owner, rate = values.Rate(1), isMore = type == TriggerType::WhenHPRateMore] {
                    return Rising(LifeIs(owner, rate, isMore), owner);
                },
                false);
        case TriggerType::WhenDoAction:
            needCharacter();
            return When([owner, character, toSelf, action = values.Kind<ActionType>(1)] {
                const Ref<IParty> party = &character->GetParty();
                return toSelf(party->OnAction().Filter([owner, party, action](ActionType done) {
                    // The whole party reports its actions, so they count only while the owner is
                    // its current character.
                    return done == action && party->CurrentStatus().Value() == owner;
                }));
            });
        case TriggerType::WhenDefeat:
            needCharacter();
            // The count is reached once per start, and the table's success rate is not asked.
            return When([toSelf, count = values.Int(1)] { return toSelf(Defeats(count)); }, false, false);
        case TriggerType::WhenChangeMileageEveryTime:
            return When([toSelf, metres = static_cast<float>(values.Int(1))] { return toSelf(EverySteps(metres)); });
        case TriggerType::WhenRole:
            needCharacter();
            return When([owner, role = values.Kind<RoleType>(1)] { return Rising(InRole(owner, role), owner); }, false);
        default:
            return std::nullopt;
    }
}

// Reads the second family, the conditions. Their success rate plays no part, since ApplyUntil
// takes none.
std::optional<Occasion> ReadCondition(TriggerType type, const EffectValues& values, const Ref<Status>& owner)
{
    switch (type) {
        case TriggerType::UntilRole:
            return Until([owner, role = values.Kind<RoleType>(1)] { return SinceRun(InRole(owner, role)); });
        case TriggerType::RoleAndAttribute:
            return Until([owner, role = values.Kind<RoleType>(1), attribute = values.Kind<Models::Attributes>(2)] {
                return InRoleWhile(owner, role,
                                   [attribute](const Status& main) { return main.GetAttributes() == attribute; });
            });
        case TriggerType::RoleAndWeapon:
            return Until([owner, role = values.Kind<RoleType>(1), weapon = values.Kind<Models::WeaponType>(2)] {
                return InRoleWhile(owner, role,
                                   [weapon](const Status& main) { return main.GetWeaponType() == weapon; });
            });
        case TriggerType::UntilHPRateMore:
        case TriggerType::UntilHPRateLess:
            return Until([owner, rate = values.Rate(1), isMore = type == TriggerType::UntilHPRateMore] {
                return LifeIs(owner, rate, isMore);
            });
        case TriggerType::UntilDefeatNoDamage:
            return Until([owner, count = values.Int(1)] { return DefeatsWithoutDamage(owner, count); });
        case TriggerType::Always:
            return Until([] { return Return(true); });
        case TriggerType::UntilChangeTimeElapse:
            return Once([time = values.Seconds(1)] {
                return Field().ElapsedTime.Map([time](float elapsed) { return elapsed >= time; });
            });
        case TriggerType::UntilChangeTimeRemain:
            return Once([time = values.Seconds(1)] {
                // Strictly less, so at exactly the given time the effect is not yet there.
                return Field().TimeLimit.Map([time](float left) { return left < time; });
            });
        case TriggerType::UntilRush:
            return Until([]() -> Condition { return Field().IsBossStunned; });
        case TriggerType::UntilBossBattle:
            return Until([kind = values.TextOr(1, "")] { return InBossBattle(kind); });
        default:
            return std::nullopt;
    }
}

Occasion Read(TriggerType type, const EffectValues& values, const Ref<Status>& owner, const HitTrigger* hits)
{
    auto occasion = ReadMoment(type, values, owner, hits);
    if (!occasion) occasion = ReadCondition(type, values, owner);
    if (!occasion) throw FormatException(Format("there is no trigger {0}", Name(type)));
    return *std::move(occasion);
}

// ---- What they do ----

void ApplyWhen(const Behaviour& behaviour, const Moments& moments, int successRate, Life& life)
{
    moments
        .Subscribe([behaviour, successRate](const Ref<Entity>& who) {
            // The lottery is drawn once for each moment, not for each target, and the targets are
            // looked up at that moment. They aren't kept, because nothing here takes the effect
            // away again.
            if (PassesLottery(successRate)) behaviour->ApplyTo(behaviour->FindTargets(who), false);
        })
        .AddTo(life);
}

void ApplyUntil(const Behaviour& behaviour, const Condition& condition, bool isForGood, Life& life)
{
    const auto held = std::make_shared<SkillEffectBehaviour::Targets>();  // whoever got it loses it
    condition.DistinctUntilChanged()
        .Subscribe([behaviour, held, isForGood](bool holds) {
            if (!holds && isForGood) return;
            // When an effect that is for good begins a second time, what was given before is taken
            // away first, so it doesn't pile up. The exchange empties the list, so the same
            // targets are not released twice.
            if (!holds || isForGood) behaviour->DisapplyFrom(std::exchange(*held, {}));
            if (!holds || !behaviour->Owner) return;
            *held = behaviour->FindTargets(&behaviour->Owner->Self());
            behaviour->ApplyTo(*held, true);
        })
        .AddTo(life);
}

// Until the attack touches nobody any more, even if the trigger is stopped before.
void ApplyUntilExit(const Behaviour& behaviour, const HitTrigger& hits, const std::string& layer, int successRate,
                    Life& life)
{
    hits.HitAsObservable(LayerMask({layer}), true)
        .Subscribe([behaviour, successRate, exit = hits.ExitAsObservable()](const Ref<Entity>& who) {
            if (!PassesLottery(successRate)) return;
            const auto targets = behaviour->FindTargets(who);
            // Subscribed before the effect is applied, and detached from life so that stopping the
            // trigger doesn't cancel the removal. The targets are captured, so those who got the
            // effect lose it even if a search would now find others.
            exit.First().Subscribe([behaviour, targets](Unit) { behaviour->DisapplyFrom(targets); }).Detach();
            behaviour->ApplyTo(targets, true);
        })
        .AddTo(life);
}

}

SkillEffectTrigger::SkillEffectTrigger(SkillEffectBehaviour made, const Models::SkillData::TriggerParameter& parameter,
                                       const HitTrigger* hits)
{
    const auto behaviour = std::make_shared<const SkillEffectBehaviour>(std::move(made));
    const EffectValues values(parameter.TriggerValue);
    // UntilHit needs both a hit and its exit, which an Occasion can't express, so it is handled
    // before Read, which would reject it.
    if (parameter.TriggerType == TriggerType::UntilHit) {
        _begin = [behaviour, hits, layer = values.Text(1), rate = parameter.SuccessRate](Life& life) {
            if (hits) ApplyUntilExit(behaviour, *hits, layer, rate, life);
        };
        return;
    }
    const auto occasion = Read(parameter.TriggerType, values, behaviour->Owner, hits);
    // Occasions without a chance draw with the full 10000 instead of the table's rate.
    const int rate = occasion.isChance ? parameter.SuccessRate : 10000;
    _begin = [behaviour, occasion, rate](Life& life) {
        // Local occasions are not started for a remote owner. Hits, damage dealt or taken and
        // counted defeats are not local, so they run for him too.
        if (!behaviour->Owner || (occasion.isLocal && behaviour->Owner->IsRemote())) return;
        if (occasion.when) {
            ApplyWhen(behaviour, occasion.when(), rate, life);
        } else {
            ApplyUntil(behaviour, occasion.until(), occasion.isForGood, life);
        }
    };
}

}
