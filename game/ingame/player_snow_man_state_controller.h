#pragma once

#include "engine/net/netplay.h"
#include "game/player/player_companions.h"

namespace Orvane {

class PlayerController;
class Status;

// Snow piles up on a party. At its highest the leader is a snowman who can't move, until time, a blow or a change of
// hero breaks the snow. The party's own device decides; what one sees is told to all.
class PlayerSnowManStateController : public net::NetplayBehaviour, public IPartySnow {
public:
    void AccumulateSnow(int addLevel, int playerIndex, bool isBreak) override;  // isBreak: it also falls on a snowman
    void SetBlizzard(float allTime, float stepTime, int upLevel, int playerIndex) override;
    void ResetSnow() override;
    bool IsSnowLevelMax() const override;
    int SnowManAccumulateLevel() const { return _level; }

    // ---- To all members
    void ShowSnow(std::int32_t level, bool isSnowMan);
    void ShowBreak(std::int32_t level);

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    void BecomeSnowMan(const Status& status);
    void Break(int level);
    bool IsSnowMan() const;
    void Show(const std::vector<Ref<Entity>>& heaps, int level) const;
    void HideAll() const;
    void Clear();
    void SetActionSpeed(float speed) const;

    int SnowManMaxLevel = 3;
    float SnowResetTime = 4;           // seconds as a snowman
    std::vector<Ref<Entity>> SnowMen;  // by level
    std::vector<Ref<Entity>> BrokenSnowMen;
    Ref<PlayerController> Player;

    int _level = 0;
    float _lastSnow = 0;  // run time, as all below
    float _snowManUntil = 0;
    struct Blizzard {
        float until = 0;
        float step = 0;
        int levels = 0;
    } _blizzard;
};

}
