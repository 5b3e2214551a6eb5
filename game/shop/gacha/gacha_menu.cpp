/*
 * Runs the gacha screen, from the column of banners to the results of a draw. SpawnGacha fills the
 * column and sets the selected gacha, and Show redraws the rest of the screen from that selection.
 * A tap on a draw button goes through Confirm to the confirm dialog, whose answer starts
 * StartDrawGacha: it asks the server, plays the door and hands the results to the result dialog. A
 * draw that is still unanswered takes precedence over a new one, both when the screen is enabled
 * and when a draw starts. Rolling again passes through Confirm like a first draw.
 */
#include "game/shop/gacha/gacha_menu.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/rx/flow.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/alarm.h"
#include "game/data/helpers/orvane_date_time.h"
#include "game/data/helpers/texts.h"
#include "game/data/master_loader.h"
#include "game/data/models/shop.h"
#include "game/server/ask_server.h"
#include "game/server/server_api.h"
#include "game/shop/gacha/gacha_asset_loader.h"
#include "game/shop/gacha/gacha_confirm_dialog.h"
#include "game/shop/gacha/gacha_detail_dialogs.h"
#include "game/shop/gacha/gacha_door.h"
#include "game/shop/gacha/gacha_result_dialog.h"
#include "game/shop/gacha_helper.h"
#include "game/shop/shop_helper.h"
#include "game/state/gv.h"
#include "game/state/progress.h"
#include "game/ui/character_detail_dialog.h"
#include "game/ui/common_item_icon.h"
#include "game/ui/message_box.h"

