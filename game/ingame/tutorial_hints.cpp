/*
 * Decides anew in every late update which gestures the hands make, then puts the hands at their
 * places on the screen. A lesson that is shown has the first say; without one, or where it hands
 * over, the fight decides: first a leap, then red ground, then the way to a shield. Arrows hang in
 * the world and go their own way: those at enemies come and go with a lesson, the one at the
 * shield is looked after in every late update. Follow must come before Show, which asks the party
 * who leads.
 */
#include "game/ingame/tutorial_hints.h"

#include <algorithm>
#include <utility>

#include "engine/animation/animator.h"
#include "engine/rx/time.h"
#include "engine/scenery/camera_rig.h"
#include "engine/ui/rectangle.h"
#include "framework/assets/template_factory.h"
#include "game/bosses/glancing_blows.h"
#include "game/bosses/weakness_point.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/ingame/next_step.h"
#include "game/ingame/ring_words.h"
#include "game/ingame/tutorial_words.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/character.h"
#include "game/player/leap_guide.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/run/warning_area.h"

namespace Orvane {

FIELDS(TutorialHints, Hands, JumpTapPoint, TopCharaTapPoint, BottomCharaTapPoint, PlayerFollower, PlayerFollowerLeft,
       PlayerFollowerRight, PlayerFollowerLittleRight, EnemyArrowTemplate, ShieldArrowTemplate)

namespace {

constexpr float Sight = 0.9f;  // seconds before a wave comes: so quick and slow thumbs are in time

// An anchored position counts within the rectangle above, so the screen's point is first brought
// into that one's space.
void Put(Rectangle& one, Vector2 screenPoint) { one.SetAnchoredPosition(one.Above()->ToLocal(screenPoint)); }

}

void TutorialHints::Follow(PlayerController& party)
{
    _party = &party;
    _ringWords = World::Current().Find<RingWords>();
    Get<TutorialWords>()->Follow(party);
}

void TutorialHints::Show(InGameTutorialType lesson)
{
    // Also forgets the last gestures, so that a lesson shown again starts its hands from the
    // beginning.
    Hide();
    _lesson = lesson;
    _isShown = true;
    _shownSince = Time().game;
    // Kept to see when he changes: as soon as another leads, ShowsFriends is over.
    _leader = _party->CurrentCharacterIndex().Value();
    if (lesson == InGameTutorialType::Attack) PointAtEnemies();
}

void TutorialHints::LeadToShields(bool leads)
{
    _leadsToShields = leads;
    Get<TutorialWords>()->LeadToShields(leads);
}

// Holds back only the hands that lead to shields; those for a leap or off red ground still come. A
// later call replaces the time, even with an earlier one.
void TutorialHints::RestFor(double seconds) { _restsUntil = Time().game + seconds; }

void TutorialHints::Hide()
{
    // The lesson itself stays in its field, so it counts only together with this flag. Hands may
    // be back in the next late update, if the fight wants them.
    _isShown = false;
    Make({});
    // An arrow may be gone before this, with the figure it hangs on.
    for (const auto& arrow : std::exchange(_enemyArrows, {})) {
        if (arrow) arrow->Destroy();
    }
}

// ---- Hands ----

std::vector<TutorialHints::Gesture> TutorialHints::Wanted()
{
    if (!_isShown) return NextInFight();
    switch (_lesson) {
        using enum InGameTutorialType;
        // Lanes go from 0 to 3. In lane 0 only the right is free, in lane 3 only the left; from 1
        // and 2 it falls through to both hands.
        case LaneChange: {
            constexpr int last = 3;
            const int lane = _party->CurrentLaneIndex();
            if (lane == 0) return {{"IntervalRight", PlayerFollowerRight}};
            if (lane == last) return {{"IntervalLeft", PlayerFollowerLeft}};
            [[fallthrough]];
        }
        case Attack:
            return {{"IntervalLeft", PlayerFollowerLeft}, {"IntervalRight", PlayerFollowerRight}};
        case Jump:
        case Jump2:
            if (!IsTimeToLeap()) return {};
            return {{_lesson == Jump ? "Tap" : "DoubleTap", JumpTapPoint}};
        // Without a step to take, as when no shield is found, the hand still shows the dash.
        case BossDash:
            return Towards(WayToShield(*_party).Next.value_or(Direction::Up));
        case BossBrake:  // when it is time for it
            return WarningArea::IsUnderParty() ? NextInFight() : std::vector<Gesture>();
        case BossShield:
            return ShowsFriends() ? std::vector{AtFriend()} : NextInFight();
        default:
            return {};
    }
}

// At any time, unless something comes that wants the right one.
bool TutorialHints::IsTimeToLeap() const
{
    // Without a ring there is nothing to wait for; with one, only its right moment counts.
    const auto guide = _party->Get<LeapGuide>();
    return !guide || !guide->IsShown() || guide->IsNow();
}

// Until he has tried it.
bool TutorialHints::ShowsFriends() const
{
    return _isShown && _pointsAtFriends && _lesson == InGameTutorialType::BossShield &&
           _party->CurrentCharacterIndex().Value() == _leader;
}

// First at whoever is strong here.
TutorialHints::Gesture TutorialHints::AtFriend()
{
    const auto boss = EnemyManager::Instance().Target.Value();
    const auto& all = _party->AllCharacter();
    // The next in order, round to the first: of three, leader 2 gives (2 + 1) % 3 = 0. The two
    // limits keep a negative leader and an empty party from spoiling the index.
    const auto next = (static_cast<std::size_t>(std::max(_leader, 0)) + 1) % std::max<std::size_t>(all.size(), 1);
    const bool isNextStrong = boss && next < all.size() && BestAgainst(boss->GetAttribute(), *_party) == all[next];
    const bool isFirst = Time().game - _shownSince < TimeOfAFriend;
    // The top point stands for the next in order. If he is strong, it is top for 1.5 seconds and
    // then bottom; otherwise, or without a boss, bottom comes first and then top.
    return {"Tap", isFirst == isNextStrong ? TopCharaTapPoint : BottomCharaTapPoint};
}

// Over a wave or out of red ground, and then on to the shields.
std::vector<TutorialHints::Gesture> TutorialHints::NextInFight()
{
    if (!_party || !_party->CanControl()) return {};
    // While a leap is due, no other hand may distract from it, even when it is too early for the
    // tap: with 1.2 seconds left none is shown, with 0.8 the tap is, if the party is on the
    // ground.
    if (const auto left = WarningArea::UntilLeap()) {
        const bool isTime = *left < Sight && _party->IsGrounded() && IsTimeToLeap();  // as the ring has it
        return isTime ? std::vector<Gesture>{{"Tap", JumpTapPoint}} : std::vector<Gesture>();
    }
    // On red ground no hand leads to a shield, even if none may lead off it.
    if (WarningArea::IsUnderParty()) return Towards(_leadsOffRed ? StepOffRed(*_party) : std::nullopt);
    const bool isOtherSaid = _ringWords && _ringWords->AreSaid();
    const bool leads = _leadsToShields && Time().game > _restsUntil && !isOtherSaid;
    return Towards(leads && !WarningArea::IsAtParty() ? WayToShield(*_party).Next : std::nullopt);
}

std::vector<TutorialHints::Gesture> TutorialHints::Towards(std::optional<Direction> way)
{
    // The last check for each direction: better no hand than one that sends the party into red.
    if (!way || LeadsIntoRed(*_party, *way)) return {};
    switch (*way) {
        case Direction::Left:
            return {{"Left", PlayerFollowerLeft}};
        case Direction::Right:
            return {{"Right", PlayerFollowerRight}};
        case Direction::Up:
            return {{"Up", PlayerFollowerLittleRight}};
        case Direction::Down:
            return {{"Down", PlayerFollowerLittleRight}};
    }
    return {};
}

void TutorialHints::Make(const std::vector<Gesture>& gestures)
{
    // Called in every late update, so without this the animations would start over each time and
    // never get on. The place counts too: the same gesture elsewhere is a new one.
    if (gestures == _gestures) return;
    _gestures = gestures;
    // Hands without a gesture are put away. Wanted gives two gestures at most, so there must be
    // two hands.
    for (std::size_t i = 0; i < Hands.size(); ++i) {
        const bool isUsed = i < gestures.size();
        Hands[i]->Self().SetActive(isUsed);
        if (isUsed) Hands[i]->Play(gestures[i].state);
    }
}

void TutorialHints::OnLateUpdate()
{
    Make(Wanted());
    PointAtShield();
    const auto eye = CameraBrain::Main();
    if (_gestures.empty() || !_party || !eye) return;
    const Vector3 party = eye->ToScreen(_party->Place().WorldPosition());
    // Behind the eye the point would be of no use, so the follower stays where it was. It has to
    // move before the loop, as places beside the party hang on it.
    if (party.z > 0) Put(*PlayerFollower, {party.x, party.y});
    for (std::size_t i = 0; i < _gestures.size(); ++i) {
        Put(*Hands[i]->Get<Rectangle>(), _gestures[i].at->ToScreen({}));
    }
}

// ---- Arrows ----

void TutorialHints::PointAtEnemies()
{
    for (const auto& enemy : EnemyManager::Instance().EnemyList()) {
        // Only enemies who are there when the lesson begins get an arrow, and of those only the
        // ones with a figure to carry it.
        const auto figure = enemy->MotionController();
        if (!figure) continue;
        _enemyArrows.push_back(&TemplateFactory::Clone(*EnemyArrowTemplate, {.parent = &figure->Self()}));
    }
}

void TutorialHints::PointAtShield()
{
    const auto shield =
        _leadsToShields && _party && !ShowsFriends() ? WayToShield(*_party).Shield : Ref<WeaknessPoint>();
    const auto* place = shield ? &shield->Self() : nullptr;
    // Its parent tells which shield the arrow is for. If that is no longer the wanted one, or none
    // is wanted, it goes; a new one is made only once the reference is empty.
    if (_shieldArrow && _shieldArrow->Parent() != place) _shieldArrow->Destroy();
    if (shield && !_shieldArrow) {
        _shieldArrow = &TemplateFactory::Clone(*ShieldArrowTemplate, {.parent = &shield->Self()});
    }
}

}
