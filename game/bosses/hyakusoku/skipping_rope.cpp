/*
 * Swings a rope round the hero on a clock that starts anew with each OnShow. OnUpdate adds to _age
 * and derives the rest from it: how far the turn has come, where the middle hangs and whether the
 * hero is in the air. When the last turn is through, or the wave has struck, it calls Pass a
 * single time, which hands out the gift or shows the tangle. The drawing methods only read what
 * OnUpdate left behind; the strike itself is the wave's.
 */
#include "game/bosses/hyakusoku/skipping_rope.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/app/engine.h"
#include "engine/render/drawings_ahead.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "game/bosses/actions/great_wave.h"
#include "game/player/player_controller.h"
#include "game/player/player_movement.h"
#include "game/run/run_coordinator.h"
#include "game/run/skill_gifts.h"

namespace Orvane {

FIELDS(SkippingRope, FeetTime, TurnTime, HoldTime, Twitch, Again, Rounds, Reach, Height, Width, Hands, Color, Thanks,
       Tangle, Wave, Charge)

namespace {

constexpr const char* Jump = "run/jump.svg";  // as on the button

}

void SkippingRope::OnShow()
{
    _age = 0;
    // What OnUpdate finds at age 0 while the rope still rises, so UntilFeet has an answer before
    // the first update.
    _moving = HoldTime - FeetTime;
    _hasPassed = _isOver = false;
    if (Thanks) Thanks->SetActive(false);
}

bool SkippingRope::IsAtFeet() const
{
    constexpr float moment = 0.04f;
    // Without Again only the first pass counts, whatever Rounds says. With FeetTime 1.5, Again 0.8
    // and Rounds 2 it is there at 1.5, 2.3 and 3.1.
    for (int turn = 0; turn <= (Again > 0 ? Rounds : 0); ++turn) {
        if (std::abs(_age - FeetTime - Again * static_cast<float>(turn)) <= moment) return true;
    }
    return false;
}

// Of those after the first. 0: none comes any more.
float SkippingRope::UntilNextTurn() const
{
    const float since = _age - FeetTime;
    // With Again 0 Lasts is 0 too, so fmod never gets a 0 to divide by. One second after the first
    // pass, with Again 0.8 and Rounds 2, 0.6 are left.
    return since > 0 && since < Lasts() ? Again - std::fmod(since, Again) : 0;
}

void SkippingRope::Pass()
{
    // A strike settles it: there is no gift then, even if he is in the air by now.
    if (Wave && Wave->HasStruck()) {
        if (!Tangle) return;
        ShowAtFeet(*Tangle);
        constexpr float holds = 0.8f;
        Timer(holds).Subscribe([tangle = Tangle](std::int64_t) { tangle->SetActive(false); }).AddTo(this);
        return;
    }
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!party || !_isOver) return;
    Own<SkillGifts>().Share(*party, Charge);
    if (Thanks) ShowAtFeet(*Thanks);
}

void SkippingRope::ShowAtFeet(Entity& thing) const
{
    const Vector3 at = RunCoordinator::Instance().MyPlayer()->Place().WorldPosition();
    thing.place.SetWorldPosition({at.x, 0, at.z});
    thing.SetActive(false);
    thing.SetActive(true);
}

// It comes down as if it were time, and is up again before it really falls. Who has leapt by then is down again in time
// to leap once more.
float SkippingRope::Twitching(float untilFall) const
{
    constexpr float back = 0.15f, rest = 0.4f;
    untilFall -= rest;
    // Counted back from the fall, with Twitch 0.3: it starts down 0.85 seconds before, is 0.3
    // along at 0.55 and up again at 0.4.
    if (untilFall <= 0 || untilFall >= Twitch + back) return 0;
    return untilFall > back ? Twitch + back - untilFall : Twitch * untilFall / back;
}

