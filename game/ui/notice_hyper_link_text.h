#pragma once

#include "engine/ui/touch_area.h"
#include "framework/names.h"

namespace Orvane {

// Opens the links in the text of the label on the same object.
class NoticeHyperLinkText : public TouchArea {
public:
    void PointerClick(const PointerEvent& event) override;
};

}
