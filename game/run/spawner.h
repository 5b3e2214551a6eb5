#pragma once

#include "framework/app/behaviour.h"
#include "game/run/generate_trigger.h"
#include "game/run/in_game_events.h"

namespace Orvane {

// A place in a block where an enemy, a trap or a gimmick appears when its trigger fires.
class Spawner : public BrindleBehaviour {
public:
    const std::string& ObjectID() const { return _objectID; }  // empty: the boss of its section
    void Bring(const std::string& objectID) { _objectID = objectID; }
    InGameObjectType ObjectType() const { return _objectType; }
    int Lane() const { return LaneIndex; }  // -1: it stands where its own object does
    float DistanceInBlock() const { return LanePosition; }
    int GetSpawnerID() const;  // the same on every member, and no other's on this course

protected:
    void OnStart() override;

private:
    void Generate();

    std::string _objectID;
    InGameObjectType _objectType = InGameObjectType::Enemy;
    InGameObjectType SpawnObjectType = InGameObjectType::Enemy;
    Ref<GenerateTriggerBase> Trigger;  // none: as soon as its block is joined
    int LaneIndex = -1;                // none
    Lane::FilterType LaneFilter = Lane::FilterType::Enemy;
    float LanePosition = 0;  // from the beginning of its block
    Ref<Block> _parent;
};

}
