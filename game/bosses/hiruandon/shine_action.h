#pragma once

#include <optional>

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

// ヒルアンドン is afraid of the dark, and his lamp flickers. Then he holds it over the lane that he won't strike next:
// his rod swings there, and a moment later the lane lights up. Whoever has seen that twice isn't invited any more.
class ShineAction final : public EnemyAction {
public:
    // It may go out again after some seconds: then one has to remember where it was.
    static ActionParam CreateParam(std::int16_t laneOffset, bool flickers, float seconds = 0);
    void Initialize(CustomizableBehaviour& parent) override;
    Stream<bool> Action(const ActionParam& param) override;

    // Other actions of his may lead the light, also to between two lanes. His lamp is sooner where it goes.
    void Swing(float laneOffset);
    void Shine(float laneOffset, float lampAt);
    void PutOut();
    void BeginTelling();  // once more
    int walks = 0;        // on which it has been led in this fight

private:
    void OnPhysicsStep() override;
    void SwingRod();

    std::string ActionName;
    SFXParam ActionSFXParam;
    float FlickerTime = 0.5f;  // seconds
    Ref<Entity> Dark;          // is there while it flickers
    Ref<LampLight> Light;
    Ref<Entity> Here;        // lies in it beside the party,
    Ref<Entity> Invitation;  // and shows it as well
    Vector3 Rod, Tip;        // its root and its end at rest, from his place
    float Hanging = 1.3f;    // from its end down to the middle of his lamp
    float _laneOffset = 0;
    std::optional<float> _lampAt;  // over which lane it is to hang; else at rest
    int _told = 0;
    SerialSubscription _goesOut;
    float _leaning = 0;  // of the rod's end, from straight up: -1 is all to the left. It begins at rest
};

}
