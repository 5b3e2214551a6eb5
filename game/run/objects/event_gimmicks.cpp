#include "engine/animation/animator.h"
#include "engine/core/fields.h"
#include "engine/physics/collider.h"
#include "engine/scenery/camera_rig.h"
#include "game/run/objects/event_gimmick.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

// The door at the end of the way: who comes to it has made the journey.
class OpenDoreEvent final : public EventTriggerGimmick {
private:
    void Initialize() override;
    void OnTrigger() override;

    Ref<Entity> OpenDoreObj;  // its animator opens it
};

// Asks everybody to wait for everybody.
class EventStartSyncGimmick final : public EventTriggerGimmick {
private:
    void OnTrigger() override { RunCoordinator::Instance().Events.SyncEvent.OnNext(true); }
};

// Shows something ahead before the party gets there.
class FocusCameraGimmick final : public EventTriggerGimmick {
private:
    void OnTrigger() override;

    Ref<engine::SmoothPath> SmoothPath;
    bool ShowLatterBox = false;
    bool HideHUD = false;
};

class PlayerControlForbidGimmick final : public EventTriggerGimmick {
private:
    void OnTrigger() override { RunCoordinator::Instance().PlayerControlForbid(RunHolder::Gimmick, IsForbid); }

    bool IsForbid = false;
};

// Halts the run or lets it go on.
class RunCoordinatorPauseResumeGimmick final : public EventTriggerGimmick {
private:
    void OnTrigger() override;

    bool IsPause = false;
    bool IsLaneChanged = false;  // it waits until the party has changed its lane
};

// Teaches something to who touches it.
class TutorialGimmick final : public BrindleBehaviour {
private:
    void OnTriggerEnter(const Touch& touch) override;

    Orvane::InGameTutorialType InGameTutorialType{};
};

FIELDS(EventTriggerGimmick, Trigger)
FIELDS(OpenDoreEvent, BASE(EventTriggerGimmick), OpenDoreObj)
FIELDS(EventStartSyncGimmick, BASE(EventTriggerGimmick))
FIELDS(FocusCameraGimmick, BASE(EventTriggerGimmick), SmoothPath, ShowLatterBox, HideHUD)
FIELDS(PlayerControlForbidGimmick, BASE(EventTriggerGimmick), IsForbid)
FIELDS(RunCoordinatorPauseResumeGimmick, BASE(EventTriggerGimmick), IsPause, IsLaneChanged)
FIELDS(TutorialGimmick, InGameTutorialType)

namespace {

constexpr float Life_Distance = 30;  // behind the own pace maker, who runs where the world begins

}

void EventTriggerGimmick::OnStart()
{
    BrindleBehaviour::OnStart();
    Initialize();
    Trigger->OnTrigger().First().Subscribe([this](Unit) { OnTrigger(); }).AddTo(this);
}

void EventTriggerGimmick::OnPhysicsStep()
{
    if (Place().WorldPosition().z < -Life_Distance) Destroy();
}

void OpenDoreEvent::Initialize() { OpenDoreObj->Get<Animator>()->SetEnabled(false); }

void OpenDoreEvent::OnTrigger()
{
    const auto opening = OpenDoreObj->Get<Animator>();
    opening->SetEnabled(true);
    RunCoordinator::Instance().Events.OpenDoreEvent.OnNext({opening});
}

void FocusCameraGimmick::OnTrigger()
{
    RunCoordinator::Instance().Events.FocusCameraEvent.OnNext({SmoothPath, ShowLatterBox, HideHUD});
}

void RunCoordinatorPauseResumeGimmick::OnTrigger()
{
    RunCoordinator::Instance().Events.RunCoordinatorPauseResumeEvent.OnNext({IsPause, IsLaneChanged});
}

void TutorialGimmick::OnTriggerEnter(const Touch& touch)
{
    if (touch.other->Self().tag != "Player") return;
    RunCoordinator::Instance().Events.TutorialEvent.OnNext(InGameTutorialType);
    Destroy();
}

}
