#include "game/run/section.h"

#include <algorithm>
#include <numeric>

#include "engine/core/exception.h"
#include "engine/core/text.h"
#include "framework/core/logging.h"
#include "framework/core/random.h"
#include "game/data/models/stage.h"
#include "game/run/block.h"
#include "game/run/in_game_loader.h"
#include "game/run/run_coordinator.h"
#include "game/run/spawner.h"

namespace Orvane {

namespace {

constexpr const char* Challenge = "MS";

// Which blocks may come next, by those that came before.
bool IsFree(const Models::Block& master, Models::LotteryType lottery, const std::vector<std::string>& before, int round)
{
    const bool isWeighted = lottery == Models::LotteryType::Weighted;
    if (isWeighted && master.Interval > 0) {
        const auto near = std::min<std::ptrdiff_t>(master.Interval, std::ssize(before));
        if (std::find(before.end() - near, before.end(), master.ID) != before.end()) return false;
    }
    const auto count = static_cast<int>(std::ranges::count(before, master.ID));
    if (lottery == Models::LotteryType::InTurn && count != round) return false;
    return master.Limit <= 0 || count < master.Limit;
}

Section::BlockMaster DrawByRatio(const std::vector<Section::BlockMaster>& masters)
{
    const auto* drawn = RandomUtils::Draw(masters, [](const auto& one) { return one->Ratio; });
    if (!drawn && !masters.empty()) Logging::LogError("ブロックの重みの合計が0です。({0})", masters.front()->ID);
    return drawn ? *drawn : nullptr;
}

}

Section::Section(std::shared_ptr<const InitializeParam> initializeParam, float absoluteDistance, InGameLoader& loader)
    : _param(std::move(initializeParam)),
      _absoluteDistance(absoluteDistance),
      _loader(loader),
      _blockMasters(_param->BlockMasters),
      _isChallenge(Master().Value02 == Challenge)
{
    if (_isChallenge && RunCoordinator::Instance().Netplay().IsHost()) {
        _challengeBlocks = PrepareChallenge();
        _blockMasters = _challengeBlocks;
    }
    _completeCondition = MakeCompleteCondition(*this);
}

Section::~Section() = default;

const std::string& Section::MasterId() const { return Master().ID; }
ClearType Section::ClearConditionType() const { return Master().Conditions; }

// ---- Blocks ----

Ref<Block> Section::CreateNextBlock(const std::optional<std::string>& serializedData)
{
    const auto master = Choose(serializedData);
    if (!master) {
        Finish();
        return {};
    }
    auto& pool = _loader.TemplatePool();
    const auto block = pool.Clone(master->Template, &RunCoordinator::Instance().StageRoot()).Get<Block>();
    if (!block) throw FormatException(master->Template + " is no block");
    block->Initialize(master, _loader.Stage()->Environment);
    for (const auto& content : master->GenerateIDs) pool.Clone(content, &block->Self());
    for (const auto& spawner : block->GetGenerateGroups()) {
        if (spawner->ObjectID().empty()) spawner->Bring(Master().Value01);
    }

    _createdBlocks.push_back(block);
    _createdIds.push_back(master->ID);
    if (_isChallenge && _createdBlocks.size() == 1 && serializedData == std::nullopt) {
        RunCoordinator::Instance().Events.BulkLotteryBlocksEvent.OnNext({block.Get(), _blockMasters});
    }
    return block;
}

Section::BlockMaster Section::Choose(const std::optional<std::string>& serializedData)
{
    if (!serializedData) return IsClear() ? nullptr : DrawNextBlock();
    if (serializedData->empty()) return nullptr;
    const auto found = std::ranges::find(_blockMasters, *serializedData, [](const auto& one) { return one->ID; });
    if (found == _blockMasters.end()) throw FormatException(*serializedData + " is no block of " + MasterId());
    return *found;
}

Section::BlockMaster Section::DrawNextBlock()
{
    if (_isChallenge) {
        if (_challengeBlocks.empty()) return nullptr;
        const auto next = _challengeBlocks.front();
        _challengeBlocks.erase(_challengeBlocks.begin());
        return next;
    }
    const auto creatable = CreatableBlocks();
    if (creatable.empty()) return nullptr;
    if (Master().LotteryType == Models::LotteryType::Weighted) return DrawByRatio(creatable);
    if (creatable.size() == 1) ++_loopCount;
    return creatable.front();
}

std::vector<Section::BlockMaster> Section::CreatableBlocks() const
{
    std::vector<BlockMaster> creatable;
    std::ranges::copy_if(_blockMasters, std::back_inserter(creatable), [this](const auto& one) {
        return IsFree(*one, Master().LotteryType, _createdIds, _loopCount);
    });
    return creatable;
}

// All blocks of a challenge are known from its start, so that it can tell what it will count.
std::vector<Section::BlockMaster> Section::PrepareChallenge() const
{
    const auto lottery = Master().LotteryType;
    if (lottery != Models::LotteryType::Weighted) return _param->BlockMasters;
    std::vector<BlockMaster> drawn;
    std::vector<std::string> ids;
    int count = 0;
    TryParseNumber(Master().Value01, count);
    for (; count > 0; --count) {
        std::vector<BlockMaster> creatable;
        std::ranges::copy_if(_param->BlockMasters, std::back_inserter(creatable),
                             [&](const auto& one) { return IsFree(*one, lottery, ids, 0); });
        const auto one = DrawByRatio(creatable);
        if (!one) break;
        drawn.push_back(one);
        ids.push_back(one->ID);
    }
    return drawn;
}

// ---- The end ----

void Section::Finish()
{
    if (std::exchange(_isAllCreated, true) || !_param->NextInitializeParam) return;
    const float length = std::accumulate(_createdBlocks.begin(), _createdBlocks.end(), 0.0f,
                                         [](float sum, const auto& block) { return sum + block->Distance(); });
    _next = std::make_unique<Section>(_param->NextInitializeParam, _absoluteDistance + length, _loader);
}

}
