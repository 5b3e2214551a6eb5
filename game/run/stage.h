#pragma once

#include <limits>

#include "engine/net/value.h"
#include "engine/rx/subject.h"
#include "game/run/block.h"
#include "game/run/section.h"

namespace Orvane {

namespace Models {
struct Stage;
}

// The course of one run: sections of blocks, joined end to end, always somewhat longer than the party needs. The host
// chooses the blocks; the other members build the same ones from the layout that it publishes.
class Stage {
public:
    Stage(float pooledDistance, InGameLoader& master);

    const Models::Stage& Master() const { return *_master; }
    const std::vector<ISection*>& CreatedSections() const { return _createdSections; }
    const std::vector<Ref<Block>>& ConnectedBlocks() const { return _connectedBlocks; }
    ISection& NewerSection() const { return *_createdSections.back(); }
    const Block* NewerBlock() const { return _connectedBlocks.empty() ? nullptr : _connectedBlocks.back().Get(); }
    float ConnectedBlockTotalDistance() const { return NewerBlock() ? NewerBlock()->End() : 0; }
    bool IsAllCreated() const { return _isAllCreated; }
    const ISection* SectionOf(const Block& block) const;

    // ---- Looking things up by their distance on the course: none, or the zero point, where there is nothing
    const Block* GetBlock(float absoluteDistance) const;
    const LaneGroupAnchor* GetLaneGroupAnchor(float absoluteDistance) const;
    const Lane* GetLane(float absoluteDistance, Lane::FilterType filterType, int index) const;
    Vector3 GetCoord(float absoluteDistance, Lane::FilterType filterType, int index) const;

    // ---- Growing
    void CreateUpTo(float mileage);          // so that the course reaches far enough beyond it
    void CreateBlocks(float requireDistance);  // at least that much more
    // False: some of it lies beyond the distance, and waits until it is asked for.
    bool OnReceiveSerializedStage(const net::Table& serializedData,
                                  float farthest = std::numeric_limits<float>::infinity());
    const Stream<net::Table>& OnPublish() const { return _onPublish; }  // the whole layout after each change by the host

private:
    void Join(const Ref<Block>& block);
    net::Table Serialize() const;

    std::shared_ptr<const Models::Stage> _master;
    const float _pooledDistance;
    std::unique_ptr<Section> _firstSection;  // owns those behind it
    std::vector<ISection*> _createdSections;
    std::vector<Ref<Block>> _connectedBlocks;
    bool _isAllCreated = false;
    Subject<net::Table> _onPublish;
};

}
