#include "game/shop/gacha/gacha_result_dialog.h"

#include "engine/core/text.h"
#include "engine/rx/flow.h"
#include "engine/ui/button.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/alarm.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/ingame/skeleton_graphic_animation_controller.h"
#include "game/player/character_voice.h"
#include "game/shop/gacha/gacha_asset_loader.h"
#include "game/ui/common_sprite.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/item_detail_dialog.h"
#include "game/ui/reward_nodes.h"

namespace Orvane {

FIELDS(GachaResultIcon, CharacterNode, Glow, NewImage, AwakeningStoneButton, CharacterStoneImage)
FIELDS(NewCharacterDialogDetail, EndButton, CharacterName, AttributeImage, RarityImage, SSRParticles,
       SkeletalObjectParent)
FIELDS(GachaResultDialog, RibbonWords, Lines, BackButton, RollAgain, ResultSkipButton, RollWords, NewCharacterWindow)

namespace {

constexpr float timeOfOne = 0.25f;

bool IsSSR(const std::shared_ptr<const Models::Character>& character)
{
    return character && character->Rarity == static_cast<int>(Rarity::SSR);
}

}

// ---- One who came

void GachaResultIcon::Initialize(const std::string& characterID, bool isDuplicated)
{
    CharacterNode->Initialize(characterID, true);
    Glow->SetActive(IsSSR(MasterLoader::GetMaster<Models::Character>(characterID)));
    NewImage->SetActive(!isDuplicated);
    AwakeningStoneButton->Self().SetActive(isDuplicated);
    if (!isDuplicated) return;
    GachaAssetLoader::LoadAndSetAwakeningIcon(characterID, CharacterStoneImage);
    OnLongTapAsObservable(AwakeningStoneButton, 1)
        .FlatMap([item = "ITM4" + characterID.substr(3)](Unit) {
            return ItemDetailDialog::ShowItem(item, ItemType::MaterialItem);
        })
        .Subscribe()
        .AddTo(this);
}

// ---- Somebody new

Stream<Unit> NewCharacterDialogDetail::Introduce(const std::string& characterID)
{
    return Defer([this, characterID] {
        const auto character = MasterLoader::GetMaster<Models::Character>(characterID);
        if (!character) return ReturnUnit();
        CharacterName->SetText(character->Name);
        AttributeImage->SetPicture(CommonSprite::GetAttributeIcon(character->Attributes));
        RarityImage->SetPicture(CommonSprite::GetRarityIcon(character->Rarity - 1));
        SSRParticles->SetActive(IsSSR(character));
        SetActive(true);
        ShowFigure(characterID);
        CharacterVoice(character).Play(&Models::CharacterVoiceNames::NewGetVoiceName);
        return EndButton->OnClick().First().Do([this](Unit) {
            PlayMenuSFX(MenuButtonType::Common);
            SetActive(false);
        });
    });
}

void NewCharacterDialogDetail::ShowFigure(const std::string& characterID)
{
    DestroyChildren(*SkeletalObjectParent);
    _figure = CharacterAssetLoader::LoadUITemplate(characterID).Subscribe([this](const Asset<Entity>& figure) {
        auto& shown = TemplateFactory::Clone(*figure, {.parent = SkeletalObjectParent.Get()});
        shown.place.scale = {0.4f, 0.4f, 1};
        shown.Get<SkeletonGraphicAnimationController>()->ForcePlayAction("launch_home", 0);
    });
}

// ---- All of them

void GachaResultDialog::OnCreate()
{
    Bind(BackButton, MenuButtonType::Return, [this] { Close(); });
    Bind(RollAgain, MenuButtonType::Common, [this] { _rollAgain.OnNext(_latestDrawCount); });
    Bind(ResultSkipButton, MenuButtonType::Common, [this] { ShowAll(); });
}

void GachaResultDialog::Initialize(const DrawResultParameter& result, DrawStatus status)
{
    _latestDrawCount = status;
    _canOneMore = result.CanOneMore;
    SetActive(true);
    NewCharacterWindow->SetActive(false);
    BackButton->Self().SetActive(false);
    RollAgain->Self().SetActive(false);
    ResultSkipButton->Self().SetActive(true);
    RollWords->SetText(status.DrawType == GachaDrawType::Ten ? "もう10回" : "もう1回");
    Place(result);
    _sequence = ShowOneByOne().Subscribe();
}

// Ten hang on three lines, 3, 4 and 3; a single one in the middle.
void GachaResultDialog::Place(const DrawResultParameter& result)
{
    for (const auto& line : Lines) DestroyChildren(*line->Find("Icons"));
    _arrivals.clear();
    const auto& drawn = result.DrawResult.Draw;
    for (std::size_t i = 0; i < drawn.size(); ++i) {
        const std::size_t line = drawn.size() == 1 ? 1 : i < 3 ? 0 : i < 7 ? 1 : 2;
        const bool isDuplicated = result.IsDuplicated.at(i);
        const auto icon = TemplateFactory::Clone<GachaResultIcon>("Gacha/GachaResultIcon",
                                                                  {.parent = Lines.at(line)->Find("Icons").Get()});
        icon->Initialize(drawn[i], isDuplicated);
        icon->Self().Find("Photograph")->SetActive(false);
        _arrivals.push_back({icon->Self().Find("Photograph"), drawn[i], !isDuplicated});
    }
}

Flow<Unit> GachaResultDialog::ShowOneByOne()
{
    for (std::size_t i = 0; i < _arrivals.size(); ++i) {
        _arrivals[i].Icon->SetActive(true);
        co_await Alarm::Timer(timeOfOne);
        if (_arrivals[i].IsNew) co_await NewCharacterWindow->Introduce(_arrivals[i].CharacterID);
    }
    ShowAll();
}

void GachaResultDialog::ShowAll()
{
    _sequence = Subscription();
    NewCharacterWindow->SetActive(false);
    for (const auto& arrival : _arrivals) arrival.Icon->SetActive(true);
    ResultSkipButton->Self().SetActive(false);
    BackButton->Self().SetActive(true);
    RollAgain->Self().SetActive(_canOneMore);
}

void GachaResultDialog::Close()
{
    SetActive(false);
    _closed.OnNext(Unit{});
}

}
