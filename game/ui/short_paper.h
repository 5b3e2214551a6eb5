#pragma once

#include "engine/ui/rectangle.h"
#include "engine/ui/scroll_view.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// The paper of a sheet: ends with its list, as long as that is shorter than the sheet. It hangs from its upper edge,
// and is whole while what tells of an empty list is there or another page.
class ShortPaper : public BrindleBehaviour {
public:
    static constexpr int executionOrder = 200;  // later than the list, which finds its length

protected:
    void OnLateUpdate() override;

private:
    Ref<engine::ScrollView> List;
    Ref<Entity> Empty;
};

}
