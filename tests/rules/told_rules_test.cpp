/*
 * Runs the game's rules at and just beyond their boundaries and tells the results to a Record as
 * lines of text. Each of the four tests opens a Record under its own name and holds no
 * expectations itself. The inputs, their order and the wording therefore all shape the record, and
 * changing one of them changes what is told.
 */
#include <gtest/gtest.h>

#include "engine/core/random.h"
#include "game/data/server/events.h"
#include "game/data/tables/quest_tables.h"
#include "game/data/user/user_data.h"
#include "game/rules/bingo_card.h"
#include "game/rules/character_stats.h"
#include "game/rules/draw.h"
#include "game/rules/game_time.h"
#include "game/rules/growth_reward.h"
#include "game/rules/levels.h"
#include "game/rules/limits.h"
#include "game/rules/pass_tiers.h"
#include "game/rules/receipt.h"
#include "game/rules/score.h"
#include "game/rules/shop.h"
#include "game/rules/skill_limits.h"
#include "game/rules/stamina.h"
#include "game/rules/writable.h"
#include "tests/support/record.h"
#include "tests/support/shown.h"

using namespace Orvane;
using engine::Format;

// What the rules say around each of their boundaries. Game and services both hold to it.
namespace {

std::string Listed(const std::vector<int>& numbers)
{
    std::string text;
    for (const int number : numbers) text += (text.empty() ? "" : " ") + std::to_string(number);
    return text;
}

// The three bonuses differ, and so do the three passive levels, so that a rule taking the wrong
// one shows in the numbers. EXP stays 5 whatever the level.
UserCharacter Hero(int level, int evolution = 0)
{
    UserCharacter hero;
    hero.LV = level;
    hero.EXP = 5;
    hero.Evolution = evolution;
    hero.ActionLV = 2;
    hero.PassiveLV = {1, 2, 3};
    hero.BonusHP = 7;
    hero.BonusATK = 11;
    hero.BonusDEF = 13;
    return hero;
}

// Levels 3 and 4 start at 300 and 301, so a single point can cross a whole level. The values go by
// position and must follow the order of the members.
const std::vector<Models::GrowthData> growth{
    {1, 0, 0, 0, 0, 0}, {2, 100, 10, 3, 2, 30}, {3, 300, 20, 6, 4, 77}, {4, 301, 30, 9, 6, 78}};

}

TEST(ToldRules, OfTime)
{
    Record record("rules_time");
    // The times stand a second before four and at four, around a leap day, the first of a month
    // and a Sunday. On 0001-01-01 before four, the day would have begun before the first date
    // there is.
    const char* times[] = {"0001-01-01 00:00:00", "0001-01-01 03:59:59", "0001-01-03 04:00:00", "2024-02-29 03:59:59",
                           "2024-02-29 04:00:00", "2024-03-01 03:59:59", "2024-03-01 04:00:00", "2024-03-02 23:59:59",
                           "2024-03-03 00:00:00", "2024-03-03 03:59:59", "2024-03-03 04:00:00", "2024-12-31 12:00:00",
                           "2025-01-01 03:59:59"};
    for (const char* text : times) {
        const auto time = engine::DateTime::Parse(text);
        const auto shown = [](engine::DateTime one) { return one.ToString("yyyy-MM-dd HH"); };
        record.Says(Format("{0}: day {1} to {2}, week {3} to {4}, month {5} to {6}", text, shown(Rules::DayStart(time)),
                           shown(Rules::NextDay(time)), shown(Rules::WeekStart(time)), shown(Rules::NextWeek(time)),
                           shown(Rules::MonthStart(time)), shown(Rules::NextMonth(time))));
    }
    const engine::DateTime since(2024, 5, 1, 12, 0, 0);
    // 200 tokens are the maximum, so the counts lie just below, at and above it, besides an empty
    // store. 119 and 120 seconds stand on both sides of one token, 24000 fill the empty store
    // exactly, and -10 is a clock that lies behind.
    for (const int stored : {0, 199, 200, 201}) {
        for (const int seconds : {-10, 0, 119, 120, 359, 24000}) {
            const auto now = since.AddSeconds(seconds);
            // Settling changes both arguments in place; the copies keep stored and since as they
            // were for the three questions asked below.
            int tokens = stored;
            auto settled = since;
            Rules::SettleTokens(tokens, settled, now);
            record.Says(Format("{0} tokens, {1} s later: {2} more, next in {3}, all in {4}; {5} since {6}", stored,
                               seconds, Rules::RecoveredTokens(stored, since, now),
                               Rules::SecondsToNextToken(stored, since, now),
                               Rules::SecondsToAllTokens(stored, since, now), tokens, settled.ToString("HH:mm:ss")));
        }
    }
}

