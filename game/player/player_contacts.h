#pragma once

#include <string>
#include <vector>

#include "game/player/player_part.h"

namespace Orvane {

class EnemyController;

// What a party touches: attacks, places that weaken it, and the help of friends. Its own device alone reports that, and
// always for its leader.
class PlayerContacts : public PlayerPart {
protected:
    void OnTriggerEnter(const Touch& touch) override;
    void OnTriggerStay(const Touch& touch) override;
    void OnTriggerExit(const Touch& touch) override;

private:
    bool Counts(const Touch& touch) const;
    bool StandsIn(const Collider& attack, bool isGift) const;
    Ref<Entity> Leader() const;
    void MeetDanger(const EnemyController& danger);

    struct Met {
        std::string skillID;
        double until;
    };
    std::vector<Met> _dangers;  // of the course, that have been counted a moment ago
};

}
