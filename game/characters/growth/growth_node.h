#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/characters/growth/growth_detail.h"
#include "game/ui/exclusive_button_block_ui.h"

namespace engine {
class Button;
}

namespace Orvane {

// One panel of a growth board: golden when it is released, green when it can be, asleep until then.
class GrowthNode : public UIBase {
public:
    void SetData(const GrowthDetail& detail, bool isView = false);  // in a dialog it only shows what it is
    void ShowEffect(Function<void()> changeLook, float delay);      // it hops, and looks different from the top on

    const std::string& ID() const { return _id; }
    Stream<std::string> OnClick() const;  // with its id

private:
    void ShowPicture(const GrowthDetail& detail);

    Ref<Image> Panel;
    Ref<Label> Words;
    Ref<Entity> GetIcon, LockObject;

    std::string _id;
};

}
