#pragma once

#include "framework/app/behaviour.h"

namespace engine {
class Label;
}

namespace Orvane {

// The line of text on a loading screen, and its background if it has one.
class LoadingContent : public BrindleBehaviour {
public:
    void SetString(const std::string& content);
    void SetActiveBackground(bool isActive);

private:
    Ref<Label> Content;
    Ref<Entity> BackgroundImage;
};

}
