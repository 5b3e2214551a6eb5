#include "game/ingame/drop_item_icon.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/render/pictures.h"
#include "engine/scenery/world_sprite.h"
#include "engine/scenery/world_text.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(DropItemIcon, IconSprite, CountText, Animator, SEName)

namespace {

constexpr float Shown_Size = 64;  // of every picture, whatever its own

}

void DropItemIcon::Initialize(const std::string& picture, int count) const
{
    const Vector2 size = PictureSize(picture);
    IconSprite->Picture = picture;
    IconSprite->Size = Shown_Size / std::max({size.x, size.y, 1.0f});
    CountText->Text = "×" + std::to_string(count);
}

void DropItemIcon::OnStart()
{
    BrindleBehaviour::OnStart();
    SoundPlayer::Instance().PlaySFX(SEName);
    PlayToEnd(Animator, "DropItemIcon").Subscribe([this](Unit) { Destroy(); }).AddTo(this);
}

}
