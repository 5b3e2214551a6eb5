#pragma once

#include "engine/core/curve.h"
#include "engine/rx/flow.h"
#include "game/enemies/ai/enemy_action.h"

// Brings a boss to a distance before the party's foremost line, and keeps him there while the party runs on.
namespace Orvane {

ENUM(AmphitheaterPlace, Front = 0, Center = 1)  // on a stage of two lanes

struct MoveActionParam {
    AmphitheaterPlace Place = AmphitheaterPlace::Front;
    float TargetRelativeDistance = 0;  // from the line on
    float ActionTime = 0;              // seconds
};
void Write(net::Writer& writer, const MoveActionParam& param);
void Read(net::Reader& reader, MoveActionParam& param);

class MoveActionBase : public EnemyAction {
public:
    ActionParam CreateParam() const { return ActionParam::Of(actionParam); }
    Stream<bool> Action(const ActionParam& param) final { return Move(param.Read<MoveActionParam>()); }

protected:
    virtual Stream<bool> Move(const MoveActionParam& param) = 0;

    MoveActionParam actionParam;
};

class MoveAction final : public MoveActionBase {
private:
    Stream<bool> Move(const MoveActionParam& param) override { return Walk(param); }
    Flow<bool> Walk(MoveActionParam param);

    std::string StartMotionName, LoopMotionName, EndMotionName;
    SFXParam StartMotionSFXParam, LoopMotionSFXParam, EndMotionSFXParam;
    Ref<Entity> StartEffect, EndEffect;
};

// Lands on the way where it began, or on the neighbouring one.
class JumpMoveAction final : public MoveActionBase {
private:
    Stream<bool> Move(const MoveActionParam& param) override { return Jump(param); }
    Flow<bool> Jump(MoveActionParam param);

    std::string JumpMotionName, FallMotionName;
    SFXParam JumpMotionSFXParam, FallMotionSFXParam;
    Ref<Entity> JumpEffect;
    Curve JumpCurve;  // the height over the seconds
};

// A stage on which a boss has two places: his behaviour is one, and JumpMoveAction moves him between them.
class IAmphitheater {
public:
    virtual ~IAmphitheater() = default;
    virtual AmphitheaterPlace CurrentPlace() const = 0;
    virtual void SetPlace(AmphitheaterPlace place) = 0;
};

}
