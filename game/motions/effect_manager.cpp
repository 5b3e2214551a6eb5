/*
 * Plays effects from pools of copies, one queue for each template. Play takes an idle copy from
 * the queue or has Make clone one, then places it and turns it on. Being turned on starts the
 * copy's timer, the timer turns it off, and being turned off puts it back in its queue, so no
 * caller has to return it. The dust of a run stays outside the pools: two lasting copies, the
 * first of which hands over to the second.
 */
#include "game/motions/effect_manager.h"

#include "engine/animation/particle_system.h"
#include "engine/rx/time.h"
#include "framework/assets/template_factory.h"
#include "framework/ui/extensions.h"

namespace Orvane {

FIELDS(EffectManager, Parent, Hit, CriticalHit, DieEnemy, DieBoss, GetCoin, Jump, LandingS, StepL, StepR, RunStart,
       Running, ScoreUp, FireAttributeChangeEffect, WaterAttributeChangeEffect, TreeAttributeChangeEffect,
       LightAttributeChangeEffect, DarknessAttributeChangeEffect)

void EffectManager::PlayEffect(const Vector3& position, const Ref<Entity>& original, float duration,
                               const Ref<Entity>& parent, float size)
{
    Play(position, original, parent, duration, false, size);
}

void EffectManager::PlayEffectEmitting(const Vector3& position, const Ref<Entity>& original, float duration,
                                       const Ref<Entity>& parent)
{
    Play(position, original, parent, duration, true);
}

void EffectManager::PlayCharaChangeEffect(Models::Attributes attribute, const Vector3& position,
                                          const Ref<Entity>& parent, float duration)
{
    // The attribute's number is the index here, so the order must follow the values of
    // Models::Attributes. Five entries allow 0 to 4; 5 plays nothing, nor does a negative number,
    // which the cast makes huge.
    const Ref<Entity> originals[] = {FireAttributeChangeEffect, WaterAttributeChangeEffect, TreeAttributeChangeEffect,
                                     LightAttributeChangeEffect, DarknessAttributeChangeEffect};
    const auto index = static_cast<std::size_t>(attribute);
    if (index < std::size(originals)) PlayEffect(position, originals[index], duration, parent);
}

// ---- The pool ----

void EffectManager::Play(const Vector3& position, const Ref<Entity>& original, const Ref<Entity>& parent,
                         float duration, bool hasTail, float size)
{
    if (!original) return;
    auto& queue = Pool[original->InstanceID()];
    if (!queue) queue = std::make_shared<Queue>();
    auto copy = TakeIdle(*queue);
    if (copy) {
        if (const auto particles = copy->GetInChildren<ParticleSystem>()) particles->Restart();
    } else {
        copy = &Make(*original, parent, duration, hasTail, queue);
    }
    copy->place.SetWorldPosition(position);
    // Set at each play, or a copy last used at size 2 would keep it when 1 is asked for.
    copy->place.scale = {size, size, size};
    // Comes last, because it starts the timer from Make and the copy should already be in its
    // place.
    copy->SetActive(true);
}

// One may have been destroyed with its parent, or be off only because that was.
Ref<Entity> EffectManager::TakeIdle(Queue& queue) const
{
    while (!queue.empty()) {
        const auto first = queue.front();
        queue.pop_front();
        // A copy that is still on by itself only leaves the queue here; its next Deactivated puts
        // it back.
        if (first && !first->IsDestroyed() && !first->IsActiveSelf()) return first;
    }
    return {};
}

Entity& EffectManager::Make(const Entity& original, const Ref<Entity>& parent, float duration, bool hasTail,
                            const std::shared_ptr<Queue>& queue)
{
    auto& copy = CloneEffectTemplate(original, parent);
    const Ref<Entity> self(&copy);
    // SwitchMap drops a timer left from an earlier activation, so a copy turned off early and used
    // again still gets its full time. hasTail is captured once and holds for its later plays too.
    copy.Activated()
        .SwitchMap([duration](Unit) { return Timer(duration); })
        .SwitchMap([self, hasTail](std::int64_t) -> Stream<Unit> {
            const auto particles = self->GetInChildren<ParticleSystem>();
            if (!hasTail || !particles) return ReturnUnit();
            particles->Stop();
            return WaitForCompleted(particles);
        })
        .Subscribe([self](Unit) { self->SetActive(false); })
        .AddTo(copy);
    // Shares the queue itself, not its place in Pool, so a copy that ends after ResetPool still
    // has a queue to go into.
    copy.Deactivated().Subscribe([self, queue](Unit) { queue->push_back(self); }).AddTo(copy);
    return copy;
}

Entity& EffectManager::CloneEffectTemplate(const Entity& original, const Ref<Entity>& parent)
{
    // Cloned switched off, so that the caller can subscribe to Activated before it first fires.
    return TemplateFactory::Clone(original, {.parent = parent ? parent.Get() : Parent.Get(), .active = false});
}

void EffectManager::ResetPool()
{
    for (const auto& [key, queue] : Pool) {
        for (const auto& idle : *queue) {
            if (idle) idle->Destroy();
        }
    }
    Pool.clear();
}

// ---- The dust of a run ----

void EffectManager::CreateRunEffect(const Ref<Entity>& parent)
{
    constexpr double startTime = 2.5;
    _runStart = &CloneEffectTemplate(*RunStart, parent);
    _running = &CloneEffectTemplate(*Running, parent);
    _runStart->Activated()
        .SwitchMap([](Unit) { return Timer(startTime); })
        .Subscribe([start = _runStart, running = _running](std::int64_t) {
            start->SetActive(false);
            if (running) running->SetActive(true);
        })
        .AddTo(_runStart.Get());
    _runStart->SetActive(true);
}

void EffectManager::PlayRunEffect()
{
    // Calls made while either of the two shows don't begin the start again.
    if (_runStart && _running && !_runStart->IsActive() && !_running->IsActive()) _runStart->SetActive(true);
}

void EffectManager::StopRunEffect()
{
    if (_runStart) _runStart->SetActive(false);
    if (_running) _running->SetActive(false);
}

}
