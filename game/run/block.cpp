#include "game/run/block.h"

#include "engine/core/text.h"
#include "engine/object/template.h"
#include "framework/core/logging.h"
#include "game/data/models/stage.h"
#include "game/run/ground.h"
#include "game/run/in_game_loader.h"
#include "game/run/native.h"
#include "game/run/run_coordinator.h"
#include "game/run/spawner.h"
#include "game/run/verge.h"

namespace Orvane {

FIELDS(Parts, _startPoint, _endPoint)
FIELDS(Block, _startParts, _endParts, _lane, _distance)
FIELDS(LODByPosition, RelativeDistance, ActivateObjects)

namespace {

constexpr float Activate_Range_Front = 250;
constexpr float Activate_Range_Rear = -50;

}

// ---- Joints ----

void Parts::Connect(Entity& rootObject, const Parts& nextParts, const Parts& prevParts)
{
    auto& root = rootObject.place;
    const auto &start = nextParts.StartPoint(), &end = prevParts.EndPoint();
    root.SetWorldRotation(end.WorldRotation() * start.WorldRotation().Inverse() * root.WorldRotation());
    root.SetWorldPosition(root.WorldPosition() + end.WorldPosition() - start.WorldPosition());
}

// ---- A block ----

void Block::Initialize(std::shared_ptr<const Models::Block> master, const std::string& environment)
{
    Master = std::move(master);
    _lane->Prepare(*this);
    SettleIn(environment);
    CollectMotions();
}

// The same blocks serve in all places of the world. An environment is named for its place: "environment_sky_moon".
void Block::SettleIn(const std::string& environment)
{
    const auto words = Split(environment, "_");
    if (words.size() < 2) return;
    for (const auto& ground : Self().GetAllInChildren<Ground>()) ground->SettleIn(words[1]);
    for (const auto& verge : Self().GetAllInChildren<Verge>()) verge->SettleIn(words[1]);
    for (const auto& native : Self().GetAllInChildren<Native>()) native->SettleIn(words[1]);
}

void Block::ConnectStage(const Block* newerBlock)
{
    BlockIndex = 0;
    if (newerBlock) {
        BlockIndex = newerBlock->BlockIndex + 1;
        AbsoluteDistance = newerBlock->End();
        Parts::Connect(Self(), *_startParts, newerBlock->EndParts());
        newerBlock->Lane().Connect(Lane());
        AbsoluteHeight = newerBlock->AbsoluteHeight + newerBlock->EndParts().EndPoint().WorldPosition().y -
                         newerBlock->StartParts().StartPoint().WorldPosition().y;
    }
    _isConnected = true;
}

std::vector<Ref<Spawner>> Block::GetGenerateGroups() const { return Self().GetAllInChildren<Spawner>(); }

bool Block::IsActivateRange(float position) const
{
    return AbsoluteDistance <= position + Activate_Range_Front && End() >= position + Activate_Range_Rear;
}

// What moves in its decoration: the first component of each object there.
void Block::CollectMotions()
{
    _motionList.clear();
    for (const auto* child : Self().Children()) {
        if (child->Name() != "Decoration") continue;
        for (const auto& decoration : child->GetAllInChildren<LODByPosition>()) {
            decoration->Self().Visit([this](const Entity& entity) {
                if (!entity.Components().empty()) _motionList.push_back(entity.Components().front().get());
            });
        }
    }
}

void Block::SetMotion(bool isMoving)
{
    for (const auto& motion : _motionList) {
        if (motion) motion->SetEnabled(isMoving);
    }
}

Entity& Block::Clone(std::optional<std::string>, Entity*, bool, bool)
{
    auto& clone = ClonableBehaviour::Clone({}, &RunCoordinator::Instance().StageRoot(), true, false);
    clone.Get<Block>()->Initialize(Master, RunCoordinator::Instance().Loader().Stage()->Environment);
    return clone;
}

// ---- Its decoration ----

void LODByPosition::OnStart()
{
    _block = GetInParent<Block>();
    for (const auto& one : ActivateObjects) one->SetActive(false);
}

void LODByPosition::OnPhysicsStep()
{
    if (_isShown || RunCoordinator::Instance().BasePosition() <= _block->AbsoluteDistance + RelativeDistance) return;
    _isShown = true;
    for (const auto& one : ActivateObjects) one->SetActive(true);
}

}
