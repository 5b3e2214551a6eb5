#pragma once

#include <map>
#include <optional>
#include <string>

#include "engine/core/random.h"
#include "tools/month/account.h"
#include "tools/month/choice.h"
#include "tools/month/heroes.h"

namespace Orvane {
struct RunEnd;
}

namespace tools {

// The runs of somebody: he sets out with a party that suits the quest, plays it with his own hands, and the services
// hear how it went.
class Outings {
public:
    Outings(Account& account, std::string skill, std::uint64_t seed)
        : _account(account), _skill(std::move(skill)), _dice(seed)
    {
    }

    struct Outcome {
        const QuestRow* quest = nullptr;
        bool hasWon = false;
    };
    std::optional<Outcome> Run(int runsToday);  // none if nothing is open to him

private:
    bool SetOut(const QuestRow& quest);
    void DrinkFor(int cost);
    Outcome Play(const QuestRow& quest);
    void Tell(const QuestRow& quest, const Orvane::RunEnd& end);
    void Remember(const Outcome& outcome);
    Heroes Party(const QuestRow& quest) const;

    Account& _account;
    std::string _skill;
    engine::RandomSource _dice;
    std::string _lastRun;
    int _defeatsInARow = 0;                 // in that quest
    std::map<std::string, int> _defeatsAt;  // each quest, in all the time
};

}
