#pragma once

#include <string>

#include "engine/rx/subject.h"
#include "framework/names.h"

namespace Orvane {

class PlayerController;

// What charges skills in the middle of a fight: presents, rides, leaps that went well. Each of them is seen on its way
// to the hero's ring.
class SkillGifts {
public:
    static constexpr int Anger = -1;  // the boss's, which is soothed
    struct Gift {
        int Hero = 0;  // in the party, or
        Vector3 From;  // a place in the world
        std::string Word;
    };
    static constexpr const char* Usual = "スキル、ぐーん！";
    static constexpr float Joy = 0.6f;  // seconds in which nothing cuts it off

    static int Receiver(const PlayerController& party);  // who leads; if his skill is ready, whoever waits longest

    void Fill(PlayerController& party, const std::string& word);  // a whole ring
    void Share(PlayerController& party, float share);             // of everybody's ring
    void Show(const PlayerController& party, int hero, const std::string& word = Usual);
    void Soothe(const PlayerController& party, bool isAngry);  // not the heroes' skills, but the boss
    bool IsJoyful() const;

    const Stream<Gift>& OnGiven() const { return _given; }

private:
    Subject<Gift> _given;
    double _last = -Joy;
};

}
