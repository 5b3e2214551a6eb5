#pragma once

#include "tests/told/run_diary.h"
#include "tests/told/state_news.h"

namespace Orvane {
class Character;
class PlayerController;
}

// What the parties of a run do and what happens to them.
class PartyNews {
public:
    explicit PartyNews(RunDiary& diary) : _diary(diary) {}

    void Look();
    static std::string NameOf(const Orvane::PlayerController& party);  // of one of several; nothing for who is alone

private:
    struct Hero {
        bool isSkilled = false;
        float skillRest = 0, changeRest = 0;
    };
    struct Party {
        int lane = 0, leader = 0;
        bool isCarrying = false, isThrownBack = false;
        std::map<int, Hero> heroes;

        float ahead = 0, aheadSince = 0, aheadTold = 0;
        bool isSafe = false;
        float safeSince = 0;
        int jumps = 0;
        float ground = 0, peak = 0, grounded = 0;  // heights; when it last stood
        bool isGrounded = true;
    };
    void Look(const Orvane::PlayerController& party, Party& known);
    void FollowPace(const Orvane::PlayerController& party, Party& known);
    void FollowJumps(const Orvane::PlayerController& party, Party& known);
    void Look(const std::string& who, const Orvane::Character& hero, Hero& known);
    void FollowRest(const std::string& who, float& known, float now, std::string_view what);

    RunDiary& _diary;
    std::map<int, Party> _parties;
    StateNews _states{_diary};
};
