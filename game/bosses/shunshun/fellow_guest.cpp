#include <algorithm>
#include <cmath>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/world_figure.h"
#include "framework/app/behaviour.h"
#include "game/motions/motion_controller_base.h"
#include "game/player/character.h"
#include "game/player/player_controller.h"
#include "game/run/lane.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

static constexpr float Fall_Time = 0.25f;

// On each of several seats. Once the party has taken one of them, its heroes who wait drop onto the others. Where it
// goes to one that is taken they hop on, until all are thrown up.
class FellowGuest final : public BrindleBehaviour {
private:
    void OnUpdate() override;
    bool IsTakenBy(const PlayerController& party) const;
    int Rank(const PlayerController& party) const;
    void Seat(const std::string& hero);
    void Settle();
    bool HasGuest() const { return Figure->Self().IsActiveSelf() && _since > Fall_Time; }

    Ref<WorldFigure> Figure;
    Ref<Entity> Above;     // what invites to this seat
    float ComesAfter = 0;  // seconds since the seat is there
    std::string SitMotion = "sit", FlyMotion = "fall";

    std::vector<Ref<FellowGuest>> _row;  // of seats, this one as well
    float _age = 0, _since = 0;          // he began to drop
    float _high = 0;                     // from there
    bool _hasFlown = false;
    std::string _motion;
};

FIELDS(FellowGuest, Figure, Above, ComesAfter, SitMotion, FlyMotion)

namespace {

std::string FigureOfWaiting(const PlayerController& party, int rank)  // none: empty
{
    for (const auto& hero : party.AllCharacter()) {
        if (hero.Get() == &party.CurrentCharacter() || rank-- > 0) continue;
        const auto figure = hero->MotionController().Get<WorldFigure>();
        return figure ? figure->Figure : "";
    }
    return {};
}

}

bool FellowGuest::IsTakenBy(const PlayerController& party) const
{
    return std::abs(Place().WorldPosition().x - party.Place().WorldPosition().x) < LaneWidth / 2;
}

// Among the seats that the party has left.
int FellowGuest::Rank(const PlayerController& party) const
{
    const auto self = std::ranges::find(_row, this, &Ref<FellowGuest>::Get);
    return static_cast<int>(
        std::count_if(_row.begin(), self, [&](const auto& seat) { return seat && !seat->IsTakenBy(party); }));
}

void FellowGuest::OnUpdate()
{
    const auto party = RunCoordinator::Instance().MyPlayer();
    if (!party) return;
    if (_row.empty()) _row = World::Current().FindAll<FellowGuest>(false);
    _age += Time().delta;
    const bool isTaken = std::ranges::any_of(_row, [&](const auto& seat) { return seat && seat->IsTakenBy(*party); });
    if (isTaken && _age >= ComesAfter && !_hasFlown) {
        Seat(IsTakenBy(*party) ? "" : FigureOfWaiting(*party, Rank(*party)));
    }
    Settle();
}

void FellowGuest::Seat(const std::string& hero)
{
    if (!hero.empty()) Figure->Figure = hero;
    auto& guest = Figure->Self();
    if (guest.IsActiveSelf() == !hero.empty()) return;
    guest.SetActive(!hero.empty());
    _motion.clear();
    _since = 0;
    constexpr float far = 5, hop = 1;
    _high = std::ranges::any_of(_row, [](const auto& seat) { return seat && seat->HasGuest(); }) ? hop : far;
}

void FellowGuest::Settle()
{
    constexpr float off = 0.3f;
    const bool flies = Self().Parent()->place.position.y > off, isFree = !Figure->Self().IsActiveSelf();
    _hasFlown |= flies && _age > ComesAfter;  // before that it only comes down
    Above->SetActive(isFree && !flies && !_hasFlown);
    if (isFree) return;
    _since += Time().delta;
    const float share = Clamp01(_since / Fall_Time);
    Figure->Place().position.y = _high * (1 - share * share);
    const auto& motion = flies ? FlyMotion : SitMotion;
    if (std::exchange(_motion, motion) != motion) Figure->Play(motion);
}

}
