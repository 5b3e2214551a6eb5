#pragma once

#include "engine/rx/subject.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// The clock of a run. It counts the game's time, so slow motion and pauses hold it back.
class StageTimer : public BrindleBehaviour {
public:
    void SetupTimer(float timeLimit, bool isStart);  // from 0 on
    void Resume() { _isCounting = true; }
    void Pause() { _isCounting = false; }
    void Stop() { _isStop = true; }  // for good
    void AddTime(float seconds);

    float ElapsedTime() const { return _elapsedTime; }
    bool IsStop() const { return _isStop; }
    bool IsSetUp() const { return _elapsedTime >= 0; }
    const Property<float>& RemainedTime() const { return _remainedTime; }
    Stream<float> TimeOverEvent() const  // once
    {
        return _remainedTime.Filter([](float left) { return left == 0; }).First();
    }

protected:
    void OnUpdate() override;

private:
    void SetElapsed(float seconds);

    // Before it is set up a second is left, so that its time can't be over.
    float _elapsedTime = -1;
    float _initialLimitTime = 0;
    Property<float> _remainedTime{1};
    bool _isCounting = false;
    bool _isStop = false;
};

}
