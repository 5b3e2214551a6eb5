/*
 * Loads a picture whose name is built from a format and two words, and puts it into the target
 * once it has come.
 */
#include "game/events/sprite_changer.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "game/ui/image_asset.h"

namespace Orvane {

FIELDS(SpriteChanger, Target, Format, IsSizeReset)

Stream<Sprite> SpriteChanger::GetSprite(const std::string& key, const std::string& key1) const
{
    // With the format "event_tower_{0}_{1}.png", "a" and "b" give "event_tower_a_b.png".
    return ImageAsset::Load(engine::Format(Format, key, key1));
}

void SpriteChanger::ChangeSprite(const std::string& key, const std::string& key1)
{
    GetSprite(key, key1)
        .Subscribe(
            [this](const Sprite& sprite) {
                Target->SetPicture(sprite);
                if (IsSizeReset) Target->SetNativeSize();
            },
            [name = engine::Format(Format, key, key1)](const std::exception_ptr& error) {
                LogError("picture " + name, error);
            })
        .AddTo(this);
}

}
