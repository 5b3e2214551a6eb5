#pragma once

#include "framework/app/behaviour.h"

namespace Orvane {

// A dot that stands for one page.
class DataDownloadPager : public BrindleBehaviour {
public:
    void SetIsOn(bool isOn);

private:
    Ref<Entity> RootOn;
    Ref<Entity> RootOff;
};

// A dot for each page, in place of those before. The function that comes back lights the one of a page.
Function<void(int)> ShowPagers(const Ref<Entity>& original, const Ref<Entity>& parent, std::size_t pages);

}
