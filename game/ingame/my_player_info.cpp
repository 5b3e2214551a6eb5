#include "game/ingame/my_player_info.h"

#include <cmath>

#include "engine/animation/animator.h"
#include "engine/app/engine.h"
#include "engine/object/world.h"
#include "engine/rx/time.h"
#include "engine/ui/label.h"
#include "game/bosses/glancing_blows.h"
#include "game/bosses/gorobe/slumber.h"
#include "game/bosses/weakness_point.h"
#include "game/combat/damage_calculator.h"
#include "game/combat/state_manager.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/ingame/learned_lessons.h"
#include "game/ingame/skill_info.h"
#include "game/player/character.h"
#include "game/player/liftable.h"
#include "game/player/lifter.h"
#include "game/player/player_controller.h"
#include "game/rules/elements.h"
#include "game/run/first_run.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(MyPlayerInfo, Center, Left, Right, PlayerIconAnimator, SkillLogo, ThrowLogo, SkillLock, Word)

namespace {

// The first run comes to skills and changes when its boss shows his shields.
std::string WhenAllowed()
{
    return RunCoordinator::Instance().IsBossBattle.Value() ? "もうすぐ。" : "ボスのところで。";
}

constexpr const char* SkillRests = "スキルは、しばらくおやすみ。";

// What is carried may be for something of its own, where it goes by itself; else one throws it.
std::string OwnUse(const PlayerController& player)
{
    for (const auto& one : World::Current().FindAll<Liftable>(false)) {
        if (one->Lifter() && one->Lifter()->GetInParent<PlayerController>().Get() == &player) return one->Use;
    }
    return {};
}

// The rush comes, whoever leads.
bool IsStunned(const EnemyController& boss)
{
    const auto behaviour = boss.Get<CustomizableBehaviour>();
    return behaviour && behaviour->CurrentState().Value() == CustomizableBehaviour::State::Stun;
}

}

void MyPlayerInfo::Bind(PlayerController& player)
{
    _player = &player;
    TellHowToFire();
    player.OnAction()
        .Filter([](ActionType action) { return action == ActionType::ActionSkill; })
        .Subscribe([this](ActionType) {
            CountFiredSkill();
            TellHowToFire();
            _awaitsSecondTap = _tells = 0;
        })
        .AddTo(this);
    UpdateIcons();
    player.OnChangeCharacterResult()
        .Subscribe([this](ChangeCharacterRequestResult result) { Turn(result); })
        .AddTo(this);
}

Ref<SkillInfo> MyPlayerInfo::PlaceOf(int hero) const
{
    if (!_player) return {};
    const int count = static_cast<int>(_player->AllCharacter().size());
    const int step = (hero - std::max(0, _player->CurrentCharacterIndex().Value()) + count) % std::max(count, 1);
    return step == 0 ? Center : step == 1 ? Right : Left;
}

void MyPlayerInfo::OnUpdate()
{
    if (!_player) return;
    UpdateIcons();
    for (const auto& slot : {Center, Left, Right}) slot->UpdateSkillInfo(_player->IsCharacterChangeAllowed);
    ShowWhoSuits();
    ShowLock();
    HeedSleeper();
    const bool isLifted = _player->IsLifted();
    SkillLogo->SetActive(!isLifted && !_callsFriend && !_isLocked && IsSkillOfUse());  // one thing after another
    TellOfSkill();
    if (isLifted && !ThrowLogo->IsActive()) ThrowLogo->Get<Label>()->SetText(UseOfLoad());
    ThrowLogo->SetActive(isLifted);
    AskForSecondTap();
    if (_isRefused && CanFire()) _isRefused = false, _tells = 0;  // what it said is true no more
    _tells -= Time().delta;
    Word->Self().SetActive(_tells > 0);
}

void MyPlayerInfo::TellHowToFire() const
{
    SkillLogo->Get<Label>()->SetText(_isHushed ? "しーっ" : KnowsSkillTaps() ? "スキル" : "2回タップ");
}

// A skill would wake whoever sleeps on the boss, and cost one something: nothing invites to that.
void MyPlayerInfo::HeedSleeper()
{
    const auto boss = EnemyManager::Instance().Target.Value();
    if (std::exchange(_met, boss) != boss) _sleeper = boss ? boss->GetInChildren<Slumber>() : Ref<Slumber>();
    const bool isHushed = _sleeper && !_sleeper->IsAwake() && RunCoordinator::Instance().IsBossBattle.Value();
    if (std::exchange(_isHushed, isHushed) == isHushed) return;
    TellHowToFire();
    if (isHushed) Tell("スキルは、おこしちゃう！", 2.5f);
}

void MyPlayerInfo::ShowLock()
{
    const bool wasLocked =
        std::exchange(_isLocked, _player->GetStateManager().IsActionSkillLock(*_player->CurrentStatus().Value()));
    SkillLock->SetActive(_isLocked);
    if (_isLocked && !wasLocked) Tell(SkillRests, 2);
}

