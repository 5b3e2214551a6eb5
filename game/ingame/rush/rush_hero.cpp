/*
 * Fills one member's place with a hero's figure, name and colours, and plays actions on that
 * figure. Both ways to Show end in the longer one, which also switches the place on.
 */
#include "game/ingame/rush/rush_hero.h"

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/paper_figure.h"
#include "game/data/models/character.h"
#include "game/motions/skeleton_graphic_animation_controller.h"
#include "game/player/character.h"
#include "game/player/member_color.h"
#include "game/run/run_coordinator.h"
#include "game/ui/attribute_color.h"

namespace Orvane {

FIELDS(RushHero, Background, Edge, Figure, Name)

void RushHero::Show(const PlayerController& player)
{
    Show(player, player.CurrentCharacter());
    // Must come after the call above, which writes the hero's name; that one stays if the player
    // has none.
    if (!player.Name().empty()) Name->SetText(player.Name());
}

void RushHero::Show(const PlayerController& player, const Character& hero)
{
    const auto& master = *hero.Master();
    Background->SetColor(ColorOf(master.Attributes));
    // Alone there is nobody to tell apart, so the edge is hidden.
    Edge->Self().SetActive(RunCoordinator::Instance().Players().size() > 1);
    Edge->SetColor(MemberColorOf(player));
    Figure->SetFigure(master.ID);
    Name->SetText(master.Name);
    Self().SetActive(true);
}

void RushHero::Play(const std::string& action) const
{
    Figure->Get<SkeletonGraphicAnimationController>()->ForcePlayAction(action, 0);
}

}
