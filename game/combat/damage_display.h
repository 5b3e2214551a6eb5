#pragma once

#include "engine/core/curve.h"
#include "engine/scenery/world_text.h"
#include "game/combat/damage_info.h"
#include "game/data/helpers/clonable_behaviour.h"

namespace Orvane {

// A number that springs up over whoever was hit, drifts and fades. It rides along with him as long as he is there.
class DamageDisplay final : public ClonableBehaviour {
public:
    // A chase is a further hit of the same blow; it comes a moment later.
    void Initialize(const DamageInfo& info, const Ref<Entity>& followed, bool isChase, float delay);
    void Dress(const Color& color, float size);  // before its first frame

    // Who needs its room tells it in every frame, after its update.
    void MoveAside(const Vector3& way);
    float HalfWidth() const;
    float Height() const;

private:
    void OnUpdate() override;
    Vector3 UpdateMovePosition();  // the way that he went since the last call

    Ref<WorldText> Text;
    float LifeTime = 1;
    Vector3 Vector;  // units a second while the curve is at 1
    Curve MoveCurve;
    Curve AlphaCurve;
    Curve SizeCurve;
    Ref<WorldText> CriticalDisplay;
    Ref<WorldText> ChaseDisplay;

    Ref<Entity> _followed;
    Vector3 _before;
    float _elapsed = 0;
    float _size = 1;
};

}
