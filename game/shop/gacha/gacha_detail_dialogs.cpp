/*
 * Fills two dialogs about a gacha: its article, looked up by id in title data, and its table of
 * rates. For the table, StoreRate keeps the server's answer and decides whether tabs are needed,
 * and Show rebuilds all rows from that copy at each change of tab. GachaHelper mixes rarity totals
 * into the character list under keys made so that one descending sort groups everything, and each
 * row node tells from its key which kind it is.
 */
#include "game/shop/gacha/gacha_detail_dialogs.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "framework/app/entities.h"
#include "framework/assets/template_factory.h"
#include "framework/rx/alarm.h"
#include "game/data/master_loader.h"
#include "game/data/models/character.h"
#include "game/state/title_data.h"
#include "game/ui/layout_viewer.h"
#include "game/ui/navigation.h"
#include "game/ui/tab.h"

namespace Orvane {

FIELDS(GachaUIDetailDialog, BASE(DialogBase), CloseButton, LayoutViewer, ScrollRect)
FIELDS(GachaUIEmissionRateNode, CharacterName, EmissionRate, RarityText)
FIELDS(GachaUIEmissionRateDialog, BASE(DialogBase), CloseButton, EmissionParent, EmissionTemplate,
       RarityEmmisionTemplate, ButtonParent, NormalTab, SpecialTab, ScrollStatus, Rule)

// ---- The article

void GachaUIDetailDialog::OnCreate() { BindClose(CloseButton); }

Stream<Unit> GachaUIDetailDialog::CreateLayout(const std::string& gachaID)
{
    // The id is captured by value, since the lookup runs when the JSON arrives and the caller's
    // string may be gone by then.
    return EtcHelper::GetTitleDataJSON("GACHA_DETAIL_JSON").FlatMap([this, gachaID](const std::string& json) {
        const auto articles = AllTitleDataBase::GetDataByJson<GachaDetailData>(json);
        const auto found = std::ranges::find(articles, gachaID, &GachaDetailData::GachaID);
        ScrollRect->ScrollToTop();
        if (found != articles.end()) return LayoutViewer->CreateLayout(found->Article);
        // Without an article the previous gacha's layout must go, or it would stand under the new
        // one. The stream still yields.
        LayoutViewer->Clear();
        return ReturnUnit();
    });
}

// ---- The rates

GachaHelper::Rates GachaHelper::AddRarityRate(Rates characters, const std::vector<std::pair<Rarity, float>>& rarities)
{
    for (const auto& [rarity, rate] : rarities) {
        const int number = static_cast<int>(rarity);  // here R is 0
        // Checked before the rate, so an invalid rarity throws even at rate 0. Valid ones without
        // a positive rate just get no row.
        if (number < 0 || number > 2) throw ArgumentException("不正な値が含まれている");
        // SSR has number 2 and becomes "CHR3Rate".
        if (rate > 0) characters.emplace_back(Format("CHR{0}Rate", number + 1), rate);
    }
    return characters;
}

// Looks anywhere in the key, so no character id may contain "Rate".
bool GachaHelper::IsRarityRate(const std::string& key) { return key.find("Rate") != std::string::npos; }

void GachaUIEmissionRateNode::Initialize(const std::string& key, float rate)
{
    static constexpr const char* names[] = {"R", "SR", "SSR"};
    EmissionRate->SetText(FormatNumber(rate, "0.000") + "%");
    if (GachaHelper::IsRarityRate(key)) {
        CharacterName->SetText("全体");
        // The fourth character is the digit: in "CHR3Rate" it is '3', and '3' - '1' = 2 picks
        // "SSR".
        RarityText->SetText(names[key[3] - '1']);
        return;
    }
    const auto character = MasterLoader::GetMaster<Models::Character>(key);
    // For an unknown character the rate is already set, while name and rarity keep the template's
    // text.
    if (!character) return;
    CharacterName->SetText(character->Name);
    // Character rarities count from 1 here. The clamp keeps the index inside the table: 0 shows as
    // R, 4 as SSR.
    RarityText->SetText(names[std::clamp(static_cast<int>(character->Rarity), 1, 3) - 1]);
}

void GachaUIEmissionRateDialog::OnCreate()
{
    BindClose(CloseButton);
    NormalTab->Initialize(0);
    SpecialTab->Initialize(1);
    // The keys 0 and 1 given above come back on a tap, and 1 stands for the last draw.
    for (const auto& tab : {NormalTab, SpecialTab}) {
        tab->SubscribeClickButton(ButtonBlock(), MenuButtonType::Tab);
        tab->OnTap().Subscribe([this](int key) { Show(key == 1); }).AddTo(this);
    }
}

void GachaUIEmissionRateDialog::StoreRate(const std::shared_ptr<const Models::GachaDetail>& gacha,
                                          const Server::GetGachaResponse& rates)
{
    _rates = rates;
    Rule->SetText(gacha->Description);
    // A lowest rarity above R is the promise. With it, a single-draw gacha shows the last draw's
    // rates at once without tabs; other gachas get tabs and begin with the normal rates. Without
    // it there are the normal rates alone.
    const bool isPromising = gacha->LowestRarity != Rarity::R;
    const bool isSingle = gacha->DrawType == Models::GachaDrawableType::Single;
    SetActive(true);
    ButtonParent->SetActive(isPromising && !isSingle);
    Show(isPromising && isSingle);
}

void GachaUIEmissionRateDialog::Show(bool isLastDraw)
{
    NormalTab->ChangeSelected(!isLastDraw);
    SpecialTab->ChangeSelected(isLastDraw);
    // AddRarityRate takes the list by value, so the totals are added to a copy and _rates doesn't
    // grow with each change of tab.
    auto all = isLastDraw ? GachaHelper::AddRarityRate(_rates.LastDrawRate, _rates.LastDrawRarityRate)
                          : GachaHelper::AddRarityRate(_rates.Rate, _rates.RarityRate);
    // 'R' sorts above the digits, so descending order gives "CHR3Rate", "CHR3012", "CHR3001",
    // "CHR2Rate": each total heads its characters.
    std::ranges::sort(all, std::greater<>(), [](const auto& rate) { return rate.first; });
    DestroyChildren(*EmissionParent);
    for (const auto& [key, rate] : all) {
        const auto& row = GachaHelper::IsRarityRate(key) ? RarityEmmisionTemplate : EmissionTemplate;
        TemplateFactory::Clone<GachaUIEmissionRateNode>(*row, {.parent = EmissionParent.Get()})->Initialize(key, rate);
    }
    Alarm::Delay(3).Subscribe([this](Unit) { ScrollStatus->ScrollToTop(); }).AddTo(this);
}

}
