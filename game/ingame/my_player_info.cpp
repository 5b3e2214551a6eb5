/*
 * Shows the party as a ring of three slots and tells what a press would do. Each update fills the
 * slots anew from the current leader, gives them one shared snapshot of the moment, then finds out
 * who suits the boss and whether the skill is locked. The skill logo is set after that, because it
 * depends on both answers. Turn and ShowPress answer gestures with animation and words. Bind has
 * to come before CanFire and ShowPress, which use the player without a check.
 */
#include "game/ingame/my_player_info.h"

#include <algorithm>
#include <utility>

#include "engine/animation/animator.h"
#include "engine/app/engine.h"
#include "engine/object/world.h"
#include "engine/rx/time.h"
#include "game/bosses/glancing_blows.h"
#include "game/bosses/weakness_point.h"
#include "game/combat/state_manager.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/ingame/ring_words.h"
#include "game/ingame/skill_info.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/rules/elements.h"
#include "game/run/first_run.h"
#include "game/run/run_coordinator.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(MyPlayerInfo, Center, Left, Right, PlayerIconAnimator, SkillLogo, ThrowLogo, SkillLock, Words)

namespace {

// The rush comes, whoever leads.
bool IsStunned(const EnemyController& boss)
{
    // A boss without this behaviour counts as not stunned.
    const auto behaviour = boss.Get<CustomizableBehaviour>();
    return behaviour && behaviour->CurrentState().Value() == CustomizableBehaviour::State::Stun;
}

}

void MyPlayerInfo::Bind(PlayerController& player)
{
    _player = &player;
    Words->Follow(player);
    UpdateIcons();
    player.OnChangeCharacterResult()
        .Subscribe([this](ChangeCharacterRequestResult result) { Turn(result); })
        .AddTo(this);
}

Ref<SkillInfo> MyPlayerInfo::PlaceOf(int hero) const
{
    if (!_player) return {};
    const int count = static_cast<int>(_player->AllCharacter().size());
    // Counts the steps from the leader to this hero round the ring. With three heroes and leader
    // 2, hero 0 gives (0 - 2 + 3) % 3 = 1, the right slot. An index below 0 counts as 0, and the
    // lower bound of 1 prevents a division by zero in an empty party.
    const int step = (hero - std::max(0, _player->CurrentCharacterIndex().Value()) + count) % std::max(count, 1);
    return step == 0 ? Center : step == 1 ? Right : Left;
}

void MyPlayerInfo::OnUpdate()
{
    if (!_player) return;
    UpdateIcons();
    const bool isBossBattle = RunCoordinator::Instance().IsBossBattle.Value();
    const SkillInfo::Moment now{.IsSelectable = _player->IsCharacterChangeAllowed,
                                .AreHandsFull = _player->IsLifted(),
                                .IsSkillWorthIt = isBossBattle || _player->CurrentCharacter().ReachesWithSkill()};
    for (const auto& slot : {Center, Left, Right}) slot->UpdateSkillInfo(now);
    ShowWhoSuits();
    ShowLock();
    // One thing after another. Who is told to fire it does so, also where nobody is.
    SkillLogo->SetActive(now.IsSkillWorthIt && !now.AreHandsFull && !_callsFriend && !_isLocked);
    ThrowLogo->SetActive(now.AreHandsFull);
}

void MyPlayerInfo::ShowLock()
{
    _isLocked = _player->GetStateManager().IsActionSkillLock(*_player->CurrentStatus().Value());
    SkillLock->SetActive(_isLocked);
}

// When a boss comes, each time he changes his colour, and when the first shields of that colour stand there. Whose
// blows glance off is shown the others for as long as he goes on, and the strongest as soon as she is free.
void MyPlayerInfo::ShowWhoSuits()
{
    const float told = IsFirstRun() ? 4 : 2;  // there hands show it as well
    const auto boss = EnemyManager::Instance().Target.Value();
    const bool isFight = boss && RunCoordinator::Instance().IsBossBattle.Value() && !IsStunned(*boss);
    const auto now = isFight ? boss->GetAttribute() : Models::Attributes::Nothing;
    // The exchange stores the new attribute and returns the old one, so isNew holds for a single
    // update. A stun turns the attribute into Nothing, so the time of the hint starts anew when it
    // ends.
    const bool isNew = std::exchange(_boss, now) != now;
    _hasSeenShields = _hasSeenShields && !isNew;
    // The search through the world stands last, so it is left out once shields of this colour have
    // been seen.
    const bool areFirst = isFight && !_hasSeenShields && !World::Current().FindAll<WeaknessPoint>(false).empty();
    _hasSeenShields = _hasSeenShields || areFirst;
    if (isNew || areFirst) _suitsFor = told;
    const auto& run = RunCoordinator::Instance();
    // The time of the hint doesn't run while the game is held, so a pause can't use it up.
    if (!run.IsPause.Value() && !run.IsStopMotion.Value()) _suitsFor -= Time().delta;
    const auto better = isFight ? BetterThanLeader(now, *_player) : Ref<Character>();
    // A hero better than the leader is shown as long as the fight goes on. Without one, the
    // attribute that beats the boss is shown only until _suitsFor has run out.
    const auto wanted = better          ? better->Status().GetAttributes()
                        : _suitsFor > 0 ? Rules::GetWeaknessAttribute(now)
                                        : Models::Attributes::Nothing;
    for (const auto& slot : {Center, Left, Right}) slot->ShowIfSuits(wanted);
    _callsFriend = IsFirstRun() && _suitsFor > 0 && wanted != _player->CurrentCharaAttribute().Value();
}

void MyPlayerInfo::UpdateIcons() const
{
    const auto& all = _player->AllCharacter();
    const auto leader = static_cast<std::size_t>(std::max(0, _player->CurrentCharacterIndex().Value()));
    const auto show = [&](const Ref<SkillInfo>& slot, std::size_t step) {
        slot->SetActive(step < all.size() || step == 0);
        if (step < all.size()) slot->SetCharacter(all[(leader + step) % all.size()]);
    };
    show(Center, 0);
    show(Right, 1);
    // The last hero stands one step back in the ring. With three heroes and leader 1, the centre
    // shows 1, the right 2 and the left (1 + 2) % 3 = 0. For a lone hero, step 2 lies past the end
    // and hides the slot.
    show(Left, all.size() > 1 ? all.size() - 1 : 2);
}

// The faces have changed already, and glide from where they were: the answer comes with the touch.
void MyPlayerInfo::Turn(ChangeCharacterRequestResult result)
{
    using enum ChangeCharacterRequestResult;
    // The result's number picks the animation, so the order here has to match that of the enum.
    const char* const states[] = {"Player_LeftRotation", "Player_LeftRotation_Failure", "Player_RightRotation",
                                  "Player_RightRotation_Failure"};
    PlayerIconAnimator->Play(states[static_cast<std::size_t>(result)]);
    SoundPlayer::Instance().PlaySFX("se_character_common_action_switch_member");
    if (result == LeftSucceeded || result == RightSucceeded) _player->CurrentCharacter().PlayChangeCharacterVoice();
    Words->AnswerChange();
}

bool MyPlayerInfo::CanFire() const
{
    return _player->IsCharacterChangeAllowed && !_player->CurrentCharacter().IsSkillCoolTime();
}

void MyPlayerInfo::ShowPress(bool asksForSkill)
{
    // CanFire leaves the lock out, so it is added here, as the last update found it.
    const bool canFire = CanFire() && !_isLocked;
    PlayerIconAnimator->Play(canFire ? "Pressed" : "Refused", 1);
    Words->AnswerPress(canFire, asksForSkill);
}

}
