/*
 * Puts short lines into the world beside the party or an enemy. Dashes and hits come as events of
 * the run; enemies and leaps are looked for in every late update, which does nothing until Follow
 * has set the party. The party's lines share one text and one timer, so a new line replaces the
 * last and has its full time. An enemy's word is a text of its own and hangs on his figure.
 */
#include "game/ingame/tutorial_words.h"

#include <utility>

#include "engine/rx/time.h"
#include "engine/scenery/world_text.h"
#include "framework/assets/template_factory.h"
#include "game/bosses/weakness_point.h"
#include "game/data/models/enemy.h"
#include "game/enemies/enemy_controller.h"
#include "game/ingame/learned_lessons.h"
#include "game/ingame/next_step.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/leap_guide.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(TutorialWords, EnemyWordTemplate, WordTemplate)

void TutorialWords::Follow(PlayerController& party)
{
    _party = &party;
    // Each call of Follow subscribes anew, so a second one would answer each hit twice.
    RunCoordinator::Instance().Events.DashStartEvent.Subscribe([this](Unit) { TellWhereToDash(); }).AddTo(this);
    RunCoordinator::Instance()
        .Events.DamageEvent
        .Filter([](const InGameEvents::DamageEventParam& hit) {
            // The check for more than 0 also keeps out what Forgive sends through the same stream,
            // or it would forgive its own gift.
            return hit.Damage > 0 && !RunCoordinator::Instance().IsBossBattle.Value();
        })
        .Subscribe([this](const InGameEvents::DamageEventParam& hit) { Forgive(hit.Damage); })
        .AddTo(this);
    // Then the list stays empty and no enemy gets a word; the other lines still come.
    if (HasLearned(InGameTutorialType::Attack)) return;
    _toTellOf = {{"EMY7001001", {"走って、ポカッ！", 2}}, {"EMY7002001", {"トゲトゲは、よけて！", 2}}};
}

void TutorialWords::OnLateUpdate()
{
    if (!_party) return;
    TellOfEnemy();
    TellOfRing();
    // Last, so that texts made just above are already in place in this frame.
    KeepInView();
}

// He runs against his limit, and wonders why nothing breaks.
void TutorialWords::TellWhereToDash()
{
    const bool isOnWay = !RunCoordinator::Instance().IsBossBattle.Value();
    // The flag is only touched on the way, so a dash before a boss doesn't use up the line.
    if (isOnWay && !std::exchange(_hasDashed, true)) Say("上へスワイプで、ダッシュ！");
    if (!_leadsToShields || _party->CurrentLineIndex() < 1) return;
    const auto way = WayToShield(*_party);
    if (!way.Shield) return Say("いまは、とどかない。");
    if (way.Next == InGameEvents::InputDirection::Left) Say("シールドは、左！");
    if (way.Next == InGameEvents::InputDirection::Right) Say("シールドは、右！");
}

// Whoever taps at clouds reads on the first ones that it takes no tap.
void TutorialWords::TellOfEnemy()
{
    constexpr float readable = 22;
    const auto next = _party->CanControl() ? MeetsSoon(readable) : Ref<EnemyController>();
    // Only a change of the next enemy counts; otherwise one meeting would use up all the times
    // within a few frames.
    if (next == _told) return;
    _told = next;
    if (_enemyWord) _enemyWord->Self().Destroy();
    const auto figure = next ? next->MotionController() : Ref<MotionControllerBase>();
    const auto word = figure ? _toTellOf.find(next->Emy()->ID) : _toTellOf.end();
    // With 2 times, the first two meetings show the word and the third finds 0. An enemy without a
    // figure uses up none.
    if (word == _toTellOf.end() || word->second.times-- <= 0) return;
    _enemyWord = TemplateFactory::Clone(*EnemyWordTemplate, {.parent = &figure->Self()}).Get<WorldText>();
    _enemyWord->Text = word->second.words;
}

// A ring that closes could as well mean danger.
void TutorialWords::TellOfRing()
{
    const auto guide = _party->Get<LeapGuide>();
    const bool closes = guide && guide->IsShown(), isToLeap = WarningArea::UntilLeap().has_value();
    const bool wasToLeap = std::exchange(_isToLeap, isToLeap);
    if (isToLeap && !wasToLeap && !closes) Say("これは、とびこえる！");  // no step leads off it
    // The first three rings are explained; after those, only rings for a leap over red ground.
    if (closes && !_ringCloses && (_ringsToTellOf > 0 || WarningArea::UntilLeap())) {
        --_ringsToTellOf;
        Say("輪がとじたら、ジャンプ！");
    } else if (!closes && _ringCloses && _word) {
        // The leap is over or missed, so the line goes before its time is up.
        _word->Self().SetActive(false);
    }
    _ringCloses = closes;
}

// Whoever has only just been told of it shall try it without paying for that.
void TutorialWords::Forgive(int damage)
{
    constexpr double felt = 0.7;
    if (_toForgive <= 0) return;
    // Counted when hit, not when given back, so quick hits can't get more than three returns.
    --_toForgive;
    Timer(felt)
        .Subscribe([this, damage](std::int64_t) {
            auto& run = RunCoordinator::Instance();
            if (run.IsGameOver()) return;
            // Goes back as negative damage: a hit of 30 is followed by one of -30.
            run.Events.DamageEvent.OnNext({_party.Get(), -damage, false});
            Say("いまのは、なし！");
        })
        .AddTo(this);
}

// At the road's edge a line would reach beyond the screen.
void TutorialWords::KeepInView() const
{
    constexpr float inwards = 0.55f;
    for (const auto& word : {_word, _enemyWord}) {
        // Moves the text against its parent's offset, towards the middle at 0: with an unscaled
        // parent at x = 2 it gets -1.1 and stands at 0.9.
        if (word) word->Place().position.x = -inwards * word->Self().Parent()->place.WorldPosition().x;
    }
}

void TutorialWords::Say(const std::string& words)
{
    constexpr double shown = 1.6;
    if (!_word) _word = TemplateFactory::Clone(*WordTemplate, {.parent = &_party->Self()}).Get<WorldText>();
    KeepInView();
    _word->Text = words;
    _word->Self().SetActive(true);
    // Replaces the last line's timer, which would otherwise hide the new line too early.
    _wordEnds = Timer(shown).Subscribe([word = _word](std::int64_t) {
        if (word) word->Self().SetActive(false);
    });
}

}
