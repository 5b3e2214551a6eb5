/*
 * Plays one person's days from the first to the last and returns the diary of them. At each of his
 * hours he runs errands, raises his heroes and sets out, as often as his habits say, and every
 * outcome goes into the current day and the story's hurdles. At the end of a day it is settled
 * whether the next quest of the story held him up, and at the end of all days what became of his
 * goods.
 */
#include "tools/month/regular.h"

#include "game/rules/game_time.h"
#include "tools/month/boards.h"
#include "tools/month/errands.h"
#include "tools/month/heroes.h"
#include "tools/month/outings.h"
#include "tools/month/raising.h"

namespace tools {

using namespace engine;
using namespace Orvane;

namespace {

// His days, hour by hour, and what he writes down of them.
class Regular {
public:
    explicit Regular(const Habits& habits) : _habits(habits) {}

    Diary Live(int days)
    {
        for (_day = 1; _day <= days; ++_day) {
            _diary.days.emplace_back();
            _account.LookUp();
            // This is noted before the first run, as the question in the evening is whether this
            // very quest is still unwon.
            const auto* next = NextOfStory(_account);
            for (const int hour : _habits.hours) Play(hour);
            if (next && !HasWon(_account, *next)) ++WhyNot(*next);
            SumUpDay();
        }
        SumUpGoods();
        // The diary is moved out, so a Regular can live just once.
        return std::move(_diary);
    }

private:
    void Play(int hour)
    {
        const DateTime firstDay(2024, 5, 1, 0, 0, 0, DateTimeKind::Utc);
        // The hours are in the game's time: hour 20 of day 3 is two days and 20 hours after the
        // first, less the offset. Each visit sets the clock anew, however long the last one took.
        _account.now = firstDay.AddDays(_day - 1).AddHours(hour) - Rules::GameTimeOffset;
        _account.LookUp();
        for (int i = 0; i < _habits.runs; ++i) {
            TakeWhatWaits(_account);
            Draw(_account);
            Exchange(_account);
            RaiseHeroes(_account);
            if (const auto outcome = _outings.Run(_diary.days.back().runs)) WriteDown(*outcome);
        }
        // The last run may have left rewards, too.
        TakeWhatWaits(_account);
    }

    void WriteDown(const Outings::Outcome& outcome)
    {
        auto& today = _diary.days.back();
        ++today.runs;
        today.won += outcome.hasWon;
        if (!IsStory(*outcome.quest)) return;
        auto& hurdle = _diary.story[outcome.quest->ID];
        // Runs of a won quest don't set _lastTry either, so they don't make a day count as lost.
        if (hurdle.won > 0) return;  // it is none any more
        ++hurdle.runs;
        _lastTry = _day;
        if (outcome.hasWon) hurdle.won = _day;
    }

    int& WhyNot(const QuestRow& next)
    {
        auto& hurdle = _diary.story[next.ID];
        // A run comes first: who tried something new today has lost, whatever his level is.
        if (_lastTry == _day) return hurdle.lost;
        return _account.Data().Status.LV < next.ReleaseConditionLevel ? hurdle.closed : hurdle.weak;
    }

    void SumUpDay()
    {
        auto& today = _diary.days.back();
        for (const auto& quest : _account.Table<Models::QuestMasterCatalogue>().Quests) {
            today.quests += HasWon(_account, quest);
            today.story += HasWon(_account, quest) && IsStory(quest);
        }
        const auto heroes = Favourites(_account);
        for (const auto& hero : heroes) today.level += static_cast<float>(hero->LV) / static_cast<float>(heroes.size());
        today.player = _account.Data().Status.LV;
        // The level is that of the favourites, but the power is that of the strongest, who may be
        // others.
        today.power = Power(_account);
    }

    void SumUpGoods()
    {
        // This replaces the whole map, so it has to come before the other two columns are filled
        // in.
        _diary.goods = _account.Flows();
        for (const auto& [name, count] : PriceOfBoards(_account)) _diary.goods[name].wanted = count;
        for (const auto& [name, count] : _account.Owned()) _diary.goods[name].left = count;
    }

    const Habits _habits;
    // The order of these members matters: the account needs the habits, and the outings keep a
    // reference to the account.
    Account _account{_habits.seed};
    Outings _outings{_account, _habits.skill, _habits.seed};
    int _day = 0;
    int _lastTry = 0;  // the day on which he last ran something new of the story
    Diary _diary;
};

}

Diary Live(const Habits& habits, int days) { return Regular(habits).Live(days); }

}