// When a boss comes, each time he changes his colour, and when the first shields of that colour stand there. Whose
// blows glance off is shown the others for as long as he goes on, and the strongest as soon as she is free.
void MyPlayerInfo::ShowWhoSuits()
{
    const float told = IsFirstRun() ? 4 : 2;  // there hands show it as well
    const auto boss = EnemyManager::Instance().Target.Value();
    const bool isFight = boss && RunCoordinator::Instance().IsBossBattle.Value() && !IsStunned(*boss);
    const auto now = isFight ? boss->GetAttribute() : Models::Attributes::Nothing;
    const bool isNew = std::exchange(_boss, now) != now;
    _hasSeenShields = _hasSeenShields && !isNew;
    const bool areFirst = isFight && !_hasSeenShields && !World::Current().FindAll<WeaknessPoint>(false).empty();
    _hasSeenShields = _hasSeenShields || areFirst;
    if (isNew || areFirst) _suitsFor = told;
    const auto& run = RunCoordinator::Instance();
    if (!run.IsPause.Value() && !run.IsStopMotion.Value()) _suitsFor -= Time().delta;
    const auto better = isFight ? BetterThanLeader(now, *_player) : Ref<Character>();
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
    show(Left, all.size() > 1 ? all.size() - 1 : 2);
}

// The faces have changed already, and glide from where they were: the answer comes with the touch.
void MyPlayerInfo::Turn(ChangeCharacterRequestResult result)
{
    using enum ChangeCharacterRequestResult;
    const char* const states[] = {"Player_LeftRotation", "Player_LeftRotation_Failure", "Player_RightRotation",
                                  "Player_RightRotation_Failure"};
    PlayerIconAnimator->Play(states[static_cast<std::size_t>(result)]);
    SoundPlayer::Instance().PlaySFX("se_character_common_action_switch_member");
    if (result == LeftSucceeded || result == RightSucceeded) _player->CurrentCharacter().PlayChangeCharacterVoice();
    if (!_player->IsCharacterChangeAllowed) Tell("交代は、" + WhenAllowed());
}

bool MyPlayerInfo::CanFire() const
{
    return _player->IsCharacterChangeAllowed && !_player->CurrentCharacter().IsSkillCoolTime();
}

void MyPlayerInfo::ShowPress(bool asksForSkill)
{
    const bool canFire = CanFire() && !_isLocked;
    constexpr float secondTap = 0.5f;
    PlayerIconAnimator->Play(canFire ? "Pressed" : "Refused", 1);
    _awaitsSecondTap = canFire && !asksForSkill && !_isHushed ? secondTap : 0;
    if (asksForSkill && _player->IsLifted() && !OwnUse(*_player).empty()) return Tell("両手が、ふさがってる！");
    if (canFire || _player->IsLifted() || !_player->CanControl()) return;
    if (_isLocked) return Tell(SkillRests);
    Tell("スキルは、" + (_player->IsCharacterChangeAllowed ? "まだ準備中。" : WhenAllowed()));
    _isRefused = true;
}

std::string MyPlayerInfo::UseOfLoad() const
{
    if (const auto use = OwnUse(*_player); !use.empty()) return use;
    // With buttons it flies off by itself, near what it is for.
    return RunCoordinator::Instance().Controls.IsOperationButtonMode() ? "はこび中" : "なげる";
}

// Who is told to fire it does so, also where nobody is.
bool MyPlayerInfo::IsSkillOfUse() const
{
    return RunCoordinator::Instance().IsBossBattle.Value() || _player->CurrentCharacter().ReachesWithSkill();
}

// When the shields are no longer new to him, and he has seen what red ground means: he can't try both at once.
void MyPlayerInfo::TellOfSkill()
{
    constexpr float told = 2.5f, rest = 0.8f;
    if (_hasToldOfSkill || !IsFirstRun() || KnowsSkillTaps()) return;
    if (RunCoordinator::Instance().IsBossBattle.Value() && WarningArea::IsUnderParty()) _skillIsToldIn = rest;
    if (!_skillIsToldIn || (*_skillIsToldIn -= Time().delta) > 0 || _callsFriend || !CanFire()) return;
    if (!HasLearned(InGameTutorialType::BossShield)) return;
    _hasToldOfSkill = true;
    Tell("2回タップで、スキル！", told);
}

// Whoever has touched the charged hero once waits for something to happen.
void MyPlayerInfo::AskForSecondTap()
{
    if (_awaitsSecondTap <= 0 || (_awaitsSecondTap -= Time().delta) > 0) return;
    Tell("もう1回、すばやく！");
}

void MyPlayerInfo::Tell(const std::string& words, float seconds)
{
    _isRefused = false;
    Word->SetText(words);
    _tells = seconds;
}

}
