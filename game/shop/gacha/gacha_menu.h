#pragma once

#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/shop/gacha/gacha_draws.h"
#include "game/ui/exclusive_button_block_ui.h"
#include "game/ui/loadable_menu.h"

namespace Orvane {

class GachaDoor;
class GachaResultDialog;
class GachaUIConfirmDialog;
class GachaUIDetailDialog;
class GachaUIEmissionRateDialog;

using SelectedGacha = Property<std::shared_ptr<GachaData>>;

// One gacha in the column at the left.
class GachaUIGachaBannerNode : public ScreenPart {
public:
    void Initialize(const std::shared_ptr<GachaData>& gacha, SelectedGacha& selected);

private:
    Ref<Button> BannerButton;
    Ref<Image> Banner;
    Ref<Label> Name, RemainingTime;
    Ref<Entity> Remaining, Selected, New;
};

// Who might come, what it costs, and the way to the draw.
class GachaMenu : public ExclusiveButtonBlockUI, public ILoadableMenu {
public:
    Stream<LoadList> GetPreLoaders() override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void BindButtons();
    void SpawnGacha();
    void Show(const std::shared_ptr<GachaData>& gacha);
    void ShowDrawButton(const GachaData& gacha);
    void ShowGuarantee(const Models::GachaDetail& gacha);
    void ShowCost(const GachaOffer& offer, const Ref<Button>& button, const Ref<Image>& image, const Ref<Label>& cost);
    void TurnPictures(const std::shared_ptr<const Models::GachaDetail>& gacha);

    void Confirm(GachaDrawType type, bool isFree);
    void ConfirmAgain(DrawStatus status);
    Flow<Unit> StartDrawGacha(AskedDraw draw);
    // What the same would cost once more, if it may follow.
    std::optional<GachaOffer> AfterDrawGacha(const AskedDraw& draw, const Server::DrawResult& result);

    Flow<Unit> ShowRates();
    Stream<Unit> ShowDetail();
    Stream<Unit> ShowPickUp();
    Stream<Unit> OpenTrader();

    Ref<Entity> Offer, Nothing;  // what there is to see; what stands there when no gacha is open
    Ref<Entity> BannerParent;
    Ref<Image> CharacterImage, OneRollCostImage, TenRollCostImage;
    Ref<Label> GachaName, GachaPoint, OneRollOrb, TenRollOrb, RemainingTime;
    Ref<Entity> OneRollPaidOrb, TenRollPaidOrb;  // beside a price that takes only orbs that were paid for
    Ref<Entity> OneRollGuarantee, TenRollGuarantee, Point, Remaining;
    Ref<Button> TraderButton, DetailButton, GachaRateButton, CharacterDetailButton;
    Ref<Button> FreeRollButton, FreeTenRollButton, OneRollButton, TenRollButton;
    Ref<GachaUIConfirmDialog> ConfirmDialog;
    Ref<GachaDoor> Door;
    Ref<GachaResultDialog> ResultDialog;
    Ref<GachaUIDetailDialog> DetailDialog;
    Ref<GachaUIEmissionRateDialog> RateDialog;
    float PUCharacterChangeTime = 4;  // seconds

    SelectedGacha _selected;
    SerialSubscription _pictures;
};

}
