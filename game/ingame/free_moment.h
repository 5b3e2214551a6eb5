#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

class RunCoordinator;

// When one may say something to whoever runs. What he has just done comes first, and he wants to see it.
class FreeMoment : public BrindleBehaviour {
public:
    void Watch(RunCoordinator& run) { _run = &run; }
    bool MaySpeak() const;       // beside what goes on
    bool AreHandsStill() const;  // long enough for a second tap to have come
    bool IsSkillShown() const;   // one of his own

protected:
    void OnUpdate() override;

private:
    bool IsStaged() const;

    Ref<RunCoordinator> _run;
    float _sinceStaged = 0, _sinceTouch = 0;  // seconds
};

}
