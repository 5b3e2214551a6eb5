/*
 * Draws the sprite as its base does and then, over it, the face of the hero in the player's own
 * party whom SkillGifts names as receiver. The receiver is asked for at each drawing, so the face
 * follows a change. Without a run or heroes only the sprite is seen.
 */
#include "engine/app/engine.h"
#include "engine/scenery/scenery.h"
#include "engine/scenery/world_sprite.h"
#include "game/data/models/character.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/run_coordinator.h"
#include "game/run/skill_gifts.h"

namespace Orvane {

// Over what charges a skill: whose it will be, in a ring as at the buttons.
class SkillSign final : public WorldSprite {
private:
    void Draw(Scenery& scenery) override;
};

FIELDS(SkillSign, BASE(WorldSprite))

void SkillSign::Draw(Scenery& scenery)
{
    WorldSprite::Draw(scenery);
    const auto run = RunCoordinator::TryInstance();
    const auto party = run ? run->MyPlayer() : Ref<PlayerController>();
    if (!party || party->AllCharacter().empty()) return;
    constexpr float high = 1.07f, size = 0.46f;  // of the sign's
    const auto& hero = party->AllCharacter()[static_cast<std::size_t>(SkillGifts::Receiver(*party))];
    // The scale counts for height and picture alike: with Size 1 and a y scale of 2 the face hangs
    // 2.14 up.
    const Vector2 stretch{Place().scale.x, Place().scale.y};
    scenery.Picture("run/" + hero->Master()->ID + "_face.svg", ShownAt() + Vector3::Up * (high * Size * stretch.y),
                    {.size = size * Size, .stretch = stretch, .pivot = {0.5f, 0.5f}, .glows = true});
}

}
