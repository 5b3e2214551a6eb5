#include "engine/scenery/scenic.h"

#include <algorithm>

#include "engine/app/engine.h"
#include "engine/physics/body.h"

namespace engine {

void Scenic::OnEnable()
{
    Own<ScenicList>().all.push_back({this});
    MakeDrawings();  // it comes into sight later
    OnShow();
}

void Scenic::OnDisable()
{
    std::erase_if(Own<ScenicList>().all, [this](const auto& one) { return !one.who || one.who.Get() == this; });
    OnHide();
}

Vector3 Scenic::ShownAt() const { return ShownPlace(Self()) + Shift; }

Vector3 ShownPlace(const Entity& entity)
{
    const auto body = entity.GetInParent<Body>();
    return body ? entity.place.WorldPosition() + body->Lag() : entity.place.WorldPosition();
}

void MakeDrawings(const Entity& tree)
{
    for (const auto& scenic : tree.GetAllInChildren<Scenic>()) scenic->MakeDrawings();
}

}
