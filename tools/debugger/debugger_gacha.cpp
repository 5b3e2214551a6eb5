/*
 * Publishes a made-up draw of ten heroes so that its staging can be watched without a real one.
 * OnStart fills the dropdown from one table, and a press on the button makes Start join the chosen
 * row with the fixed heroes of the other table.
 */
#include "tools/debugger/debugger_gacha.h"

namespace Orvane {

FIELDS(DebuggerGacha, BASE(DebuggerPanel), StartEffectButton, EffectSelectDropDown)

namespace {

struct Effect {
    const char* name;
    DoorStatus door;
    DashStatus dash;
};
using enum DoorStatus;
// The row number is also the dropdown's value, from 0 to 12: choosing 6 gives Silver_Dash_SR. New
// rows can go anywhere, as names and values are both taken from here.
constexpr Effect effects[] = {
    {"Bronze_Dash_Koke", Bronze, DashStatus::Koke},     {"Bronze_Dash_R", Bronze, DashStatus::R},
    {"Bronze_Dash_SR", Bronze, DashStatus::SR},         {"Bronze_Dash_SSR", Bronze, DashStatus::SSR},
    {"Bronze_Dash_Rocket", Bronze, DashStatus::Rocket}, {"Bronze_Dash_Syoukaku", Bronze, DashStatus::Syokaku},
    {"Silver_Dash_SR", Silver, DashStatus::SR},         {"Silver_Dash_SSR", Silver, DashStatus::SSR},
    {"Silver_Dash_Rocket", Silver, DashStatus::Rocket}, {"Silver_Dash_Syoukaku", Silver, DashStatus::Syokaku},
    {"Gold_Dash_SSR", Gold, DashStatus::SSR},           {"Gold_Dash_Rocket", Gold, DashStatus::Rocket},
    {"Gold_Dash_Syoukaku", Gold, DashStatus::Syokaku}};

struct Drawn {
    const char* id;
    GachaResultHide hide;
    bool isDuplicated;
};
// The flag in hide is true just where its two rarities differ; keep that when adding rows.
// isDuplicated is set by hand and not worked out from the ids: the second CHR3042001 says false,
// the fourth row true.
constexpr Drawn drawn[] = {
    {"CHR3042001", {true, Rarity::SSR, Rarity::SR}, false}, {"CHR3042001", {false, Rarity::SSR, Rarity::SSR}, false},
    {"CHR2021001", {true, Rarity::SR, Rarity::R}, false},   {"CHR3042001", {true, Rarity::SSR, Rarity::R}, true},
    {"CHR1001001", {false, Rarity::R, Rarity::R}, true},    {"CHR2021001", {false, Rarity::SR, Rarity::SR}, true},
    {"CHR1001001", {false, Rarity::R, Rarity::R}, true},    {"CHR2021001", {false, Rarity::SR, Rarity::SR}, true},
    {"CHR3042001", {true, Rarity::SSR, Rarity::R}, false},  {"CHR1001001", {false, Rarity::R, Rarity::R}, true}};

}

void DebuggerGacha::OnStart()
{
    std::vector<std::string> names;
    for (const auto& effect : effects) names.emplace_back(effect.name);
    EffectSelectDropDown->SetOptions(std::move(names));
    StartEffectButton->OnClick().Subscribe([this](Unit) { Start(); }).AddTo(this);
}

void DebuggerGacha::Start()
{
    // Set before the draw is published, so that a listener who asks at once already finds it.
    IsUsingDebug = true;
    const auto& effect = effects[EffectSelectDropDown->Value()];
    Gachaparam param{effect.door, effect.dash, {}, {}};
    for (const auto& one : drawn) {
        // The three lists grow together, because the same place in each belongs to the same hero.
        param.HideResult.push_back(one.hide);
        param.DrawResult.DrawResult.Draw.emplace_back(one.id);
        param.DrawResult.IsDuplicated.push_back(one.isDuplicated);
    }
    _gachaParam.OnNext(param);
}

}
