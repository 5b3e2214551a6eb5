/*
 * Shows the results of a draw, one icon after another, and introduces characters who are new.
 * Initialize resets the dialog, hangs up the icons and starts ShowOneByOne. A tap on skip replaces
 * that flow with ShowRareOnes, which stops only for new SSRs. Both walk through the same arrivals
 * by the shared index _next, so skipping goes on where the first flow was, and both end in
 * ShowAll, which brings up the buttons for leaving and rolling again.
 */
#include "game/shop/gacha/gacha_result_dialog.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/alarm.h"
#include "game/data/helpers/animations.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/motions/skeleton_graphic_animation_controller.h"
#include "game/shop/gacha/gacha_asset_loader.h"
#include "game/shop/gacha/gacha_door.h"
#include "game/sound/character_voice.h"
#include "game/sound/sound_player.h"
#include "game/ui/common_item_icon.h"
#include "game/ui/common_sprite.h"
#include "game/ui/hero_words.h"
#include "game/ui/icon_loaders.h"
#include "game/ui/item_detail_dialog.h"
#include "game/ui/reward_nodes.h"

namespace Orvane {

FIELDS(GachaResultIcon, BallRarity, CharacterNode, Glow, NewImage, AwakeningStoneButton, CharacterStoneImage)
FIELDS(NewCharacterDialogDetail, EndButton, Greeting, CharacterName, AttributeImage, RarityImage, SSRParticles,
       SkeletalObjectParent, Fanfare)
FIELDS(GachaResultDialog, RibbonWords, Lines, AboutBells, BackButton, RollAgain, ResultSkipButton, RollWords, RollCost,
       RollCostImage, NewCharacterWindow)
EVENTS(GachaResultIcon, ChangeRarity)

namespace {

constexpr float timeToHang = 0.6f;   // until the last bell has come to rest
constexpr float timeToSee = 0.7f;    // a rare one, whom a hasty tap would send away unseen
constexpr float timeToReact = 0.2f;  // who taps sooner hasn't meant the button
constexpr float timeToRing = 1.3f;   // the great bell, before the rarest are seen

// Anything that is neither SSR nor SR sounds like an R.
const char* SoundOf(Rarity rarity)
{
    if (rarity == Rarity::SSR) return "se_gacha_SSR_definition";
    return rarity == Rarity::SR ? "se_gacha_bell_SR" : "se_gacha_bell_R";
}

// False for a character the master data doesn't know, so callers can pass on what they looked up
// unchecked.
bool IsSSR(const std::shared_ptr<const Models::Character>& character)
{
    return character && character->Rarity == static_cast<int>(Rarity::SSR);
}

}

// ---- One who came

void GachaResultIcon::Initialize(const std::string& characterID, bool isDuplicated, const GachaResultHide& hide)
{
    // Kept because the reveal comes later: Unmask, Open and ChangeRarity all read it after this
    // method is done.
    _hide = hide;
    BallRarity->SetRarity(hide.HidedRarity);
    CharacterNode->Initialize(characterID, true);
    Glow->SetActive(IsSSR(MasterLoader::GetMaster<Models::Character>(characterID)));
    NewImage->SetActive(!isDuplicated);
    AwakeningStoneButton->Self().SetActive(isDuplicated);
    // The rest concerns the stone, which only a duplicate brings.
    if (!isDuplicated) return;
    GachaAssetLoader::LoadAndSetAwakeningIcon(characterID, CharacterStoneImage);
    OnLongTapAsObservable(AwakeningStoneButton, 1)
        .FlatMap([item = "ITM4" + characterID.substr(3)](Unit) {
            return ItemDetailDialog::ShowItem(item, ItemType::MaterialItem);
        })
        .Subscribe()
        .AddTo(this);
}

// Completes at once when nothing was hidden, so ShowOneByOne can wait for it with every icon.
Stream<Unit> GachaResultIcon::Unmask()
{
    return _hide.IsHide ? EtcHelper::PlayOneShot(Get<Animator>(), "GachaResult_MascotCutin").ToUnit() : ReturnUnit();
}

// Deferred, so that sound and animation start together when somebody subscribes and not when the
// stream is made. The sound follows the real rarity, not the one shown at first.
Stream<Unit> GachaResultIcon::Open()
{
    return Defer([this] {
        SoundPlayer::Instance().PlaySFX(SoundOf(_hide.RealRarity));
        return EtcHelper::PlayOneShot(Get<Animator>(), "Piace").ToUnit();
    });
}

// Starts the animation of Open at its end, so the icon stands as if it had been opened, but
// without the sound.
void GachaResultIcon::SkipAnimation() { Get<Animator>()->Play("Piace", 0, 1); }

// Registered under EVENTS above, so the name must stay the same in both places. For a result that
// wasn't hidden both rarities are equal and nothing changes.
void GachaResultIcon::ChangeRarity() { BallRarity->SetRarity(_hide.RealRarity); }

// ---- Somebody new

void NewCharacterDialogDetail::OnCreate()
{
    _isSeen.Subscribe([this](bool is) { EndButton->Self().SetActive(is); }).AddTo(this);
}

// Shows one character and completes when the player taps him away, so the caller can wait for it.
// The id is taken by value because the flow outlives the call.
Flow<Unit> NewCharacterDialogDetail::Introduce(std::string characterID)
{
    const auto character = MasterLoader::GetMaster<Models::Character>(characterID);
    // An unknown character is passed over without opening the window, and the caller's sequence
    // goes on.
    if (!character) co_return;
    CharacterName->SetText(character->Name);
    AttributeImage->SetPicture(CommonSprite::GetAttributeIcon(character->Attributes));
    // Rarities count from 1 and the icons from 0: an SSR, 3, takes icon 2.
    RarityImage->SetPicture(CommonSprite::GetRarityIcon(character->Rarity - 1));
    SSRParticles->SetActive(IsSSR(character));
    Greeting->SetActive(false);
    Fanfare->SetActive(false);
    // The former character has to go before the window opens. For an SSR the new figure comes only
    // after the bell, and until then the old one would be standing there.
    DestroyChildren(*SkeletalObjectParent);
    const bool isRare = character->Rarity > static_cast<int>(Rarity::R);
    // Set before the window shows. An R can be sent away at once, while for a rarer one EndButton
    // and the dialog's skip button stay hidden until he has been seen.
    _isSeen.Set(!isRare);
    SetActive(true);
    if (IsSSR(character)) {
        Fanfare->SetActive(true);
        co_await Alarm::Timer(timeToRing);
    }
    Greet(character);
    // An SSR waits 1.3 s for the bell and 0.7 s here, so the buttons appear after 2 s. An SR waits
    // only the 0.7 s, an R not at all.
    if (isRare) co_await Alarm::Timer(timeToSee);
    _isSeen.Set(true);
    // EndButton is visible by now, but nobody listens to it until this wait is over, so a tap
    // within the first 0.2 s has no effect.
    if (isRare) co_await Alarm::Timer(timeToReact);
    co_await EndButton->OnClick().First();
    PlayMenuSFX(MenuButtonType::Common);
    SoundPlayer::Instance().StopVoice();
    SetActive(false);
}

// Words, figure and voice start together. They are kept apart from the rest of the window so that
// an SSR can be held back until the bell has rung.
void NewCharacterDialogDetail::Greet(const std::shared_ptr<const Models::Character>& character)
{
    Greeting->Say(character->ID);
    ShowFigure(character->ID);
    CharacterVoice(character).Play(&Models::CharacterVoiceNames::NewGetVoiceName);
}

void NewCharacterDialogDetail::ShowFigure(const std::string& characterID)
{
    DestroyChildren(*SkeletalObjectParent);
    _figure = CharacterAssetLoader::LoadUITemplate(characterID).Subscribe([this](const Asset<Entity>& figure) {
        auto& shown = TemplateFactory::Clone(*figure, {.parent = SkeletalObjectParent.Get()});
        shown.place.scale = {0.75f, 0.75f, 1};
        shown.Get<SkeletonGraphicAnimationController>()->ForcePlayAction("launch_home", 0);
    });
}

// ---- All of them

void GachaResultDialog::OnCreate()
{
    // Takes the skip button away while a rare one is being introduced, or a tap on it would cut
    // him off before he was seen.
    NewCharacterWindow->IsSeen().Subscribe([this](bool is) { ResultSkipButton->Self().SetActive(is); }).AddTo(this);
    Bind(BackButton, MenuButtonType::Return, [this] { Close(); });
    // Passes on the status of the draw just shown, its kind of cost included. The dialog stays
    // open, since the player may still decline in the confirm dialog.
    Bind(RollAgain, MenuButtonType::Common, [this] { _rollAgain.OnNext(_latestDrawCount); });
    // The assignment drops the flow that was running, so the two never advance _next at the same
    // time.
    Bind(ResultSkipButton, MenuButtonType::Common, [this] { _sequence = ShowRareOnes().Subscribe(); });
}

// The dialog is used again for each draw, so everything a former one left visible is reset before
// the first icon shows. Place must run before the sequence starts, which walks through the
// arrivals it makes.
void GachaResultDialog::Initialize(const DrawResultParameter& result, const GachaResults& hidden, DrawStatus status)
{
    _latestDrawCount = status;
    _canRollAgain = result.Again.has_value();
    SetActive(true);
    NewCharacterWindow->SetActive(false);
    AboutBells->SetActive(false);
    BackButton->Self().SetActive(false);
    RollAgain->Self().SetActive(false);
    ResultSkipButton->Self().SetActive(true);
    RollWords->SetText(status.DrawType == GachaDrawType::Ten ? "もう10回" : "もう1回");
    if (result.Again) ShowPrice(*result.Again);
    Place(result, hidden);
    SoundPlayer::Instance().StopSFX();  // those of the door
    _sequence = ShowOneByOne().Subscribe();
}

void GachaResultDialog::ShowPrice(const GachaOffer& offer)
{
    // A free roll shows the word for free and no icon.
    const bool isFree = offer.Cost == 0;
    RollCostImage->Self().SetActive(!isFree);
    ShowItemIcon(RollCostImage, offer.Ticket, offer.Ticket.empty() ? ItemType::FreeOrb : ItemType::GachaTicket);
    RollCost->SetText(isFree ? "無料" : FormatNumber(offer.Cost, "N0"));
}

// Ten hang on three lines, 3, 4 and 3; a single one in the middle.
void GachaResultDialog::Place(const DrawResultParameter& result, const GachaResults& hidden)
{
    // Icons and arrivals go together, because each arrival refers to its icon.
    for (const auto& line : Lines) DestroyChildren(*line->Find("Icons"));
    _arrivals.clear();
    const auto& drawn = result.DrawResult.Draw;
    for (std::size_t i = 0; i < drawn.size(); ++i) {
        // Indices 0 to 2 go to the first line, 3 to 6 to the second and the rest to the third.
        // Lines therefore needs three entries for ten results, and at() throws if one is lacking.
        const std::size_t line = drawn.size() == 1 ? 1 : i < 3 ? 0 : i < 7 ? 1 : 2;
        const bool isDuplicated = result.IsDuplicated.at(i);
        const auto icon = TemplateFactory::Clone<GachaResultIcon>("Gacha/GachaResultIcon",
                                                                  {.parent = Lines.at(line)->Find("Icons").Get()});
        icon->Initialize(drawn[i], isDuplicated, hidden.at(i));
        _arrivals.push_back({icon, drawn[i], !isDuplicated});
    }
}

Flow<Unit> GachaResultDialog::ShowOneByOne()
{
    co_await Alarm::Timer(timeToHang);
    for (_next = 0; _next < _arrivals.size();) {
        const auto arrival = _arrivals[_next];
        co_await arrival.Icon->Unmask();
        // Counted before the introduction, so that skipping during it goes on with the next one
        // and doesn't introduce the same character twice. Skipping during Unmask comes before the
        // count, so a new SSR is still introduced.
        ++_next;
        if (arrival.IsNew) co_await NewCharacterWindow->Introduce(arrival.CharacterID);
        co_await arrival.Icon->Open();
        co_await Alarm::Timer(GachaEffectData::Instance().ResultCellWaitTime);
    }
    ShowAll();
}

// Whoever skips doesn't mean those for whom one draws.
Flow<Unit> GachaResultDialog::ShowRareOnes()
{
    // The skipped flow may have been in the middle of an introduction and no longer gets to close
    // its window.
    NewCharacterWindow->SetActive(false);
    while (_next < _arrivals.size()) {
        // Goes on from where the first flow stopped and counts up before waiting, so a further
        // skip also passes the one on show.
        const auto arrival = _arrivals[_next++];
        const bool isRare = IsSSR(MasterLoader::GetMaster<Models::Character>(arrival.CharacterID));
        // Duplicates and new ones below SSR are passed over here. They are seen only as icons,
        // which ShowAll opens.
        if (arrival.IsNew && isRare) co_await NewCharacterWindow->Introduce(arrival.CharacterID);
    }
    ShowAll();
}

// The final state, whichever flow led to it. Every icon is set to its end, which makes no
// difference to those already open and catches up on those that were skipped.
void GachaResultDialog::ShowAll()
{
    _sequence = Subscription();
    NewCharacterWindow->SetActive(false);
    for (const auto& arrival : _arrivals) arrival.Icon->SkipAnimation();
    // Shown as soon as one of them is a duplicate.
    AboutBells->SetActive(!std::ranges::all_of(_arrivals, &Arrival::IsNew));
    ResultSkipButton->Self().SetActive(false);
    BackButton->Self().SetActive(true);
    // Stays hidden when AfterDrawGacha gave no offer, for instance after the last ticket.
    RollAgain->Self().SetActive(_canRollAgain);
}

// Hides the dialog before telling the subscribers, so the menu that reappears on _closed isn't
// covered by it.
void GachaResultDialog::Close()
{
    SetActive(false);
    SoundPlayer::Instance().PlayBGM("bgm_home");
    _closed.OnNext(Unit{});
}

}
