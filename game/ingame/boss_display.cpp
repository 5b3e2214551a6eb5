/*
 * Shows who the boss is and how the fight with him stands. Bind ties the gauges to events of the
 * boss and the run, and Clear drops those subscriptions and hides the display. In between,
 * OnUpdate picks one of three texts in every frame: the warning of his great attack, the word that
 * only a rush can finish him, or otherwise his alias.
 */
#include "game/ingame/boss_display.h"

#include "engine/rx/time.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/ingame/gauge.h"
#include "game/ingame/state_icons.h"
#include "game/run/run_coordinator.h"
#include "game/ui/common_sprite.h"
#include "game/ui/enemy_asset_loader.h"

namespace Orvane {

FIELDS(BossDisplay, BossName, BossAlias, BossIcon, BossAttribute, BossHpGauge, BossAngerGauge, AngerMark, AngerWords,
       EndWords, ShieldsGauge, StateIcons)

void BossDisplay::Bind(EnemyController& boss, RunCoordinator& run, float updateSpeed)
{
    // Without this, the subscriptions for an earlier boss would go on feeding the same gauges.
    Clear();
    _boss = &boss;
    _angerToldFor = 2.5f;
    const auto& manager = EnemyManager::Instance();
    BossName->SetText(manager.BossName());
    BossAlias->SetText(manager.BossAlias());
    EnemyAssetLoader::LoadIcon(boss.MasterID())
        .Subscribe([this](const Sprite& icon) { BossIcon->SetPicture(icon); })
        .AddTo(_bossUIDisposables);
    BossHpGauge->Initialize(boss.OnHpChanged(), Return<int>(boss.GetMaxHP()), updateSpeed, 1).AddTo(_bossUIDisposables);
    BossAngerGauge->Self().SetActive(true);
    BossAngerGauge->Initialize(run.Events.AngerValueUpdateEvent, updateSpeed, 0).AddTo(_bossUIDisposables);
    _shields.Set(1);
    ShieldsGauge->Initialize(_shields, updateSpeed, 1).AddTo(_bossUIDisposables);
    run.Events.AngerValueUpdateEvent.Subscribe([this](float anger) { _anger = anger; }).AddTo(_bossUIDisposables);
    run.Events.OffAngerGageEvent.Subscribe([this](Unit) { BossAngerGauge->Self().SetActive(false); })
        .AddTo(_bossUIDisposables);
    StateIcons->Initialize(boss, &StateIcons->Self(), PlayerUIStateIconController::ParentType::Enemy);
    Self().SetActive(true);
}

void BossDisplay::OnUpdate()
{
    if (!_boss) return;
    const auto behaviour = _boss->Behaviour();
    const bool isFull = _anger >= 1;
    // A rush may still come before his greatest attack: that is said when he begins it.
    const auto mind = _boss->Get<BossCustomizableBehaviour>();
    const bool isTold = isFull && _angerToldFor > 0 && mind && mind->Anger().IsVented();
    // Runs down only while the words are shown: at 60 frames a second, 2.5 seconds last about 150
    // frames, even if his anger drops in between. Only Bind fills it up again.
    if (isTold) _angerToldFor -= Time().delta;
    AngerMark->SetActive(isFull);
    AngerWords->SetActive(isTold);
    // With a LeastLife of 100, a life of 100 or 1 counts as spent but 0 doesn't, so the words go
    // when he dies. The warning of his attack comes first.
    const bool isSpent = !isTold && behaviour && _boss->HP() > 0 && _boss->HP() <= behaviour->LeastLife();
    ShowEnd(isSpent);
    BossAlias->Self().SetActive(!isTold && !isSpent);
    const int attribute = static_cast<int>(_boss->GetAttribute());  // which it may change
    // Stores the new value and compares the old one, so the picture is set only on a change. The
    // field begins at -1, so the first update sets one.
    if (std::exchange(_attribute, attribute) == attribute) return;
    BossAttribute->SetPicture(CommonSprite::GetAttributeIcon(_boss->GetAttribute()));
}

// From now on blows count on his shields only, and his life would seem to stand still.
void BossDisplay::ShowEnd(bool isSpent)
{
    EndWords->SetActive(isSpent);
    const auto boss = _boss->Get<BossCustomizableBehaviour>();
    // While he is stunned the gauge is hidden, though the words stay.
    const bool isGuarded = isSpent && boss && boss->CurrentState().Value() != BehaviourState::Stun;
    ShieldsGauge->Self().SetActive(isGuarded);
    if (isGuarded && boss->Shields().AreShown()) _shields.Set(boss->Shields().Whole());
}

void BossDisplay::Clear()
{
    _bossUIDisposables.Clear();
    StateIcons->Clear();
    _boss = {};
    _anger = 0;
    Self().SetActive(false);
}

}
