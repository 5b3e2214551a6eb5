#pragma once

#include <optional>

#include "game/combat/combatants.h"
#include "game/player/player_part.h"
#include "game/run/in_game_events.h"

namespace Orvane {

class Character;

ENUM(ChangeCharacterRequestResult, LeftSucceeded = 0, LeftFailed = 1, RightSucceeded = 2, RightFailed = 3)

// Who of the three leads the party. They stand in a circle: left and right lead to the next one.
class PlayerSwitching : public PlayerPart {
public:
    void Begin() override;
    void ForceChangeCharacter();  // to the right, whoever is resting
    bool IsAbleToChangeChara() const;

    const Property<int>& CurrentIndex() const { return _currentIndex; }  // -1 before there are any
    const Property<Ref<Status>>& CurrentStatus() const { return _currentStatus; }
    const Property<Models::Attributes>& CurrentAttribute() const { return _currentAttribute; }
    const Stream<ChangeCharacterRequestResult>& OnResult() const { return _onResult; }
    void Lead(int index);

protected:
    void OnNetplayStream(net::NetplayStream& stream) override;

private:
    using Direction = InGameEvents::InputDirection;

    void Answer(Direction from);
    bool Request(Direction direction);
    void Tell(ChangeCharacterRequestResult result);
    int GetCirculatedIndex(int index) const;

    Property<int> _currentIndex{-1};
    Property<Ref<Status>> _currentStatus;
    Property<Models::Attributes> _currentAttribute{Models::Attributes::Nothing};
    Subject<ChangeCharacterRequestResult> _onResult;
    SerialSubscription _late, _lateSkill;  // who was asked for while the party was thrown back, and for what
    std::optional<Direction> _tapped;      // from where somebody came,
    int _taps = 0;                         // after so many taps,
    double _tappedAt = 0;                  // the last of them then
};

}
