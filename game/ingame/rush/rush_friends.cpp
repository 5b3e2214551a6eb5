/*
 * Puts the leader's other heroes beside him as mere figures, which borrow their looks and strike
 * in turn. Join fills the slots in Figures and switches them on, OnUpdate keeps them at his side,
 * and Leave hides them and lets him go.
 */
#include "game/ingame/rush/rush_friends.h"

#include <algorithm>

#include "engine/animation/ease.h"
#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_figure.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/in_picture.h"

namespace Orvane {

FIELDS(RushFriends, Figures)

void RushFriends::Join(const Ref<PlayerController>& leader)
{
    // A second Join does nothing until Leave has cleared the leader.
    if (_leader || !leader) return;
    _leader = leader;
    _since = 0;
    std::size_t next = 0;
    for (const auto& hero : leader->AllCharacter()) {
        if (hero.Get() == &leader->CurrentCharacter() || next >= Figures.size()) continue;
        const auto figure = hero->MotionController().Get<WorldFigure>();
        if (!figure) continue;
        Figures[next]->Figure = figure->Figure;
        Figures[next]->Self().SetActive(true);
        ++next;
    }
    // Places them at once, or they would show for a moment where they last stood.
    OnUpdate();
}

void RushFriends::Leave()
{
    _leader = nullptr;
    for (const auto& figure : Figures) figure->Self().SetActive(false);
}

Ref<Entity> RushFriends::Strike()
{
    if (!_leader || Figures.empty()) return {};
    // With two figures the order is 1, 0, 1, 0. An empty slot still uses up its turn and gives
    // nobody.
    const auto& figure = Figures[++_strikes % Figures.size()];
    if (!figure->Self().IsActiveSelf()) return {};
    figure->Get<MotionControllerBase>()->PlayAction("charge_attack", -1);
    return &figure->Self();
}

// They come out from behind him, and turn away when he does.
void RushFriends::OnUpdate()
{
    if (!_leader) return;
    _since += Time().delta;
    constexpr float apart = 1.85f, behind = 0.25f, joinTime = 0.4f, half = 0.55f;
    const auto& leader = _leader->CurrentCharacter().Place();
    // Halfway through joinTime, at 0.2 s, the easing gives 0.875, so they are already about 1.62
    // of 1.85 units out.
    const float aside = apart * Eased(Ease::OutCubic, Clamp01(_since / joinTime));
    for (std::size_t i = 0; i < Figures.size(); ++i) {
        auto& place = Figures[i]->Place();
        place.SetWorldPosition(InPicture(leader.WorldPosition() + Vector3{i == 0 ? -aside : aside, 0, behind}, half));
        Figures[i]->Stretch.x = leader.scale.x;
        Figures[i]->IsVisible = _leader->IsVisible();
    }
}

}
