/*
 * Runs the staging of a draw from the closing door to the mascot's arrival. ChangeDoorImage
 * prepares the pictures, Initialize sets up door and bells and starts Play, and Play walks through
 * the animations, pausing for the player's tap. Whichever comes first, the end of Play or the skip
 * button, yields the results. They live in _results, which the dash may change on the way, and
 * Leave clears the stage for the next draw.
 */
#include "game/shop/gacha/gacha_door.h"

#include "engine/render/drawings_ahead.h"
#include "engine/rx/combine.h"
#include "engine/rx/flow.h"
#include "engine/ui/button.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "game/data/helpers/animations.h"
#include "game/shop/gacha/gacha_asset_loader.h"
#include "game/shop/gacha/gacha_dash.h"
#include "game/sound/sound_player.h"

namespace Orvane {

FIELDS(GachaBallRarity, BronzeRarity, SilverRarity, GoldRarity)
FIELDS(GachaDoor, DoorImage, BronzeDoor, SilverDoor, GoldDoor, DoorResultBall, ExcuseWords, SecondDoorTap, SkipButton,
       DashParent)

namespace {

// Used for both figures prepared ahead: the one before the draw and the one that belongs to the
// excuse.
constexpr float mascotHeight = 214;

struct Dash {
    const char* name;  // its template
    const char* animation;
};
const Dash& DashOf(DashStatus status)
{
    // Indexed by the number of the status without a check, so the order must be that of
    // DashStatus, and a new status needs its entry at the matching place.
    static constexpr Dash all[] = {{"Gacha/KokeDash", "Gatcha_Dash_Koke"},
                                   {"Gacha/NormalDash", "Gatcha_Dash"},
                                   {"Gacha/RDash", "Gatcha_Dash_R"},
                                   {"Gacha/SRDash", "Gatcha_Dash_SR"},
                                   {"Gacha/SyokakuDash", "Gatcha_Dash_Syoukaku"},
                                   {"Gacha/SSRDash", "Gatcha_Dash_SSR"}};
    return all[static_cast<int>(status)];
}

}

void GachaBallRarity::SetRarity(Rarity rarity)
{
    BronzeRarity->SetActive(rarity == Rarity::R);
    SilverRarity->SetActive(rarity == Rarity::SR);
    GoldRarity->SetActive(rarity == Rarity::SSR);
}

void GachaDoor::ChangeDoorImage(const Models::GachaDetail& gacha)
{
    for (const auto& image : DoorImage) GachaAssetLoader::LoadAndSetDoor(gacha, image);
    // So large that they would hold up the first frame.
    for (const char* name : {"belfry", "hall", "door_bronze", "door_silver", "door_gold", "light"}) {
        DrawingsAhead::Current().Picture(std::string("gacha/") + name + ".svg");
    }
    DrawingsAhead::Current().Picture(gacha.DoorSpriteName);
    DrawingsAhead::Current().Figure("kanemochi", mascotHeight);
}

Stream<GachaResults> GachaDoor::Initialize(const GachaEffect& effect)
{
    // A copy, which the dash then gets by reference: a promotion changes this one and leaves the
    // caller's effect as it was.
    _results = effect.Results;
    BronzeDoor->SetActive(effect.Door == DoorStatus::Bronze);
    SilverDoor->SetActive(effect.Door == DoorStatus::Silver);
    GoldDoor->SetActive(effect.Door == DoorStatus::Gold);
    for (std::size_t i = 0; i < DoorResultBall.size(); ++i) {
        // With a single result the first ball shows and the others are hidden; they may still be
        // on from a draw of ten. The second test keeps the index inside the results.
        DoorResultBall[i]->SetActive(i < _results.size());
        if (i < _results.size()) DoorResultBall[i]->SetRarity(_results[i].HidedRarity);
    }
    // Stays hidden until Play has shut the door, so the closing itself can't be skipped.
    SkipButton->Self().SetActive(false);
    SetActive(true);
    SoundPlayer::Instance().PlayBGM("bgm_gacha");
    const auto skipped = SkipButton->OnClick().Do([](Unit) { PlayMenuSFX(MenuButtonType::Common); }).ToUnit();
    // _results is read when the first of the two fires, not when the stream is built. After a full
    // run it holds the promotion; after a skip before the dash, everything is as it was drawn.
    return Merge(AsStream(Play(effect.Dash)), skipped).First().Map([this](Unit) { return _results; });
}

Flow<Unit> GachaDoor::Play(DashStatus status)
{
    const auto& excuses = GachaSkeletalData::Instance().Excuses;
    // There must be at least one excuse, as at() throws on an empty list.
    const auto& excuse = excuses.at(_excuse.Next(0, static_cast<int>(excuses.size())));
    ExcuseWords->SetText(excuse.Words);
    // The figure is needed only after the tap, when the dash starts, so the wait at the door is
    // time to prepare it.
    DrawingsAhead::Current().Figure(excuse.Figure, mascotHeight);
    const auto stage = Get<Animator>();
    co_await EtcHelper::PlayOneShot(stage, "gacha_op_close");
    _closed.OnNext();
    SkipButton->Self().SetActive(true);
    // Not awaited: the door goes on shaking while the flow waits for the tap.
    stage->Play("gacha_door_shake");
    co_await SecondDoorTap->OnClick();
    co_await EtcHelper::PlayOneShot(stage, "gacha_dooropen");
    const auto dash = TemplateFactory::Clone<DashBase>(DashOf(status).name, {.parent = DashParent.Get()});
    // Words and figure come from the same excuse, so he comes out looking as he announced.
    co_await dash->Initialize(_results, DashOf(status).animation, excuse.Figure);
    co_await EtcHelper::PlayOneShot(stage, "gacha_to_lines");
}

void GachaDoor::Leave()
{
    // Each draw clones a new dash under this parent, so the old one must be gone before the next.
    DestroyChildren(*DashParent);
    SetActive(false);
}

}
