#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/core/fields.h"
#include "engine/core/function.h"
#include "game/data/user/user_character.h"

namespace Orvane {
struct RunEnd;
}

namespace tools {

struct KnownQuest {
    std::string id, name;
    std::string boss;  // or none
    int level = 1;     // that it recommends
};
std::vector<KnownQuest> PlayableQuests();  // all but the strolls behind home

struct KnownHero {
    std::string id, name;
    int rarity = 1;
};
std::vector<KnownHero> PlayableHeroes();

// One quest, played from its start to its end by hands that play as people do, without a picture.
struct QuestRun {
    std::string quest;
    int level = 1;    // of all three heroes
    int members = 1;  // who play it together, each with a game of his own
    std::string skill = "average";
    std::uint64_t seed = 1;
    std::vector<std::string> heroes{};            // none: those with whom everybody begins
    std::vector<Orvane::OwnedCharacter> party{};  // as somebody has raised them, instead of the heroes on that level
    double delay = 0;                             // seconds each way between the members and their room
    double lostAt = 0;                            // seconds after which the last member falls silent; 0: never
    int shown = 0;                                // whose game those who want to look see
    double after = 0;                             // seconds that it goes on when the run has ended
};

ENUM(QuestEnd, Won, Fallen, OutOfTime, Stuck)

// What a block of the course did to those who passed it.
struct BlockToll {
    int passes = 0;
    int errors = 0;    // hits and falls
    float damage = 0;  // as a share of all life
};

// How it went for the party, or the team; of a team, as its host saw it.
struct QuestReport {
    std::vector<std::string> heroes;
    int power = 0;  // of them together
    QuestEnd end = QuestEnd::Stuck;
    float seconds = 0;  // on the run's clock, which stands still in a rush
    float fight = 0;    // that a boss took, rushes and all
    float damage = 0;   // as shares of all life
    float fightDamage = 0;
    float busy = 0;  // gestures a second on the way
    int hits = 0;
    int falls = 0;
    int coins = 0;
    int rushes = 0;
    int angers = 0;                     // of the boss
    float bossLife = 0;                 // that was left, as a share
    std::map<std::string, float> harm;  // by what did it
    std::string last;                   // what took the rest
    std::map<std::string, BlockToll> blocks;
};

// Who wants to look on: each frame of the game that is shown, all else from the host's side.
struct Onlooker {
    engine::Function<void()> eachFrame{};
    engine::Function<void(std::size_t member)> eachGame{};         // each frame every game, and once before it sets out
    engine::Function<void(const std::string& cause)> onHit{};      // with what has just hurt the party
    engine::Function<void(const Orvane::RunEnd& end)> atTheEnd{};  // with what the services would be told
};
QuestReport Play(const QuestRun& run, const Onlooker& onlooker = {});

}
