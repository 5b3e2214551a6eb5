#include "game/ingame/ring_words.h"

#include <utility>

#include "engine/object/world.h"
#include "engine/rx/time.h"
#include "engine/ui/label.h"
#include "game/bosses/gorobe/slumber.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/ingame/learned_lessons.h"
#include "game/ingame/my_player_info.h"
#include "game/player/liftable.h"
#include "game/player/lifter.h"
#include "game/player/player_controller.h"
#include "game/run/first_run.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(RingWords, Ring, Word, SkillLogo, ThrowLogo)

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

}

void RingWords::Follow(PlayerController& player)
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
}

void RingWords::OnUpdate()
{
    if (!_player) return;
    TellUseOfLoad();
    TellLock();
    TellOfSleeper();
    TellOfSkill();
    AskForSecondTap();
    if (_isRefused && Ring->CanFire()) _isRefused = false, _tells = 0;  // what it said is true no more
    _tells -= Time().delta;
    Word->Self().SetActive(_tells > 0);
}

// ---- What the player asks for ----

void RingWords::AnswerPress(bool canFire, bool asksForSkill)
{
    constexpr float secondTap = 0.5f;
    _awaitsSecondTap = canFire && !asksForSkill && !_isHushed ? secondTap : 0;
    if (asksForSkill && _player->IsLifted() && !OwnUse(*_player).empty()) return Tell("両手が、ふさがってる！");
    if (canFire || _player->IsLifted() || !_player->CanControl()) return;
    if (Ring->IsLocked()) return Tell(SkillRests);
    Tell("スキルは、" + (_player->IsCharacterChangeAllowed ? "まだ準備中。" : WhenAllowed()));
    _isRefused = true;
}

void RingWords::AnswerChange()
{
    if (!_player->IsCharacterChangeAllowed) Tell("交代は、" + WhenAllowed());
}

// Whoever has touched the charged hero once waits for something to happen.
void RingWords::AskForSecondTap()
{
    if (_awaitsSecondTap <= 0 || (_awaitsSecondTap -= Time().delta) > 0) return;
    Tell("もう1回、すばやく！");
}

// ---- What has changed ----

void RingWords::TellHowToFire() const
{
    SkillLogo->SetText(_isHushed ? "しーっ" : KnowsSkillTaps() ? "スキル" : "2回タップ");
}

void RingWords::TellUseOfLoad()
{
    if (std::exchange(_wasLifted, _player->IsLifted()) || !_wasLifted) return;
    const auto own = OwnUse(*_player);
    // With buttons it flies off by itself, near what it is for.
    const auto* usual = RunCoordinator::Instance().Controls.IsOperationButtonMode() ? "はこび中" : "なげる";
    ThrowLogo->SetText(own.empty() ? usual : own);
}

void RingWords::TellLock()
{
    if (!std::exchange(_wasLocked, Ring->IsLocked()) && _wasLocked) Tell(SkillRests, 2);
}

// A skill would wake whoever sleeps on the boss, and cost one something: nothing invites to that.
void RingWords::TellOfSleeper()
{
    const auto boss = EnemyManager::Instance().Target.Value();
    if (std::exchange(_met, boss) != boss) _sleeper = boss ? boss->GetInChildren<Slumber>() : Ref<Slumber>();
    const bool isHushed = _sleeper && !_sleeper->IsAwake() && RunCoordinator::Instance().IsBossBattle.Value();
    if (std::exchange(_isHushed, isHushed) == isHushed) return;
    TellHowToFire();
    if (isHushed) Tell("スキルは、おこしちゃう！", 2.5f);
}

// When the shields are no longer new to him, and he has seen what red ground means: he can't try both at once.
void RingWords::TellOfSkill()
{
    constexpr float told = 2.5f, rest = 0.8f;
    if (_hasToldOfSkill || !IsFirstRun() || KnowsSkillTaps()) return;
    if (RunCoordinator::Instance().IsBossBattle.Value() && WarningArea::IsUnderParty()) _skillIsToldIn = rest;
    if (!_skillIsToldIn || (*_skillIsToldIn -= Time().delta) > 0 || Ring->CallsFriend() || !Ring->CanFire()) return;
    if (!HasLearned(InGameTutorialType::BossShield)) return;
    _hasToldOfSkill = true;
    Tell("2回タップで、スキル！", told);
}

void RingWords::Tell(const std::string& words, float seconds)
{
    _isRefused = false;
    Word->SetText(words);
    _tells = seconds;
}

}
