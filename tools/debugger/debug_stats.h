#pragma once

#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "engine/ui/touch_area.h"
#include "framework/app/behaviour.h"

namespace Orvane {

ENUM(DebugStatsKind, None = 0, Simple = 1, Stats = 2, Memory = 3, All = 4)

// What frames and memory cost, on the screen. It can be drawn aside; two quick taps show more or less.
class DebugStats : public BrindleBehaviour {
public:
    using DisplayKind = DebugStatsKind;

    static engine::Ref<DebugStats> Instance();  // none where nobody has made one

    DisplayKind Kind = DisplayKind::Simple;
    float Fps() const { return 1 / _avgTime; }
    float FpsToMS() const { return _avgTime * 1000; }
    static std::string SizeToString(std::int64_t bytes);

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    static constexpr int DISPLAY_KIND_NUM = 5;

    static double GetDoubleClcikCheckTime();  // seconds
    std::string FrameLines() const;
    static std::string RendererLines();
    static std::string MemoryLines();
    void Layout();
    void OnClickDown();
    void OnDrag(const engine::PointerEvent& event);
    void OnClickUp();

    engine::Ref<engine::Label> Text;
    engine::Ref<engine::TouchArea> Ground;
    engine::Vector2 Margin{24, 16};
    double _doubleClickCheckTime = -1;
    double _prevRealTime = 0;
    float _avgTime = 0;
};

}
