/*
 * Offers button presses as streams, and leaves it to the subscribers to do something to the
 * enemies. The boss buttons are handed through as they are, while the one for all enemies goes
 * through a flag and a subject of its own.
 */
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "game/enemies/enemy_controller.h"
#include "tools/debugger/debugger_panel.h"

namespace Orvane {

// Ends enemies, or holds them still, and tells how strong the boss is.
class DebuggerEnemy : public DebuggerPanel {
public:
    Stream<Unit> AllEnemyDeathButtonEvent() const { return _allEnemyDeath; }  // each frame, until the scene changes
    // One press is one event here, unlike the stream above.
    Stream<Unit> BossDeathButtonEvent() const { return BossDeathButton->OnClick(); }
    Stream<Unit> BossRatioDamageButtonEvent() const { return BossRatioDamageButton->OnClick(); }
    Stream<Unit> BossStunButtonEvent() const { return BossStunButton->OnClick(); }
    Stream<bool> IsEnableEnemyStop() const { return IsOff(EnemyStopButton); }

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    static int PercentOf(const EnemyController& boss, const Status& status, ParamType param);

    Ref<engine::Button> AllEnemyDeathButton, BossDeathButton, BossRatioDamageButton, BossStunButton;
    Ref<OnOffButton> EnemyStopButton;
    Ref<engine::Label> BossATKDebuffText, BossDEFDebuffText;
    // Once set, further presses change nothing; only a change of scene clears it.
    bool _isAllEnemyDeath = false;
    Subject<Unit> _allEnemyDeath;
};

}
