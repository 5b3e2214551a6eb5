#pragma once

#include "engine/ui/image.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// Puts a picture that differs from event to event into one image. Its name is the format, filled with words of the
// event's row.
class SpriteChanger : public BrindleBehaviour {
public:
    Stream<Sprite> GetSprite(const std::string& key, const std::string& key1 = {}) const;
    void ChangeSprite(const std::string& key, const std::string& key1 = {});  // one that can't be had changes nothing

private:
    Ref<Image> Target;
    std::string Format;       // "event_tower_{0}_{1}.png"
    bool IsSizeReset = true;  // to that of the picture
};

}
