/*
 * Finds the names of an event's banner and background and loads those pictures. Each kind of event
 * keeps the names in its own part of the data, so PicturesOf chooses by kind and the other
 * functions go through it.
 */
#include "game/events/event_asset_loader.h"

#include "game/data/models/event.h"
#include "game/data/tables/tower_tables.h"

namespace Orvane::EventAssetLoader {

namespace {

struct Pictures {
    std::string Banner;
    std::string Background;
};

Pictures PicturesOf(const Models::GameEvent& event)
{
    const auto of = [](const auto& kind) { return Pictures{kind.EventBannerName, kind.EventTopBackgroundName}; };
    switch (event.EventType) {
        case Models::GameEventType::TreasureHunter:
            return of(event.TreasureHunterEvent);
        case Models::GameEventType::Challenge:
            return of(event.ChallengeEvent);
        case Models::GameEventType::BossBattle:
            return of(event.BossBattleEvent);
        // The tower's data may be absent. Then, as with a kind that isn't listed, both names stay
        // empty.
        case Models::GameEventType::TrialTower:
            if (const auto tower = event.GetTrialTowerEvent())
                return {tower->EventBannerName(), tower->EventTopBackgroundName()};
    }
    return {};
}

}

std::string EventBannerName(const Models::GameEvent& event) { return PicturesOf(event).Banner; }

std::string EventTopBackgroundName(const Models::GameEvent& event) { return PicturesOf(event).Background; }

void LoadAndSetEventBanner(const Models::GameEvent& event, const Ref<Image>& image)
{
    ImageAsset::LoadAndSet(image, EventBannerName(event), LoadingSizeRate::Middle);
}

void LoadAndSetEventTopBackGround(const Models::GameEvent& event, const Ref<Image>& image)
{
    ImageAsset::LoadAndSet(image, EventTopBackgroundName(event), LoadingSizeRate::Large);
}

// A tower is turned away before its names are looked up. For the others the two loads are handed
// back as streams for the caller to run.
std::vector<Stream<Unit>> PreLoadAll(const Models::GameEvent& event)
{
    if (event.EventType == Models::GameEventType::TrialTower) return {};
    const auto [banner, background] = PicturesOf(event);
    return {ImageAsset::Load(banner).ToUnit(), ImageAsset::Load(background).ToUnit()};
}

}
