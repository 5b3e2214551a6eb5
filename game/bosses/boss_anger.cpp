/*
 * Keeps a boss's temper as a number that blows and rushes raise and scents lower, and shows it as
 * a marker on a lane. On the host all changes go through Set, which derives the rate from 0 to 1;
 * a copy is handed that rate through Follow. Gauge display and sounds hang on the rate, so Begin
 * has to run before either can react.
 */
#include "game/bosses/boss_anger.h"

#include <algorithm>
#include <cmath>

#include "engine/core/numbers.h"
#include "game/bosses/boss_customizable_behaviour.h"
#include "game/combat/state_manager.h"
#include "game/data/models/enemy.h"
#include "game/enemies/enemy_manager.h"
#include "game/motions/skeleton_animation_controller.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(BossAnger, AngerPoints, onceIncreaseAngerValue, restRatePerUnit, VentMotion)

namespace {

constexpr float Minded = 0.7f;  // of his temper, that a rush costs him

InGameEvents& Events() { return RunCoordinator::Instance().Events; }

void PlayChange(const std::pair<float, float>& rates)
{
    // The pair holds the rate before and the rate now. A fall from a full gauge stays silent,
    // since the second case asks for a start below 1.
    auto& sounds = SoundPlayer::Instance();
    if (rates.second >= 1) {
        sounds.PlaySFX("se_ui_boss_skill_gauge_max");
        sounds.PlaySFX("se_ui_boss_skill_start_warning");
    } else if (rates.first < 1 && rates.second < rates.first) {
        sounds.PlaySFX("se_ui_boss_skill_gauge_down");
    }
}

}

void BossAnger::Begin()
{
    Hide();
    Events()
        .OfferedEvent
        .Subscribe([this](float scents) {
            // With a gauge of 10000 and a share of 0.2, one scent takes 2000 off and two take
            // 4000.
            Set(IncreaseAnger - static_cast<int>(restRatePerUnit * static_cast<float>(Most()) * scents));
        })
        .AddTo(_boss);
    AngerRate.Subscribe([](float rate) { Events().AngerValueUpdateEvent.OnNext(rate); }).AddTo(_boss);
    AngerRate.Pairwise().Subscribe(PlayChange).AddTo(_boss);
}

int BossAnger::Most() const { return _boss.Master().BossInfo->AngerMaxValue; }

// Of many hands each blow counts less: he loses his temper as often, whether a child strikes him or a team.
void BossAnger::FeelBlow()
{
    const auto members = static_cast<float>(std::max<std::size_t>(RunCoordinator::Instance().Players().size(), 1));
    // With 2000 a blow, one player adds 2000, two add 1415 and four add 1000 for each blow. An
    // empty player list counts as one, which keeps the divisor from being zero.
    Set(IncreaseAnger + static_cast<int>(std::ceil(onceIncreaseAngerValue / std::sqrt(members))));
}

// What he minds most is a rush. So his greatest attack comes when one knows him, and once more towards the end.
void BossAnger::MindRush() { Set(IncreaseAnger + static_cast<int>(Minded * static_cast<float>(Most()))); }

// A rate of 0.3 is enough, as the coming rush adds 0.7.
bool BossAnger::WillBeFull() const { return IsKnown() && Rate() + Minded >= 1; }

bool BossAnger::IsVented() const
{
    if (_boss.CurrentState().Value() != BehaviourState::Anger) return false;
    if (VentMotion.empty()) return true;
    const auto motions = _boss.Self().GetInChildren<SkeletonAnimationController>();
    const auto& current = motions->CurrentTrack().Value();
    return current && current->name == VentMotion;
}

void BossAnger::Set(int value)
{
    if (_boss.IsRemote() || !IsKnown()) return;
    const bool wasFull = IsFull();
    // There is a floor but no ceiling: at 12000 of 10000 a scent worth 2000 still leaves the gauge
    // full.
    IncreaseAnger = std::max(0, value);
    AngerRate.Set(Most() > 0 ? Clamp01(static_cast<float>(IncreaseAnger) / static_cast<float>(Most())) : 0);
    // Warns just on the step from not full to full, so further blows on a full gauge don't repeat
    // icon and voice.
    if (wasFull || !IsFull()) return;
    if (const auto mine = RunCoordinator::Instance().MyPlayer()) mine->GetStateManager().ShowIconBeforeSpecialAttack();
    EnemyManager::Instance().PlayBossVoice(BossVoiceType::SpecialAttack);
}

void BossAnger::Follow(float rate, std::int32_t lane)
{
    // Goes past Set, which does nothing on a copy. Gauge and sounds still follow, because they
    // listen to the rate.
    AngerRate.Set(Clamp01(rate));
    AngerPointPosition = lane;
}

void BossAnger::Show(bool isShown)
{
    if (!IsKnown()) return;
    auto& marker = *AngerPoints.front();
    const bool isAngry = isShown && Rate() > 0;
    if (isAngry && !marker.IsShown()) marker.Spawn(AngerPointPosition);
    if (!isAngry && marker.IsShown()) marker.DoReset();
    marker.GoTo(AngerPointPosition);
}

void BossAnger::Hide()
{
    for (const auto& marker : AngerPoints) marker->DoReset();
}

}
