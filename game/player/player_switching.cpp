#include "game/player/player_switching.h"

#include <algorithm>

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

void PlayerSwitching::Begin()
{
    if (IsRemote()) return;
    Run().Events.CharaChangeEvent.Subscribe([this](Direction from) { Answer(from); }).AddTo(this);
}

// Whoever taps at a face twice or more means the one who was there at first, and not the next who has slid into his
// place; and wants her skill, as two taps in the middle do. A swipe turns the ring each time.
void PlayerSwitching::Answer(Direction from)
{
    constexpr double quick = 0.4;
    const bool isMeant = _tapped == from && Time().real - _tappedAt < quick && Run().Controls.IsOperationButtonMode();
    _taps = isMeant ? _taps + 1 : 1;
    _tappedAt = Time().real;
    if (!isMeant) {
        _tapped = Request(from) ? std::optional(from) : std::nullopt;
    } else if (_taps == 2) {
        _lateSkill = Player->Hits().OnceItStands().Subscribe([](Unit) { Run().Events.SkillEvent.OnNext(); });
    }
}

bool PlayerSwitching::IsAbleToChangeChara() const
{
    return !IsRemote() && Player->IsRunning() && !Player->IsAllowAnimationMove() && !IsHindered(&Hindrance::Switch);
}

// Whether that one leads now, or will as soon as the party stands.
bool PlayerSwitching::Request(Direction direction)
{
    if (!IsAbleToChangeChara()) return false;
    if (Player->Hits().IsKnockbacking()) {
        _late = Player->Hits().OnceItStands().Subscribe([this, direction](Unit) { Request(direction); });
        return true;
    }
    const bool toRight = direction == Direction::Right;
    const auto& next =
        Player
            ->AllCharacter()[static_cast<std::size_t>(GetCirculatedIndex(_currentIndex.Value() + (toRight ? 1 : -1)))];
    const bool may =
        Player->CanControl() && !Player->IsLifted() && Player->IsCharacterChangeAllowed && !next->IsChangeCoolTime();
    Tell(toRight ? (may ? Result::RightSucceeded : Result::RightFailed)
                 : (may ? Result::LeftSucceeded : Result::LeftFailed));
    return may;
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
