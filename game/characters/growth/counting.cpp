/*
 * Writes the starting value at once, then counts for one second while the label swells and shrinks
 * back in 0.15 seconds each way.
 */
#include "game/characters/growth/counting.h"

#include <string>

#include "engine/animation/tween.h"
#include "engine/core/text.h"

namespace Orvane {

namespace {

constexpr float countingTime = 1;  // seconds
constexpr float hopTime = 0.15f;
constexpr Vector3 hop{1.15f, 1.15f, 1};

}

void CountUp(const Ref<engine::Label>& label, float from, float to, std::string_view format)
{
    label->SetText(FormatNumber(from, format));
    if (from == to) return;
    // The format is copied because the callback runs after this call, when the caller's text may
    // be gone.
    Count(label.Get(), from, to, countingTime,
          [label, format = std::string(format)](float value) { label->SetText(FormatNumber(value, format)); });
    const auto motion = Sequence::Make(label.Get());
    motion->Append(ScaleTo(label->Self(), hop, hopTime));
    motion->Append(ScaleTo(label->Self(), {1, 1, 1}, hopTime));
}

}
