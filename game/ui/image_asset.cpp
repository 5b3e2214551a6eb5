#include "game/ui/image_asset.h"

#include "engine/core/log.h"
#include "game/server/orvane_assets_downloader.h"
#include "game/ui/common_sprite.h"

namespace Orvane {

// Sits beside an image. What is on its way there ends with its life.
class PendingPicture : public Component {};

FIELDS(PendingPicture)

namespace ImageAsset {

Stream<Sprite> Load(const std::string& address)
{
    return OrvaneAssetsDownloader::LoadAssetAsObservable<Sprite>(address).Map(
        [](const Asset<Sprite>& sprite) { return *sprite; });
}

void LoadAndSet(const Ref<Image>& image, const std::string& address, LoadingSizeRate spinner,
                Function<void()> finishAction)
{
    if (address.empty()) return;
    const auto pending = image->Self().GetOrAdd<PendingPicture>();
    pending->life.Clear();
    const bool isThere = OrvaneAssetsDownloader::IsLoadedAsset(address);
    if (!isThere) image->SetEnabled(false);
    Load(address)
        .Subscribe(
            [image, finishAction](const Sprite& sprite) {
                Set(image, sprite);
                if (finishAction) finishAction();
            },
            [image, address](const std::exception_ptr& error) {
                LogError("picture " + address, error);
                Set(image, CommonSprite::GetErrorIcon());
            })
        .AddTo(*pending);
    // Behind the load: a picture that comes with the next frame is spared its spinner.
    if (!isThere) LoadingIconCreator::Create(image, spinner).Subscribe().AddTo(*pending);
}

void Set(const Ref<Image>& image, const Sprite& sprite)
{
    if (const auto pending = image->Self().Get<PendingPicture>()) pending->life.Clear();
    image->SetPicture(sprite);
    image->SetEnabled(true);
    LoadingIconCreator::DestroyLoadingUI(image);
}

}

}