TEST(ToldRules, OfGrowth)
{
    Record record("rules_growth");
    const std::vector<Models::GrowthPlayerGroup> levels{{1, 0}, {2, 60}, {3, 130}};
    for (const int experience : {-1, 0, 59, 60, 61, 129, 130, 9999}) {
        record.Says(Format("player of {0}: level {1}", experience, Rules::PlayerLevel(levels, experience)));
    }
    for (const int experience : {0, 1, 33, 99, 100, 101, 299, 300, 301, 400}) {
        record.Says(Format("hero of {0}: level {1}, has cost {2}", experience,
                           Rules::CharacterLevel(growth, experience), Rules::CostUpTo(growth, experience)));
        for (const int more : {-1, 1, 100, 1000}) {
            std::string all;
            // The table knows levels 1 to 4, so 0 and 9 ask for a highest level outside it; 1000
            // more passes its last threshold from any of the starts.
            for (const int highest : {0, 2, 4, 9}) {
                const auto grown = Rules::Grow(growth, experience, more, highest);
                all += Format("; up to {0}: {1}, level {2} for {3}", highest, grown.EXP, grown.LV, grown.Cost);
            }
            record.Says(Format("  with {0} more{1}", more, all));
        }
    }
    const Rules::CharacterWorth worth{100, 50, 800, growth, {10, 20, 30}, {{{1, 2, 3}, {10, 20, 30}, {100, 200, 300}}}};
    for (const int level : {0, 1, 3, 4, 5}) {
        const auto hero = Hero(level);
        record.Says(Format("on level {0}: HP {1}, ATK {2}, DEF {3}, to level 3 {4}, to level 9 {5}", level,
                           Rules::BaseHP(hero, worth), Rules::BaseATK(hero, worth), Rules::BaseDEF(hero, worth),
                           Rules::NeededExperience(hero, worth, 3), Rules::NeededExperience(hero, worth, 9)));
        std::string power;
        for (const int evolution : {0, 1, 2, 3}) {
            power += Format(" {0}", Rules::CombatPower(Hero(level, evolution), worth));
        }
        record.Says("  power by evolution" + power);
    }
    auto hero = Hero(4, 2);
    // Evolution 2 opens all three passives. The skill tables have three entries, so levels 0 and 4
    // lie outside them.
    for (const int skill : {0, 1, 3, 4}) {
        hero.ActionLV = skill;
        hero.PassiveLV = {skill, 0, 0};
        record.Says(Format("skills on {0}: power {1}", skill, Rules::CombatPower(hero, worth)));
    }

    using Reward = Models::GrowthBoardRewardType;
    // The types come from the enum's names, so a newly named reward enters the record without a
    // change here.
    for (const auto& one : NamesOf(engine::Tag<Reward>()).All()) {
        // A gain of 2 stays small, while 50'000 takes more than the 40'000 of one cool time and
        // exactly the whole of the other.
        for (const int value : {2, 50'000}) {
            auto character = Hero(1);
            character.PlayerChangeCT = 40'000;
            character.ActionSkillCT = 50'000;
            // Apply changes the character in place, so its state is put down first for Compare to
            // find the differences.
            const auto before = Shown(character);
            Rules::Apply({"", 0, static_cast<Reward>(one.value), value}, Rarity::SR, character);
            Compare(Format("{0} {1}", one.name, value), before, Shown(character),
                    [&](const auto& line) { record.Says(line); });
        }
    }
    for (const auto rarity : {Rarity::R, Rarity::SR, Rarity::SSR}) {
        record.Says(Format("{0}: special skill up to {1}, {2}", Name(rarity), Rules::MaxSpecialSkillLevel(rarity),
                           Rules::GenericBurstID(rarity)));
    }
}

TEST(ToldRules, OfPassesAndTheShop)
{
    Record record("rules_shop");
    for (const int repeat : {0, 50}) {
        const Rules::PassTiers tiers{{30, 60, 100}, repeat};
        // The thresholds 30 and 100 are met exactly and missed by one. With a repeat of 50, the
        // points 150 and 200 stand one and two rounds above the last tier, and 149 just short of
        // the first round.
        for (const int points : {0, 29, 30, 60, 99, 100, 149, 150, 200}) {
            UserPass pass{.PassPoint = points, .RepeatPassPoint = 100};
            pass.CurrentTierPosition = Rules::TierOf(tiers, points);
            pass.ReceivedTierPosition = {1, 0, 0};
            record.Says(Format("{0} points, again each {1}: tier {2}, {3} of {4} to the next, {5} times more", points,
                               repeat, pass.CurrentTierPosition, Rules::PointsInCurrentTier(tiers, pass),
                               Rules::PointsOfCurrentTier(tiers, pass), Rules::RepeatsToTake(tiers, pass)));
            std::string waiting;
            for (const int rank : {0, 1, 2, 3}) {
                pass.Rank = static_cast<PassRank>(rank);
                waiting += Format("; rank {0} has {1}:", rank, Rules::HasRewardToTake(pass) ? "some" : "none");
                for (const auto& [tier, track] : Rules::RewardsToTake(pass, 2)) {
                    waiting += Format(" {0}/{1}", tier, track);
                }
            }
            record.Says("  up to tier 2" + waiting);
        }
        for (const int tier : {-1, 0, 1, 3, 4}) {
            record.Says(Format("to tier {0}: {1}", tier, Rules::PointsToTier(tiers, tier)));
        }
    }
    for (const auto& type : NamesOf(engine::Tag<ItemType>()).All()) {
        const auto content = static_cast<ItemType>(type.value);
        // The amounts are powers of two, so a number tells which stores were counted: 3 can only
        // be 1 + 2, and 384 only 128 + 256. Nothing is held of B, which shows whether a content
        // looks at the ID at all.
        UserData player;
        player.Orb = {1, 2, 4};
        player.Status.G = 8;
        player.Materials = {{"A", 16}};
        player.TreHun = {{"A", 32}};
        player.ScoutTickets = {{"A", 64}};
        player.TokenRecover = {128, 256};
        player.Gacha.LimitPoint = {{"A", 512}};
        std::string line = Format("{0}: {1} of A, {2} of B", type.name, Rules::HeldFor(player, content, "A"),
                                  Rules::HeldFor(player, content, "B"));
        if (Rules::IsPassContent(content)) {
            line += "; changes the pass " + Name(Rules::PassTypeOf(content));
            for (const int rank : {0, 1, 2, 3}) {
                for (const bool isBoosted : {false, true}) {
                    UserPass pass{.Rank = static_cast<PassRank>(rank), .Boostable = isBoosted};
                    // The offer is read before Unlock changes the pass. Unlock runs whatever the
                    // offer was, so the record also tells what it does to a pass that already has
                    // the content.
                    const auto offer = static_cast<int>(Rules::OfferOf(content, pass));
                    Rules::Unlock(content, pass);
                    line += Format("; {0}{1} offer {2}, then {3}{4}", rank, isBoosted ? "+" : "", offer,
                                   static_cast<int>(pass.Rank), pass.Boostable ? "+" : "");
                }
            }
        }
        record.Says(line);
    }
    for (const int bought : {0, 2, 3, 4}) {
        record.Says(Format("bought {0}: {1} left of 3, {2} of any number", bought, Rules::LeftToBuy(3, bought),
                           Rules::LeftToBuy(Rules::NoLimit, bought)));
    }
    for (const auto age : {AgeZone::U15, AgeZone::U19, AgeZone::O20}) {
        record.Says(Format("{0} may spend {1}", Name(age), Rules::MonthlyLimit(age).value_or(-1)));
    }
    const auto paper = Rules::Sign({"one", "orb", "anna"}, "key");
    // The paper is signed once and read with its own key and with others; a reading without a
    // receipt is told as nothing.
    for (const char* key : {"key", "other", ""}) {
        const auto receipt = Rules::ReadReceipt(paper, key);
        record.Says(Format("read with \"{0}\": {1}", key, receipt ? Brief(Shown(*receipt)) : "nothing"));
    }
}

TEST(ToldRules, OfScoresAndChance)
{
    Record record("rules_scores");
    const Models::ScoreData values{50, 3000, 10000, 90, 50, 10, 500, {100, 110, 150}};
    // Each run fills only the counts behind one part of the score, so a sum can be traced to that
    // part.
    const auto tell = [&](const std::string& what, const Rules::RunCounts& run) {
        const auto score = Rules::ScoreOf(run, values);
        record.Says(Format("{0}: {1} + {2} + {3} + {4} = {5}", what, score.AccumulatedScore, score.RemainingHPBonus,
                           score.DefeatBossBonus, score.TimeBonus, score.Sum()));
    };
    tell("points", {.Points = 123});
    tell("rushes", {.Rushes = 2});
    for (const int hp : {0, 1, 333, 999, 1000}) tell(Format("{0} HP of 1000", hp), {.HP = hp, .MaxHP = 1000});
    for (const int members : {0, 1, 2, 3, 4, 5}) {
        tell(Format("{0} members", members), {.Members = members, .BossHP = 9001});
    }
    for (const int time : {-1, 0, 1, 99, 100, 12345, 30000}) tell(Format("{0} left", time), {.TimeLeft = time});
    // There are three rates, so 0 and 4 lie outside them. Difficulty 2 takes the second, 110, and
    // 999 at 110 percent is 1098.9, which brings out the rounding.
    for (const int difficulty : {0, 1, 2, 3, 4}) {
        record.Says(Format("difficulty {0}: {1}", difficulty, Rules::WithDifficulty(999, difficulty, values)));
    }

    // One seeded source serves the lists in turn, so changing a list or the number of draws can
    // shift the results after it.
    engine::RandomSource random(7);
    for (const std::vector<int>& weights :
         {std::vector<int>{}, {0}, {0, 1, 0}, {1, 1, 1}, {5, 90, 5}, {2'000'000'000, 2'000'000'000, 1}}) {
        std::vector<int> drawn;
        for (int i = 0; i < 20; ++i) drawn.push_back(Rules::Draw(random, weights));
        record.Says(Format("of {0}: {1}", Listed(weights), Listed(drawn)));
    }

    BingoCard card;
    // Position 3 comes twice to show the answer for a cell already open.
    for (const int position : {1, 2, 3, 3, 5, 4, 8, 6, 7}) {
        std::vector<int> lines;
        const bool isNew = card.TryOpenCell(RouletteBingoExtensions::PositionNoToBingoIndex(position), lines);
        record.Says(Format("position {0} opens {1}: lines {2}; {3} full, {4} cells closed", position, isNew,
                           Listed(lines), card.BingoCount(), card.CloseCellCount()));
    }
    record.Says("cells " + Listed(RouletteBingoExtensions::CellsOf({1, 2, 3, 4, 5, 6, 7, 8})));

    std::string writable;
    // Only the points where the answer changes are told, since a line for each character would be
    // far too long. At 0 the subtraction wraps around to the largest char32_t, which is well
    // defined for an unsigned type.
    for (char32_t character = 0; character < 0x20000; ++character) {
        if (Rules::IsWritable(character) != Rules::IsWritable(character - 1))
            writable += Format(" {0}", int(character));
    }
    record.Says("what can be written changes at" + writable);
}
