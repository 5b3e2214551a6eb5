/*
 * Shows the states of a party's leader or of an enemy as a row of icons. A new status clears the
 * row and subscribes to its states; these come in through Add, which groups them by kind, and
 * leave through Remove, which drops a kind with its last state. Both lay the row out again when
 * the kinds change. The update hides the row near a boss, blinks what is about to end and turns
 * the pages.
 */
#include "game/ingame/state_icons.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/render/pictures.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_sprite.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"
#include "framework/assets/template_factory.h"
#include "game/combat/combatants.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/enemy_manager.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(PlayerUIStateIconController)

namespace {

constexpr float Distance_On_Screen = 40;
constexpr float Distance_In_World = 0.42f;

}

void PlayerUIStateIconController::Initialize(const IStatusesManager& manager, const Ref<Entity>& iconParent,
                                             ParentType type)
{
    // Clearing first lets this be called again for another manager without leaving old icons or
    // subscriptions behind.
    Clear();
    // Kept as a bare address, so the manager must outlive the following.
    _manager = &manager;
    _parent = iconParent;
    _type = type;
    manager.CurrentStatus().Subscribe([this](const Ref<Status>& status) { Follow(status); }).AddTo(_following);
}

void PlayerUIStateIconController::Clear()
{
    // The following ends first, so no change of status can fill the row again after it has been
    // emptied.
    _following.Clear();
    Follow({});
}

int PlayerUIStateIconController::Count() const
{
    return static_cast<int>(std::ranges::count_if(_kinds, [](const Kind& kind) { return bool(kind.icon); }));
}

// Another leads: his states take the place of the former one's.
void PlayerUIStateIconController::Follow(const Ref<Status>& status)
{
    // The former one's subscriptions go before his kinds, so none of his states can reach Add or
    // Remove for the new row.
    _states.Clear();
    for (const auto& kind : _kinds) {
        if (kind.icon) kind.icon->Destroy();
    }
    _kinds.clear();
    _page = 0;
    if (!status) return;
    _manager->GetStateManager()
        .OnAddState(*status, true)
        .Subscribe([this](const StatePtr& state) { Add(state); })
        .AddTo(_states);
}

// What a hero suffers from is told above his head.
bool PlayerUIStateIconController::IsShown(const State& state) const
{
    return state.StateType != StateType::BadStatus && state.IsVisibleIcon() &&
           !(_type == ParentType::Character && state.StateType == StateType::Debuff);
}

void PlayerUIStateIconController::Add(const StatePtr& state)
{
    if (!IsShown(*state)) return;
    // A kind is a state type together with a parameter type. A second state of the same kind
    // raises the count to 2 and gets no icon of its own.
    const auto same = std::ranges::find_if(
        _kinds, [&](const Kind& kind) { return kind.state->Is(state->StateType, state->ParamType); });
    if (same == _kinds.end()) {
        _kinds.push_back({.state = state, .icon = SpawnIcon(*state)});
        _turnsPages = bool(_kinds.back().icon);
        _untilNextPage = RunCoordinator::Instance().BuffIconListChangingTime;
        LayOut();
    } else {
        ++same->count;
    }
    // Captured as a bare address, so the state's own stream holds no StatePtr back to it.
    const auto* gone = state.get();
    state->OnRemove().Subscribe([this, gone](State::RemoveCause) { Remove(*gone); }).AddTo(_states);
}

void PlayerUIStateIconController::Remove(const State& state)
{
    const auto same = std::ranges::find_if(
        _kinds, [&](const Kind& kind) { return kind.state->Is(state.StateType, state.ParamType); });
    // With two states of a kind the first removal leaves a count of 1 and the icon stays; the
    // second takes it away. A kind that isn't in the list is passed over.
    if (same == _kinds.end() || --same->count > 0) return;
    if (same->icon) same->icon->Destroy();
    _kinds.erase(same);
    // Five or fewer fit on the first page, and a later page would then be empty.
    if (Count() <= Icon_Showing_Per_Page) _page = 0;
    LayOut();
}

