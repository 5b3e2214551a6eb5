/*
 * Measures how long frames take and writes that, with drawing and memory figures, on a label that
 * lies on a touchable ground. OnUpdate smooths the frame time and then has Layout build the text
 * for the current Kind and fit the ground to it. Touches on the ground come in through the
 * subscriptions made in OnStart: a drag moves it, and a double tap changes Kind, which the next
 * Layout picks up.
 */
#include "tools/debugger/debug_stats.h"

#include <malloc.h>
#include <unistd.h>

#include <cstdio>

#include "engine/app/engine.h"
#include "engine/app/frame_figures.h"
#include "engine/core/large_memory.h"
#include "engine/core/text.h"
#include "engine/ui/display.h"

namespace Orvane {

using namespace engine;

FIELDS(DebugStats, Kind, Text, Ground, Margin)

namespace {

constexpr int Usual_Frame_Rate = 60;

// The second number in statm is the resident size, counted in pages, hence the product with the
// page size. If the file can't be opened or read, the result is 0.
std::int64_t SystemUsedMemory()
{
    long pages = 0, resident = 0;
    if (auto* file = std::fopen("/proc/self/statm", "r")) {
        if (std::fscanf(file, "%ld %ld", &pages, &resident) != 2) resident = 0;
        std::fclose(file);
    }
    return static_cast<std::int64_t>(resident) * sysconf(_SC_PAGESIZE);
}

}

Ref<DebugStats> DebugStats::Instance() { return World::Current().Find<DebugStats>(); }

// Each unit begins at its own full size: 1023 stays "1023byte", 1536 becomes "1.5KB". Anything
// below 1024, negative numbers included, is written as plain bytes.
std::string DebugStats::SizeToString(std::int64_t bytes)
{
    constexpr std::int64_t kilo = 1 << 10, mega = 1 << 20, giga = 1 << 30;
    const auto in = [bytes](std::int64_t unit) { return static_cast<float>(bytes) / static_cast<float>(unit); };
    if (bytes >= giga) return FormatNumber(in(giga), "0.00") + "GB";
    if (bytes >= mega) return FormatNumber(in(mega), "0.0") + "MB";
    if (bytes < kilo) return std::to_string(bytes) + "byte";
    return FormatNumber(in(kilo), "0.0") + "KB";
}

void DebugStats::OnStart()
{
    Ground->OnPointerDown().Subscribe([this](const PointerEvent&) { OnClickDown(); }).AddTo(this);
    Ground->OnDrag().Subscribe([this](const PointerEvent& event) { OnDrag(event); }).AddTo(this);
    Ground->OnPointerUp().Subscribe([this](const PointerEvent&) { OnClickUp(); }).AddTo(this);
}

void DebugStats::OnUpdate()
{
    const double now = Time().real;
    // A running average: each frame counts for a twentieth, so one slow frame doesn't make the
    // figures jump. From 16 ms, a single frame of 100 ms leads to 15.2 + 5 = 20.2 ms.
    _avgTime = _avgTime * 0.95f + static_cast<float>(now - std::exchange(_prevRealTime, now)) * 0.05f;
    Layout();
}

void DebugStats::Layout()
{
    Ground->Self().SetActive(Kind != DisplayKind::None);
    std::string text;
    switch (Kind) {
        case DisplayKind::None:
            return;
        case DisplayKind::Simple:
            text = FrameLines();
            break;
        case DisplayKind::Stats:
            text = FrameLines() + "\n" + RendererLines();
            break;
        case DisplayKind::Memory:
            text = MemoryLines();
            break;
        case DisplayKind::All:
            text = FrameLines() + "\n" + RendererLines() + "\n\n" + MemoryLines();
            break;
    }
    Text->SetText(text);
    // Must follow SetText, since the size is that of the new text.
    Ground->Get<Rectangle>()->SetSize(Text->TextSize() + Margin);
}

std::string DebugStats::FrameLines() const
{
    const auto& figures = Own<FrameFigures>();
    return Format(" Graphics: {0:00.0}FPS({1:00.0}ms)\n  CPU: main {2:00.00}ms render {3:00.00}ms", Fps(), FpsToMS(),
                  figures.TickMilliseconds, figures.DrawMilliseconds);
}

std::string DebugStats::RendererLines()
{
    const auto& figures = Own<FrameFigures>();
    const auto size = Display::Current().Pixels();
    return Format("  Copies: {0}  Tris: {1}\n  Texture changes: {2}\n  Screen: {3}x{4}", figures.Copies,
                  figures.Triangles, figures.TextureChanges, static_cast<int>(size.x), static_cast<int>(size.y));
}

std::string DebugStats::MemoryLines()
{
    const auto heap = mallinfo2();
    const std::size_t pictures = LargeMemory::Used();
    const auto size = [](std::size_t bytes) { return SizeToString(static_cast<std::int64_t>(bytes)); };
    // hblkhd is what malloc has mapped directly. Neither uordblks nor arena contains it, so it is
    // added to both, as are the pictures; the two sums differ only by what the heap holds free.
    return Format("Used: {0}\nReserved: {1}\nSystem: {2}\nObjects: {3}", size(heap.uordblks + heap.hblkhd + pictures),
                  size(heap.arena + heap.hblkhd + pictures), SizeToString(SystemUsedMemory()),
                  World::Current().EntityCount());
}

// ---- A finger on it ----

double DebugStats::GetDoubleClcikCheckTime()
{
    const int rate = Display::Current().FrameRate();
    // Nine frames: 0.15 seconds at 60 frames, 0.3 at 30. A rate of zero or less counts as 60.
    return 9.0 / (rate > 0 ? rate : Usual_Frame_Rate);
}

void DebugStats::OnClickDown()
{
    const double now = Time().real;
    // A press soon after the last release moves the mark to itself, so the release is then timed
    // from this press. A late press leaves the old mark, and its release will count as a first
    // tap.
    if (now - _doubleClickCheckTime <= GetDoubleClcikCheckTime()) _doubleClickCheckTime = now;
}

void DebugStats::OnDrag(const PointerEvent& event)
{
    const auto place = Ground->Get<Rectangle>();
    place->SetAnchoredPosition(place->AnchoredPosition() + event.delta / Display::Current().PixelsPerUnit());
}

// The second of two quick taps shows the next kind; none is chosen in the debug menu alone.
void DebugStats::OnClickUp()
{
    const double now = Time().real;
    if (now - _doubleClickCheckTime > GetDoubleClcikCheckTime()) {
        _doubleClickCheckTime = now;
        return;
    }
    // After All comes (4 + 1) % 5 = 0, which is raised to 1, Simple.
    Kind = static_cast<DisplayKind>(std::max(1, (static_cast<int>(Kind) + 1) % DISPLAY_KIND_NUM));
    // Puts the mark out of reach, so that a third quick tap begins a new pair.
    _doubleClickCheckTime = -1;
}

}