// It lies before or behind the hero as its middle does.
void SkippingRope::OnUpdate()
{
    _age += Time().delta;
    constexpr float thick = 0.12f;  // seconds in which it may still strike
    constexpr float gone = 0.05f;   // and until one sees that it hasn't
    const auto party = RunCoordinator::Instance().MyPlayer();
    // Frozen from the last pass on, so whoever lands in the short time before Pass runs still
    // counts as over it.
    if (_age < FeetTime + Lasts()) _isOver = party && !party->IsGrounded();
    const bool isCaught = _age >= FeetTime - thick && Wave && Wave->HasStruck();
    // The exchange has to stand last: it is reached only when the time has come, and then lets
    // Pass through once.
    if ((isCaught || _age >= FeetTime + Lasts() + thick) && !std::exchange(_hasPassed, true)) Pass();
    const float top = -TurnTime / 2, left = _age - FeetTime;
    // With FeetTime 3, TurnTime 2 and HoldTime 1 it starts at -2, is up at -1 after one second,
    // waits there for another, and then falls in step with the clock.
    _moving = left >= top ? left : std::min(top + Twitching(top - left), left + HoldTime);
    const bool isAgain = left > 0 && left < Lasts();
    // Between the first pass and the last a turn takes Again seconds instead of TurnTime. Both
    // changes of pace fall on whole turns, so the middle doesn't jump.
    const float turns = isAgain ? left / Again : (left > 0 ? left - Lasts() : _moving) / TurnTime;
    const float turn = 2 * std::numbers::pi_v<float> * turns;
    _isComing = left >= top - HoldTime && left <= Lasts() + thick + gone;
    const float feet = party ? party->Place().WorldPosition().z : 0;
    // Whole turns are at the feet, half ones at full Height. A quarter before the feet the sine is
    // -1, which puts the middle Reach ahead; a quarter after, as far behind.
    _middle = {0, Height / 2 * (1 - std::cos(turn)), feet - Reach * std::sin(turn)};
    Place().SetWorldPosition({0, 0, _middle.z});
}

// Over his head, where one looks then.
void SkippingRope::DrawAbove(Scenery& scenery)
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (UntilNextTurn() <= 0 || !party || !party->Movement().CanJump()) return;
    constexpr float over = 3.2f, size = 0.85f;
    scenery.Picture(Jump, party->Place().WorldPosition() + Vector3::Up * over,
                    {.size = size, .pivot = {0.5f, 0.5f}, .glows = true});
}

void SkippingRope::MakeDrawings() const
{
    if (Again > 0) DrawingsAhead::Current().Picture(Jump);
}

// The next turn, if there is one, is another rope's.
void SkippingRope::Draw(Scenery& scenery)
{
    if (_age > FeetTime + Lasts() + 0.3f * TurnTime) return;
    constexpr int parts = 24;
    constexpr float thick = 0.34f, rim = 0.08f, steep = 7;
    const Vector3 holder = ShownPlace(*Self().Parent());
    constexpr auto outline = engine::Color::FromBytes(0x22, 0x30, 0x4F);
    const float ground = scenery.GroundBelow({0, 0, 0}).value_or(0);
    Ink ink;
    const auto draw = [&](float width, engine::Color color) {
        Ink::Point points[parts + 1];
        for (int i = 0; i <= parts; ++i) {
            // 0 at the hands and almost 1 everywhere else: halfway out it is still 0.99, so the
            // rope is level over the lanes and bends only near its ends.
            const float side = 2.0f * static_cast<float>(i) / parts - 1, hang = 1 - std::pow(std::abs(side), steep);
            const Vector3 hand{holder.x + side * std::lerp(Hands.x, Width, hang), Hands.y, holder.z + Hands.z};
            const Vector3 at{hand.x, ground + std::lerp(hand.y, _middle.y + 0.1f, hang),
                             std::lerp(hand.z, _middle.z, hang)};
            const auto spot = scenery.Eye()(at);
            points[i] = {spot.at, width * spot.scale, color};
        }
        ink.Line(points);
    };
    if (_isComing) {
        // The wider line goes first, so that 0.08 of it shows on either side of the coloured one.
        draw(thick + rim, outline);
        draw(thick - rim, Color);
    } else {  // on its way up it does nobody any harm
        draw(rim, Color.WithAlpha(0.6f));
    }
    ink.DrawTo(scenery.Paper());
}

}
