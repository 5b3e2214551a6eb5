#pragma once

#include <map>

#include "game/bosses/skill_pattern_tree.h"

namespace Orvane {

class BossCustomizableBehaviour;

// How one gets to know a boss's tricks. Each time that he comes near he opens with a whole one, which nobody may cut
// off; once his life runs low, with his best, and some keep enough of it for that. Before he begins anything new, what
// he has sent has passed, and everybody can see him.
class BossTricks final : public PatternBoss {
public:
    using LendsItsFields = void;

    explicit BossTricks(BossCustomizableBehaviour& boss) : _boss(boss) {}
    void BeginState();
    void Step();
    void Follow(bool hasOpenedMad) { _hasOpenedMad = hasOpenedMad; }  // a copy's, or who has nothing left to show

    // ---- What one has seen
    bool HasBegun() const { return _hasOpened || _hasOpenedMad; }  // a whole trick
    bool HasPlayed() const { return _hasPlayed; }                  // one since the last rush, or he has tried to
    bool OwesStrikes() const;                                      // before anybody may rush at him again
    int Owed() const { return _owed; }                             // of them
    void Owe(int strikes) { _owed = strikes; }
    bool IsAtHand() const;                               // a blow comes down just now
    bool HasOpenedMad() const { return _hasOpenedMad; }  // his best
    bool IsPlaying(double unread) const;                 // one that began more than so many seconds ago

    // ---- What is still to come
    bool HasOpening() const;                                           // one with which he begins near the party
    bool IsMadVisit() const { return _opensMad; }                      // he came near when his life ran low
    bool IsToShowMore() const { return _opensMad && !_hasOpenedMad; }  // his best, in this visit
    bool IsToOpenMad() const;                                          // and nobody should miss it
    bool IsReadyToFall() const { return _hasOpenedMad || !(TakesHisTurn || Keeps > 0); }  // the last rush may come
    bool PlaysLastOut() const { return PlaysOut; }
    std::int32_t KeptLife() const;  // that no rush takes before he has shown his best

    // ---- As his trees know him
    const Models::Enemy& Master() const override;
    bool IsInsanity() const override;
    std::shared_ptr<ActionExecutor> CreateSkillExecutor(const Models::EnemySkillData& skill) override;
    bool HasPassed() const override { return HasGroundPassed() && IsSeen(); }
    bool IsSeen() const override;
    bool Opens(bool isInsanity) const override;
    void OnOpened() override;
    void OnTrick(bool begins) override;
    bool GoesOn() const override;
    bool IsDue(const Models::EnemySkillPattern& pattern,
               const std::vector<Models::EnemySkillPattern>& table) const override;
    void OnPattern(const Models::EnemySkillPattern& pattern) override { ++_timesPlayed[pattern.SkillIDs]; }

private:
    bool HasGroundPassed() const;
    int TimesPlayed(const Models::EnemySkillPattern& pattern) const;

    BossCustomizableBehaviour& _boss;
    bool PlaysOut = false;       // also his last trick, when nothing but the rush is left
    bool GoesOnAtFirst = false;  // what he begins with comes once more, as soon as his first shields stand
    bool TakesHisTurn = false;   // what he begins with comes once; the last rush, not before that of his madness
    bool EndsWithBest = false;   // whoever survives a rush in his madness shows his best again before the next
    float Keeps = 0;             // the share of his life that no rush takes before his madness has opened
    bool YieldsInRage = false;   // a rush may cut his rage off, though his best is still to come
    int StrikesBetween = 0;      // that come at least from one rush to the next
    bool InRounds = false;       // none of a table returns before all of it have come

    double _began = -1;    // on the game's clock; below 0: none yet in this state
    bool _isSent = false;  // all that he does for it is done, but it may not have passed
    bool _hasPlayed = false;
    int _owed = 0;
    bool _isStriking = false;
    std::map<std::vector<std::string>, int> _timesPlayed;  // by a pattern's skills
    bool _opensMad = false, _hasOpened = false, _hasOpenedMad = false, _hasGoneOn = false, _wasStunned = false;
};

}
