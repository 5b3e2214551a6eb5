#pragma once

#include "engine/core/color.h"
#include "engine/scenery/scenic.h"
#include "game/enemies/ai/enemy_action.h"

namespace Orvane {

// A lamp's light that falls on a lane and lies along it, warm and a little unsteady. Whoever stands in it is safe.
class LampLight final : public Scenic {
public:
    LampLight() { SortingOrder = -1; }  // behind his face

    Vector3 Lamp;  // where it comes from

    void DrawMark(Scenery& scenery) override;
    void Draw(Scenery& scenery) override;

private:
    void OnShow() override;
    float Strength() const;

    engine::Color Color{1, 0.82f, 0.3f, 1};
    float Width = 1.4f;
    double _shownSince = 0;
};

// Somebody is afraid of the dark, and his lamp flickers. Then he holds it over the lane that he won't strike next.
class ShineAction final : public EnemyAction {
public:
    static ActionParam CreateParam(std::int16_t laneOffset, bool flickers);
    void Initialize(CustomizableBehaviour& parent) override;
    Stream<bool> Action(const ActionParam& param) override;

    // Other actions of his may lead the light, also to between two lanes.
    void Shine(float laneOffset);
    void PutOut();
    int walks = 0;  // on which it has been led in this fight

private:
    void OnPhysicsStep() override;

    std::string ActionName;
    SFXParam ActionSFXParam;
    float FlickerTime = 0.5f;  // seconds
    Ref<Entity> Dark;          // is there while it flickers
    Ref<LampLight> Light;
    Ref<Entity> Here;  // lies in it beside the party
    Vector3 Lamp;      // from his place
    float _laneOffset = 0;
};

}
