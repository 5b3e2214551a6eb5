#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

// A dot that stands for one page.
class DataDownloadPager : public BrindleBehaviour {
public:
    void SetIsOn(bool isOn)
    {
        RootOn->SetActive(isOn);
        RootOff->SetActive(!isOn);
    }

private:
    Ref<Entity> RootOn;
    Ref<Entity> RootOff;
};

}
