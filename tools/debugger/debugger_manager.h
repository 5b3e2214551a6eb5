#pragma once

#include "framework/app/unique_component.h"
#include "tools/debugger/debugger_enemy.h"
#include "tools/debugger/debugger_gacha.h"
#include "tools/debugger/debugger_log.h"
#include "tools/debugger/debugger_other.h"
#include "tools/debugger/debugger_player.h"
#include "tools/debugger/debugger_stage.h"
#include "tools/debugger/debugger_state.h"

namespace Orvane {

// The debug menu. It opens by quick taps with several fingers, by a long press, or with F1. What its panels say, it
// publishes; debugger_run.cpp does it in a run.
class DebuggerManager : public UniqueComponent<DebuggerManager> {
public:
    static constexpr const char* Template = "Templates/Developer/Debugger";

    void OpenDebugger() { DebuggerObject->SetActive(true); }
    void CloseDebugger() { DebuggerObject->SetActive(false); }
    static void OutputLog(const std::string& messageName, const std::string& message, const Color& color,
                          int order = 10, float lifeTime = 100);

    bool IsInvalidDamage() const { return _player->IsInvalidDamage() || IsInvalidHit(); }
    bool IsInvalidHit() const { return _player->IsInvalidHit(); }
    Stream<bool> IsEnableSkillCoolTime() const { return _player->IsEnableSkillCoolTime(); }
    Stream<bool> IsEnableSkillEnable() const { return _player->IsEnableSkillEnable(); }
    Stream<bool> IsEnableChangeCoolTime() const { return _player->IsEnableChangeCoolTime(); }
    const Property<float>& OnRunSpeedChangedAsObservable() const { return _player->OnRunSpeedChangedAsObservable(); }
    float PlayerCritical() const { return _player->Critical(); }

    Stream<Unit> AllEnemyDeathButtonEvent() const { return _enemy->AllEnemyDeathButtonEvent(); }
    Stream<Unit> BossDeathButtonEvent() const { return _enemy->BossDeathButtonEvent(); }
    Stream<Unit> BossRatioDamageButtonEvent() const { return _enemy->BossRatioDamageButtonEvent(); }
    Stream<Unit> BossStunButtonEvent() const { return _enemy->BossStunButtonEvent(); }
    Stream<bool> IsEnableEnemyStop() const { return _enemy->IsEnableEnemyStop(); }

    Stream<bool> IsEnableTimeCount() const { return _stage->IsEnableTimeCount(); }
    Stream<float> TimeCount() const { return _stage->TimeCount(); }
    const Property<float>& OnGameSpeedChangedAsObservable() const { return _stage->OnGameSpeedChangedAsObservable(); }

    const Stream<StateSerializeObject>& OnApplyPlayer() const { return _state->PlayerState(); }
    const Stream<StateSerializeObject>& OnApplyAllEnemy() const { return _state->EnemysState(); }
    const Stream<StateSerializeObject>& OnApplyAllBoss() const { return _state->BossState(); }

    const Property<TimeSpan>& OnApplyDate() const { return _other->ChangedDate(); }
    const Property<TimeSpan>& OnApplyMinutes() const { return _other->ChangedMinutes(); }
    const Stream<Gachaparam>& GetGachaEffect() const { return _gacha->GachaParam(); }
    bool IsUsingDebugGacha() { return std::exchange(_gacha->IsUsingDebug, false); }  // told once
    bool IsIgnoreAPI() const { return _logs && _logs->IsIgnoreAPI(); }

protected:
    void OnUpdate() override;

private:
    struct Finger {
        int id;
        double until;              // it is forgotten
        bool isOneOfMany = false;  // others were down with it
    };
    using Fingers = std::vector<Finger>;

    void CheckTouch();
    void CheckLongTap();

    Ref<Entity> DebuggerObject;
    float MultiTouchAvailableSecond = 0.5f;       // from a finger's touch to its leaving, and from one to the last
    int FingerCount = 3;                          // that make one tap
    int TouchCount = 3;                           // so many taps open the menu
    float ContinuousTouchAvailableSecond = 1.5f;  // that a tap counts
    float LongTapCount = 10;                      // seconds of a press that opens it

    Ref<DebuggerLog> _logs;
    Ref<DebuggerPlayer> _player;
    Ref<DebuggerStage> _stage;
    Ref<DebuggerEnemy> _enemy;
    Ref<DebuggerState> _state;
    Ref<DebuggerGacha> _gacha;
    Ref<DebuggerOther> _other;

    Fingers Now_Touches, Now_Leaves;
    std::vector<double> _taps;  // until when each counts
    double _pressedAt = -1;
};

}
