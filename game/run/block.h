#pragma once

#include <memory>

#include "game/data/helpers/clonable_behaviour.h"
#include "game/run/lane.h"

namespace Orvane {

namespace Models {
struct Block;
}
class Spawner;
class Stage;

// A joint of the course: where a block's start meets the end of the one before.
class Parts : public Component {
public:
    const Transform& StartPoint() const { return _startPoint->place; }
    const Transform& EndPoint() const { return _endPoint->place; }

    // Turns and moves the whole object of the next joint until both meet.
    static void Connect(Entity& rootObject, const Parts& nextParts, const Parts& prevParts);

private:
    Ref<Entity> _startPoint;
    Ref<Entity> _endPoint;
};

// A piece of the course: lanes, ground, and what stands on it. The stage joins each one to the one before.
class Block : public ClonableBehaviour {
public:
    std::shared_ptr<const Models::Block> Master;
    int BlockIndex = -1;         // none until it is joined
    float AbsoluteDistance = 0;  // where it begins on the course
    float AbsoluteHeight = 0;

    void Initialize(std::shared_ptr<const Models::Block> master, const std::string& environment);
    void ConnectStage(const Block* newerBlock);  // none: it is the first
    bool IsConnected() const { return _isConnected; }
    bool IsFirstBlock() const { return BlockIndex <= 0; }

    float Distance() const { return static_cast<float>(_distance); }
    float End() const { return AbsoluteDistance + Distance(); }
    const LaneController& Lane() const { return *_lane; }
    const Parts& StartParts() const { return *_startParts; }
    const Parts& EndParts() const { return *_endParts; }
    std::vector<Ref<Spawner>> GetGenerateGroups() const;

    bool IsActivateRange(float position) const;
    void SetMotion(bool isMoving);  // of its decoration

    Entity& Clone(std::optional<std::string> name = {}, Entity* parent = nullptr, bool active = true,
                  bool worldPositionStays = false) override;

private:
    void SettleIn(const std::string& environment);
    void CollectMotions();

    Ref<Parts> _startParts;
    Ref<Parts> _endParts;
    Ref<LaneController> _lane;
    int _distance = 0;
    bool _isConnected = false;
    std::vector<Ref<Component>> _motionList;
};

// Decoration that is switched on only when the party comes near.
class LODByPosition : public Component {
protected:
    void OnStart() override;
    void OnPhysicsStep() override;

private:
    float RelativeDistance = 0;  // from the beginning of its block
    std::vector<Ref<Entity>> ActivateObjects;
    Ref<Block> _block;
    bool _isShown = false;
};

}
