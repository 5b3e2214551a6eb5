/*
 * Puts together the loads that the home screen needs, as a list of streams for a transition to run
 * under its cover. Which loads belong in it is decided from gv when PreLoadHome is called; the
 * deferred ones read their data only when subscribed.
 */
#include "game/home/home_scene_loader.h"

#include "engine/rx/combine.h"
#include "game/data/due_news.h"
#include "game/data/master_loader.h"
#include "game/data/models/item_catalogue.h"
#include "game/data/models/quest.h"
#include "game/events/event_asset_loader.h"
#include "game/home/current_banners.h"
#include "game/state/gv.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/picture_loads.h"

namespace Orvane {

namespace {

using Loads = std::vector<Stream<Unit>>;

template<class List> Stream<Unit> PicturesOfBanners(const List& banners)
{
    std::vector<std::string> addresses;
    for (const auto& banner : banners) addresses.push_back(PictureOf(*banner));
    return Pictures(addresses);
}

Stream<Unit> PartyFigures()
{
    Loads all;
    for (const auto& character : gv::Instance().CurrentParty().Characters()) {
        all.push_back(Forgiving(CharacterAssetLoader::LoadUITemplate(character->ID).ToUnit()));
    }
    return WaitAll(std::move(all));
}

Stream<Unit> Items()
{
    const auto master = MasterLoader::GetMaster<Models::ItemCatalogue>("ITMCatalogue");
    std::vector<std::string> addresses;
    // Without a catalogue the list of addresses stays empty, and no item picture is asked for.
    if (master) {
        for (const auto& item : master->ItemData) addresses.push_back(item->AssetName);
    }
    return Pictures(addresses);
}

Stream<Unit> Announcements()
{
    const auto due = DueAnnouncements();
    // More than a load: this tells TryShowLoginAnnounce whether there is anything to show. It is
    // set on subscription, before the pictures arrive.
    gv::Instance().ExistsLoginAnnounceData = !due.empty();
    return PicturesOfBanners(due);
}

}

Loads HomeSceneLoader::PreLoadHome()
{
    const auto& state = gv::Instance();
    Loads all;
    all.push_back(Forgiving(Defer(PartyFigures)));
    // An empty ID means that no favorite is chosen, so there is no icon to load.
    if (const auto& favorite = state.GetUserFavoriteCharacter(); !favorite.empty()) {
        all.push_back(Pictures({CharacterIconSettings(favorite, CharacterAssetType::SquareIcon).SpriteName}));
    }
    all.push_back(Defer([] { return PicturesOfBanners(CurrentBanners()); }));
    all.push_back(Defer(Items));
    // The bonus backgrounds are needed only on a day when the bonus will show.
    if (state.NeedShowLoginBonus) {
        for (const auto& bonus : state.LoginBonus.UserLoginBonus) {
            all.push_back(Pictures({bonus.Detail->BackgroundSpriteName}));
        }
    }
    if (state.SelectedQuest) all.push_back(Pictures({state.SelectedQuest->IconName}));
    for (const auto& event : state.CurrentEvents) {
        for (const auto& load : EventAssetLoader::PreLoadAll(*event)) all.push_back(Forgiving(load));
    }
    // The same condition makes announcements due in HomeMenu::OnStart. The two must stay alike, or
    // the menu would rely on a value of ExistsLoginAnnounceData that was not worked out for this
    // visit.
    if (state.NeedShowLoginBonus || DueNews::Has(HomeNews::Announcements)) all.push_back(Defer(Announcements));
    return all;
}

}
