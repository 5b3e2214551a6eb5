#pragma once

#include "engine/net/netplay.h"
#include "engine/rx/subject.h"
#include "framework/app/behaviour.h"

namespace engine {
class WorldText;
}

namespace Orvane {

ENUM(GateOpenType, Up = 0, Destroy = 1)

// What opens a gate: it wants to be hit so many times.
class GateGimmickLever final : public BrindleBehaviour {
public:
    int AttackRequireCount() const { return _attackRequireCount; }
    const Stream<Unit>& OnDamaged() const { return _onDamaged; }

private:
    void OnTriggerEnter(const Touch& touch) override;

    int _attackRequireCount = 3;
    Subject<Unit> _onDamaged;
};

// Counts the hits that are left, for all members and for all gates of one group.
class GateGimmickSynchronizer final : public net::NetplayBehaviour {
public:
    static constexpr const char* Address = "Common/GateGimmickSynchronizer";

    int GroupId() const { return _groupId; }
    int RemainCount() const { return _remainCount; }
    bool IsOpen() const { return _remainCount == 0; }
    void Connect(const GateGimmickLever& lever);

    void OnDamage();  // to all members

private:
    void OnNetplayInstantiate(const net::Sender& sender) override;

    std::int32_t _groupId = 0;
    std::int32_t _remainCount = 1;
};

// Bars the way until its lever has been hit often enough. Gates of one group in a block open together; one of them has
// the lever. On a course that nobody shares, as behind home, it stands open.
class GateGimmick final : public BrindleBehaviour {
private:
    void OnStart() override;
    void OnPhysicsStep() override;
    void OnTriggerEnter(const Touch& touch) override;

    int Group() const;  // no other gate of the course has the same
    void FindSynchronizer();
    void Open();

    int _groupId = 0;
    Ref<Collider> StopperCollider;
    Ref<GateGimmickLever> Lever;
    GateOpenType Type = GateOpenType::Up;
    Ref<WorldText> Text;

    Ref<GateGimmickSynchronizer> _synchronizer;
    bool _isOpen = false;
    bool _isHolding = false;  // the run stands before it
    float _risen = 0;
};

}
