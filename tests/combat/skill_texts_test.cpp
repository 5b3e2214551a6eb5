/*
 * Goes through the skill table and holds each description against what its skill really does in an
 * arena. A Reading sets up a new party and enemy, brings about the occasion that the text names
 * and then compares damage, states and waiting times with the words. The text is kept twice: _text
 * stays whole and is only searched, while _unread loses each phrase that a check has dealt with.
 * Whatever is left of _unread at the end fails the test, so an unknown wording is noticed like a
 * wrong number.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <regex>

#include "engine/core/text.h"
#include "engine/object/template.h"
#include "engine/physics/collider.h"
#include "game/combat/damage_calculator.h"
#include "game/data/master_helper.h"
#include "game/data/tables/skill_tables.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "tests/support/arena.h"

using namespace Orvane;

// Every skill does what its text promises the player. The test reads the text, makes the occasion that it tells of and
// looks at what has changed. What nobody has read in the end is a promise that the test doesn't know.
namespace {

const char* const elements[] = {"火", "水", "木", "光", "闇"};

// "3" of "敵を3体" behind "敵を"; none if the text isn't there.
std::optional<float> NumberBehind(std::string_view text, std::string_view words)
{
    const auto at = text.find(words);
    if (at == std::string_view::npos) return {};
    const auto begin = at + words.size();
    // Positions count bytes: behind the six of "敵を" the digit begins at 6 and ends at 7. If the
    // text stops after the number, end is npos and substr simply takes the rest.
    const auto end = text.find_first_not_of("0123456789.", begin);
    return ParseNumber<float>(text.substr(begin, end - begin));
}
// "12" of "12％上がる".
std::optional<float> NumberBefore(std::string_view text, std::string_view words)
{
    const auto at = text.find(words);
    // At 0 there is no room for a number, and at - 1 would wrap round and let the search below
    // take in the whole text.
    if (at == std::string_view::npos || at == 0) return {};
    const auto before = text.find_last_not_of("0123456789.", at - 1);
    const auto begin = before == std::string_view::npos ? 0 : before + 1;
    return ParseNumber<float>(text.substr(begin, at - begin));
}
bool Says(std::string_view text, std::string_view words) { return text.find(words) != std::string_view::npos; }

// "攻撃力+8％" stands on narrow cards and says the same as "攻撃力が8％上がる".
std::string SpeltOut(const std::string& text)
{
    return std::regex_replace(text, std::regex(R"(\+([0-9.]+％))"), "が$1上がる");
}

// What his skill strikes with is no wider.
bool StaysOnLane(const std::string& hero)
{
    const auto* body = engine::FindTemplate(hero + ".template");
    const auto rocket = body->Find("Rocket/Collider");
    return (rocket ? rocket : body->Find("ColliderObject"))->Get<engine::BoxCollider>()->size.x < LaneWidth;
}

// Serves one row: construct it, call Check once and let it go before the next. It refers to the
// skill and the owner's ID without copying them, so both must outlive it.
class Reading {
public:
    Reading(Arena& arena, const Models::SkillData& skill, const std::string& owner)
        : _arena(arena), _skill(skill), _owner(owner), _text(SpeltOut(skill.Description))
    {
        // A party and an enemy of their own, so that nothing is left of the row before.
        _arena.party = _arena.NewParty();
        _arena.enemy = _arena.NewEnemy();
        _arena.field.MyParty = _arena.party.Get();
        _arena.field.Hp.Set(1500);
        _arena.field.BasePosition.Set(1);
        _arena.Frame();
    }
    ~Reading()
    {
        // The field outlives the row. A flag left on would bring the next boss or rush skill its
        // state before expectNone has looked.
        _arena.field.IsBossBattle.Set(false);
        _arena.field.IsBossStunned.Set(false);
        // The effect works on a hero and must go before the party. Left to the member's own
        // destruction it would go after this body, when the hero is already destroyed.
        _effect.reset();
        _arena.party->Self().Destroy();
        _arena.enemy->Self().Destroy();
        _arena.Frame();
    }

    void Check()
    {
        const auto owner = Says(_text, "控えにいる間") ? 1 : 0;
        auto& hero = _arena.Hero(owner);
        // Starts him off the lead before the effect is active, so that MakeOccasion can bring the
        // change to Main.
        if (Says(_text, "先頭に")) hero.Get<TestHero>()->mode.Set(CharacterMode::Assist);
        _hits = std::make_unique<HitTrigger>(std::vector{_fist = hero.Self().Add<BoxCollider>()});
        _effect = std::make_unique<SkillEffect>(_skill, hero.Self(), _hits.get());
        _effect->SetActive(true);
        MakeOccasion(hero);
        // Must come before CheckStates, which writes sums into the live states. Two attack buffs
        // of 0.1 would each hold 0.2 by then, and the attack reckoned here would be too high.
        CheckDamage();
        CheckStates();
        if (const auto less = NumberBefore(_text, "％短くなる")) {
            const bool isChange = Says(_text, "交代の待ち時間");
            const auto* rest = isChange ? "change" : "skill";
            // The party lists what it was asked for, and exactly one request may be there.
            // "10％短くなる" for a skill makes "skill -0.1 0".
            EXPECT_EQ(_arena.party->asked, std::vector<std::string>{Format("{0} {1} 0", rest, -*less / 100)});
            Read(Format("{0}の待ち時間が{1}％短くなる", isChange ? "交代" : "スキル", *less));
        }
        CheckRest();
    }

private:
    // Strikes out words without checking that they were there; if the text puts it differently,
    // they stay and CheckRest finds them.
    void Read(std::string_view words) { _unread = engine::Replace(_unread, words, ""); }

    // The first sentence of an action skill paints a picture. The others promise nothing beyond what was read.
    void CheckRest()
    {
        constexpr std::string_view fullStop = "。";
        if (_skill.SkillType == SkillType::Action) _unread.erase(0, _unread.find(fullStop) + fullStop.size());
        // Whatever stands here passes without a comparison. Some of these words have already
        // chosen the occasion or the hero; a phrase with a number or an effect belongs in a check
        // instead.
        for (const char* words :
             {"レーンを変えると", "ボスと向きあう間", "ラッシュ中", "先頭に立つ間", "先頭に出ると", "控えにいる間",
              "塔にいる間", "走り出しから", "先頭の仲間の", "パーティーの", "さらに", "、", "。"}) {
            Read(words);
        }
        EXPECT_EQ(_unread, "") << "nobody knows whether that is true";
    }

    // Only the first branch that fits is taken, so the order decides for a text that names two
    // occasions. Where expectNone is called, it proves that the occasion brings the state and not
    // the mere activation.
    void MakeOccasion(Status& hero)
    {
        auto& field = _arena.field;
        const auto states = [&] { return _arena.States().GetValidStates(_arena.Hero(), false).size(); };
        const auto expectNone = [&] { EXPECT_EQ(states(), 0u) << "too early"; };
        if (Says(_text, "レーンを変えると")) {
            expectNone();
            int tries = 0;
            // Luck decides, so the lane is changed until a state appears. At a chance of 1％ all
            // 1000 tries would fail about once in 23000 runs.
            for (; states() == 0 && tries < 1000; ++tries) _arena.party->action.OnNext(ActionType::LaneChange);
            // The rate counts hundredths of a percent: 2500 is 25％.
            const auto chance = static_cast<float>(_skill.Trigger[0].SuccessRate) / 100;
            EXPECT_FLOAT_EQ(*NumberBefore(_text, "％の確率で"), chance);
            Read(Format("{0}％の確率で", chance));
        } else if (const auto more = NumberBefore(_text, "割以上")) {
            // One 割 of the 2400 HP is 240. For 5割 nothing may be there at 1199, and the state has
            // to come at 1200.
            field.Hp.Set(static_cast<int>(240 * *more) - 1);
            expectNone();
            field.Hp.Set(static_cast<int>(240 * *more));
            Read(Format("HPが{0}割以上あると", *more));
        } else if (const auto less = NumberBefore(_text, "割以下")) {
            field.Hp.Set(static_cast<int>(240 * *less) + 1);
            expectNone();
            field.Hp.Set(static_cast<int>(240 * *less));
            Read(Format("HPが{0}割以下になると", *less));
        } else if (const auto metres = NumberBefore(_text, "m走るごとに")) {
            _arena.party->asked.clear();
            field.BasePosition.Set(*metres - 1);
            EXPECT_TRUE(_arena.party->asked.empty());
            field.BasePosition.Set(*metres);
            Read(Format("{0}m走るごとに", *metres));
        } else if (const auto foes = NumberBehind(_text, "ダメージを受けずに敵を")) {
            for (int i = 1; i < *foes; ++i) field.DefeatEnemyEvent.OnNext();
            expectNone();
            field.DefeatEnemyEvent.OnNext();
            Read(Format("ダメージを受けずに敵を{0}体たおすと", *foes));
        } else if (Says(_text, "ボスと向きあう間")) {
            expectNone();
            field.IsBossBattle.Set(true);
        } else if (Says(_text, "ラッシュ中")) {
            expectNone();
            field.IsBossStunned.Set(true);
        } else if (Says(_text, "先頭に")) {
            expectNone();
            hero.Get<TestHero>()->mode.Set(CharacterMode::Main);
        } else if (Says(_text, "前方の敵") || Says(_text, "1レーンの敵") || Says(_text, "目の前の敵")) {
            _hits->OnHit(_fist, &_arena.Enemy().Self());
        }
    }

    void CheckDamage()
    {
        const auto& taken = _arena.enemy->taken;
        // The wording depends on the width of the hero's box. A text with the wrong one of the two
        // yields no rate, and the ASSERT below then meets a hit that it didn't expect.
        const std::string whom = !_owner.empty() && StaysOnLane(_owner) ? "1レーンの敵に" : "前方の敵に";
        const auto rate = Says(_text, "目の前の敵をたたく") ? 100 : NumberBehind(_text, whom + "攻撃力の");
        ASSERT_EQ(taken.size(), rate ? 1u : 0u);
        if (!rate) return;
        const auto& calculator = DamageCalculator::Instance();
        // The formula reckons with 100 attack and 20 defence. Buffs raise the attack before the
        // defence is taken off, and the rate multiplies what remains.
        const float attack = 100 * _arena.States().GetBuffValue(_arena.Hero(), ParamType::ATK, false);
        const float plain = (calculator.AttackerATKRate * attack - calculator.DefenderDEFRate * 20) * *rate / 100;
        const float hit = static_cast<float>(taken[0].Infos[0].Damage) /
                          (taken[0].Infos[0].IsCritical ? calculator.CriticalDamageAdd : 1);
        // Compares the ratio, so the margin grows with the hit: for 200 expected, 188 to 212 pass.
        EXPECT_NEAR(hit / plain, 1, 0.06);
        Read("目の前の敵をたたく");
        const auto owner = MasterLoader::GetMaster<Models::Character>(_owner);
        Read(Format("{0}攻撃力の{1}％の{2}ダメージ", whom, *rate, elements[static_cast<int>(owner->Attributes)]));
    }

    // What each state would tell the player must stand in the text.
    void CheckStates()
    {
        auto states = _arena.States().GetValidStates(_arena.Hero(), false);
        const auto ofEnemy = _arena.enemy->states.GetValidStates(_arena.Enemy(), false);
        states.insert(states.end(), ofEnemy.begin(), ofEnemy.end());
        // The phrases from Words end in these verbs. A new kind of state needs its verb here too,
        // or the comparison below fails.
        const bool isPromised = Says(_text, "上がる") || Says(_text, "下がる") || Says(_text, "減る") ||
                                Says(_text, "はねのける") || Says(_text, "のけぞらない") || Says(_text, "まとう") ||
                                Says(_text, "負わせる") || Says(_text, "はね返す") || Says(_text, "もう1回つづく") ||
                                Says(_text, "ふせぐ");
        EXPECT_EQ(states.empty(), !isPromised);
        std::map<std::pair<StateType, int>, float> sums;  // several of a kind act together
        for (const auto& state : states) sums[{state->StateType, state->ParamType}] += state->Value;
        for (const auto& state : states) {
            // Two attack buffs of 5％ each now both read 10％, as the text promises it. The search
            // goes through _text, so the second still finds what the first has struck from
            // _unread.
            state->Value = sums[{state->StateType, state->ParamType}];
            EXPECT_TRUE(Says(_text, Words(*state))) << "it gives: " << Words(*state);
            Read(Words(*state));
            if (state->IsPermanent) continue;
            EXPECT_TRUE(Says(_text, Format("{0}秒間", state->Time))) << "it lasts " << state->Time;
            Read(Format("{0}秒間", state->Time));
        }
    }

    static std::string Words(const State& state)
    {
        // Rounds to hundredths of a percent, which takes off the noise of floats: 0.075 gives 7.5％
        // and 0.3 gives 30％.
        const auto percent = [](float share) { return Format("{0:0.##}％", std::round(share * 10000) / 100); };
        switch (state.StateType) {
            case StateType::Buff:
                return Param(state) + "が" + percent(state.Value) + "上がる";
            case StateType::Debuff:
                return "敵の" + Param(state) + "が" + percent(state.Value) + "下がる";
            case StateType::DamageCut:
                return Format("{0}の敵から受けるダメージが{1}減る", elements[state.ParamType], percent(state.Value));
            case StateType::FallDamageCut:
                return "落ちたときのダメージが" + percent(state.Value) + "減る";
            case StateType::RushBuff:
                return "ラッシュの" + Param(state) + "が" + percent(state.Value) + "上がる";
            case StateType::RushDamageUp:
                return "与えるダメージが" + percent(state.Value) + "上がる";
            case StateType::AntiKnockBack:
                return percent(state.SuccessRate / 10000.0f) + "の確率で、のけぞらない";
            case StateType::AntiBadStatus:
                return Format("{0}の確率で、{1}をはねのける", percent(state.SuccessRate / 10000.0f),
                              state.ParamType == 1 ? "毒" : "やけど");
            case StateType::Shield:
                return Format("チームの最大HPの{0}分のシールドをまとう", percent(state.Value / 2400));
            case StateType::BadStatus:
                return state.StatusType() == BadStatusType::Burn ? "やけどを負わせる" : "?";
            case StateType::Reflection:
                return "受けたダメージの" + percent(state.Value) + "を、はね返す";
            case StateType::AdditionalAttack:
                return Format("{0}の確率で、通常攻撃がもう{1}回つづく", percent(state.SuccessRate / 10000.0f),
                              state.Value);
            case StateType::GuardSpecialAttack:
                return Format("ボスの大わざを、{0}回ふせぐ", state.Value);
            case StateType::ShieldBreak:
                return "ボスのシールドを割る力が" + percent(state.Value) + "上がる";
            default:
                return "?";
        }
    }
    static std::string Param(const State& state)
    {
        switch (static_cast<ParamType>(state.ParamType)) {
            case ParamType::ATK:
                return "攻撃力";
            case ParamType::DEF:
                return "防御力";
            case ParamType::CriticalRate:
                return "クリティカル率";
            case ParamType::CriticalDamageRate:
                return "クリティカルダメージ";
            default:
                return "?";
        }
    }

    Arena& _arena;
    const Models::SkillData& _skill;
    const std::string& _owner;
    std::string _text;
    // Copies _text, which must stay declared above it, since members are initialised in that
    // order.
    std::string _unread{_text};
    Ref<Collider> _fist;
    std::unique_ptr<HitTrigger> _hits;
    std::unique_ptr<SkillEffect> _effect;
};

}

TEST(SkillTexts, AreTrue)
{
    Arena arena;
    const auto table = MasterHelper::GetMaster<Models::SkillCatalogue>("SKLCatalogue");
    // Without this an empty or shortened table would pass, as the loop would have little to check.
    ASSERT_GT(table->Skills.size(), 400u);
    for (const auto& row : table->Skills) {
        const auto skill = MasterLoader::GetMaster<Models::Skill>(row.ID);
        ASSERT_TRUE(skill);
        SCOPED_TRACE(row.ID + ": " + skill->Description);
        Reading(arena, *skill, row.CharacterID).Check();
    }
}
