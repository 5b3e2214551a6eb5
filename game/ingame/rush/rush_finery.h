#pragma once

#include <string>
#include <vector>

#include "engine/scenery/scenic.h"
#include "framework/names.h"

namespace engine {
class WorldFigure;
}

namespace Orvane {

// What a boss gets hung on him while all strike him: one thing more every few taps. Their places are pale from the
// start, so that one sees what the taps are for. At the great blow all of it flies off.
class RushFinery final : public Scenic {
public:
    static constexpr int Most = 6;

    void Begin(const Ref<engine::WorldFigure>& boss, const std::string& picture);
    bool HangUpTo(int count);  // whether there is more than before
    void FlyOff();
    void Clear();

    int Count() const { return static_cast<int>(_ages.size()); }
    bool IsFull() const { return Count() >= Most; }

    void Draw(Scenery& scenery) override;

protected:
    void OnUpdate() override;

private:
    Ref<engine::WorldFigure> _boss;
    std::string _picture;
    std::vector<float> _ages;  // seconds that each has hung
    float _waits = 0;
    float _flies = -1;  // seconds since then
};

}
