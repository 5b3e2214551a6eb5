#include "game/player/player_switching.h"

#include <algorithm>
#include <optional>

#include "engine/core/exception.h"
#include "engine/rx/time.h"
#include "game/data/models/character.h"
#include "game/player/character.h"
#include "game/player/hindrances.h"
#include "game/player/player_controller.h"
#include "game/player/player_hits.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(PlayerSwitching, BASE(PlayerPart))

using Result = ChangeCharacterRequestResult;

// Whoever taps at a face twice or more means the one who was there at first, and not the next who has slid into his
// place; and wants her skill, as two taps in the middle do. A swipe turns the ring each time.
void PlayerSwitching::Begin()
{
    constexpr double quick = 0.4;
    using Direction = InGameEvents::InputDirection;
    if (IsRemote()) return;
    Run()
        .Events.CharaChangeEvent
        .Subscribe([this, came = std::optional<Direction>(), taps = 0, tapped = 0.0](Direction from) mutable {
            const bool isMeant = came == from && Time().real - tapped < quick && Run().Controls.IsOperationButtonMode();
            const int before = _currentIndex.Value();
            taps = isMeant ? taps + 1 : 1;
            if (!isMeant) Request(from);
            if (taps == 2) Run().Events.SkillEvent.OnNext();
            came = isMeant || _currentIndex.Value() != before ? std::optional(from) : std::nullopt;
            tapped = Time().real;
        })
        .AddTo(this);
}

bool PlayerSwitching::IsAbleToChangeChara() const
{
    return !IsRemote() && Player->IsRunning() && !Player->IsAllowAnimationMove() && !IsHindered(&Hindrance::Switch);
}

void PlayerSwitching::Request(InGameEvents::InputDirection direction)
{
    if (!IsAbleToChangeChara()) return;
    if (Player->Hits().IsKnockbacking()) {
        _late = Player->Hits().OnceItStands().Subscribe([this, direction](Unit) { Request(direction); });
        return;
    }
    const bool toRight = direction == InGameEvents::InputDirection::Right;
    const auto& next =
        Player
            ->AllCharacter()[static_cast<std::size_t>(GetCirculatedIndex(_currentIndex.Value() + (toRight ? 1 : -1)))];
    const bool may =
        Player->CanControl() && !Player->IsLifted() && Player->IsCharacterChangeAllowed && !next->IsChangeCoolTime();
    Tell(toRight ? (may ? Result::RightSucceeded : Result::RightFailed)
                 : (may ? Result::LeftSucceeded : Result::LeftFailed));
}

void PlayerSwitching::ForceChangeCharacter()
{
    if (IsAbleToChangeChara() && Player->CanControl()) Tell(Result::RightSucceeded);
}

// The new one leads before anybody hears of it.
void PlayerSwitching::Tell(Result result)
{
    if (result == Result::RightSucceeded) Lead(GetCirculatedIndex(_currentIndex.Value() + 1));
    if (result == Result::LeftSucceeded) Lead(GetCirculatedIndex(_currentIndex.Value() - 1));
    _onResult.OnNext(result);
}

int PlayerSwitching::GetCirculatedIndex(int index) const
{
    const int count = static_cast<int>(Player->AllCharacter().size());
    return index < 0 ? count - 1 : index >= count ? 0 : index;
}

void PlayerSwitching::Lead(int index)
{
    if (index == _currentIndex.Value()) return;
    const auto& all = Player->AllCharacter();
    const int before = _currentIndex.Value();
    auto& next = *all.at(static_cast<std::size_t>(index));
    if (before >= 0) {
        next.PlayCharaChangeEffect(&Self());
        all[static_cast<std::size_t>(before)]->SetCharacterMode(CharacterMode::Assist);
    }
    next.SetCharacterMode(CharacterMode::Main);
    _currentAttribute.Set(next.Master()->Attributes);
    _currentStatus.Set(&next.Status());
    _currentIndex.Set(index);
}

void PlayerSwitching::OnNetplayStream(net::NetplayStream& stream)
{
    std::int32_t index = _currentIndex.Value();
    stream.Exchange(index);
    if (stream.IsWriting()) return;
    if (index < 0 || index >= static_cast<std::int32_t>(Player->AllCharacter().size())) {
        throw FormatException("a party is led by nobody");
    }
    Lead(index);
}

}
