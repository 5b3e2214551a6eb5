#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/core/numbers.h"
#include "engine/object/entity.h"
#include "engine/rx/time.h"
#include "framework/app/behaviour.h"
#include "game/enemies/ranges/enemy_attack_range.h"

namespace Orvane {

// What gathers stands on one another, a part for each of the pieces that somebody else counts. A new one comes in at
// the foot and lifts the others. Blows make its piece smaller and drive it out at the side, and the others drop. If all
// go at once, the tower comes down on the party.
class PieceTower final : public BrindleBehaviour {
private:
    struct Part {
        bool stands = false;
        float height = 0;  // of its foot
        float out = 0;     // how far it has been struck out
        float flying = 0;  // seconds until it is gone
        Vector3 from, to;
    };

    void OnUpdate() override;
    void Swing();
    void Stand(std::size_t index, float foot);
    void Fly(std::size_t index);
    void Leave(std::size_t index, const Vector3& to);
    float Outwards() const { return Parts->place.position.x < 0 ? -1.0f : 1.0f; }  // not over whoever has built it

    Ref<Entity> Pieces;  // the last goes first
    Ref<Entity> Parts;   // as many
    Ref<Entity> Mallet;  // strikes along with the party
    float Height = 1;    // of a part
    float FarAway = 8;   // is the party
    std::vector<Part> _parts;
    float _grown = 1;
    float _struck = 0;  // 1 when a blow falls
};

FIELDS(PieceTower, Pieces, Parts, Mallet, Height, FarAway)

namespace {

constexpr float FlightTime = 0.45f;

}

void PieceTower::OnUpdate()
{
    const auto& pieces = Pieces->Children();
    _parts.resize(pieces.size());
    const bool isOver = std::ranges::none_of(pieces, [](const auto* piece) { return piece->IsActiveSelf(); });
    const auto standing = std::ranges::count_if(_parts, &Part::stands);
    if (isOver) _grown = 1;
    for (const auto* piece : pieces) {
        if (piece->IsActiveSelf()) _grown = std::max(_grown, piece->place.scale.y);
    }
    float foot = 0;
    for (std::size_t i = pieces.size(); i-- > 0;) {
        if (pieces[i]->IsActiveSelf()) {
            Stand(i, foot);
            foot += Height * _grown;
        } else if (_parts[i].stands) {
            const float across = (static_cast<float>(i % 4) - 1.5f) * LaneWidth - Parts->place.WorldPosition().x;
            const bool falls = isOver && standing > 1;
            if (!falls) _struck = 1;
            Leave(i, falls ? Vector3{across, -Parts->place.position.y, -FarAway} : Vector3{5 * Outwards(), -1, -1});
        }
        Fly(i);
    }
    Mallet->SetActive(!isOver);
    Swing();
}

void PieceTower::Swing()
{
    constexpr float back = 0.2f, raised = -58, down = 6;  // seconds and degrees
    Mallet->place.rotation = Quaternion::Euler(0, 0, Outwards() * Lerp(raised, down, _struck));
    _struck = std::max(0.0f, _struck - Time().delta / back);
}

void PieceTower::Stand(std::size_t index, float foot)
{
    constexpr float falls = 16, pushed = 0.8f, swayed = 0.035f, least = 0.05f;
    auto& part = _parts[index];
    if (!part.stands) part = {.stands = true, .height = foot};
    const float step = falls * Time().delta;
    part.height += std::clamp(foot - part.height, -step, step);
    const float out = 1 - Pieces->Children()[index]->place.scale.y / _grown;
    if (out > part.out + least) _struck = 1;
    part.out = out;
    auto& drawn = *Parts->Children()[index];
    const float sway = std::sin(static_cast<float>(Time().game) * 5) * (_grown - 0.8f);
    drawn.place.position = {2 * pushed * part.out * Outwards() + swayed * part.height * part.height * sway, part.height,
                            0};
    drawn.place.rotation = Quaternion::Euler(0, 0, -12 * part.out * Outwards() - 6 * sway);
    drawn.place.scale = {_grown, _grown, 1};
    drawn.SetActive(true);
}

void PieceTower::Leave(std::size_t index, const Vector3& to)
{
    auto& part = _parts[index];
    part.stands = false;
    part.flying = FlightTime;
    part.from = Parts->Children()[index]->place.position;
    part.to = to;
}

void PieceTower::Fly(std::size_t index)
{
    constexpr float high = 1.2f, turns = 300;
    auto& part = _parts[index];
    if (part.stands || part.flying <= 0) return;
    part.flying -= Time().delta;
    const float share = Clamp01(1 - part.flying / FlightTime);
    auto& drawn = *Parts->Children()[index];
    drawn.place.position = Lerp(part.from, part.to, share) + Vector3{0, 4 * high * share * (1 - share), 0};
    drawn.place.rotation = Quaternion::Euler(0, 0, -turns * share * Outwards());
    drawn.SetActive(part.flying > 0);
}

}
