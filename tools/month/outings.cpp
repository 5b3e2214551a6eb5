/*
 * Takes a player through one run: the wishes are tried in order until the services let him into a
 * quest, he plays it, and the services are told the result. The clock of the account moves on with
 * the run, so what is asked afterwards is asked at a later time. Defeats are remembered in two
 * ways: those in a row make him turn to another quest, and the sum for each quest changes who
 * leads the party.
 */
#include "tools/month/outings.h"

#include "game/data/server/functions.h"
#include "game/ingame/run_finish.h"
#include "game/rules/game_time.h"
#include "game/rules/stamina.h"
#include "tools/runner/quest_run.h"

namespace tools {

using namespace engine;
using namespace Orvane;

// Whom a quest has beaten twice in a row runs another one before he comes back, for a change or for what his heroes
// need.
std::optional<Outings::Outcome> Outings::Run(int runsToday)
{
    for (const auto* quest : WhatToRun(_account, runsToday, _defeatsInARow >= 2 ? _lastRun : "")) {
        if (!SetOut(*quest)) continue;  // it isn't open
        const auto outcome = Play(*quest);
        Remember(outcome);
        return outcome;
    }
    return {};
}

// SetOut and Play both ask for the party. They get the same one as long as the defeats are counted
// after the run, which is why Remember comes last.
Heroes Outings::Party(const QuestRow& quest) const
{
    const auto defeats = _defeatsAt.find(quest.ID);
    return PartyFor(_account, quest, defeats == _defeatsAt.end() ? 0 : defeats->second);
}

bool Outings::SetOut(const QuestRow& quest)
{
    DrinkFor(quest.Cost);
    // The parties are sent back as a whole, with the selected one filled anew. This has to come
    // before Run, whose request names the quest but no heroes.
    auto parties = _account.Data().Parties;
    auto& places = parties.Groups.at(static_cast<std::size_t>(parties.Selected)).CharacterIDs;
    places.clear();
    for (const auto& hero : Party(quest)) places.push_back(hero->ID);
    _account.Ask<Server::EditResponse>("Edit", Server::EditRequest{parties});
    return bool(_account.Ask<Server::RunResponse>("Run", Server::RunRequest{.QuestID = quest.ID}));
}

void Outings::DrinkFor(int cost)
{
    const auto& status = _account.Data().Status;
    // The account's clock lacks the offset of the game's time, which the recovery of tokens is
    // reckoned in.
    const auto now = _account.now + Rules::GameTimeOffset;
    if (Rules::RecoveredTokens(status.Token, status.TokenRecoverTime, now) >= cost) return;
    // He drinks once at most. If that isn't enough or is refused, the answer to Run decides.
    _account.Ask<Server::RecoverTokenResponse>("RecoverToken",
                                               Server::RecoverTokenRequest{Server::TokenRecoverType::TokenRecoverItem});
}

Outings::Outcome Outings::Play(const QuestRow& quest)
{
    constexpr int start = 10, atHome = 120;  // seconds: before a run, and between two
    const QuestRun run{.quest = quest.ID,
                       .skill = _skill,
                       .seed = static_cast<std::uint64_t>(_dice.Range(1, 1 << 30)),
                       .party = Party(quest)};
    RunEnd end;
    const auto report = tools::Play(run, {.atTheEnd = [&](const RunEnd& told) { end = told; }});
    // The clock is set forward before Tell, so the services hear of the end when the run is over:
    // 100 seconds and a fight of 40 make 150. Only then come the 120 at home.
    _account.now = _account.now.AddSeconds(report.seconds + report.fight + start);
    Tell(quest, end);
    _account.now = _account.now.AddSeconds(atHome);
    return {&quest, report.end == QuestEnd::Won};
}

void Outings::Tell(const QuestRow& quest, const RunEnd& end)
{
    constexpr float longest = 300;  // seconds
    auto data = end.Counts;
    // A won run is told in hundredths of a second left of the 300: a ClearTime of 212.5 becomes
    // 8750.
    data.ClearTime = end.IsGameOver() ? -1 : static_cast<int>((longest - end.ClearTime) * 100);
    data.BossID = {quest.BossEnemyID};
    data.TeamMemberUserIDs = {_account.Player()};
    switch (quest.QuestType) {
        case Models::QuestType::Boss:
            _account.Ask<Server::FinishBossResponse>("FinishBoss", Server::FinishBossRequest{data, end.Boss});
            return;
        case Models::QuestType::TrialTower:
            _account.Ask<Server::FinishTowerResponse>("FinishTower", Server::FinishTowerRequest{data, end.Tower});
            return;
        case Models::QuestType::TreasureHunter: {
            const auto& bonuses = data.RunBonuses;
            // The treasures are the fourth to sixth bonuses, so there must be at least six.
            const std::vector<int> treasures(bonuses.begin() + 3, bonuses.begin() + 6);
            _account.Ask<Server::FinishTreHunResponse>("FinishTreHun", Server::FinishTreHunRequest{data, {treasures}});
            return;
        }
        default:
            _account.Ask<Server::FinishResponse>("Finish", Server::FinishRequest{data});
    }
}

void Outings::Remember(const Outcome& outcome)
{
    const auto& id = outcome.quest->ID;
    // This needs the old _lastRun and so comes before it is overwritten. Two defeats in A make 2,
    // and a defeat in B after that starts again at 1.
    _defeatsInARow = outcome.hasWon ? 0 : id == _lastRun ? _defeatsInARow + 1 : 1;
    _lastRun = id;
    if (!outcome.hasWon) ++_defeatsAt[id];
}

}
