/*
 * Shows an amount as a row of pieces that empties from the last to the first, and lets the rest
 * fall towards the party. ShowLeft sets the whole picture from the amount and the share of time
 * gone, while ShowBlow and ShowGone add an effect at one piece. Fall moves the pieces in the world
 * and keeps their starting places in _fallen; Hide puts them back, so it has to come before the
 * next round.
 */
#include "game/bosses/actions/brew_pieces.h"

#include <cmath>

#include "engine/animation/ease.h"
#include "engine/core/numbers.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/effect_manager.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(BrewPieces, Pieces, Gone, EachGone, Freed, Grown, Sinks, FallTime)

// They come one after another and grow, and sway more and more. The one that is struck gives way with each blow.
void BrewPieces::ShowLeft(float left, float share, float seconds) const
{
    // Rounded up, so a lane is free only when its piece is gone entirely: 2.3 left still counts as
    // 3.
    ShowFree(static_cast<int>(std::ceil(left)));
    constexpr float coming = 0.15f, weak = 0.5f, sways = 14, quick = 22;
    const auto& pieces = Pieces->Children();
    if (Sinks > 0) {
        for (const auto& all : {Pieces, EachGone})
            if (all) all->place.position.y = -Sinks * share;
    }
    // The squared share is in both the width and the phase, so the swing gets wider and faster
    // towards the end.
    const float sway = sways * share * share * std::sin(quick * share * share * seconds);
    for (std::size_t i = 0; i < pieces.size(); ++i) {
        const auto place = static_cast<float>(i);
        // With 2.4 left, pieces 0 and 1 are whole, piece 2 is 0.4 and so drawn at 0.7 of full
        // size, and piece 3 is hidden.
        const float whole = Clamp01(left - place);
        const float size = Lerp(1.0f, Grown, share * share) * Lerp(weak, 1.0f, whole);
        // The pieces appear in turn: of six, the last comes at a share of 0.125.
        pieces[i]->SetActive(whole > 0 && share * static_cast<float>(pieces.size()) >= coming * place);
        pieces[i]->place.scale = {size, size, size};
        pieces[i]->place.rotation = Quaternion::Euler(0, 0, i % 2 == 0 ? sway : -sway);
    }
}

void BrewPieces::ShowFree(int left) const
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!Freed || !party) return;
    const Vector3 feet = party->Place().WorldPosition();
    for (int lane = 0; auto* ground : Freed->Children()) {
        ground->place.SetWorldPosition({MiddleOfLane(lane), feet.y, feet.z});
        ground->SetActive(lane++ >= left);
    }
}

// One strikes below, and sees above what it does.
void BrewPieces::ShowBlow(int piece) const
{
    EffectManager::Instance().PlayHitEffect(Pieces->Children()[static_cast<std::size_t>(piece)]->place.WorldPosition());
}

void BrewPieces::ShowGone(int piece) const
{
    const auto index = static_cast<std::size_t>(piece);
    const auto show = [](Entity& gone) {
        // Switched off first, so that an effect still active from the last time starts again.
        gone.SetActive(false);
        gone.SetActive(true);
    };
    if (EachGone) show(*EachGone->Children().at(index));
    if (!Gone) return;
    Gone->place.position = Pieces->Children()[index]->place.position;
    show(*Gone);
}

// Nobody shall think that it is gone: it is on its way, a piece for each lane.
void BrewPieces::Fall(int left, float share)
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!party) return;
    const auto& pieces = Pieces->Children();
    // Only the first call of a fall records anything; later ones would take places that are
    // already moved.
    for (std::size_t i = _fallen.size(); i < pieces.size(); ++i) {
        _fallen.push_back({pieces[i]->place.position, pieces[i]->place.WorldPosition()});
    }
    ShowFree(left);
    const Vector3 feet = party->Place().WorldPosition();
    for (std::size_t i = 0; i < static_cast<std::size_t>(left); ++i) {
        // Four lanes, so a fifth piece comes down on lane 0 again.
        const Vector3 to{MiddleOfLane(static_cast<int>(i % 4)), feet.y + 1, feet.z};
        pieces[i]->place.SetWorldPosition(Lerp(_fallen[i].from, to, Eased(Ease::InExpo, share)));
    }
}

void BrewPieces::Hide()
{
    const auto& pieces = Pieces->Children();
    for (std::size_t i = 0; i < _fallen.size(); ++i) pieces[i]->place.position = _fallen[i].place;
    // Emptied so that the next fall records anew, and a second Hide moves nothing.
    _fallen.clear();
    for (auto* piece : pieces) piece->SetActive(false);
    if (!Freed) return;
    for (auto* ground : Freed->Children()) ground->SetActive(false);
}

}
