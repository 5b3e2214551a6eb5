/*
 * Plays a motion on an entity and those below it, with one playing state for each layer. Load
 * fetches the shared motion; Enter puts a layer into a state and binds its tracks to entities;
 * each update lets Advance move the time on, call events through Raise and follow changes, and
 * then Refresh writes the values of all layers through Show. Layers are shown in their order, so
 * where two move the same thing the later one wins. Events and listeners may call Play in the
 * midst of this, which is why Advance and Raise look again after each call.
 */
#include "engine/animation/animator.h"

#include <algorithm>
#include <cmath>

#include "engine/core/log.h"
#include "engine/rx/subject.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/rectangle.h"

namespace engine {

FIELDS(Animator, states, _speed, _clock)

void Animator::Load()
{
    // The motion is chosen once; its parameters are copied, so that animators sharing a motion
    // don't share their values.
    if (_motion) return;
    _motion = &FindMotion(states);
    _parameters = _motion->parameters;
    _layers.resize(_motion->layers.size());
}

// Runs at each switching on and puts layers back to their start states. Parameters keep the values
// they have, since Load does nothing the second time.
void Animator::OnEnable()
{
    Load();
    for (std::size_t layer = 0; layer < _layers.size(); ++layer) {
        const auto& start = _motion->layers[layer].start;
        if (!start.empty()) Enter(layer, start, 0);
    }
    Refresh();
}

bool Animator::HasState(const std::string& state) const
{
    // May be asked before Load has run, and then looks the motion up without keeping it.
    const auto& motion = _motion ? *_motion : FindMotion(states);
    return std::ranges::any_of(motion.layers, [&](const auto& layer) { return layer.states.contains(state); });
}

void Animator::Play(const std::string& state, int layer, float normalizedTime)
{
    Load();
    bool found = false;
    for (std::size_t i = 0; i < _layers.size(); ++i) {
        // A layer of -1 passes for all, so a state of that name is entered in each layer that has
        // it.
        if ((layer >= 0 && static_cast<std::size_t>(layer) != i) || !_motion->layers[i].states.contains(state))
            continue;
        found = true;
        Enter(i, state, normalizedTime);
    }
    if (!found) LogOnce(LogLevel::Warning, "animations/" + states + " has no state \"" + state + "\"");
}

void Animator::Enter(std::size_t layer, const std::string& name, float normalizedTime)
{
    const auto& known = _motion->layers[layer].states;
    const auto found = known.find(name);
    if (found == known.end()) {
        return LogOnce(LogLevel::Warning, "animations/" + states + " has no state \"" + name + "\"");
    }
    auto& playing = _layers[layer];
    // A copy, because the assignment below overwrites the name that listeners of _left are told.
    const std::string before = playing.name;
    const auto& state = found->second;
    playing = {.name = name, .state = &state, .at = normalizedTime * state.length, .fresh = true, .tracks = {}};
    for (const auto& track : state.tracks) {
        const Ref<Entity> object = track.object.empty() ? Ref<Entity>(&Self()) : Self().Find(track.object);
        // A track without its object is dropped, and the state plays on with the others.
        if (!object) {
            LogOnce(LogLevel::Warning, "animations/" + states + ": " + name + " moves \"" + track.object +
                                           "\", which " + Self().Name() + " doesn't have");
            continue;
        }
        // Keeps the position from the first time this object was bound. Taking the present one
        // would let it drift: with home 10 and a value of 5 it stands at 15, and the next entry
        // would count from there.
        const auto home = _homes.try_emplace(object->InstanceID(), object->place.position).first->second;
        playing.tracks.push_back({&track, object, home});
    }
    // Both are sent after the layer has been replaced, so a listener that asks for the current
    // state gets the new one. Nothing was left if the layer stood in no state yet.
    if (!before.empty()) _left.OnNext({before, static_cast<int>(layer)});
    _entered.OnNext({name, static_cast<int>(layer)});
}

void Animator::OnUpdate()
{
    const float seconds = (_clock == Clock::Game ? Time().delta : Time().unscaledDelta) * _speed;
    for (std::size_t layer = 0; layer < _layers.size(); ++layer) {
        if (_layers[layer].state) Advance(layer, seconds);
    }
    Refresh();
}

bool Animator::Allows(const StateChange& change) const
{
    // Without conditions a change rests on atEnd alone, so one that has neither is never taken.
    // With conditions, Advance has already checked atEnd.
    if (change.when.empty() && change.during.empty() && change.unless.empty()) return change.atEnd;
    return (change.when.empty() || GetParameter(change.when) >= change.reaches) &&
           (change.during.empty() || GetParameter(change.during) != 0) &&
           (change.unless.empty() || GetParameter(change.unless) == 0);
}

std::vector<std::string> Animator::Triggers() const
{
    std::vector<std::string> all;
    for (const auto& layer : (_motion ? *_motion : FindMotion(states)).layers) {
        for (const auto& change : layer.changes) {
            if (!change.when.empty() && std::ranges::find(all, change.when) == all.end()) all.push_back(change.when);
        }
    }
    return all;
}

void Animator::Advance(std::size_t layer, float seconds)
{
    // Short states may pass within one frame; a circle of empty ones must not hold it for ever.
    for (int passed = 0; passed < 8; ++passed) {
        auto& playing = _layers[layer];
        const auto& state = *playing.state;
        const float from = playing.at;
        playing.at += seconds;
        // Cleared before the events are called, so that a set flag afterwards means a new entry.
        const bool fresh = std::exchange(playing.fresh, false);
        Raise(layer, from, playing.at, fresh);
        // The pointer alone wouldn't tell when an event plays the same state again; Enter sets
        // fresh then.
        if (playing.state != &state || playing.fresh) return;  // an event played another

        const bool ended = !state.loop && playing.at >= state.length;
        // The first change that fits wins, so their order in the motion counts. A looping state
        // never ends here, and changes with atEnd don't leave it.
        for (const auto& change : _motion->layers[layer].changes) {
            if ((!change.from.empty() && change.from != playing.name) || (change.atEnd && !ended)) continue;
            if (!Allows(change)) continue;
            // Used up, or the same trigger would fire again in the next state. The parameters of
            // during and unless stay.
            if (!change.when.empty()) _parameters[change.when] = 0;
            return Enter(layer, change.to, 0);
        }
        if (!ended || state.next.empty() || !_motion->layers[layer].states.contains(state.next)) return;
        // What was left over goes to the next state: with a length of 0.2 and a time of 0.25 it
        // begins with 0.05 already passed.
        seconds = playing.at - state.length;
        Enter(layer, state.next, 0);
    }
}

void Animator::Raise(std::size_t layer, float from, float to, bool withFirst)
{
    const auto* state = _layers[layer].state;
    if (state->events.empty()) return;
    const float length = state->length;
    const auto runs = state->loop && length > 0 ? static_cast<int>(to / length) : 0;
    // Goes through each round that the step touches. With length 1, from 0.9 and to 2.1, an event
    // at 0.5 is tried at 0.5, 1.5 and 2.5, and called once, for 1.5.
    for (int run = state->loop && length > 0 ? static_cast<int>(from / length) : 0; run <= runs; ++run) {
        const float start = static_cast<float>(run) * length;
        for (const auto& event : state->events) {
            const float at = start + event.time;
            // The beginning of a step is left out and its end is included, so an event that falls
            // just between two frames is called once. A state just entered has no step before it,
            // so its beginning counts.
            if (at > to || at < from || (at == from && !withFirst)) continue;
            Call(event, Self(), states);
            if (_layers[layer].state != state || _layers[layer].fresh) return;
        }
    }
}

void Animator::Refresh()
{
    for (const auto& playing : _layers) {
        if (playing.state) Show(playing);
    }
}

void Animator::Show(const Playing& playing) const
{
    const auto& state = *playing.state;
    // The stored time of a loop keeps growing and is wrapped here. Without a loop it may run past
    // the end, where a track holds its last value.
    const float time = state.loop && state.length > 0 ? std::fmod(playing.at, state.length) : playing.at;
    for (const auto& [track, object, home] : playing.tracks) {
        if (!object) continue;
        auto& place = object->place;
        const auto rectangle = object->Get<Rectangle>();
        const float value = track->At(time);
        switch (track->moves) {
            case Moving::X:
                // A rectangle has a shift of its own beside its position, so home isn't needed for
                // it.
                if (rectangle) {
                    rectangle->SetShift({value, rectangle->Shift().y});
                } else {
                    place.position.x = home.x + value;
                }
                break;
            case Moving::Y:
                if (rectangle) {
                    rectangle->SetShift({rectangle->Shift().x, value});
                } else {
                    place.position.y = home.y + value;
                }
                break;
            case Moving::Scale:
                place.scale = {value, value, place.scale.z};
                break;
            case Moving::ScaleX:
                place.scale.x = value;
                break;
            case Moving::ScaleY:
                place.scale.y = value;
                break;
            case Moving::Turn:
                place.rotation = Quaternion::Euler(0, 0, value);
                break;
            case Moving::Active:
                object->SetActive(value > 0.5f);
                break;
            case Moving::Alpha:
                object->GetOrAdd<CanvasGroup>()->SetAlpha(value);
                break;
            case Moving::Fill:
                if (const auto image = object->Get<Image>()) image->SetFill(value);
                break;
        }
    }
}

Animator::Current Animator::CurrentState(int layer) const
{
    if (!Self().IsActive() || layer < 0 || static_cast<std::size_t>(layer) >= _layers.size()) return {};
    const auto& playing = _layers[static_cast<std::size_t>(layer)];
    if (!playing.state) return {};
    const float length = playing.state->length;
    // A state without length counts as finished, or PlayToEnd would wait for it for ever.
    return {LayerName(layer) + "." + playing.name, playing.state->tag, length > 0 ? playing.at / length : 1};
}

bool Animator::IsIn(const std::string& state, int layer) const
{
    // A negative layer becomes a huge number in the cast and fails the comparison. While the
    // object is switched off it is in no state.
    return Self().IsActive() && static_cast<std::size_t>(layer) < _layers.size() &&
           _layers[static_cast<std::size_t>(layer)].name == state;
}

const std::string& Animator::LayerName(int layer) const
{
    // Needs a loaded motion; a layer that doesn't exist throws.
    return _motion->layers.at(static_cast<std::size_t>(layer)).name;
}

void Animator::SetFloat(const std::string& parameter, float value)
{
    // Loading later would replace the parameters with their first values and lose this one.
    Load();
    _parameters[parameter] = value;
}

float Animator::GetParameter(const std::string& parameter) const
{
    const auto found = _parameters.find(parameter);
    return found == _parameters.end() ? 0 : found->second;
}

Stream<Unit> PlayToEnd(const Ref<Animator>& animator, const std::string& state)
{
    return Defer([animator, state]() -> Stream<Unit> {
        // Before Play, because waking enters the start states and would replace the state asked
        // for.
        animator->Self().SetActive(true);
        if (!animator->HasState(state)) {
            animator->Play(state);  // says that there is none
            return ReturnUnit();
        }
        animator->Play(state);
        animator->Refresh();  // or what was switched on shows for a frame as it stands in its template
        return EveryFrame()
            .Filter([animator, state](Unit) {
                // Also ends when the animator is gone or switched off. A looping state counts as
                // done after its first round, since its time isn't wrapped.
                return !animator || !animator->IsIn(state) || animator->CurrentState().normalizedTime >= 1;
            })
            .First();
    });
}

}
