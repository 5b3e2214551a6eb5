#include "game/run/stage_progress.h"

#include <algorithm>

#include "engine/core/numbers.h"

namespace Orvane {

const Block* StageProgress::TraversingBlock() const
{
    return IsWaiting() ? nullptr : _stage->ConnectedBlocks()[static_cast<std::size_t>(_block)].Get();
}

const LaneGroupAnchor* StageProgress::TraversingLaneGroup() const
{
    if (IsWaiting()) return nullptr;
    return TraversingBlock()->Lane().GetAnchorList()[static_cast<std::size_t>(_group)].Get();
}

float StageProgress::Position() const
{
    const auto* group = TraversingLaneGroup();
    return group ? group->AbsoluteDistance() + group->Distance() * _value : _value;
}

bool StageProgress::IsAllTraversed() const
{
    return _stage->IsAllCreated() && !IsWaiting() && _block == LastBlock() && _group == GroupCount() - 1 && _value >= 1;
}

// ---- Moving ----

// Whoever moves goes along the lane as it is drawn, while the course counts the blocks' own distances: where the two
// differ, the position advances at their ratio.
float StageProgress::Update(float distance)
{
    if (IsWaiting()) ForceUpdate(_value);
    if (IsWaiting()) return distance;
    while (!NearlyEqual(distance, 0)) {
        const float length = TraversingLaneGroup()->BaseLane().GetLength();
        const float reached = _value + distance / length;
        _value = Clamp01(reached);
        if (reached >= 1) {
            distance = (reached - 1) * length;
            if (!GoOn()) return distance;
        } else if (reached < 0) {
            distance = reached * length;
            if (!GoBack()) return distance;
        } else {
            return 0;
        }
    }
    return distance;
}

bool StageProgress::GoOn()
{
    if (_group + 1 < GroupCount()) {
        ++_group;
    } else if (_block < LastBlock()) {
        ++_block;
        _group = 0;
    } else {
        return false;
    }
    _value = 0;
    return true;
}

bool StageProgress::GoBack()
{
    if (_group > 0) {
        --_group;
    } else if (_block > 0) {
        --_block;
        _group = GroupCount() - 1;
    } else {
        return false;
    }
    _value = 1;
    return true;
}

void StageProgress::ForceUpdate(float distance)
{
    const auto& blocks = _stage->ConnectedBlocks();
    const auto* block = _stage->GetBlock(std::max(distance, 0.0f));
    // Behind the last block that it will ever have, the course ends; any other will grow.
    if (!block && _stage->IsAllCreated() && !blocks.empty()) block = blocks.back().Get();
    _block = block ? block->BlockIndex : -1;
    _value = std::max(distance, 0.0f);
    if (block) SetShare((distance - block->AbsoluteDistance) / block->Distance());
}

void StageProgress::SetShare(float share)
{
    const float place = Clamp01(share) * static_cast<float>(GroupCount());
    _group = std::min(static_cast<int>(place), GroupCount() - 1);
    _value = place - static_cast<float>(_group);
}

// ---- To the other members ----

void StageProgress::Exchange(net::NetplayStream& stream)
{
    float share = IsWaiting() ? _value : (static_cast<float>(_group) + _value) / static_cast<float>(GroupCount());
    stream.Exchange(_block, share);
    if (stream.IsWriting()) return;
    _block = Clamp(_block, -1, LastBlock());  // he may know blocks that haven't been joined here, or none
    if (IsWaiting()) {
        _value = std::max(share, 0.0f);
    } else {
        SetShare(share);
    }
}

}
