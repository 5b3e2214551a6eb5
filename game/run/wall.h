#pragma once

#include <vector>

#include "engine/core/fields.h"
#include "engine/object/component.h"
#include "framework/names.h"

namespace Orvane {

class PlayerController;

ENUM(WallType, Player = 0, Enemy = 1, Gate = 2)

// Whatever takes up a stretch of the course. Pace makers slow down before enemies and gates.
class IWall {
public:
    virtual ~IWall() = default;
    virtual WallType Type() const = 0;
    virtual bool IsActive() const = 0;
    virtual float HeadPosition() const = 0;  // distances on the course
    virtual float TailPosition() const = 0;
};

// All walls of a run, in the order in which they came.
class WallManager {
public:
    void Add(const IWall& wall) { _walls.push_back(&wall); }
    void Remove(const IWall& wall) { std::erase(_walls, &wall); }
    const std::vector<const IWall*>& Walls() const { return _walls; }
    const IWall* Nearest() const;  // the active enemy or gate whose tail comes first; or none

private:
    std::vector<const IWall*> _walls;
};

// A wall that is a component stands from its creation to its end.
class WallBehaviourBase : public Component, public IWall {
protected:
    void OnCreate() final;
    void OnDestroy() final;
    virtual void OnWallCreate() {}
    virtual void OnWallDestroy() {}
};

// The party of all players.
class PlayerGroup final : public IWall {
public:
    explicit PlayerGroup(const std::vector<Ref<PlayerController>>& players) : _players(players) {}
    WallType Type() const override { return WallType::Player; }
    bool IsActive() const override { return true; }
    float HeadPosition() const override;  // 0 until all of them are ready to run
    float TailPosition() const override;

private:
    bool IsKnown() const;
    const std::vector<Ref<PlayerController>>& _players;
};

}
