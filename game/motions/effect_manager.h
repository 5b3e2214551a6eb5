#pragma once

#include <deque>
#include <map>
#include <vector>

#include "framework/app/unique_component.h"
#include "game/data/master_types.h"

namespace Orvane {

// Plays the short effects of a run at places in the world. A copy of a template plays for its time and then waits in a
// queue to be used again, so that a blow makes no new objects.
class EffectManager : public UniqueComponent<EffectManager> {
public:
    static constexpr const char* Template = "Run/EffectManager";

    // Without a parent, a new copy hangs below the manager's own. It keeps its first parent, and the duration that its
    // first play had.
    void PlayEffect(const Vector3& position, const Ref<Entity>& original, float duration,
                    const Ref<Entity>& parent = {}, float size = 1);
    // After that time nothing new is sent out, and it ends with its last particle.
    void PlayEffectEmitting(const Vector3& position, const Ref<Entity>& original, float duration,
                            const Ref<Entity>& parent = {});
    void PlayPlayerOneShotEffect(const Vector3& position, const Ref<Entity>& original, float duration,
                                 const Ref<Entity>& parent)
    {
        PlayEffect(position, original, duration, parent);
    }
    // Called by nobody yet.
    void PlayPlayerOneShotEffectEmitting(const Vector3& position, const Ref<Entity>& original, float duration,
                                         const Ref<Entity>& parent)
    {
        PlayEffectEmitting(position, original, duration, parent);
    }

    void PlayHitEffect(const Vector3& position) { PlayEffect(position, Hit, 1); }
    void PlayCriticalHitEffect(const Vector3& position) { PlayEffect(position, CriticalHit, 1); }
    void PlayDieEnemyEffect(const Vector3& position) { PlayEffect(position, DieEnemy, 1); }
    void PlayDieBossEffect(const Vector3& position) { PlayEffect(position, DieBoss, 1); }
    void PlayGetCoinEffect(const Vector3& position) { PlayEffect(position, GetCoin, 1); }
    void PlayJumpEffect(const Vector3& position) { PlayEffect(position, Jump, 1); }
    void PlayLandingSEffect(const Vector3& position) { PlayEffect(position, LandingS, 1); }
    void PlayStepLEffect(const Vector3& position) { PlayEffect(position, StepL, 1); }
    void PlayStepREffect(const Vector3& position) { PlayEffect(position, StepR, 1); }
    void PlayCharaChangeEffect(Models::Attributes attribute, const Vector3& position, const Ref<Entity>& parent,
                               float duration);
    void PlayScoreUpEffect(const Vector3& position, const Ref<Entity>& parent, float duration)
    {
        PlayEffect(position, ScoreUp, duration, parent);
    }

    // The dust of a run: a start that leads over into running.
    void CreateRunEffect(const Ref<Entity>& parent);  // called by nobody yet
    void PlayRunEffect();                             // called by nobody yet
    void StopRunEffect();                             // called by nobody yet

    void ResetPool();  // what plays just now ends by itself and isn't used again

    Entity& CloneEffectTemplate(const Entity& original, const Ref<Entity>& parent);

private:
    using Queue = std::deque<Ref<Entity>>;

    void Play(const Vector3& position, const Ref<Entity>& original, const Ref<Entity>& parent, float duration,
              bool hasTail, float size = 1);
    Ref<Entity> TakeIdle(Queue& queue) const;
    Entity& Make(const Entity& original, const Ref<Entity>& parent, float duration, bool hasTail,
                 const std::shared_ptr<Queue>& queue);

    Ref<Entity> Parent;
    Ref<Entity> Hit, CriticalHit, DieEnemy, DieBoss, GetCoin, Jump, LandingS, StepL, StepR, RunStart, Running, ScoreUp;
    Ref<Entity> FireAttributeChangeEffect, WaterAttributeChangeEffect, TreeAttributeChangeEffect,
        LightAttributeChangeEffect, DarknessAttributeChangeEffect;

    std::map<std::int32_t, std::shared_ptr<Queue>> Pool;  // by the template's identity
    Ref<Entity> _runStart, _running;
};

}
