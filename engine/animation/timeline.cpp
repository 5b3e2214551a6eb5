/*
 * Plays a staging as the frames pass. Play finds the object of each track and gathers clips and
 * marks in a new run; OnUpdate then adds the frame's time, takes the clips through Begin, Tell and
 * End, and raises the marks that have come due. What a clip or mark calls may stop the timeline or
 * play it anew, so the loops hold on to their run and leave once _run is another.
 */
#include "engine/animation/timeline.h"

#include <algorithm>

#include "engine/animation/animator.h"
#include "engine/app/content.h"
#include "engine/core/log.h"

namespace engine {

FIELDS(Timeline, staging, _playAtOnce)

namespace {

// The clips in the content are shared by all timelines that play them, so each run gets copies.
// The kind found in the original makes an object of the same derived class, and its fields are
// then copied over.
std::shared_ptr<ClipBehaviour> CopyOf(const std::shared_ptr<ClipBehaviour>& original)
{
    if (!original) return nullptr;
    const auto& pointer = TypeOf<std::shared_ptr<ClipBehaviour>>();
    std::string_view kind;
    const Type* type = nullptr;
    const void* from = pointer.target(&original, &kind, &type);
    std::shared_ptr<ClipBehaviour> copy;
    type->copy(pointer.make(&copy, kind, &type), from);
    return copy;
}

}

const std::vector<StagingTrack>& Timeline::Tracks() const { return FindContent<Staging>("animations", staging).tracks; }

void Timeline::Bind(const std::string& track, const Ref<Entity>& object)
{
    if (std::ranges::find(Tracks(), track, &StagingTrack::name) == Tracks().end()) {
        throw ArgumentException("animations/" + staging + " has no track \"" + track + "\"");
    }
    _bound[track] = object;
}

Ref<Entity> Timeline::Bound(const StagingTrack& track) const
{
    // A binding goes before the path in the staging, even one to nothing, which leaves the track
    // without an object.
    if (const auto bound = _bound.find(track.name); bound != _bound.end()) return bound->second;
    if (track.object.empty()) return {};
    const Ref<Entity> object = track.object == "." ? Ref<Entity>(&Self()) : Self().Find(track.object);
    if (!object) {
        LogOnce(LogLevel::Warning,
                "animations/" + staging + " needs \"" + track.object + "\", which " + Self().Name() + " doesn't have");
    }
    return object;
}

void Timeline::OnEnable()
{
    if (_playAtOnce) Play();
}

void Timeline::Play()
{
    Stop();
    const auto run = std::make_shared<Run>();
    run->length = FindContent<Staging>("animations", staging).length;
    float last = 0;
    for (const auto& track : Tracks()) {
        const auto object = Bound(track);
        // Off until the first clip begins; from then on Begin and End switch it.
        if (track.activates && object) object->SetActive(false);
        for (const auto& clip : track.clips) {
            run->clips.push_back({&track, &clip, object, CopyOf(clip.does)});
            last = std::max(last, clip.start + clip.duration);
        }
        for (const auto& mark : track.marks) {
            run->marks.push_back({&mark, object});
            last = std::max(last, mark.time);
        }
    }
    // OnUpdate goes through them with a single index. Marks of the same time keep the order they
    // have in the staging.
    std::ranges::stable_sort(run->marks, {}, [](const Mark& mark) { return mark.mark->time; });
    // With a clip from 1 to 3 and a mark at 3.5, a staging without a length of its own runs for
    // 3.5 seconds.
    if (run->length <= 0) run->length = last;
    _time = 0;
    _run = run;
}

void Timeline::Stop()
{
    // Taken out first: an OnEnd that calls Stop finds nothing to stop, so _stopped tells of this
    // run once.
    const auto run = std::exchange(_run, nullptr);
    if (!run) return;
    for (auto& playing : run->clips) End(playing);
    _stopped.OnNext();
}

void Timeline::OnUpdate()
{
    const auto run = _run;
    if (!run) return;
    _time += engine::Time().delta;
    for (auto& playing : run->clips) {
        Advance(playing);
        if (_run != run) return;
    }
    // A long frame raises all that it has passed: from 0.9 to 1.3, marks at 1 and 1.2 both come.
    // The index moves on before the call, so none comes twice.
    while (run->passed < run->marks.size() && run->marks[run->passed].mark->time <= _time) {
        Raise(run->marks[run->passed++]);
        if (_run != run) return;
    }
    // A length shorter than the clips cuts them off: those still running are ended with a share
    // below 1.
    if (_time >= run->length) Stop();
}

void Timeline::Advance(Playing& playing)
{
    if (playing.over || _time < playing.clip->start) return;
    // A clip shorter than a frame still gets its start, one frame and its end. If it lasts from 1
    // to 1.1 and the time goes from 0.9 to 1.2, all three come now with a share of 1.
    if (!std::exchange(playing.begun, true)) Begin(playing);
    // Begin may have stopped the timeline, and this clip with it.
    if (!playing.over) Tell(playing, &ClipBehaviour::OnFrame);
    if (_time >= playing.clip->start + playing.clip->duration) End(playing);
}

void Timeline::Begin(Playing& playing)
{
    if (playing.track->activates && playing.object) playing.object->SetActive(true);
    if (const auto& state = playing.clip->state; !state.empty() && playing.object) {
        if (const auto animator = playing.object->Get<Animator>()) {
            animator->Play(state);
        } else {
            LogOnce(LogLevel::Warning, "animations/" + staging + ": " + playing.object->Name() + " has no animator");
        }
    }
    Tell(playing, &ClipBehaviour::OnStart);
}

void Timeline::End(Playing& playing)
{
    // A clip whose time never came is only marked as over: it gets no OnEnd, and its object isn't
    // touched.
    if (std::exchange(playing.over, true) || !playing.begun) return;
    if (playing.track->activates && playing.object) playing.object->SetActive(false);
    Tell(playing, &ClipBehaviour::OnEnd);
}

// One that fails is out; whoever waits for the timeline's end still sees it.
void Timeline::Tell(Playing& playing, void (ClipBehaviour::*what)(const ClipBehaviour::Moment&))
{
    const auto does = playing.does;
    if (!does) return;
    const auto& clip = *playing.clip;
    // At 3 a clip from 2 to 6 has a share of 0.25. One without duration counts as whole, which
    // avoids dividing by zero.
    const float share = clip.duration > 0 ? std::min((_time - clip.start) / clip.duration, 1.0f) : 1;
    try {
        (does.get()->*what)({playing.object, share, clip.duration});
    } catch (...) {
        LogError("animations/" + staging, std::current_exception());
        // The clip goes on without its behaviour and still switches its object off at its end.
        playing.does = nullptr;
    }
}

void Timeline::Raise(const Mark& mark)
{
    if (!mark.object) return;
    if (!mark.mark->tells) return Call(*mark.mark, *mark.object, staging);
    // By index, since a receiver may add components while it is told.
    for (std::size_t i = 0; i < mark.object->Components().size(); ++i) {
        if (auto* receiver = dynamic_cast<MarkerReceiver*>(mark.object->Components()[i].get())) {
            receiver->OnNotify(*mark.mark->tells);
        }
    }
}

}
