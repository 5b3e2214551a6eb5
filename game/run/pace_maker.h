#pragma once

#include "game/run/stage_progress.h"

namespace Orvane {

// One member's pace along the course. His party runs within a window around it, and the world moves so that the own
// pace maker stays where the world begins.
class PaceMaker : public net::NetplayBehaviour {
public:
    void Initialize(const Stage& stage);
    void UpdateProgress(float speed);  // in each physics step of a run; 1 is the usual speed
    void Teleport(float absolutePosition) { _baseProgress->ForceUpdate(absolutePosition); }

    const StageProgress& BaseProgress() const { return *_baseProgress; }
    bool IsReady() const { return _baseProgress != nullptr; }
    float BasePosition() const { return _baseProgress ? _baseProgress->Position() : 0; }
    float DeadReckoningedPosition() const { return _deadReckoningedPosition; }  // where its member is by now
    float GetVelocity() const;  // slower before an enemy or a gate that bars the way
    Vector3 BaseCoord() const;  // its place on the middle of the course, in the world

protected:
    void OnNetplayInstantiate(const net::Sender& sender) override;
    void OnNetplayStream(net::NetplayStream& stream) override;

private:
    std::unique_ptr<StageProgress> _baseProgress;
    float _cachedVelocity = 0;
    float _deadReckoningedPosition = 0;
    // Of a copy: it glides to where its member should be, then holds still until he is heard of again. Whatever he says,
    // it gets ahead no faster than a run can go.
    float _interpolatePosition = 0;
    float _targetPosition = 0;
    float _elapsedTime = 0;
};

// All pace makers of a run, and the world that moves under them.
class PaceMakerManager : public Component {
public:
    void Join(PaceMaker& paceMaker);
    void Initialize(const Stage& stage);
    void UpdateProgresses();  // first in each physics step
    void Warp(float distance);

    Ref<PaceMaker> MyPaceMaker() const;
    bool IsSpawned(std::int32_t member) const;
    bool IsAllSpawned() const;  // every member has one
    float PositionOf(std::int32_t member) const;  // where he is by now; the own one for who has none
    float ForwardLimitPosition() const;
    float BackwardLimitPosition() const;
    const Vector3& Movement() const { return _movement; }  // of the stage, in the last step

private:
    void MoveStage();

    Ref<PaceMaker> Of(std::int32_t member) const;

    std::vector<Ref<PaceMaker>> _paceMakers;
    const Stage* _stage = nullptr;
    Vector3 _movement;
    bool _isWarp = true;
};

}