Ref<Entity> PlayerUIStateIconController::SpawnIcon(const State& state) const
{
    const auto picture = state.GetIconPath() + ".svg";
    // Such a kind is still counted in the list, but has no icon and takes no place in the row.
    if (state.StateType == StateType::AntiKnockBack || !HasPicture(picture)) return {};
    if (_type == ParentType::Enemy) {
        auto& icon = TemplateFactory::Clone("Templates/InGame/BuffImage", {.parent = _parent.Get()});
        icon.Get<Image>()->SetPicture(picture);
        return &icon;
    }
    auto& icon = TemplateFactory::Clone("Templates/InGame/BuffSprite", {.parent = _parent.Get()});
    icon.Get<WorldSprite>()->Picture = picture;
    return &icon;
}

// The icons of the page stand side by side, in the world around the middle; the others wait.
void PlayerUIStateIconController::LayOut()
{
    const int first = _page * Icon_Showing_Per_Page, onPage = std::min(Count() - first, Icon_Showing_Per_Page);
    // Places count from the start of the page: on the second page the first five icons get -5 to
    // -1 and are hidden, and the sixth gets 0.
    int place = -first;
    for (const auto& kind : _kinds) {
        if (!kind.icon) continue;
        const bool isOnPage = !_givesWay && place >= 0 && place < Icon_Showing_Per_Page;
        kind.icon->SetActive(isOnPage);
        const auto at = static_cast<float>(place++);
        // On the screen the row grows from its start: 0, 40, 80. In the world it is centred: three
        // icons stand at -0.42, 0 and 0.42.
        if (const auto frame = kind.icon->Get<Rectangle>()) {
            frame->SetAnchoredPosition({at * Distance_On_Screen, 0});
        } else {
            kind.icon->place.position.x = (at - static_cast<float>(onPage - 1) / 2) * Distance_In_World;
        }
    }
}

bool PlayerUIStateIconController::IsAmongMarks() const
{
    constexpr float close = 13;
    if (_type != ParentType::Character || !_parent) return false;
    const auto enemies = EnemyManager::TryInstance();
    const auto boss = enemies ? enemies->Target.Value() : Ref<EnemyController>();
    // Distance is taken along z alone, so standing in another lane makes no difference.
    return boss && std::abs(boss->Place().WorldPosition().z - _parent->place.WorldPosition().z) < close;
}

void PlayerUIStateIconController::OnUpdate()
{
    // The row is laid out again just when the answer changes, not in each frame.
    if (const bool isAmongMarks = IsAmongMarks(); std::exchange(_givesWay, isAmongMarks) != isAmongMarks) LayOut();
    for (const auto& kind : _kinds) {
        if (kind.icon && !kind.state->IsPermanent) Blink(kind);
    }
    if (!_turnsPages || (_untilNextPage -= Time().delta) > 0) return;
    _untilNextPage = RunCoordinator::Instance().BuffIconListChangingTime;
    const int count = Count();
    if (count <= Icon_Showing_Per_Page) return;
    // With seven icons the second page starts at 5 and is shown; a third would start at 10, past
    // the end, so the first one comes back.
    if (++_page * Icon_Showing_Per_Page >= count) _page = 0;
    LayOut();
}

void PlayerUIStateIconController::Blink(const Kind& kind) const
{
    const float left = kind.state->RemainingTime().Value();
    if (left > Icon_Blink_Start_Second) return;
    // Steps of 0.2 seconds, even ones visible: with 2.7 seconds left it is step 1 and hidden, with
    // 2.5 left step 2 and visible.
    const int step = static_cast<int>((Icon_Blink_Start_Second - left) / Icon_Blink_Interval_Second);
    const float alpha = step % 2 == 0 ? 1.0f : 0.0f;
    if (const auto image = kind.icon->Get<Image>()) image->SetAlpha(alpha);
    if (const auto sprite = kind.icon->Get<WorldSprite>()) sprite->Color.a = alpha;
}

}
