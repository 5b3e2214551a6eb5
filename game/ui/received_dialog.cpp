#include "game/ui/received_dialog.h"

#include <algorithm>

#include "engine/animation/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/rectangle.h"
#include "framework/assets/template_factory.h"
#include "game/ui/currency_bars.h"

namespace Orvane {

FIELDS(ReceivedDialog, BASE(DialogBase), GiftTemplate, RewardParent, Flight, Scroll, Note, OKButton)

namespace {

constexpr int inARow = 4;
constexpr int mostRows = 4;  // beyond them the gifts scroll
constexpr float rowHeight = 136;

// Ten letters with gold in each are one heap of gold. Of characters each has a face.
std::vector<Gift> Heaped(const std::vector<Gift>& gifts)
{
    std::vector<Gift> heaps;
    for (const auto& gift : gifts) {
        const auto same = std::ranges::find_if(heaps, [&](const Gift& heap) {
            return heap.Type == gift.Type && heap.ID == gift.ID && heap.Pass == gift.Pass;
        });
        if (same == heaps.end() || gift.Type == ItemType::Character) {
            heaps.push_back(gift);
        } else {
            same->Count += gift.Count;
        }
    }
    return heaps;
}

}

void ReceivedDialog::OnCreate()
{
    Bind(OKButton, MenuButtonType::CloseWindow, [this] { return SendOff(); });
}

void ReceivedDialog::Show(std::vector<Gift> gifts, const std::string& note)
{
    _gifts = Heaped(gifts);
    SetActive(true);
    for (const auto& slot : std::exchange(_slots, {})) slot->Destroy();
    for (const auto& gift : _gifts) {
        const auto slot = TemplateFactory::Clone<GiftSlot>(*GiftTemplate, {.parent = RewardParent.Get()});
        slot->Show(gift);
        _slots.emplace_back(&slot->Self());
    }
    const int rows = std::clamp((static_cast<int>(_gifts.size()) + inARow - 1) / inARow, 1, mostRows);
    Scroll->SetHeight(rowHeight * static_cast<float>(rows));
    Note->Self().SetActive(!note.empty());
    Note->SetText(note);
    for (const auto& purse : Self().Root().GetAllInChildren<Purse>()) purse->Hold();
    Open().Subscribe().AddTo(this);
}

// The window leaves while its gifts fly: whoever has said OK looks at the menu already, and wants to go on.
Flow<Unit> ReceivedDialog::SendOff()
{
    constexpr float seconds = 0.3f, between = 0.1f;  // first to last; together as long as the window takes to leave
    const auto slots = std::exchange(_slots, {});
    const auto flying = std::min<std::size_t>(slots.size(), inARow * mostRows);  // the others are out of sight
    for (std::size_t i = 0; i < flying; ++i) {
        auto& slot = *slots[i];
        const auto area = PlaceOf(_gifts[i])->Get<engine::Rectangle>()->ScreenArea();
        const auto target = Flight->Get<engine::Rectangle>()->ToLocal(area.Center());
        slot.SetParent(Flight.Get());
        const float delay = between * static_cast<float>(i) / static_cast<float>(flying);
        MoveTo(slot, {target.x, target.y, 0}, seconds)->SetEase(Ease::InOutCubic)->SetDelay(delay);
        ScaleTo(slot, {0.3f, 0.3f, 1}, seconds)->SetEase(Ease::InOutCubic)->SetDelay(delay);
    }
    co_await Close(Cause::Close);
    co_await OnClose().First();
    for (const auto& slot : slots) slot->Destroy();
    for (const auto& purse : Self().Root().GetAllInChildren<Purse>()) purse->Arrive();
}

// Gold and orbs have their purse at the top, if the menu shows it. All else is looked for at home.
Ref<Entity> ReceivedDialog::PlaceOf(const Gift& gift) const
{
    auto& menu = Self().Root();
    Ref<Purse> purse;
    if (gift.Type == ItemType::G) purse = menu.GetInChildren<PlayerGoldUI>();
    if (gift.Type == ItemType::FreeOrb || gift.Type == ItemType::PaidOrb) purse = menu.GetInChildren<PlayerOrbUI>();
    if (purse) return &purse->Self();
    const auto home = menu.Find("HomeButton");
    return home ? home : menu.Find("SubWindowButton");  // this is home: behind that lies the bag
}

}
