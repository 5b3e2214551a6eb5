/*
 * Shows who took part and counts up the team's sum, while the heroes on the course are put back in
 * order. Play fills the picture and leaves the rejoicing and the count to timers. The course
 * methods are steps that the caller times: FinishRoundPlayer narrows the heroes until they are
 * hidden, ResetLaneRushEnd moves them to their lanes, and CloseFinishDirector gives back width and
 * visibility, so it has to follow a turn.
 */
#include "game/ingame/rush/boss_rush_finish_direction.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/ui/label.h"
#include "framework/rx/alarm.h"
#include "game/ingame/rush/rush_hero.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(BossRushFinishDirection, Heroes, Caption, TotalDamageText, Sound, Animator, CountUpTime, WinAnimationTime)

namespace {

constexpr float Gone = 0.02f;  // of their width

RunCoordinator& Run() { return RunCoordinator::Instance(); }

// Drops empty entries, so that the size of the result tells whether somebody plays alone. Remote
// players keep their order behind the local one.
std::vector<Ref<PlayerController>> MineFirst()
{
    std::vector<Ref<PlayerController>> all;
    for (const auto& player : Run().Players()) {
        if (player) all.insert(player->IsRemote() ? all.end() : all.begin(), player);
    }
    return all;
}

}

void BossRushFinishDirection::Play(const std::string& caption, const std::string& sound, Sum sum)
{
    Self().SetActive(true);
    Sound->SetText(sound);
    Caption->SetText(caption);
    TotalDamageText->SetText("0");
    const auto players = MineFirst();
    const bool isAlone = players.size() == 1;
    // Whoever is alone fills the places with his own characters, a team with one hero for each
    // player. Places beyond the count are switched off, and heroes beyond the places aren't shown.
    const std::size_t count = isAlone ? players.front()->AllCharacter().size() : players.size();
    for (std::size_t i = 0; i < Heroes.size(); ++i) {
        const auto& hero = Heroes[i];
        hero->SetActive(i < count);
        if (i >= count) continue;
        isAlone ? hero->Show(*players.front(), *players.front()->AllCharacter()[i]) : hero->Show(*players[i]);
        hero->Play("launch_home");
        Alarm::Timer(WinAnimationTime).Subscribe([hero](std::int64_t) { hero->Play("ResultUI_Win"); }).AddTo(this);
    }
    Animator->Play(sum.isLast ? "BossRushLast" : "BossRushFinish");
    Animator->Refresh();
    Run().PlaySFX("SE_Ingame_Rush_Character_Reverse");
    // The same time is both delay and duration: at 0.22 the count begins 0.22 s after Play and
    // reaches the sum at 0.44 s.
    Alarm::Timer(CountUpTime).Subscribe([this, sum](std::int64_t) { CountUp(sum); }).AddTo(this);
}

void BossRushFinishDirection::CountUp(Sum sum)
{
    Count<int>(this, 0, sum.now, CountUpTime, [this](int now) { TotalDamageText->SetText(Format("{0:#,0}", now)); });
}

// ---- On the course ----

void BossRushFinishDirection::FinishRoundPlayer(float speed)
{
    // At speed 3 the turn takes a third of a second. The width stops at Gone instead of zero, and
    // there the hero is hidden. Players are fetched anew at each step, so one who has left is
    // passed over.
    _turn = Count<float>(this, 1, 0, 1 / speed, [](float width) {
        for (const auto& player : Run().Players()) {
            if (!player) continue;
            player->CurrentCharacter().Place().scale.x = std::max(width, Gone);
            player->SetVisible(width > Gone);
        }
    });
}

void BossRushFinishDirection::ResetLaneRushEnd() const
{
    auto& run = Run();
    const auto mine = run.MyPlayer();
    if (!mine) return;
    // Several stand side by side. Who is alone finds himself where he was.
    const auto laneOf = [isAlone = MineFirst().size() == 1](const PlayerController& player) {
        return isAlone ? player.CurrentLaneIndex() : player.MemberIndex();
    };
    run.Events.ForceLaneChangeEvent.OnNext(laneOf(*mine));
    for (const auto& player : run.Players()) {
        if (!player) continue;
        player->ForceChangeLaneRushFinish(laneOf(*player));
        player->LaneMovement().ForceMove(run.BasePosition() + run.MoveLimitForward());
        player->ForceMoveTransform();
        player->CurrentCharacter().Place().position = {};
    }
}

void BossRushFinishDirection::CloseFinishDirector()
{
    // The turn is stopped first, or its next step would narrow the heroes again after their scale
    // is restored.
    if (_turn) _turn->Kill();
    Self().SetActive(false);
    for (const auto& player : Run().Players()) {
        if (!player) continue;
        player->CurrentCharacter().Place().scale = {1, 1, 1};
        player->SetVisible(true);
    }
}

}
