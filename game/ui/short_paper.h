#pragma once

#include <vector>

#include "engine/ui/rectangle.h"
#include "engine/ui/scroll_view.h"
#include "framework/app/behaviour.h"

namespace Orvane {

// The paper of a sheet: ends with its list, or with what tells of an empty one, as long as that is shorter than the
// sheet. It hangs from its upper edge, and is whole while another page is there. Windows do so too: they hold their
// list and say how high they may be.
class ShortPaper : public BrindleBehaviour {
public:
    static constexpr int executionOrder = 200;  // later than the list, which finds its length

protected:
    void OnLateUpdate() override;

private:
    std::vector<Ref<engine::ScrollView>> Lists;   // one at a time
    std::vector<Ref<engine::ScrollView>> Beside;  // columns at its edge, which it doesn't leave hanging
    Ref<Entity> Empty;                            // may be absent
    float Highest = 0;                            // of a window
};

}
