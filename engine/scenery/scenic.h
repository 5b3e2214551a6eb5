#pragma once

#include "engine/core/geometry.h"
#include "engine/object/component.h"

namespace engine {

class Scenery;

// A component that shows itself in the world. All that are active are drawn in each frame, from far to near.
class Scenic : public Component {
public:
    virtual void DrawMark(Scenery&) {}    // on the ground, below all that stands
    virtual void Draw(Scenery&) {}        // standing there
    virtual void DrawAbove(Scenery&) {}   // before all that stands
    virtual void MakeDrawings() const {}  // ahead, so that its first frame doesn't wait for them

    Vector3 ShownAt() const;  // what moves in physics steps glides from one to the next
    Vector3 Shift;            // from there, for the eye alone
    float SortingOrder = 0;   // a higher one lies before what stands up to this much nearer

protected:
    virtual void OnShow() {}  // it is drawn from now on
    virtual void OnHide() {}

private:
    void OnEnable() final;
    void OnDisable() final;
};

// Where an object shows at this moment.
Vector3 ShownPlace(const Entity& entity);

// Makes the drawings of all that is scenic on an object and below it, switched on or not: a template, for instance.
void MakeDrawings(const Entity& tree);

// Those that are active, the farthest first.
struct ScenicList {
    struct One {
        Ref<Scenic> who;
        float far = 0;
    };
    std::vector<One> all;
};

}
