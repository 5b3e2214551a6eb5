#pragma once

#include <string>
#include <vector>

#include "engine/core/color.h"
#include "engine/object/object.h"
#include "engine/rx/subject.h"
#include "game/data/master_types.h"
#include "game/data/skill_types.h"
#include "game/run/in_game_tutorial_type.h"
#include "game/run/lane.h"

namespace engine {
class Animator;
class SmoothPath;
namespace net {
class NetplayView;
}
}

namespace Orvane {

namespace Models {
struct Block;
}
class Block;
class EnemyController;
class ISection;
class PlayerController;

ENUM(InGameObjectType, Trap = 0, Enemy = 1, Boss = 2, Gimmick = 3)

// What happens in a run, for everybody who wants to know. It reaches this device alone: what other members must hear
// goes by netplay, and each of them raises it here again. What is told and heard by nobody so far says so.
struct InGameEvents {
    using ObjectType = InGameObjectType;
    enum class InputDirection { Left, Right, Up, Down };
    enum class AddScoreCause { DefeatEnemy, Rush, GetCoin, SuccessLift };

    // A spawner wants an object.
    struct GenerateEventParam {
        int SpawnerID = 0;
        Ref<Entity> Parent;
        Vector3 SpawnPoint;  // relative to the stage
        const Lane* InitialLane = nullptr;
        Lane::FilterType LaneFilter = Lane::FilterType::Everything;
        float LanePosition = 0;  // through its block, from 0 to 1
        ObjectType Type = ObjectType::Enemy;
        ObjectType SpawnObjectType = ObjectType::Enemy;
        std::string ObjectId;

        int GenerateSortNum() const;  // the digit behind the three letters of the id
    };
    struct TrialTowerBoostItemInfo {
        std::string ID;
        int ItemCount = 0;
    };
    struct TreHunItemProperty {
        int SmallCount = 0;
        int MediumCount = 0;
        int LargeCount = 0;
    };
    struct DamageEventParam {
        PlayerController* Sender = nullptr;
        int Damage = 0;
        bool IsActiveKnockBack = false;
    };
    struct AddScoreInfo {
        AddScoreCause Cause = AddScoreCause::DefeatEnemy;
        int Score = 0;
        std::string ID;  // of a defeated enemy
    };
    struct FadeParameter {
        Color FadeColor = Color::White;
        float FadeInTime = 0;
        float FadeOutTime = 0;
    };
    struct AlloutParameter {
        Ref<Entity> Boss;
        Ref<Entity> WeaknessPoint;
    };
    struct SkillCutIn {  // a skill that has fired by itself
        std::string Name;
        std::string CharacterID;
        float EffectValue = 0;
        Models::Attributes Attributes = Models::Attributes::Nothing;
        std::string IconName;
        Orvane::SkillType Type = Orvane::SkillType::None;
        SkillEffectFactory::EffectType EffectType = {};
    };
    using PassiveSkillEventParameter = SkillCutIn;
    using ItemSkillEventParameter = SkillCutIn;
    struct DoorParam {
        Ref<engine::Animator> OpenDoreAnimation;
    };
    struct FocusCameraParameter {
        Ref<engine::SmoothPath> SmoothPath;
        bool ShowLatterBox = false;
        bool HideHUD = false;
    };
    struct PauseResumeParameter {
        bool IsPause = false;
        bool IsLaneChanged = false;  // only when the party has next changed its lane
    };
    struct LotteryBlocks {
        Orvane::Block* First = nullptr;
        std::vector<std::shared_ptr<const Models::Block>> All;
    };

    // ---- What the player does
    Subject<InputDirection> FlickEvent;  // heard by nobody yet
    Subject<InputDirection> SwipeEvent;
    Subject<Unit> JumpEvent;
    Subject<Unit> SkillEvent;  // the run's scene makes one of the next two of it, or neither
    Subject<Unit> ActivateSkillEvent;
    Subject<Unit> ActivateThrowEvent;
    Subject<InputDirection> CharaChangeEvent;  // left or right
    Subject<Unit> PauseEvent;
    Subject<Unit> RetireGameEvent;

    // ---- What a party does: his own, or a friend's
    Subject<Unit> BrakeStartEvent;
    Subject<Unit> DashStartEvent;
    Subject<Unit> LaneMoveStartEvent;
    Subject<Unit> SuccessJumpEvent;
    Subject<DamageEventParam> DamageEvent;
    Subject<int> PlayerDealDamage;  // the sum of one own hit; heard by nobody yet
    Subject<int> PlayerDealDamageForBoss;
    Subject<PassiveSkillEventParameter> PassiveSkillEvent;
    Subject<ItemSkillEventParameter> EventSkillEvent;
    Property<bool> UpdateSynchroCrossStateEvent{false};  // all players run on one lane; heard by nobody yet

    // ---- Objects come and go
    Subject<GenerateEventParam> GenerateEvent;
    Subject<Ref<Entity>> InitializedObjectEvent;
    Subject<PlayerController*> SpawnPlayerEvent;
    Subject<Ref<net::NetplayView>> SpawnGimmickEvent;
    Subject<EnemyController*> DefeatEnemyEvent;

    // ---- What is gathered
    Property<int> ChallengeAchieveCount;
    Subject<int> OnGetRewardLocal;  // the number of its spawner
    Subject<int> CountUpDownCoinEvent;
    Subject<int> CountUpDownRedCoinEvent;
    Subject<TreHunItemProperty> CountUpDownTreHunItemEvent;
    Subject<TrialTowerBoostItemInfo> CountUpDownEventItemEvent;
    Subject<Unit> CaughtGimmickEvent;
    Subject<Unit> BrokenBossWeaknessPointEvent;
    Subject<AddScoreInfo> AddScoreEvent;

    // ---- The course
    Subject<const Block*> EnterJunctionEvent;  // this and the next: heard by nobody yet
    Subject<Unit> EnterWarpJunctionEvent;
    Subject<Unit> ResetLaneEvent;
    Subject<int> ForceLaneChangeEvent;
    Subject<ISection*> ForceFillBlockEvent;
    Subject<float> PrepareWarpEvent;  // distances on the course
    Subject<float> WarpEvent;
    Property<bool> ChangeRunPauseState{false};  // a closed gate holds the run
    Subject<DoorParam> OpenDoreEvent;
    Subject<FocusCameraParameter> FocusCameraEvent;
    Subject<bool> SyncEvent;           // a gimmick wants all members together; heard by nobody yet
    Subject<bool> SyncCompletedEvent;  // they are; neither told nor heard yet
    Subject<PauseResumeParameter> RunCoordinatorPauseResumeEvent;
    Subject<LotteryBlocks> BulkLotteryBlocksEvent;
    Subject<float> OnSetupBonusStage;  // seconds

    // ---- The boss
    Subject<EnemyController*> BossHpUpdateEvent;
    Subject<float> AngerValueUpdateEvent;
    Subject<Unit> OffAngerGageEvent;
    Subject<float> OfferedEvent;
    Subject<AlloutParameter> StartRushAttack;
    Subject<Unit> EndRushAttack;
    Subject<Unit> EndBossStun;                      // heard by nobody yet
    Subject<bool> TreasureHunterBossMissionResult;  // at the host; heard by nobody yet

    // ---- The stage as a theatre
    Subject<FadeParameter> FadeInEvent;
    Subject<FadeParameter> FadeOutEvent;
    Subject<FadeParameter> CrossFadeEvent;
    Subject<FadeParameter> Flash;
    Subject<InGameTutorialType> TutorialEvent;
    Subject<bool> OnEndQuest;  // whether it was cleared
};

}
