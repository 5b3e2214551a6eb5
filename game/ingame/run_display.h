#pragma once

#include "framework/app/behaviour.h"

namespace engine {
class Animator;
class Button;
class Label;
class ParticleSystem;
}

namespace Orvane {

class ActionSkillCutIn;
class BonusStageMissionInBattle;
class BossDisplay;
class Character;
class CoinFlight;
class DamageVignette;
class EnemyController;
class Gauge;
class LifeAtHeels;
class MyPlayerInfo;
class OtherPlayerInfo;
class PauseMenu;
class PlayerController;
class RunCoordinator;
class SkillCutInManager;

// What a run tells in numbers and signs, above what one sees of it. It comes when all run, and goes at the end. Each
// part looks after itself; here they learn of the run.
class RunDisplay : public BrindleBehaviour {
public:
    void Bind(RunCoordinator& run);
    void Open();
    void ShowBoss(EnemyController& boss);
    void HideBoss();

private:
    void BindTime();
    void BindCoins();
    void BindTreasures();
    void BindScore();
    void BindPlayers();
    void ShowWhoRunsAlone(bool isShown) const;
    void BindSkills(PlayerController& mine);
    void AnnounceSkill(const Character& hero);
    void BindKeys();
    void Count(const Stream<int>& count, const Ref<Label>& label, const Ref<Animator>& icon);

    float HpUpdateSpeed = 0.5f;  // of every gauge: its part a second
    Ref<Gauge> PlayerHpGauge;
    Ref<Orvane::LifeAtHeels> LifeAtHeels;
    Ref<Orvane::DamageVignette> DamageVignette;
    Ref<Button> Clock;
    Ref<Label> TimeLimit;
    Ref<Entity> Coins, Treasures;
    Ref<Label> CoinCount, RedCoinCount;
    Ref<Animator> CoinIcon, RedCoinIcon;
    Ref<engine::ParticleSystem> RedCoinParticle;
    Ref<Orvane::CoinFlight> CoinFlight;
    Ref<Entity> Score;
    Ref<Label> ScoreCounter;
    Ref<BossDisplay> BossUI;
    Ref<MyPlayerInfo> Ring;
    std::vector<Ref<OtherPlayerInfo>> Players;
    Ref<SkillCutInManager> SkillCutIns;
    Ref<ActionSkillCutIn> ActionSkill, ActionSkillBoss;
    Ref<BonusStageMissionInBattle> Mission;
    Ref<Entity> JumpKey, MoveKeys;  // pictures of what the controls below them feel
    Ref<Animator> OpenHUDAnimation;
    Ref<Orvane::PauseMenu> PauseMenu;

    Ref<RunCoordinator> _run;
};

}
