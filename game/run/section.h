#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/object.h"
#include "game/data/clear_type.h"
#include "game/run/complete_condition.h"

namespace Orvane {

namespace Models {
struct Block;
struct Section;
}
class Block;
class InGameLoader;

// A part of the course as the acts of a run see it.
class ISection {
public:
    virtual ~ISection() = default;
    virtual const std::string& MasterId() const = 0;
    virtual float AbsoluteDistance() const = 0;  // where it begins
    virtual bool IsClear() const = 0;
    virtual bool IsAllCreated() const = 0;  // it will get no more blocks
    virtual const std::vector<Ref<Block>>& CreatedBlocks() const = 0;
    virtual ClearType ClearConditionType() const = 0;

    // What the host draws, the others are told: the id of a block, or an empty text for the end of the section. Both
    // give none at an end.
    virtual Ref<Block> CreateNextBlock(const std::optional<std::string>& serializedData) = 0;
    virtual ISection* GetNext() = 0;
};

// Chooses the blocks that follow one another, until its condition is met or none is left; then the next section begins.
class Section : public ISection {
public:
    using BlockMaster = std::shared_ptr<const Models::Block>;

    struct InitializeParam {
        std::shared_ptr<const Models::Section> Master;
        std::vector<BlockMaster> BlockMasters;
        std::shared_ptr<const InitializeParam> NextInitializeParam;  // none for the last
    };

    Section(std::shared_ptr<const InitializeParam> initializeParam, float absoluteDistance, InGameLoader& loader);
    ~Section() override;

    const Models::Section& Master() const { return *_param->Master; }
    const std::string& MasterId() const override;
    float AbsoluteDistance() const override { return _absoluteDistance; }
    bool IsClear() const override { return _completeCondition->IsCompleted(); }
    bool IsAllCreated() const override { return _isAllCreated; }
    const std::vector<Ref<Block>>& CreatedBlocks() const override { return _createdBlocks; }
    ClearType ClearConditionType() const override;
    Ref<Block> CreateNextBlock(const std::optional<std::string>& serializedData) override;
    ISection* GetNext() override { return _next.get(); }

private:
    BlockMaster Choose(const std::optional<std::string>& serializedData);
    BlockMaster DrawNextBlock();
    std::vector<BlockMaster> CreatableBlocks() const;
    std::vector<BlockMaster> PrepareChallenge() const;
    void Finish();

    std::shared_ptr<const InitializeParam> _param;
    float _absoluteDistance;
    InGameLoader& _loader;
    std::vector<BlockMaster> _blockMasters;
    std::vector<BlockMaster> _challengeBlocks;  // drawn beforehand, those that are left
    std::vector<Ref<Block>> _createdBlocks;
    std::vector<std::string> _createdIds;
    int _loopCount = 0;  // rounds through all blocks in turn
    bool _isChallenge = false;
    bool _isAllCreated = false;
    std::unique_ptr<ICompleteCondition> _completeCondition;
    std::unique_ptr<Section> _next;
};

}
