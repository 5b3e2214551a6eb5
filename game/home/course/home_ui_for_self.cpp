#include "game/home/course/home_ui_for_self.h"

#include "engine/ui/button.h"
#include "framework/assets/template_factory.h"
#include "game/data/gv.h"
#include "game/player/character_voice.h"
#include "game/ui/character_node.h"
#include "game/ui/icon_loaders.h"

namespace Orvane {

FIELDS(HomeUIForSelf, PlayerIcon, PlayerNameText, PlayerLevel, Locations, Taps)

void HomeUIForSelf::OnStart()
{
    for (std::size_t place = 0; place < Taps.size(); ++place) {
        Taps[place]->OnClick().Subscribe([this, place](Unit) { Play(place); }).AddTo(this);
    }
}

void HomeUIForSelf::OnEnable()
{
    const auto& state = gv::Instance();
    const auto& favorite = state.GetUserFavoriteCharacter();
    if (state.HasUserCharacter(favorite)) PlayerIcon->Initialize(state.GetUserCharacter(favorite));
    PlayerNameText->SetText(state.CurrentUser.Name());
    PlayerLevel->SetText(state.CurrentUser.Status.LV);
    SetPlayerData();
}

void HomeUIForSelf::SetPlayerData()
{
    _figures.Clear();
    for (auto& figure : SpawnedCharacter) {
        if (const auto gone = std::exchange(figure, {})) gone->Destroy();
    }
    _actions = {};
    const auto& party = gv::Instance().CurrentParty();
    const OwnedCharacter members[] = {party.LeaderCharacter(), party.AssistCharacter01(), party.AssistCharacter02()};
    for (std::size_t place = 0; place < Places; ++place) {
        if (members[place]) InstantiatePlayer(place, members[place]->ID).Subscribe().AddTo(_figures);
    }
}

Flow<Unit> HomeUIForSelf::InstantiatePlayer(std::size_t place, std::string characterID)
{
    const auto original = co_await CharacterAssetLoader::LoadUITemplate(characterID);
    auto& figure = TemplateFactory::Clone(*original, {.parent = Locations[place].Get()});
    const float scale = place == 0 ? 0.75f : 0.375f;
    figure.place.scale = {scale, scale, scale};
    SpawnedCharacter[place] = &figure;
    figure.Get<SkeletonGraphicAnimationController>()->ForcePlayAction("launch_home", 0);
}

// While a figure is still at it a further tap does nothing.
void HomeUIForSelf::Play(std::size_t place)
{
    const auto& figure = SpawnedCharacter[place];
    auto& action = _actions[place];
    if (!figure || (action && !action->IsCompleted.Value())) return;
    action = figure->Get<SkeletonGraphicAnimationController>()->ForcePlayAction("ResultUI_Win", 1);
    const auto& state = gv::Instance();
    CharacterVoice(state.GetUserCharacter(state.CurrentParty().IDs[place])->Character()).PlayTapCharacterVoice();
}

}
