/*
 * Puts a boss's mission into a sentence and shows it in three stages. When the mission is decided,
 * sentence and level are stored; the panel tells them as the boss is announced, the running line
 * repeats the sentence during the fight, and the result brings up one of two signs. The sentence
 * has to be decided before either display opens, since both read the stored text.
 */
#include "game/ingame/treasure_hunter_mission_text.h"

#include "engine/animation/animator.h"
#include "engine/rx/time.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "framework/core/strings.h"
#include "framework/rx/alarm.h"
#include "game/data/models/event.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(BossMissionPanel, Words, Stars, AnimTime, ReadingTime)
FIELDS(BonusStageMissionInBattle, BeforeBossBattle, Line, MissionTexts, ClearUI, FailedUI, ClearUIAnimator, MoveSpeed)

namespace {

constexpr std::size_t Longest_Still = 20;  // UTF-16 units
constexpr float Gap = 100;

}

void BonusStageMissionInBattle::Initialize(RunCoordinator& run)
{
    auto& mission = run.BossMission;
    mission.OnDecided.Subscribe([this, &run](Unit) { Decide(run); }).AddTo(this);
    mission.OnBattleStarted.Subscribe([this](Unit) { OpenMissionInBattle(); }).AddTo(this);
    run.IsShowBossStartUI().IsTrue().Subscribe([this](bool) { OpenMissionBeforeBattle(); }).AddTo(this);
    // Once the boss fight is off, an empty text hides the line.
    run.IsBossBattle.IsFalse().Subscribe([this](bool) { SetText(""); }).AddTo(this);
    mission.Result()
        .Subscribe([this](BonusStageMissionResultType result) {
            if (result == BonusStageMissionResultType::Success) MissionClear();
            if (result == BonusStageMissionResultType::Failed) MissionFailed();
        })
        .AddTo(this);
}

void BonusStageMissionInBattle::Decide(const RunCoordinator& run)
{
    const auto mission = run.BossMission.Mission();
    // The condition on time comes first, as its text ends in a comma and leads into the main one:
    // 30カウント以内に、ボスのHPを50％以上削る.
    _sentence = GetSubBossMissionText(mission->SubWinCondition, mission->SubConditionValue) +
                GetBossMissionText(mission->WinCondition, mission->ConditionValue);
    _level = mission->Level;
}

std::string BonusStageMissionInBattle::GetSubBossMissionText(TreasureHunterSubMission mission, int value)
{
    return mission == TreasureHunterSubMission::TimerCount ? std::to_string(value) + "カウント以内に、" : "";
}

std::string BonusStageMissionInBattle::GetBossMissionText(TreasureHunterMission mission, int value)
{
    const auto number = std::to_string(value);
    switch (mission) {
        case TreasureHunterMission::SpecifiedBossHP:
            return "ボスのHPを" + number + "％以上削る";
        case TreasureHunterMission::SpecifiedMyHP:
            return "自チームのHPを" + number + "％以上で勝利する";
        case TreasureHunterMission::DamageRush:
            return "ラッシュで" + number + "以上のダメージを与える";
    }
    return "";
}

// ---- What one sees ----

void BonusStageMissionInBattle::OpenMissionBeforeBattle()
{
    // Without a decided mission there is no sentence, and the panel stays away.
    if (!_sentence.empty()) BeforeBossBattle->Tell(_sentence, _level).Subscribe().AddTo(this);
}

Flow<Unit> BossMissionPanel::Tell(std::string sentence, int level)
{
    Words->SetText(sentence);
    // Level 2 lights the first two stars; a level above their number lights them all.
    for (std::size_t i = 0; i < Stars.size(); ++i) Stars[i]->SetActive(static_cast<int>(i) < level);
    // Words and stars are set while the panel waits, so it comes up complete.
    co_await Alarm::Timer(AnimTime);
    SetActive(true);
    co_await Alarm::Timer(ReadingTime);
    SetActive(false);
}

void BonusStageMissionInBattle::OpenMissionInBattle() { SetText(_sentence); }

void BonusStageMissionInBattle::MissionClear()
{
    ClearUI->SetActive(true);
    ClearUIAnimator->Play("BonusMissionComplete");
}

void BonusStageMissionInBattle::MissionFailed()
{
    FailedUI->SetActive(true);
    // A missed mission takes its line away, while a met one leaves it running beside the sign.
    SetText("");
}

// A long line runs to the left for ever: its copy follows, and takes its place.
void BonusStageMissionInBattle::SetText(const std::string& text)
{
    Line->SetActive(!text.empty());
    for (const auto& copy : MissionTexts) copy->SetText(text);
    // Counted in UTF-16 units, as a kana takes three bytes in UTF-8 but one unit here. 20 units
    // stand still, 21 run.
    const bool isLong = Utf16Length(text) > Longest_Still;
    // Measured after the copies have their new text, or the width would be the old one's.
    _length = isLong ? MissionTexts.front()->TextSize().x + Gap : 0;
    _at = 0;
    MissionTexts.back()->Self().SetActive(isLong);
}

void BonusStageMissionInBattle::OnUpdate()
{
    if (_length == 0) return;
    _at += MoveSpeed * Time().delta;
    // A text 500 wide gives a length of 600. When the first copy reaches -600 the second stands at
    // 0, so adding 600 puts the first exactly there and no jump is seen. This relies on a speed
    // below zero.
    if (_at <= -_length) _at += _length;
    for (std::size_t i = 0; i < MissionTexts.size(); ++i) {
        MissionTexts[i]->Self().Get<Rectangle>()->SetAnchoredPosition({_at + _length * static_cast<float>(i), 0});
    }
}

}
