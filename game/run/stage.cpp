#include "game/run/stage.h"

#include <algorithm>
#include <cmath>

#include "engine/core/exception.h"
#include "engine/core/text.h"
#include "game/data/models/stage.h"
#include "game/ingame/in_game_loader.h"

namespace Orvane {

namespace {

// The last section first, so that each knows the one behind it.
std::shared_ptr<const Section::InitializeParam> CreateSectionInitializeParam(const InGameLoader& masters)
{
    std::shared_ptr<const Section::InitializeParam> next;
    const auto& ids = masters.Stage()->SectionIDs;
    for (auto id = ids.rbegin(); id != ids.rend(); ++id) {
        auto param = std::make_shared<Section::InitializeParam>();
        param->Master = masters.Sections().at(*id);
        for (const auto& block : param->Master->BlockIDs) param->BlockMasters.push_back(masters.Blocks().at(block));
        param->NextInitializeParam = std::move(next);
        next = std::move(param);
    }
    if (!next) throw ArgumentException("a stage without sections");
    return next;
}

}

Stage::Stage(float pooledDistance, InGameLoader& master)
    : _master(master.Stage()),
      _pooledDistance(pooledDistance),
      _firstSection(std::make_unique<Section>(CreateSectionInitializeParam(master), 0.0f, master)),
      _createdSections{_firstSection.get()}
{
}

const ISection* Stage::SectionOf(const Block& block) const
{
    for (const auto* section : _createdSections) {
        const auto& blocks = section->CreatedBlocks();
        if (std::ranges::any_of(blocks, [&](const auto& one) { return one.Get() == &block; })) return section;
    }
    return nullptr;
}

// ---- By distance ----

const Block* Stage::GetBlock(float absoluteDistance) const
{
    if (!(absoluteDistance >= 0)) return nullptr;
    const auto found = std::ranges::upper_bound(_connectedBlocks, absoluteDistance, {},
                                                [](const auto& block) { return block->End(); });
    return found == _connectedBlocks.end() ? nullptr : found->Get();
}

const LaneGroupAnchor* Stage::GetLaneGroupAnchor(float absoluteDistance) const
{
    const auto* block = GetBlock(absoluteDistance);
    if (!block) return nullptr;
    for (const auto& anchor : block->Lane().GetAnchorList()) {
        if (anchor->AbsoluteDistance() + anchor->Distance() > absoluteDistance) return anchor.Get();
    }
    return nullptr;
}

const Lane* Stage::GetLane(float absoluteDistance, Lane::FilterType filterType, int index) const
{
    const auto* anchor = GetLaneGroupAnchor(absoluteDistance);
    return anchor ? anchor->GetLaneByIndex(filterType, index) : nullptr;
}

Vector3 Stage::GetCoord(float absoluteDistance, Lane::FilterType filterType, int index) const
{
    const auto* lane = GetLane(absoluteDistance, filterType, index);
    return lane ? lane->GetCoordFromPosition(absoluteDistance) : Vector3();
}

// ---- Growing ----

void Stage::Join(const Ref<Block>& block)
{
    block->ConnectStage(NewerBlock());
    _connectedBlocks.push_back(block);
}

void Stage::CreateUpTo(float mileage) { CreateBlocks(_pooledDistance + mileage - ConnectedBlockTotalDistance()); }

void Stage::CreateBlocks(float requireDistance)
{
    if (!(requireDistance > 0) || _isAllCreated) return;
    while (requireDistance > 0 && !_isAllCreated) {
        if (const auto block = NewerSection().CreateNextBlock(std::nullopt)) {
            Join(block);
            requireDistance -= block->Distance();
        } else if (auto* next = NewerSection().GetNext()) {
            _createdSections.push_back(next);
        } else {
            _isAllCreated = true;
        }
    }
    _onPublish.OnNext(Serialize());
}

// One text for each section, "SCT1:BLK1,BLK2", which ends with a comma once the section has all its blocks; and a lone
// colon behind the last.
net::Table Stage::Serialize() const
{
    net::Table table;
    std::int32_t index = 0;
    for (const auto* section : _createdSections) {
        std::vector<std::string> blocks;
        for (const auto& block : section->CreatedBlocks()) blocks.push_back(block->Master->ID);
        if (section->IsAllCreated()) blocks.emplace_back();
        table[index++] = section->MasterId() + ":" + engine::Join(",", blocks);
    }
    if (_isAllCreated) table[index] = std::string(":");
    return table;
}

// The layout grows with each message; what is known already is passed over.
bool Stage::OnReceiveSerializedStage(const net::Table& serializedData, float farthest)
{
    for (std::int32_t i = 0; !_isAllCreated; ++i) {
        const auto* text = net::Find<std::string>(serializedData, i);
        if (!text) return true;
        const auto parts = Split(*text, ":");
        if (parts.size() != 2) throw FormatException("\"" + *text + "\" is no section of a course");
        if (i >= static_cast<std::int32_t>(_createdSections.size())) {
            auto* next = NewerSection().GetNext();
            if (!next) {
                _isAllCreated = true;
                return true;
            }
            _createdSections.push_back(next);
        }
        auto& section = *_createdSections[static_cast<std::size_t>(i)];
        const auto blocks = Split(parts[1], ",");
        for (auto j = section.CreatedBlocks().size(); j < blocks.size() && !section.IsAllCreated(); ++j) {
            if (ConnectedBlockTotalDistance() > farthest) return false;
            if (const auto block = section.CreateNextBlock(blocks[j])) Join(block);
        }
    }
    return true;
}

}