namespace Orvane {

FIELDS(GachaUIGachaBannerNode, BannerButton, Banner, Name, Remaining, RemainingTime, Selected, New)
FIELDS(GachaMenu, Offer, Nothing, BannerParent, CharacterImage, OneRollCostImage, TenRollCostImage, GachaName,
       GachaPoint, OneRollOrb, TenRollOrb, OneRollPaidOrb, TenRollPaidOrb, RemainingTime, OneRollGuarantee,
       TenRollGuarantee, Point, Remaining, TraderButton, DetailButton, GachaRateButton, CharacterDetailButton,
       FreeRollButton, FreeTenRollButton, OneRollButton, TenRollButton, ConfirmDialog, Door, ResultDialog, DetailDialog,
       RateDialog, PUCharacterChangeTime)

namespace {

// Two limits apply, the gacha's own end date and the expiry that GachaHelper works out. Both are
// measured against the same moment.
bool IsOver(const Models::GachaDetail& gacha)
{
    const auto now = OrvaneDateTime::Now();
    return now > gacha.EndDate || GachaHelper::IsExpired(gacha, now);
}

// The first by id of those who come more easily.
std::string PickUpOf(const Models::GachaDetail& gacha)
{
    std::string first;
    // The order of the tables doesn't matter, since the smallest id wins across all three. As ids
    // carry the rarity digit after their prefix, CHR1... comes before CHR3.... An empty string
    // means that nobody is marked, and callers must test for it.
    for (const auto* table : {&gacha.RaritySSRGachaTable, &gacha.RarityRGachaTable, &gacha.RaritySRGachaTable}) {
        for (const auto& character : *table) {
            if (character.IsPickUp && (first.empty() || character.CharacterID < first)) first = character.CharacterID;
        }
    }
    return first;
}

// One that was drawn from before the game ended may not be offered any more.
Models::GachaDetail DrawnFrom(const AskedDraw& draw)
{
    const auto master = MasterLoader::GetMaster<Models::Gacha>("GAHCatalogue");
    const auto found = std::ranges::find(master->Gachas, draw.GachaID, [](const auto& gacha) { return gacha->ID; });
    // The fallback is an empty detail. Its SSR table names nobody, so CalculateEffect counts each
    // SSR as an ordinary one and the staging still works.
    return found == master->Gachas.end() ? Models::GachaDetail() : **found;
}

// Some are open for a while after one's first login.
void ShowRemaining(const Models::GachaDetail& gacha, const Ref<Entity>& sign, const Ref<Label>& time)
{
    sign->SetActive(gacha.ShowLimitedTimeAfterLogin > 0);
    time->SetText(EtcHelper::UIDisplayTimespan(OrvaneDateTime::Now() - GachaHelper::LimitedEndTime(gacha)));
}

// Everything but SR gets the words for SSR, R included. That does no harm on screen because
// ShowGuarantee hides both markers when the lowest rarity is R.
std::string GuaranteeOf(Rarity lowest) { return lowest == Rarity::SR ? "SR以上1体確定!!" : "SSR1体確定!!"; }

}

// ---- The column of banners

void GachaUIGachaBannerNode::Initialize(const std::shared_ptr<GachaData>& gacha, SelectedGacha& selected)
{
    // The button's handler keeps a reference to the selection, so the selection has to outlive
    // this node. It belongs to the GachaMenu that spawns the banners.
    const auto& id = gacha->GachaMaster->ID;
    GachaAssetLoader::LoadAndSetTab(*gacha->GachaMaster, Banner);
    Name->SetText(gacha->GachaMaster->Name);
    New->SetActive(GachaHelper::IsNewGacha(id));
    Bind(BannerButton, MenuButtonType::Tab, [gacha, &selected] { selected.Set(gacha); });
    selected
        .Subscribe([this, gacha, id](const std::shared_ptr<GachaData>& shown) {
            // Runs for every banner on each change of selection, so the remaining time is renewed
            // on those that aren't selected too.
            ShowRemaining(*gacha->GachaMaster, Remaining, RemainingTime);
            // The selection is null when no gacha is offered, hence the test before the id is
            // read.
            const bool isShown = shown && shown->GachaMaster->ID == id;
            Selected->SetActive(isShown);
            if (!isShown) return;
            // Being selected counts as having been seen: the flag is taken down for good in
            // GachaHelper, and the mark on this banner goes with it.
            GachaHelper::SetFlagDown(id);
            New->SetActive(false);
        })
        .AddTo(this);
}

// Rebuilds the column from the offered gachas and selects one. The gacha asked for by the scene
// parameter wins if it is still offered, otherwise the first one is taken. With nothing offered
// the selection becomes null and only the notice is left.
void GachaMenu::SpawnGacha()
{
    const auto& offered = gv::Instance().GachaDatas;
    Offer->SetActive(!offered.empty());
    Nothing->SetActive(offered.empty());
    // This runs again after an expired gacha or a refreshed list, so the old banners have to go
    // first or they would stand there twice.
    DestroyChildren(*BannerParent);
    auto& wanted = gv::Instance().SceneParameter;
    const auto id = wanted.IsGachaIDAvailable() ? wanted.GetGachaID() : "";
    const auto found = std::ranges::find(offered, id, [](const auto& gacha) { return gacha->GachaMaster->ID; });
    _selected.SetAndNotify(offered.empty() ? nullptr : found == offered.end() ? offered.front() : *found);
    for (const auto& gacha : offered) {
        TemplateFactory::Clone<GachaUIGachaBannerNode>("Gacha/GachaBanner", {.parent = BannerParent.Get()})
            ->Initialize(gacha, _selected);
    }
}

// ---- Its life

Stream<ILoadableMenu::LoadList> GachaMenu::GetPreLoaders() { return Return(GachaSceneLoader::GetPreLoaders()); }

// Sets up the wiring that lasts as long as the menu. Nothing is selected here: OnEnable does that
// through SpawnGacha, and the subscription to _selected passes it on to Show.
void GachaMenu::OnCreate()
{
    BindButtons();
    _selected.Subscribe([this](const std::shared_ptr<GachaData>& gacha) { Show(gacha); }).AddTo(this);
    ConfirmDialog->OnConfirmed()
        .Subscribe([this](DrawStatus status) {
            // The selection is read when the player confirms. It can be dereferenced because
            // Confirm doesn't open the dialog without a selected gacha.
            StartDrawGacha(GachaDraws::Make(*_selected.Value(), status)).Subscribe().AddTo(this);
        })
        .AddTo(this);
    ConfirmDialog->OnWantsOrbs()
        .FlatMap([](Unit) { return ShopHelper::Open(Models::ShopType::PaidOrb); })
        .Subscribe()
        .AddTo(this);
    // What lies below the staging needn't be drawn until the player comes back to it.
    Door->OnClosed()
        .Subscribe([this](Unit) {
            // On rolling again the former results are still up, since neither ConfirmAgain nor
            // Confirm hides them. They vanish here, behind the closed door.
            ResultDialog->SetActive(false);
            Get<CanvasGroup>()->SetAlpha(0);
        })
        .AddTo(this);
    ResultDialog->OnRollAgain().Subscribe([this](DrawStatus status) { ConfirmAgain(status); }).AddTo(this);
    ResultDialog->CloseStream()
        .Subscribe([this](Unit) {
            // Undoes the transparency set when the door closed. The banners are rebuilt only if
            // the refresh reports a change, so otherwise the player's selection stays as it was.
            Get<CanvasGroup>()->SetAlpha(1);
            if (GachaHelper::RefreshGachaList()) SpawnGacha();
        })
        .AddTo(this);
}

// The column comes first, so that a resumed draw finds a selection to compare itself with in
// AfterDrawGacha.
void GachaMenu::OnEnable()
{
    SpawnGacha();
    if (const auto lost = GachaDraws::Unanswered()) StartDrawGacha(*lost).Subscribe().AddTo(this);
}

// Drops the timer that turns the pictures. SpawnGacha starts it again through Show when the menu
// is next enabled.
void GachaMenu::OnDisable() { _pictures = Subscription(); }

void GachaMenu::BindButtons()
{
    using Type = GachaDrawType;
    Bind(OneRollButton, MenuButtonType::OpenWindow, [this] { Confirm(Type::One, false); });
    Bind(TenRollButton, MenuButtonType::OpenWindow, [this] { Confirm(Type::Ten, false); });
    Bind(FreeRollButton, MenuButtonType::OpenWindow, [this] { Confirm(Type::One, true); });
    Bind(FreeTenRollButton, MenuButtonType::OpenWindow, [this] { Confirm(Type::Ten, true); });
    Bind(GachaRateButton, MenuButtonType::OpenWindow, [this] { return ShowRates(); });
    Bind(DetailButton, MenuButtonType::OpenWindow, [this] { return ShowDetail(); });
    Bind(CharacterDetailButton, MenuButtonType::None, [this] { return ShowPickUp(); });
    Bind(TraderButton, MenuButtonType::Common, [this] { return OpenTrader(); });
}

// ---- The selected gacha

void GachaMenu::Show(const std::shared_ptr<GachaData>& gacha)
{
    // Comes before the null check: the former gacha's timer must stop even if nothing follows, or
    // it would go on painting its characters.
    _pictures = Subscription();
    if (!gacha) return;
    const auto& master = *gacha->GachaMaster;
    // Has to precede the label below, which reads GranteePoint. AfterDrawGacha calls Show again,
    // and so the points are renewed after each draw too.
    gacha->UpdateCurrentUserGachaLimitPoint();
    GachaName->SetText(master.Name);
    Point->SetActive(master.ShowLimitPoint);
    GachaPoint->SetText(FormatNumber(gacha->GranteePoint, "N0"));
    ShowRemaining(master, Remaining, RemainingTime);
    CharacterDetailButton->Self().SetActive(!PickUpOf(master).empty());
    ShowGuarantee(master);
    ShowDrawButton(*gacha);
    Door->ChangeDoorImage(master);
    TurnPictures(gacha->GachaMaster);
}

// Sets prices and visibility of the paid buttons first and lets the free ones override them
// afterwards.
void GachaMenu::ShowDrawButton(const GachaData& gacha)
{
    const bool isOneFree = GachaHelper::CanFreeOneDraw(*gacha.GachaMaster);
    const bool isTenFree = GachaHelper::CanFreeTenDraw(*gacha.GachaMaster);
    ShowCost(OfferOf(gacha, {GachaCostType::Orb, GachaDrawType::One}), OneRollButton, OneRollCostImage, OneRollOrb);
    ShowCost(OfferOf(gacha, {GachaCostType::Orb, GachaDrawType::Ten}), TenRollButton, TenRollCostImage, TenRollOrb);
    const bool takesPaidOrbs = gacha.GachaMaster->Type == Models::GachaType::PaidOrb;
    OneRollPaidOrb->SetActive(takesPaidOrbs);
    TenRollPaidOrb->SetActive(takesPaidOrbs);
    // A free draw stands where the one that costs something comes back once it is taken.
    FreeRollButton->Self().SetActive(isOneFree);
    FreeTenRollButton->Self().SetActive(isTenFree);
    // Must come after ShowCost, which switches the button on or off by the offer and would bring
    // it back.
    if (isOneFree) OneRollButton->Self().SetActive(false);
    if (isTenFree) TenRollButton->Self().SetActive(false);
}

// It holds for the last of ten. Only where nobody can draw ten does it hold for one.
void GachaMenu::ShowGuarantee(const Models::GachaDetail& gacha)
{
    // A gacha with LowestRarity SR that isn't limited to single draws shows only the marker for
    // ten, with the words for SR.
    const bool isForOne = gacha.DrawType == Models::GachaDrawableType::Single;
    const bool isAny = gacha.LowestRarity != Rarity::R;
    OneRollGuarantee->SetActive(isAny && isForOne);
    TenRollGuarantee->SetActive(isAny && !isForOne);
    for (const auto& marker : {OneRollGuarantee, TenRollGuarantee}) {
        marker->GetInChildren<Label>()->SetText(GuaranteeOf(gacha.LowestRarity));
    }
}

// An offer that names a ticket is shown with that ticket's icon, any other with the orb's. The
// price is written in both cases.
void GachaMenu::ShowCost(const GachaOffer& offer, const Ref<Button>& button, const Ref<Image>& image,
                         const Ref<Label>& cost)
{
    button->Self().SetActive(offer.IsShown);
    ShowItemIcon(image, offer.Ticket, offer.Ticket.empty() ? ItemType::FreeOrb : ItemType::GachaTicket);
    cost->SetText(FormatNumber(offer.Cost, "N0"));
}

void GachaMenu::TurnPictures(const std::shared_ptr<const Models::GachaDetail>& gacha)
{
    // Without any names the method leaves the current picture alone. It also keeps the modulo
    // below from dividing by zero.
    const auto count = gacha->CharacterSpriteNames.size();
    if (count == 0) return;
    GachaAssetLoader::LoadAndSetCharacter(*gacha, 0, CharacterImage);
    _pictures = Alarm::Snooze(PUCharacterChangeTime).Subscribe([this, gacha, count](std::int64_t turn) {
        // Picture 0 is already up, so the turns start one further. With three names, turn 0 shows
        // picture 1, turn 1 picture 2, and turn 2 gives 3 % 3 = 0, the first again.
        GachaAssetLoader::LoadAndSetCharacter(*gacha, static_cast<std::size_t>(turn + 1) % count, CharacterImage);
    });
}

// ---- A draw

void GachaMenu::Confirm(GachaDrawType type, bool isFree)
{
    // The copy keeps the gacha alive for the message box below, even after it is gone from the
    // list of offers.
    const auto gacha = _selected.Value();
    if (!gacha) return;
    // Checked at the tap because the menu may have been open since before the end. The ended gacha
    // is taken off the list once the player has acknowledged it, and SpawnGacha then selects
    // another.
    if (IsOver(*gacha->GachaMaster)) {
        MessageBox::Confirm("ガチャ", "このガチャは終了しました。")
            .Subscribe([this, gacha](Unit) {
                std::erase(gv::Instance().GachaDatas, gacha);
                SpawnGacha();
            })
            .AddTo(this);
        return;
    }
    // The price is asked for in orbs, but the offer may name a ticket instead. So a free draw goes
    // before a ticket, and a ticket before orbs.
    const bool isTicket = !isFree && !OfferOf(*gacha, {GachaCostType::Orb, type}).Ticket.empty();
    const auto cost = isFree ? GachaCostType::Free : isTicket ? GachaCostType::Ticket : GachaCostType::Orb;
    ConfirmDialog->Initialize(*gacha, {cost, type});
}

// Keeps only the number of draws and whether it was free. Ticket or orbs is decided anew in
// Confirm, by what the offer says now.
void GachaMenu::ConfirmAgain(DrawStatus status) { Confirm(status.DrawType, status.CostType == GachaCostType::Free); }

// A draw whose answer got lost comes first: it may have been paid.
Flow<Unit> GachaMenu::StartDrawGacha(AskedDraw draw)
{
    // If one is pending, the draw just asked for is dropped. All that follows must use asked and
    // not draw, or the staging would belong to another gacha.
    const auto asked = GachaDraws::Unanswered().value_or(draw);
    Server::DrawResult result = co_await AskServer([asked] { return GachaDraws::Ask(asked); });
    // Has to happen before the effect and the duplicates are worked out. The result dialog matches
    // ids, duplicates and hidden rarities by their index, so a later change of order would mix
    // them up.
    GachaDraws::PutBestLast(result);
    // Done before the door plays, so that the price of another roll is known when the results open
    // and the menu below is already up to date.
    const auto again = AfterDrawGacha(asked, result);
    const auto hidden = co_await Door->Initialize(CalculateEffect(result.Draw, DrawnFrom(asked)));
    ResultDialog->Initialize({result, GachaDraws::IsDuplicate(result), again}, hidden, asked.Status);
    Door->Leave();
    // Forgotten only once the results are up. If the flow ends earlier, the draw is still pending
    // and OnEnable takes it up again.
    GachaDraws::Forget();
}

std::optional<GachaOffer> GachaMenu::AfterDrawGacha(const AskedDraw& draw, const Server::DrawResult& result)
{
    if (result.Missions) EtcHelper::OverwriteNewMission(*result.Missions);
    const auto shown = _selected.Value();
    // Renews points, prices and free draws, all of which the draw may have changed. Show copes
    // with a null selection.
    Show(shown);
    // A resumed draw may belong to a gacha other than the selected one. Then there is no offer to
    // repeat it.
    const bool isSame = shown && shown->GachaMaster->ID == draw.GachaID;
    const auto next = isSame ? OfferOf(*shown, draw.Status) : GachaOffer();
    // After the last ticket the next offer would cost orbs. Whoever drew by ticket isn't led on to
    // that price by the same button: the result is empty and RollAgain stays hidden.
    const bool tookLastTicket = draw.Status.CostType == GachaCostType::Ticket && next.Ticket.empty();
    if (!next.CanDraw() || tookLastTicket) return {};
    return next;
}

// ---- What there is to know

Flow<Unit> GachaMenu::ShowRates()
{
    // Held across the wait for the server, so the rates are stored with the gacha they were asked
    // for even if the selection changes meanwhile.
    const auto gacha = _selected.Value()->GachaMaster;
    const auto rates = co_await AskServer([gacha] { return ServerAPI::GetGachaAsObservable({gacha->ID}); });
    RateDialog->StoreRate(gacha, rates);
    co_return co_await RateDialog->Open();
}

Stream<Unit> GachaMenu::ShowDetail()
{
    // The id is taken at the tap. The dialog opens only after CreateLayout has delivered, so the
    // player doesn't see it half built.
    return AskServer([this, id = _selected.Value()->GachaMaster->ID] {
               DetailDialog->SetActive(true);
               return DetailDialog->CreateLayout(id);
           })
        .FlatMap([this](Unit) { return DetailDialog->Open(); });
}

Stream<Unit> GachaMenu::ShowPickUp()
{
    const auto id = PickUpOf(*_selected.Value()->GachaMaster);
    // Show hides the button when nobody is marked. Should it be called all the same, it completes
    // without opening anything.
    return id.empty() ? ReturnUnit() : CharacterDetailDialog::ShowCharacter(id, CharacterDetailStatus::Max);
}

// To the shop that takes this gacha's points.
Stream<Unit> GachaMenu::OpenTrader()
{
    std::string shop;
    // An item counts if its price includes the limit points of this very gacha. One such item is
    // enough for its shop, and the first shop that has one is taken.
    const auto takesPoints = [id = _selected.Value()->GachaMaster->ID](const auto& item) {
        return item->ExistsLimitPointInCost(id);
    };
    if (const auto master = MasterLoader::GetMaster<Models::Shop>("SHPCatalogue")) {
        const auto found = std::ranges::find_if(
            master->Shops, [&](const auto& one) { return std::ranges::any_of(one->ShopItems, takesPoints); });
        if (found != master->Shops.end()) shop = (*found)->ID;
    }
    // If the catalogue is missing or no shop takes the points, the id stays empty and the change
    // to the shop scene goes ahead regardless.
    return SceneParameter::ChangeTargetScene(SceneType::Shop, shop);
}

}
