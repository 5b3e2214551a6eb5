/*
 * Lights one lane in front of a boss and bends his rod so that the lamp hangs over it. An action
 * stores the lamp's target, waits while the rod swings, then switches the light on; from there
 * each physics step sets it on the lane again. That same step works out where the lamp hangs, and
 * the beam is drawn from that point. Putting out clears the target and a pending timer, so it
 * comes before a new swing, not after.
 */
#include "game/bosses/hiruandon/shine_action.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/numbers.h"
#include "engine/rx/time.h"
#include "engine/scenery/scenery.h"
#include "engine/scenery/world_figure.h"
#include "game/enemies/ai/customizable_behaviour.h"
#include "game/enemies/attacks/marked_attack.h"
#include "game/enemies/enemy_controller.h"
#include "game/enemies/ranges/enemy_attack_range.h"
#include "game/motions/motion_controller_base.h"
#include "game/run/lane_movement.h"
#include "game/run/run_coordinator.h"

namespace Orvane {

FIELDS(LampLight, Color, Width)
FIELDS(ShineAction, ActionName, ActionSFXParam, FlickerTime, Dark, Light, Here, Invitation, Rod, Tip, Hanging)

// ---- The light ----

void LampLight::OnShow() { _shownSince = Time().game; }

// It comes with a blink, as an old lamp does.
float LampLight::Strength() const
{
    const auto age = static_cast<float>(Time().game - _shownSince);
    // Dim for the first 0.08 seconds and again from 0.14 to 0.2; afterwards only the sine below
    // moves it, between 0.88 and 1.
    const float blink = age < 0.08f || (age > 0.14f && age < 0.2f) ? 0.3f : 1;
    return blink * (0.94f + 0.06f * std::sin(7 * age));
}

// Through the air, from his lamp to where the lane begins.
void LampLight::Draw(Scenery& scenery)
{
    constexpr float reach = 4;
    const Vector3 start = ShownAt();
    const auto lamp = scenery.Eye()(Lamp).at;
    Ink ink;
    // The narrower triangle lies over the wider one, so the beam is denser in its middle.
    for (const float share : {1.0f, 0.6f}) {
        const float half = Width / 2 * share;
        const auto left = scenery.Eye()(start + Vector3(-half, 0, -reach)).at;
        const auto right = scenery.Eye()(start + Vector3(half, 0, -reach)).at;
        ink.Area({lamp, left, right}, Color.WithAlpha(0.3f * Strength()));
    }
    ink.DrawTo(scenery.Paper());
}

// Brighter in its middle, between two pale edges that show it on any ground.
void LampLight::DrawMark(Scenery& scenery)
{
    constexpr float step = 1.5f;
    const float breath = Strength();
    const Vector3 start = ShownAt();
    const auto at = [&](float x, float z) { return scenery.SpotOnGround(start.x + x, z); };
    constexpr engine::Color glow(1, 0.98f, 0.86f, 1);
    // Widest first, as each later strip covers the one before. With a width of 1.4 the second
    // leaves 0.084 of the pale one showing on either side.
    for (const auto& [share, color] : {std::pair(1.0f, glow.WithAlpha(0.9f)), std::pair(0.88f, Color.WithAlpha(0.85f)),
                                       std::pair(0.5f, glow.WithAlpha(0.5f))}) {
        const float half = Width / 2 * share;
        // Short pieces let the strip follow the ground. The last is cut at its start, and a piece
        // with a corner off the ground is left out.
        for (float z = Last_Seen; z < start.z; z += step) {
            const float end = std::min(start.z, z + step);
            const auto a = at(-half, z), b = at(-half, end), c = at(half, end), d = at(half, z);
            if (a && b && c && d) scenery.Marks().Area({a->at, b->at, c->at, d->at}, color.WithAlpha(color.a * breath));
        }
    }

    // Footprints go along it, one after the other: here one may stand.
    constexpr engine::Color print(0.6f, 0.32f, 0.08f, 1);
    constexpr float apart = 1.15f, aside = 0.3f, pace = 5, round = 6;  // steps a second, and from one walk to the next
    constexpr int corners = 12;
    const float walked = static_cast<float>(Time().game - _shownSince) * pace;
    for (int i = 0; start.z > Last_Seen + apart * static_cast<float>(i + 1); ++i) {
        const auto number = static_cast<float>(i);
        // Steps since this foot last trod. The added rounds keep the remainder from going negative
        // for the prints ahead: at the start, print 2 gives 598 mod 6 = 4, so it is already paler
        // than print 0.
        const float middle = Last_Seen + apart * (number + 0.5f),
                    since = std::fmod(walked - number + 100 * round, round);
        const auto sole = [&](float ahead, float wide, float deep) {
            Vector2 edge[corners];
            for (int k = 0; k < corners; ++k) {
                const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(k) / corners;
                const auto spot =
                    at((i % 2 ? aside : -aside) + wide * std::cos(angle), middle + ahead + deep * std::sin(angle));
                // One point without ground drops the whole oval, as a partly filled edge can't be
                // drawn.
                if (!spot) return;
                edge[k] = spot->at;
            }
            scenery.Marks().Area(edge, print.WithAlpha((0.9f - 0.45f * since / round) * breath));
        };
        sole(0.14f, 0.2f, 0.34f);
        sole(-0.4f, 0.14f, 0.16f);
    }
}

// ---- Who holds it ----

namespace {

constexpr float Swing_Time = 0.25f;  // seconds, from one side of the road to the other

struct ShineParam {
    std::int16_t LaneOffset = 0;
    bool Flickers = false;
    float Seconds = 0;  // until it goes out. 0: it stays
};
void Write(net::Writer& writer, const ShineParam& param)
{
    writer.Int16(param.LaneOffset);
    writer.Bool(param.Flickers);
    writer.Float(param.Seconds);
}
// Must take the fields in the order in which Write puts them.
void Read(net::Reader& reader, ShineParam& param)
{
    param.LaneOffset = reader.Int16();
    param.Flickers = reader.Bool();
    param.Seconds = net::ReadSound(reader);
}

}

ActionParam ShineAction::CreateParam(std::int16_t laneOffset, bool flickers, float seconds)
{
    return ActionParam::Of(ShineParam{laneOffset, flickers, seconds});
}

// It is out when he does something else, or nothing any more.
void ShineAction::Initialize(CustomizableBehaviour& parent)
{
    EnemyAction::Initialize(parent);
    parent.CurrentState().Subscribe([this](BehaviourState) { PutOut(); }).AddTo(this);
    RunCoordinator::Instance()
        .Events.DefeatEnemyEvent
        .Subscribe([this](const EnemyController* fallen) {
            if (fallen == &Enemy()) PutOut();
        })
        .AddTo(this);
}

Stream<bool> ShineAction::Action(const ActionParam& bytes)
{
    const auto param = bytes.Read<ShineParam>();
    // Also drops the timer of an earlier light, which would otherwise put out this one too soon.
    PutOut();
    Swing(param.LaneOffset);
    if (param.Flickers) {
        BeginTelling();
        PlayAttackSFX(ActionSFXParam);
        if (const auto view = View()) view->PlayAction(ActionName, 0);
        Dark->SetActive(true);
    }
    return Timer(param.Flickers ? FlickerTime : Swing_Time).Map([this, param](std::int64_t) {
        Dark->SetActive(false);
        Shine(param.LaneOffset, param.LaneOffset);
        if (param.Seconds > 0) _goesOut = Timer(param.Seconds).Subscribe([this](std::int64_t) { PutOut(); });
        return true;
    });
}

void ShineAction::Swing(float laneOffset) { _lampAt = laneOffset; }

void ShineAction::BeginTelling()
{
    // Counts on across calls and isn't reset by putting out, so the invitation stays hidden from
    // the third telling on.
    ++_told;
    constexpr int often = 2;
    Invitation->SetActive(_told <= often);
}

// The two offsets may differ: the lamp can hang to one side while the light is still on its way.
void ShineAction::Shine(float laneOffset, float lampAt)
{
    _laneOffset = laneOffset;
    Swing(lampAt);
    Light->Self().SetActive(true);
    // Places everything at once, not a step later. The light must be active by now, or SwingRod
    // leaves its lamp point as it was.
    OnPhysicsStep();
}

void ShineAction::PutOut()
{
    _goesOut.Clear();
    _lampAt.reset();
    Dark->SetActive(false);
    Light->Self().SetActive(false);
}

// The course may swing aside, or be narrower here.
void ShineAction::OnPhysicsStep()
{
    const auto* lanes = Enemy().LaneMovement();
    // SwingRod uses the lane movement unchecked and relies on this test.
    if (!lanes) return;
    SwingRod();
    const auto middle = SpotBetween(*lanes, lanes->Position(), _laneOffset);
    if (middle) Light->Place().SetWorldPosition(*middle);
    const auto beside = SpotBetween(*lanes, RunCoordinator::Instance().BasePosition(), _laneOffset);
    if (beside) Here->place.SetWorldPosition(*beside);
}

// It bends to the left. To hang over the right half of the road it turns over.
void ShineAction::SwingRod()
{
    constexpr float furthest = 0.94f;
    const Vector3 at = Enemy().Place().WorldPosition(), rod = Tip - Rod;
    // Leaning is a sine: a rod of (-3, 4) has length 5 and rests at -0.6.
    const float length = std::hypot(rod.x, rod.y), rest = rod.x / length;
    const auto over =
        _lampAt ? SpotBetween(*Enemy().LaneMovement(), Enemy().LaneMovement()->Position(), *_lampAt) : std::nullopt;
    // The limit keeps the rod from lying flat, at about 70 degrees to either side. Without a
    // target or a spot for it, the rod goes back to rest.
    const float wanted = over ? Clamp((over->x - at.x - Rod.x) / length, -furthest, furthest) : rest;
    const float step = 2 * Time().delta / Swing_Time;
    // Kept as the distance from rest, so that zero means rest whatever the rod's shape.
    _leaning = MoveTowards(_leaning, wanted - rest, step);

    const float leaning = _leaning + rest, side = leaning > 0 ? -1.0f : 1.0f;
    // Turned over, the rod rests at the mirrored angle, and the turn counts from there. Resting at
    // -0.6 and wanted at 0.4, it goes from 36.9 to 23.6 degrees, a turn of -13.3.
    const float turn = std::asin(leaning) - side * std::asin(rest);
    const auto view = View();
    const auto figure = view ? view->Get<WorldFigure>() : nullptr;
    if (!figure) return;
    figure->Slip = {.joint = "hat", .turn = turn / DegreesToRadians, .wide = side};
    if (!Light->Self().IsActive()) return;  // only its light asks where the lamp hangs
    // Posed with the slip just set, so the beam starts from where the rod is now, not where it was
    // a step ago.
    const FigurePose pose(figure->Figure, figure->Motions().Name(), figure->Motions().Seconds(), figure->Slip);
    const Vector2 lamp = pose.PlaceOf("lantern") * figure->Height;
    Light->Lamp = figure->Place().WorldPosition() + Vector3(lamp.x, lamp.y - Hanging, 0);
}

}
