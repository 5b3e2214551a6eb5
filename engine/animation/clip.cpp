/*
 * Reads motions from content, puts them in order once and keeps them, and gives the value of a
 * track at a time. Check runs while a motion is loaded, and Track::At relies on the sorted pairs
 * that it leaves behind. Call hands an event to the entity that its path names.
 */
#include "engine/animation/clip.h"

#include <algorithm>

#include "engine/app/content.h"
#include "engine/core/log.h"
#include "engine/object/entity.h"

namespace engine {

FIELDS(Track, object, moves, keys, ease)
FIELDS(ClipEvent, time, call, object, text, number, real)
FIELDS(State, length, loop, next, tag, tracks, events)
FIELDS(StateChange, from, to, when, reaches, during, unless, atEnd)
FIELDS(Layer, name, start, states, changes)
FIELDS(Motion, layers, parameters)

float Track::At(float time) const
{
    if (keys.empty()) return 0;
    if (time <= keys.front()[0]) return keys.front()[1];
    for (std::size_t i = 1; i < keys.size(); ++i) {
        const auto& from = keys[i - 1];
        const auto& to = keys[i];
        // Past this line the time lies before this key and not before the last one, so the
        // division below can't be by zero, even with two keys at one time.
        if (time >= to[0]) continue;
        // From [0, 0] to [2, 10] at 0.5 the share is 0.25: 2.5 with Linear, 4.375 with OutQuad.
        return from[1] + (to[1] - from[1]) * Eased(ease, (time - from[0]) / (to[0] - from[0]));
    }
    return keys.back()[1];
}

namespace {

// Keys must be pairs that rise in time; others would be read past their end.
void Check(const std::string& address, const std::string& name, State& state)
{
    for (auto& track : state.tracks) {
        const auto wrong = std::erase_if(track.keys, [](const auto& key) { return key.size() != 2; });
        if (wrong) LogWarning("animations/" + address + ": " + name + " has keys that are not [time, value]");
        std::ranges::sort(track.keys);
    }
    std::ranges::sort(state.events, {}, &ClipEvent::time);
    // A given length stands; otherwise the last key or event decides, whichever is later.
    if (state.length > 0) return;
    for (const auto& track : state.tracks) {
        if (!track.keys.empty()) state.length = std::max(state.length, track.keys.back()[0]);
    }
    for (const auto& event : state.events) state.length = std::max(state.length, event.time);
}

}

const Motion& FindMotion(const std::string& address)
{
    struct Motions {
        std::map<std::string, std::unique_ptr<Motion>> all;
    };
    auto& motion = Own<Motions>().all[address];
    // A motion that wasn't found is kept too, empty, so it isn't read again. Animators hold
    // pointers into what is kept here.
    if (!motion) {
        motion = std::make_unique<Motion>();
        if (!address.empty()) ReadContentRecord("animations", address, TypeOf<Motion>(), motion.get());
        for (auto& layer : motion->layers) {
            for (auto& [name, state] : layer.states) Check(address, name, state);
            if (layer.start.empty() && !layer.states.empty()) layer.start = layer.states.begin()->first;
        }
    }
    return *motion;
}

void Call(const ClipEvent& event, Entity& self, const std::string& file)
{
    const Ref<Entity> object = event.object.empty() ? Ref<Entity>(&self) : self.Find(event.object);
    try {
        if (object && CallEvent(*object, event.call, {event.number, event.real, event.text})) return;
        LogOnce(LogLevel::Warning, "animations/" + file + ": nobody hears \"" + event.call + "\"");
    } catch (...) {  // the events behind it still come
        LogError("animations/" + file + ": " + event.call, std::current_exception());
    }
}

}
